namespace Tests.RewardFxTests;

public sealed class FlightTests : RewardGame
{
    private RewardData Currency(int id, int amount, bool last = false) =>
        RewardData.GetCollectableRewardData(Game.Board.BoardData, id, amount, last);

    /// <summary>Pays the currencies among the rewards, as every grant does, and lets them all fly.</summary>
    private void PayAndFly(params List<RewardData> rewards)
    {
        foreach (var reward in rewards.Where(reward => reward.Tier == 1))
            Purse.Gain((CollectableType)reward.Id, reward.Count, "test");
        Fly(rewards);
    }

    private void Fly(params List<RewardData> rewards) => Flights.InitializeRewardAnimations(new() { rewardDataList = rewards });

    [Fact]
    public void Each_currency_clinks_in_its_own_way()
    {
        GoHome();
        foreach (var (currency, sound) in new[] { (Coin, "CollectCoin"), (Gem, "CollectGem"), (Energy, "CollectEnergy") })
        {
            Game.TakeSounds();
            PayAndFly(Currency(currency, 8));
            WaitUntilAllHasLanded();
            Assert.Equal([sound], Game.TakeSounds().Where(clip => clip.StartsWith("Collect")).Distinct());
        }
    }

    /// <summary>What has yet to take off does so on the screen that she went to.</summary>
    [Fact]
    public void Who_leaves_while_her_prizes_fly_finds_them_where_she_goes()
    {
        var boosters = new Heard<BoardEvent.RewardBoosterArrived>();
        PayAndFly(Currency(Coin, 8), RewardData.GetBoosterRewardData(1, 1, last: true));
        Game.StepUntil(() => Flier.Airborne > 0);
        SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        Game.StepUntil(() => Game.ScreenName == "home");
        Assert.Equal((8, 0), (Counters.Coin, boosters.Count));
        Game.StepUntil(() => boosters.Count > 0);
        WaitUntilAllHasLanded();
        Assert.Single(boosters);
        AssertCountersShowTheRecord();
    }

    [Fact]
    public void A_tasks_present_flies_as_what_it_is()
    {
        var piece = AnimatedCollectableController.Create(Game.Board.Node, Vector2.Zero);
        BoardTaskItem task = new() { ExtraItems = [new() { SetIDLevel = "12_3" }] };
        piece.InitializeExtraItemReward(0, 1, last: true, task, isEvent: false);
        Assert.Equal(Sprite.Get("items/12_3"), piece.Image.Sprite);
    }

