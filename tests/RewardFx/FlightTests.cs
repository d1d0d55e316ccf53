/*
 * Follows paid prizes from take-off to landing and checks that the counters end up equal to the
 * record. Pay returns a grant that either flies at once or is kept until a later flight takes it
 * along. Most tests step the game to a chosen moment, disturb or inspect the flight there, and
 * then wait until all has landed. Sounds, events, callbacks and positions serve as evidence of
 * what happened on the way.
 */
namespace Tests.RewardFxTests;

public sealed class FlightTests : RewardGame
{
    /// <summary>
    /// Pays without starting a flight, so that each test chooses between Fly and Keep.
    /// </summary>
    private static GrantedRewards Pay(params List<RewardEntry> prizes) => prizes.Pay("test");

    [Fact]
    public void Each_currency_clinks_in_its_own_way()
    {
        GoHome();
        foreach (var (currency, sound) in new[] { (Coin, "CollectCoin"), (Gem, "CollectGem"), (Energy, "CollectEnergy") })
        {
            // Empties what has been recorded so far, so that sounds of the way home or of the
            // previous currency are not counted.
            Game.TakeSounds();
            Pay(RewardEntry.Currency(currency, 8)).Fly();
            WaitUntilAllHasLanded();
            // Distinct allows several pieces to play the same clip, while a clip of another
            // currency would still show up as a second entry.
            Assert.Equal([sound], Game.TakeSounds().Where(clip => clip.StartsWith("Collect")).Distinct());
        }
    }

    /// <summary>What has yet to take off does so on the screen that she went to.</summary>
    [Fact]
    public void Who_leaves_while_her_prizes_fly_finds_them_where_she_goes()
    {
        var boosters = new Heard<BoardEvent.RewardBoosterArrived>();
        Pay(RewardEntry.Currency(Coin, 8), RewardEntry.Booster(1, 1)).Fly();
        // Leaving any earlier would find nothing in the air, and the test would not cover a flight
        // that is under way.
        Game.StepUntil(() => FlyingObject.Airborne > 0);
        SceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        Game.StepUntil(() => Game.ScreenName == "home");
        // All 8 coins are counted on arrival at home, but the booster has yet to land there.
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
        // The piece must take its picture from the extra item of the task, here 12_3.
        piece.InitializeExtraItemReward(new(0, 1, Delay: 0, IsLast: true), task, isEvent: false);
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
        // The layer of the parent decides: below a parent on Popup the effect moves to Popup,
        // below one on Board it stays on BoardItem.
        Assert.Equal(layer, Sorting.Of(Effects.Play("MergeBurst", Vector2.Zero, parent)).Layer);
    }

    /// <summary>
    /// The kept booster and energy join the coins of the later grant, and the callback of that
    /// grant waits for them too.
    /// </summary>
    [Fact]
    public void Coins_land_piece_by_piece_then_the_booster_then_unlimited_energy()
    {
        GoHome();
        var (coins, boosters) = (new Heard<EntityUpdateEvent.CoinUpdateUI>(), new Heard<BoardEvent.RewardBoosterArrived>());
        int ends = 0;
        var lastSeen = new Dictionary<FlyingObject, Vector2>();
        // An entry outlives its flier, so after the landing the dictionary still holds the place
        // where each piece was last seen.
        Game.AfterFrame = () => Node.Root.GetAllInChildren<FlyingObject>().ForEach(flier => lastSeen[flier] = flier.Node.WorldPosition);
        Pay(RewardEntry.UnlimitedEnergy(60), RewardEntry.Booster(1, 1)).Keep();
        Pay(RewardEntry.Currency(Coin, 4), RewardEntry.Currency(Coin, 6)).Fly(() => ends++);

        Game.Step(0.3f);
        // After 0.3 seconds the 10 coins are in the air as four pieces and none has been counted.
        Assert.Equal((0, 4), (Counters.Coin, FlyingObject.Airborne));
        Assert.Equal("+10", RewardLayer.Area!.GetInChildren<FloatingText>()!.Text.Text);
        Game.StepUntil(() => Counters.Coin == 10);
        // Both grants fly as one sum of 10 in four pieces. The first three bring 10 / 4 = 2 each,
        // and the last brings the remaining 4.
        Assert.Equal([2, 4, 6, 10], coins.Select(update => update.CurrentAmount));
        // Half a second after the last coin the booster must still be on its way, which shows that
        // the kinds land one after the other.
        Game.Step(0.5f);
        Assert.Empty(boosters);
        Game.StepUntil(() => boosters.Count == 1);
        // The energy is still to come when the booster lands, so input stays blocked, the
        // countdown stays paused and the callback has not run.
        Assert.True(ScreenInput.IsBusy && Game.Master.UnlimitedEnergyCountdownPaused && ends == 0);

        WaitUntilAllHasLanded();
        foreach (var (flier, place) in lastSeen)
        {
            var (targets, picture) = (Flights.AnimationEndTargets, flier.Image.Sprite!.Name);
            // The picture tells which target a piece had: coins go to the coin counter, unlimited
            // energy to the energy counter, and what remains, the booster, to the play button.
            var goal =
                picture.StartsWith("coin") ? targets.Coin
                : picture == "energy-unlimited" ? targets.Energy
                : targets.PlayButton;
            Assert.InRange(Vector2.Distance(place, goal!.WorldRect.Center), 0, 1);
        }
        Assert.Equal((1, false), (ends, Game.Master.UnlimitedEnergyCountdownPaused));
        Assert.True(User.UnlimitedEnergyEntity.Active);
        // The 60 seconds are still unspent after the landing. They run out only as the device
        // clock moves on, and the step lets the game notice it.
        Device.Advance(60);
        Game.Step(0.5f);
        Assert.False(User.UnlimitedEnergyEntity.Active);
    }

