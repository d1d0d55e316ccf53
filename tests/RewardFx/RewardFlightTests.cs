namespace Tests.RewardFxTests;

public sealed class FlightTests : RewardGame
{
    private static GrantedRewards Pay(params List<RewardEntry> prizes) => prizes.GrantReward("test");

    [Fact]
    public void Each_currency_clinks_in_its_own_way()
    {
        GoHome();
        foreach (var (currency, sound) in new[] { (Coin, "CollectCoin"), (Gem, "CollectGem"), (Energy, "CollectEnergy") })
        {
            Game.TakePlayedSounds();
            Pay(RewardEntry.CreateCurrency(currency, 8)).FlyToCounters();
            WaitUntilAllHasLanded();
            Assert.Equal([sound], Game.TakePlayedSounds().Where(clip => clip.StartsWith("Collect")).Distinct());
        }
    }

    /// <summary>What has yet to take off does so on the screen that she went to.</summary>
    [Fact]
    public void Who_leaves_while_her_prizes_fly_finds_them_where_she_goes()
    {
        var boosters = new Heard<BoardEvents.RewardBoosterArrived>();
        Pay(RewardEntry.CreateCurrency(Coin, 8), RewardEntry.CreateBooster(1, 1)).FlyToCounters();
        Game.RunUntil(() => FlyingObject.FlyingCount > 0);
        SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        Game.RunUntil(() => Game.ScreenName == "home");
        Assert.Equal((8, 0), (Counters.Coin, boosters.Count));
        Game.RunUntil(() => boosters.Count > 0);
        WaitUntilAllHasLanded();
        Assert.Single(boosters);
        AssertCountersShowTheRecord();
    }

    [Fact]
    public void A_tasks_present_flies_as_what_it_is()
    {
        var piece = FlyingCollectable.Create(Game.Board.Node, Vector2.Zero);
        BoardTaskItem task = new() { ExtraItems = [new() { SetIDLevel = "12_3" }] };
        piece.InitializeForExtraItem(new(0, 1, DelaySeconds: 0, IsLast: true), task, isEventBoard: false);
        Assert.Equal(Sprite.Get("items/12_3"), piece.Picture.Sprite);
    }

    /// <summary>An effect names the layer that suits the board, which lies beneath every popup.</summary>
    [Theory]
    [InlineData("Popup", "Popup")]
    [InlineData("Board", "BoardItem")]
    public void An_effect_on_a_board_in_a_popup_is_seen(string place, string layer)
    {
        var parent = new Node("Place", Game.Board.Node);
        SortingLayerManager.SetSortingData(parent, place, 100);
        Assert.Equal(layer, Sorting.GetLayerAndOrder(Effects.Play("MergeBurst", Vector2.Zero, parent)).Layer);
    }

    [Fact]
    public void Coins_land_piece_by_piece_then_the_booster_then_unlimited_energy()
    {
        GoHome();
        var (coins, boosters) = (new Heard<EntityUpdateEvents.UpdateCoinCounter>(), new Heard<BoardEvents.RewardBoosterArrived>());
        int ends = 0;
        var lastSeen = new Dictionary<FlyingObject, Vector2>();
        Game.FrameCompleted = () =>
            Node.Root.GetComponentsInChildren<FlyingObject>().ForEach(flier => lastSeen[flier] = flier.Node.WorldPosition);
        Pay(RewardEntry.CreateUnlimitedEnergy(60), RewardEntry.CreateBooster(1, 1)).QueueForFlight();
        Pay(RewardEntry.CreateCurrency(Coin, 4), RewardEntry.CreateCurrency(Coin, 6)).FlyToCounters(() => ends++);

        Game.RunFor(0.3f);
        Assert.Equal((0, 4), (Counters.Coin, FlyingObject.FlyingCount));
        Assert.Equal("+10", RewardLayer.LayerNode!.GetComponentInChildren<FloatingAmountText>()!.AmountText.Text);
        Game.RunUntil(() => Counters.Coin == 10);
        Assert.Equal([2, 4, 6, 10], coins.Select(update => update.CurrentAmount));
        Game.RunFor(0.5f);
        Assert.Empty(boosters);
        Game.RunUntil(() => boosters.Count == 1);
        Assert.True(ScreenInput.IsAnyBlockActive && Game.Master.IsUnlimitedEnergyPaused && ends == 0);

        WaitUntilAllHasLanded();
        foreach (var (flier, place) in lastSeen)
        {
            var (targets, picture) = (Flights.Targets, flier.Picture.Sprite!.Name);
            var goal =
                picture.StartsWith("coin") ? targets.HomeCoinCounter
                : picture == "energy-unlimited" ? targets.HomeEnergyCounter
                : targets.HomePlayButton;
            Assert.InRange(Vector2.Distance(place, goal!.WorldRect.Center), 0, 1);
        }
        Assert.Equal((1, false), (ends, Game.Master.IsUnlimitedEnergyPaused));
        Assert.True(User.UnlimitedEnergyEntity.Active);
        Device.AdvanceVirtualTime(60);
        Game.RunFor(0.5f);
        Assert.False(User.UnlimitedEnergyEntity.Active);
    }