    /// <summary>An effect names the layer that suits the board, which lies beneath every popup.</summary>
    [Theory]
    [InlineData("Popup", "Popup")]
    [InlineData("Board", "BoardItem")]
    public void An_effect_on_a_board_in_a_popup_is_seen(string place, string layer)
    {
        var parent = new Node("Place", Game.Board.Node);
        SortingLayerManager.SetObjectSortingData(parent, place, 100);
        Assert.Equal(layer, Sorting.Of(Effects.Play("MergeBurst", Vector2.Zero, parent)).Layer);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Coins_land_piece_by_piece_then_the_booster_then_unlimited_energy(bool fromWaitingList)
    {
        GoHome();
        var (coins, boosters) = (new Heard<EntityUpdateEvent.CoinUpdateUI>(), new Heard<BoardEvent.RewardBoosterArrived>());
        var unlimited = new Heard<MetaEvent.UnlimitedEnergyAnimationFinished>();
        User.ChangeCoin(10, sendUpdate: false, saveBoard: false, "test");
        Game.Master.BoardEntity.AddUnlimitedEnergyDuration(60_000);
        int ends = 0;
        var lastSeen = new Dictionary<Flier, Vector2>();
        Game.AfterFrame = () => Node.Root.GetAllInChildren<Flier>().ForEach(flier => lastSeen[flier] = flier.Node.WorldPosition);
        if (fromWaitingList)
        {
            Flights.AddToWaiting(Prize.UnlimitedEnergy(60), Prize.Booster(1, 1));
            Flights.AddToWaiting(Prize.Currency(Coin, 4), Prize.Currency(Coin, 6));
            Flights.AnimateWaitingRewards(callback: () => ends++);
        }
        else
        {
            Fly(new(unlimitedEnergy: true), RewardData.GetBoosterRewardData(1, 1, last: true), Currency(Coin, 10));
        }

        Game.Step(0.3f);
        Assert.Equal((0, 4), (Counters.Coin, Flier.Airborne));
        Assert.Equal("+10", RewardLayer.Area!.GetInChildren<FloatingText>()!.Text.Text);
        Game.StepUntil(() => Counters.Coin == 10);
        Assert.Equal([2, 4, 6, 10], coins.Select(update => update.CurrentAmount));
        Game.Step(0.5f);
        Assert.Empty(boosters);
        Game.StepUntil(() => boosters.Count == 1);
        Assert.True(ScreenInput.IsBusy && unlimited.Count == 0 && ends == 0);

        WaitUntilAllHasLanded();
        foreach (var (flier, place) in lastSeen)
        {
            var (targets, picture) = (Flights.AnimationEndTargets, flier.Image.Sprite!.Name);
            var goal =
                picture.StartsWith("coin") ? targets.Coin
                : picture == "energy-unlimited" ? targets.Energy
                : targets.PlayButton;
            Assert.InRange(Vector2.Distance(place, goal!.WorldRect.Center), 0, 1);
        }
        Assert.Equal((1, fromWaitingList ? 1 : 0), (unlimited.Count, ends));
        Assert.False(Game.Master.UnlimitedEnergyCountdownPaused);
        Assert.True(User.UnlimitedEnergyEntity.Active);
        Device.Advance(60);
        Game.Step(0.5f);
        Assert.False(User.UnlimitedEnergyEntity.Active);
    }

    /// <summary>Two grants fly as one piece, which must not forget the half hour.</summary>
    [Fact]
    public void Unlimited_energy_names_its_whole_time()
    {
        GoHome();
        Game.Master.BoardEntity.AddUnlimitedEnergyDuration(3_600_000);
        Game.Master.BoardEntity.AddUnlimitedEnergyDuration(1_800_000);
        Fly(new RewardData(unlimitedEnergy: true));
        Assert.Equal("1h 30m", RewardLayer.Area!.GetInChildren<AnimatedUnlimitedEnergy>()!.Text!.Text);
        WaitUntilAllHasLanded();
        Game.Master.BoardEntity.AddUnlimitedEnergyDuration(600_000);
        Fly(new RewardData(unlimitedEnergy: true));
        Assert.Equal("10m", RewardLayer.Area!.GetInChildren<AnimatedUnlimitedEnergy>()!.Text!.Text);
        // That show ends with the visit.
        Game.Minimise(5 * 3600);
        Game.Step(1);
        Game.Master.BoardEntity.AddUnlimitedEnergyDuration(1_200_000);
        Fly(new RewardData(unlimitedEnergy: true));
        Assert.Equal("20m", RewardLayer.Area!.GetInChildren<AnimatedUnlimitedEnergy>()!.Text!.Text);
    }

    [Fact]
    public void WhatIsPaidInPartsFliesAsOneSum()
    {
        GoHome();
        foreach (var amount in (int[])[5, 10])
            new GameCollectableReward { Id = Gem, Quantity = amount }
                .Pay("test")
                .Keep();
        Payment.FlyKept();
        Game.Step(0.3f);
        Assert.Equal(["+15"], Node.Root.GetAllInChildren<FloatingText>().Select(amount => amount.Text.Text));
        WaitUntilAllHasLanded();
        AssertCountersShowTheRecord();
    }

    private sealed class StripIcon : ScrollableItem;

    [Fact]
    public void A_piece_lands_on_its_icon_though_the_strip_has_moved_on()
    {
        var icon = new Node("Icon", RewardLayer.Area).Add<StripIcon>().Node;
        var flier = Flier.Create<AnimatedRewardBooster>(RewardLayer.Area!, new(0, -2));
        float? miss = null;
        flier.Initialize(Prize.Booster(1, 1), icon, 0, () => miss = Vector2.Distance(icon.WorldRect.Center, flier.Node.WorldPosition));
        Game.StepUntil(() => flier.Trail!.Active);
        icon.WorldPosition += new Vector2(1.5f, 0);
        Game.StepUntil(() => miss != null);
        Assert.InRange(miss!.Value, 0, 0.01f);
    }

    [Fact]
    public void A_set_with_several_rewards_marked_last_ends_once_after_all_of_them()
    {
        GoHome();
        var (ends, boosters) = (new Heard<MetaEvent.WaitingRewardAnimationComplete>(), new Heard<BoardEvent.RewardBoosterArrived>());
        Fly([.. Enumerable.Range(1, 3).Select(id => RewardData.GetBoosterRewardData(id, 1, last: true))]);

        Game.StepUntil(() => ends.Count > 0);
        Assert.Equal(3, boosters.Count);
        Game.Step(2);
        Assert.Single(ends);
    }

    [Fact]
    public void A_second_set_in_the_air_loses_no_tier_of_the_first()
    {
        GoHome();
        var boosters = new Heard<BoardEvent.RewardBoosterArrived>();
        PayAndFly(Currency(Coin, 8), RewardData.GetBoosterRewardData(1, 1, last: true));
        Game.Step(0.3f);
        PayAndFly(Currency(Gem, 3), RewardData.GetBoosterRewardData(2, 1, last: true));

        WaitUntilAllHasLanded();
        Assert.Equal([1, 2], boosters.Select(booster => booster.ID));
        Assert.Equal(8, Counters.Coin);
        AssertCountersShowTheRecord();
    }

    [Fact]
    public void What_cannot_fly_is_counted_in_at_once_and_gives_the_input_back()
    {
        Flights.AnimationEndTargets.GameplayCoin = null;
        Flights.AnimationEndTargets.ClearBoosters();
        PayAndFly(Currency(Coin, 7));
        Prize.Booster(1, 1).Pay("test").Fly();
        Assert.Equal(7, Counters.Coin);
        WaitUntilAllHasLanded();
        var booster = Node.Root.GetAllInChildren<BoosterItemController>().Single(button => button.ID == 1);
        Assert.Equal($"{booster.BoosterEntity!.BoosterCount}", booster.BoosterCountText.Text);

        Fly();
        Game.Step(0.5f);
        Assert.True(Game.TakesInput);
    }

    [Fact]
    public void On_the_board_rewards_start_in_view_and_fly_to_its_counters()
    {
        var (gems, energy) = (User.Gem, User.Energy);
        PayAndFly(Currency(Coin, 5), Currency(Gem, 5), Currency(Energy, 5), Currency(64, 1, last: true));
        Assert.Equal((0, gems, energy), (Counters.Coin, Counters.Gem, Counters.Energy));
        Game.Step(1);
        Assert.All(Node.Root.GetAllInChildren<Flier>(), flier => Assert.True(Camera.CurrentView.Contains(flier.Node.WorldPosition)));

        WaitUntilAllHasLanded();
        Assert.Equal((5, gems + 5, energy + 5), (Counters.Coin, Counters.Gem, Counters.Energy));
        AssertCountersShowTheRecord();
    }

    [Fact]
    public void A_counter_that_missed_a_change_catches_up_but_not_while_the_reward_waits()
    {
        User.ChangeCoin(30, sendUpdate: false, saveBoard: false, "test");
        Flights.AddToWaiting(Prize.Currency(Coin, 20));
        Game.Step(5);
        Assert.Equal(0, Counters.Coin);

        Flights.AnimateWaitingRewards();
        WaitUntilAllHasLanded();
        Assert.Equal(20, Counters.Coin);
        Game.Step(3.2f);
        AssertCountersShowTheRecord();
    }

    [Fact]
    public void Coins_that_are_spent_before_they_land_leave_the_counter_at_zero_until_they_have()
    {
        User.ChangeCoin(80, sendUpdate: false, saveBoard: false);
        var shown = new Heard<EntityUpdateEvent.CoinUpdateUI>();
        User.ChangeCoin(-50);
        Live.Counters?.LandCoins(80);
        Live.Counters?.LandCoins(80);

        Assert.Equal([0, 30, 30], shown.Select(update => update.CurrentAmount));
    }
}