    /// <summary>Two grants fly as one piece, which must not forget the half hour.</summary>
    [Fact]
    public void Unlimited_energy_names_its_whole_time()
    {
        GoHome();
        Pay(RewardEntry.UnlimitedEnergy(3600)).Keep();
        Pay(RewardEntry.UnlimitedEnergy(1800)).Fly();
        // 3600 + 1800 = 5400 seconds, which is 1h 30m.
        Assert.Equal("1h 30m", RewardLayer.Area!.GetInChildren<FlyingReward>()!.Text!.Text);
        WaitUntilAllHasLanded();
        // A grant after the landing starts afresh: its 600 seconds read 10m and are not added to
        // the earlier time.
        Pay(RewardEntry.UnlimitedEnergy(600)).Fly();
        Assert.Equal("10m", RewardLayer.Area!.GetInChildren<FlyingReward>()!.Text!.Text);
    }

    [Fact]
    public void WhatIsPaidInPartsFliesAsOneSum()
    {
        GoHome();
        foreach (var amount in (int[])[5, 10])
            new GameCollectableReward { Id = Gem, Quantity = amount }
                .Pay("test")
                .Keep();
        GrantedRewards.FlyKept();
        Game.Step(0.3f);
        // The payments of 5 and 10 were kept one by one, yet a single text with their sum appears.
        Assert.Equal(["+15"], Node.Root.GetAllInChildren<FloatingText>().Select(amount => amount.Text.Text));
        WaitUntilAllHasLanded();
        AssertCountersShowTheRecord();
    }

    /// <summary>
    /// Lets a plain node carry a ScrollableItem, which makes it the moving target of the test
    /// below.
    /// </summary>
    private sealed class StripIcon : ScrollableItem;

    [Fact]
    public void A_piece_lands_on_its_icon_though_the_strip_has_moved_on()
    {
        var icon = new Node("Icon", RewardLayer.Area).Add<StripIcon>().Node;
        var flier = FlyingObject.Create<FlyingReward>(RewardLayer.Area!, new(0, -2));
        // Stays null until the landing callback runs, so it tells both that the piece has landed
        // and how far from the icon.
        float? miss = null;
        flier.Initialize(RewardEntry.Booster(1, 1), icon, 0, () => miss = Vector2.Distance(icon.WorldRect.Center, flier.Node.WorldPosition));
        // The icon moves only when the trail is active. A flight that kept to the old place of its
        // target would miss by about 1.5.
        Game.StepUntil(() => flier.Trail!.Active);
        icon.WorldPosition += new Vector2(1.5f, 0);
        Game.StepUntil(() => miss != null);
        Assert.InRange(miss!.Value, 0, 0.01f);
    }

    [Fact]
    public void WhatJoinsOnTheWayLandsAsWellAndEachSenderGoesOnOnceAfterAll()
    {
        GoHome();
        var boosters = new Heard<BoardEvent.RewardBoosterArrived>();
        List<int> boostersAtEnd = [];
        Pay(RewardEntry.Currency(Coin, 8), RewardEntry.Booster(1, 1)).Fly(() => boostersAtEnd.Add(boosters.Count));
        Game.Step(0.3f);
        // Paid 0.3 seconds into the first flight, so these prizes have to join a flight that is
        // already running.
        Pay(RewardEntry.Currency(Gem, 3), RewardEntry.Booster(2, 1), RewardEntry.Booster(3, 1)).Fly(() => boostersAtEnd.Add(boosters.Count));

        WaitUntilAllHasLanded();
        // The extra time would reveal a callback that runs twice.
        Game.Step(2);
        Assert.Equal([1, 2, 3], boosters.Select(booster => booster.ID));
        // Both callbacks see three landed boosters, although the first sender paid for only one.
        // Two entries mean that each ran once.
        Assert.Equal([3, 3], boostersAtEnd);
        AssertCountersShowTheRecord();
    }