    /// <summary>Two grants fly as one piece, which must not forget the half hour.</summary>
    [Fact]
    public void Unlimited_energy_names_its_whole_time()
    {
        GoHome();
        Pay(RewardEntry.CreateUnlimitedEnergy(3600)).QueueForFlight();
        Pay(RewardEntry.CreateUnlimitedEnergy(1800)).FlyToCounters();
        Assert.Equal("1h 30m", RewardLayer.LayerNode!.GetComponentInChildren<FlyingReward>()!.AmountText!.Text);
        WaitUntilAllHasLanded();
        Pay(RewardEntry.CreateUnlimitedEnergy(600)).FlyToCounters();
        Assert.Equal("10m", RewardLayer.LayerNode!.GetComponentInChildren<FlyingReward>()!.AmountText!.Text);
    }

    [Fact]
    public void WhatIsPaidInPartsFliesAsOneSum()
    {
        GoHome();
        foreach (var amount in (int[])[5, 10])
            new GameCollectableReward { Id = Gem, Quantity = amount }
                .GrantReward("test")
                .QueueForFlight();
        GrantedRewards.FlyQueuedRewards();
        Game.RunFor(0.3f);
        Assert.Equal(["+15"], Node.Root.GetComponentsInChildren<FloatingAmountText>().Select(amount => amount.AmountText.Text));
        WaitUntilAllHasLanded();
        AssertCountersShowTheRecord();
    }

    private sealed class StripIcon : TaskStripElement;

    [Fact]
    public void A_piece_lands_on_its_icon_though_the_strip_has_moved_on()
    {
        var icon = new Node("Icon", RewardLayer.LayerNode).AddComponent<StripIcon>().Node;
        var flier = FlyingObject.Create<FlyingReward>(RewardLayer.LayerNode!, new(0, -2));
        float? miss = null;
        flier.Initialize(RewardEntry.CreateBooster(1, 1), icon, 0, () =>
            miss = Vector2.Distance(icon.WorldRect.Center, flier.Node.WorldPosition)
        );
        Game.RunUntil(() => flier.Trail!.Active);
        icon.WorldPosition += new Vector2(1.5f, 0);
        Game.RunUntil(() => miss != null);
        Assert.InRange(miss!.Value, 0, 0.01f);
    }

    [Fact]
    public void WhatJoinsOnTheWayLandsAsWellAndEachSenderGoesOnOnceAfterAll()
    {
        GoHome();
        var boosters = new Heard<BoardEvents.RewardBoosterArrived>();
        List<int> boostersAtEnd = [];
        Pay(RewardEntry.CreateCurrency(Coin, 8), RewardEntry.CreateBooster(1, 1)).FlyToCounters(() => boostersAtEnd.Add(boosters.Count));
        Game.RunFor(0.3f);
        Pay(RewardEntry.CreateCurrency(Gem, 3), RewardEntry.CreateBooster(2, 1), RewardEntry.CreateBooster(3, 1))
            .FlyToCounters(() => boostersAtEnd.Add(boosters.Count));

        WaitUntilAllHasLanded();
        Game.RunFor(2);
        Assert.Equal([1, 2, 3], boosters.Select(booster => booster.BoosterId));
        Assert.Equal([3, 3], boostersAtEnd);
        AssertCountersShowTheRecord();
    }