    /// <summary>Neither the counters nor whoever goes on afterwards wait for what has gone with its scene.</summary>
    [Fact]
    public void WhatAnotherSceneCutsShortIsHersAllTheSame()
    {
        var ends = 0;
        Pay(RewardEntry.Currency(Coin, 8), RewardEntry.Booster(1, 1)).Fly(() => ends++, letsPlay: true);
        Game.StepUntil(() => FlyingObject.Airborne > 0);
        // These gems are kept and never sent, yet the counters must include them after the change
        // of scene.
        Pay(RewardEntry.Currency(Gem, 3)).Keep();
        SceneController.Instance!.ScreenNavigator.LeaveEventBoard();
        Game.StepUntil(() => Game.ScreenName == "home" && Game.TakesInput);
        // The callback has run once even though the pieces it waited for did not finish their
        // flight.
        Assert.Equal((false, 0, 1), (Flights.Animating, FlyingObject.Airborne, ends));
        AssertCountersShowTheRecord();
    }

    [Fact]
    public void What_cannot_fly_is_counted_in_at_once_and_gives_the_input_back()
    {
        // Without these targets neither the coins nor the booster have a place to fly to.
        Flights.AnimationEndTargets.GameplayCoin = null;
        Flights.AnimationEndTargets.ClearBoosters();
        Pay(RewardEntry.Currency(Coin, 7), RewardEntry.Booster(1, 1)).Fly();
        // No frame has passed since Fly, so the coins were counted within that call.
        Assert.Equal(7, Counters.Coin);
        WaitUntilAllHasLanded();
        var booster = Node.Root.GetAllInChildren<BoosterItemController>().Single(button => button.ID == 1);
        Assert.Equal($"{booster.BoosterEntity!.BoosterCount}", booster.BoosterCountText.Text);

        // An empty payment has nothing that could land, and must still leave the game taking
        // input.
        Pay().Fly();
        Game.Step(0.5f);
        Assert.True(Game.TakesInput);
    }

    [Fact]
    public void On_the_board_rewards_start_in_view_and_fly_to_its_counters()
    {
        var (gems, energy) = (User.Gem, User.Energy);
        Pay(RewardEntry.Currency(Coin, 5), RewardEntry.Currency(Gem, 5), RewardEntry.Currency(Energy, 5), RewardEntry.Currency(64, 1)).Fly();
        // Checked before any frame runs: paying alone must not move the counters.
        Assert.Equal((0, gems, energy), (Counters.Coin, Counters.Gem, Counters.Energy));
        Game.Step(1);
        Assert.All(Node.Root.GetAllInChildren<FlyingObject>(), flier => Assert.True(Camera.CurrentView.Contains(flier.Node.WorldPosition)));

        WaitUntilAllHasLanded();
        Assert.Equal((5, gems + 5, energy + 5), (Counters.Coin, Counters.Gem, Counters.Energy));
        AssertCountersShowTheRecord();
    }

    [Fact]
    public void A_counter_that_missed_a_change_catches_up_but_not_while_the_reward_waits()
    {
        User.ChangeCoin(30, sendUpdate: false, "test");
        Flights.Keep(RewardEntry.Currency(Coin, 20));
        // Five seconds is longer than the 3.2 that suffice for the correction below, so it is the
        // kept reward that holds the correction back.
        Game.Step(5);
        Assert.Equal(0, Counters.Coin);

        Flights.Fly();
        WaitUntilAllHasLanded();
        // The landing adds just its own 20. The rest of the record follows only with the later
        // correction.
        Assert.Equal(20, Counters.Coin);
        Game.Step(3.2f);
        AssertCountersShowTheRecord();
    }

    [Fact]
    public void Coins_that_are_spent_before_they_land_leave_the_counter_at_zero_until_they_have()
    {
        User.ChangeCoin(80, sendUpdate: false);
        var shown = new Heard<EntityUpdateEvent.CoinUpdateUI>();
        User.ChangeCoin(-50);
        CurrentGame.Counters?.LandCoins(80);
        CurrentGame.Counters?.LandCoins(80);

        // The record holds 80 - 50 = 30. The counter never heard of the 80, so spending would take
        // it to -50, and it reports 0 instead. The first landing brings it to 30, and the second
        // cannot lift it above the record.
        Assert.Equal([0, 30, 30], shown.Select(update => update.CurrentAmount));
    }
}