    /// <summary>Neither the counters nor whoever goes on afterwards wait for what has gone with its scene.</summary>
    [Fact]
    public void WhatAnotherSceneCutsShortIsHersAllTheSame()
    {
        var ends = 0;
        Pay(RewardEntry.CreateCurrency(Coin, 8), RewardEntry.CreateBooster(1, 1)).FlyToCounters(() => ends++, allowsPlayerInput: true);
        Game.RunUntil(() => FlyingObject.FlyingCount > 0);
        Pay(RewardEntry.CreateCurrency(Gem, 3)).QueueForFlight();
        SceneController.Instance!.ScreenNavigator.ExitEventBoard();
        Game.RunUntil(() => Game.ScreenName == "home" && Game.AcceptsInput);
        Assert.Equal((false, 0, 1), (Flights.IsAnimating, FlyingObject.FlyingCount, ends));
        AssertCountersShowTheRecord();
    }

    [Fact]
    public void What_cannot_fly_is_counted_in_at_once_and_gives_the_input_back()
    {
        Flights.Targets.BoardCoinCounter = null;
        Flights.Targets.ClearBoosterButtons();
        Pay(RewardEntry.CreateCurrency(Coin, 7), RewardEntry.CreateBooster(1, 1)).FlyToCounters();
        Assert.Equal(7, Counters.Coin);
        WaitUntilAllHasLanded();
        var booster = Node.Root.GetComponentsInChildren<BoosterButton>().Single(button => button.ID == 1);
        Assert.Equal($"{booster.BoosterEntity!.BoosterCount}", booster.BoosterCountText.Text);

        Pay().FlyToCounters();
        Game.RunFor(0.5f);
        Assert.True(Game.AcceptsInput);
    }

    [Fact]
    public void On_the_board_rewards_start_in_view_and_fly_to_its_counters()
    {
        var (gems, energy) = (User.Gem, User.Energy);
        Pay(
                RewardEntry.CreateCurrency(Coin, 5),
                RewardEntry.CreateCurrency(Gem, 5),
                RewardEntry.CreateCurrency(Energy, 5),
                RewardEntry.CreateCurrency(64, 1)
            )
            .FlyToCounters();
        Assert.Equal((0, gems, energy), (Counters.Coin, Counters.Gem, Counters.Energy));
        Game.RunFor(1);
        Assert.All(Node.Root.GetComponentsInChildren<FlyingObject>(), flier =>
            Assert.True(Camera.CurrentVisibleArea.Contains(flier.Node.WorldPosition))
        );

        WaitUntilAllHasLanded();
        Assert.Equal((5, gems + 5, energy + 5), (Counters.Coin, Counters.Gem, Counters.Energy));
        AssertCountersShowTheRecord();
    }

    [Fact]
    public void A_counter_that_missed_a_change_catches_up_but_not_while_the_reward_waits()
    {
        User.ChangeCoin(30, sendUpdate: false, "test");
        Flights.QueueRewards(RewardEntry.CreateCurrency(Coin, 20));
        Game.RunFor(5);
        Assert.Equal(0, Counters.Coin);

        Flights.FlyQueuedRewards();
        WaitUntilAllHasLanded();
        Assert.Equal(20, Counters.Coin);
        Game.RunFor(3.2f);
        AssertCountersShowTheRecord();
    }

    [Fact]
    public void Coins_that_are_spent_before_they_land_leave_the_counter_at_zero_until_they_have()
    {
        User.ChangeCoin(80, sendUpdate: false);
        var shown = new Heard<EntityUpdateEvents.UpdateCoinCounter>();
        User.ChangeCoin(-50);
        CurrentGame.CurrencyCounters?.ShowCoinChange(80);
        CurrentGame.CurrencyCounters?.ShowCoinChange(80);

        Assert.Equal([0, 30, 30], shown.Select(update => update.CurrentAmount));
    }
}
