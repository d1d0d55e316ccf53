/*
 * Covers the way of granted rewards from the grant to the counters, on the board, on the home
 * screen and across a change between them. GrantReward raises the balance, and the object it
 * returns lets the rewards wait in a queue or fly at once, together with what is already queued.
 * The displayed counters follow when rewards land, or at once if there is no target or a change of
 * screen ends the flight. The tests watch this through recorded events, the nodes in flight, the
 * completion callback and the input block, and often end by comparing the counters with the save.
 */
using static Tests.ItemCodes;

namespace Tests.RewardFxTests;

public sealed class RewardFlightTests : RewardTestBase
{
    /// <summary>
    /// The balance changes here, while the caller uses the returned object to decide when the
    /// rewards fly. Without arguments, the list is empty.
    /// </summary>
    private static GrantedRewards GrantRewards(params List<RewardEntry> rewards) => rewards.GrantReward("test");

    [Fact]
    public void EachCurrencyHasItsOwnSoundWhenItLands()
    {
        GoHome();
        Assert.Equal("CollectCoin", GetSoundOfLandingCurrency(CoinCurrencyId));
        Assert.Equal("CollectGem", GetSoundOfLandingCurrency(GemCurrencyId));
        Assert.Equal("CollectEnergy", GetSoundOfLandingCurrency(EnergyCurrencyId));

        string GetSoundOfLandingCurrency(int currency)
        {
            // Discards earlier sounds, so that only those of this flight are left below.
            Game.GetSoundsSinceLastCall();
            GrantRewards(RewardEntry.CreateForCurrency(currency, 8)).FlyToCounters();
            WaitUntilRewardsHaveLanded();
            return Assert.Single(Game.GetSoundsSinceLastCall().Where(clip => clip.StartsWith("Collect")).Distinct());
        }
    }

    /// <summary>Rewards that have not started to fly yet start on the new screen.</summary>
    [Fact]
    public void RewardsStillArriveWhenThePlayerChangesTheScreenDuringTheirFlight()
    {
        const int GrantedCoins = 8;
        var boosters = new RecordedBusEvents<BoardEvents.BoosterRewardArrived>();
        GrantRewards(RewardEntry.CreateForCurrency(CoinCurrencyId, GrantedCoins), RewardEntry.CreateForBooster(1, 1)).FlyToCounters();
        Game.RunUntil(() => FlyingObject.FlyingObjectCount > 0);
        BoardSceneController.Instance!.ScreenNavigator.OpenMetaScreen();
        Game.RunUntil(() => Game.ScreenName == "home");
        // Coins that were already flying are counted at once.
        Assert.Equal(GrantedCoins, CurrencyCounters.DisplayedCoins);
        Assert.Empty(boosters);
        Game.RunUntil(() => boosters.Count > 0);
        WaitUntilRewardsHaveLanded();
        // Exactly one arrival is allowed: the start on the new screen must not deliver the booster
        // twice.
        Assert.Single(boosters);
        AssertCurrencyCountersMatchSave();
    }

    [Fact]
    public void AnExtraItemOfATaskFliesWithItsOwnPicture()
    {
        var piece = FlyingBoardReward.Create(Game.Board.Node, Vector2.Zero);
        CustomerTask task = new() { ExtraItems = [new() { SetIDLevel = HairLevel3 }] };
        piece.InitializeForExtraRewardItem(new(Index: 0, Amount: 1, DelaySeconds: 0, IsLast: true), task, isEventBoard: false);
        Assert.Equal(Sprite.Get($"items/{HairLevel3}"), piece.Picture.Sprite);
    }

    /// <summary>On the layer of the main board, the popup would hide the effect.</summary>
    [Fact]
    public void AnEffectOnABoardInAPopupIsDrawnOnTheLayerOfThePopup() =>
        Assert.Equal(SortingLayer.Popup, PlayMergeEffectAndGetItsLayer(SortingLayer.Popup));

    [Fact]
    public void AnEffectOnTheMainBoardIsDrawnOnTheLayerOfItems() =>
        Assert.Equal(SortingLayer.BoardItem, PlayMergeEffectAndGetItsLayer(SortingLayer.Board));

    private SortingLayer PlayMergeEffectAndGetItsLayer(SortingLayer parentLayer)
    {
        var parent = new Node("Place", Game.Board.Node);
        // The parent stands for the board. An effect on a parent in the popup layer stays in that
        // layer, while one on the board layer goes to the layer of items.
        SortingLayerManager.SetLayerAndOrder(parent, parentLayer, 100);
        return Sorting.GetLayerAndOrder(VisualEffects.Play("MergeBurst", Vector2.Zero, parent)).Layer;
    }

    [Fact]
    public void EachKindOfRewardFliesToItsCounterAfterThePreviousKind()
    {
        GoHome();
        var (coins, boosters) = (
            new RecordedBusEvents<CurrencyCounterEvents.UpdateCoinCounter>(),
            new RecordedBusEvents<BoardEvents.BoosterRewardArrived>()
        );
        int ends = 0;
        // Keeps the last position of each flying object, which can still be read after the object
        // is gone. The callback is set before the grants so that it misses no frame of the flight.
        var lastSeen = new Dictionary<FlyingObject, Vector2>();
        Game.FrameCompleted = () =>
            Node
                .Root.GetComponentsInChildren<FlyingObject>()
                .ForEach(flyingObject => lastSeen[flyingObject] = flyingObject.Node.WorldPosition);
        // Energy and booster are queued first, yet the coins granted afterwards fly before them:
        // the order depends on the kind of reward, not on the order of the grants.
        GrantRewards(RewardEntry.CreateForUnlimitedEnergy(60), RewardEntry.CreateForBooster(1, 1)).QueueForFlight();
        GrantRewards(RewardEntry.CreateForCurrency(CoinCurrencyId, 4), RewardEntry.CreateForCurrency(CoinCurrencyId, 6))
            .FlyToCounters(() => ends++);

        Game.RunFor(0.3f);

        // The ten coins are shown as four flying coins.
        Assert.Equal((0, 4), (CurrencyCounters.DisplayedCoins, FlyingObject.FlyingObjectCount));
        Assert.Equal("+10", FlyingRewardsLayer.LayerNode!.GetComponentInChildren<FloatingAmountText>()!.AmountText.Text);
        Game.RunUntil(() => CurrencyCounters.DisplayedCoins == 10);
        // Ten coins do not divide evenly by four, so three flying coins carry 2 each and the last
        // one carries the remaining 4.
        Assert.Equal([2, 4, 6, 10], coins.Select(update => update.CurrentCoins));

        Game.RunFor(0.5f);
        Assert.Empty(boosters);
        Game.RunUntil(() => boosters.Count == 1);
        // A landed booster does not end the flight. The callback and the input still wait for the
        // unlimited energy.
        Assert.Equal(0, ends);
        Assert.True(InputBlocker.IsAnyBlockActive, "The input is free during the flight");
        Assert.True(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused, "Unlimited energy runs before it has landed");

        WaitUntilRewardsHaveLanded();

        foreach (var (flyingObject, place) in lastSeen)
        {
            var (targets, picture) = (RewardFlights.FlightTargets, flyingObject.Picture.Sprite!.Name);
            // The name of the picture tells the kind of reward. What is neither coins nor energy,
            // here the booster, flies to the play button.
            var goal =
                picture.StartsWith("coin") ? targets.HomeCoinCounter
                : picture == "energy-unlimited" ? targets.HomeEnergyCounter
                : targets.HomePlayButton;
            Assert.InRange(Vector2.Distance(place, goal!.WorldRect.Center), 0, 1);
        }
        Assert.Equal(1, ends);

        // The 60 seconds of unlimited energy start when the player reaches the board.
        Game.RunFor(0.5f);
        var countdown = HeadlessEngine.FindVisibleNode("EnergyCountdownText")!.GetComponent<Label>()!;
        var shownTime = countdown.Text;
        // A whole minute passes, as long as the granted time, but the countdown must stand still
        // because the energy is paused.
        Device.AdvanceVirtualTime(60);
        Game.RunFor(0.5f);
        Assert.Equal(shownTime, countdown.Text);
        Assert.True(Game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
        Game.Tap("PlayButton");
        Game.RunUntil(() => !Game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
        Assert.Equal("board", Game.ScreenName);
        Assert.True(User.UnlimitedEnergyEntity.Active);
        Device.AdvanceVirtualTime(60);
        Game.RunFor(0.5f);
        Assert.False(User.UnlimitedEnergyEntity.Active);
    }

    [Fact]
    public void GrantsOfUnlimitedEnergyAreAddedUpOnlyIfTheyFlyTogether()
    {
        const int OneHour = 3600,
            HalfAnHour = 1800,
            TenMinutes = 600;
        GoHome();
        GrantRewards(RewardEntry.CreateForUnlimitedEnergy(OneHour)).QueueForFlight();
        // This call also takes the queued hour along: 3600 + 1800 seconds are shown as one text,
        // "1h 30m".
        GrantRewards(RewardEntry.CreateForUnlimitedEnergy(HalfAnHour)).FlyToCounters();
        Assert.Equal("1h 30m", GetFlyingText());

        // After the flight, amounts are no longer added up.
        WaitUntilRewardsHaveLanded();
        GrantRewards(RewardEntry.CreateForUnlimitedEnergy(TenMinutes)).FlyToCounters();
        // A sum with the earlier grants would show "1h 40m".
        Assert.Equal("10m", GetFlyingText());

        static string GetFlyingText() => FlyingRewardsLayer.LayerNode!.GetComponentInChildren<FlyingReward>()!.AmountText!.Text;
    }

    [Fact]
    public void GemsFromSeveralGrantsFlyTogetherAsOneAmount()
    {
        GoHome();
        foreach (var amount in (int[])[5, 10])
            new ConfiguredCurrencyReward { Id = GemCurrencyId, Quantity = amount }
                .GrantReward("test")
                .QueueForFlight();
        // One call lets both grants fly, and the two amounts must appear as a single text instead
        // of "+5" and "+10".
        GrantedRewards.FlyQueuedRewards();
        Game.RunFor(0.3f);
        const int Sum = 5 + 10;
        Assert.Equal([$"+{Sum}"], Node.Root.GetComponentsInChildren<FloatingAmountText>().Select(amount => amount.AmountText.Text));
        WaitUntilRewardsHaveLanded();
        AssertCurrencyCountersMatchSave();
    }

    /// <summary>
    /// Gives a plain node the component of a task strip entry, so that no real task is needed.
    /// </summary>
    private sealed class TestTaskStripIcon : TaskStripEntry;

    [Fact]
    public void ARewardLandsOnATaskStripIconThatHasMovedDuringTheFlight()
    {
        var icon = new Node("Icon", FlyingRewardsLayer.LayerNode).AddComponent<TestTaskStripIcon>().Node;
        var flyingObject = FlyingObject.Create<FlyingReward>(FlyingRewardsLayer.LayerNode!, new(0, -2));
        float? distanceAtLanding = null;
        flyingObject.Initialize(RewardEntry.CreateForBooster(1, 1), icon, delaySeconds: 0, () =>
            distanceAtLanding = Vector2.Distance(icon.WorldRect.Center, flyingObject.Node.WorldPosition)
        );
        // The active trail is the sign that the flight is under way. An icon moved before that
        // would just be a target in another place.
        Game.RunUntil(() => flyingObject.Trail!.Active);
        icon.WorldPosition += new Vector2(1.5f, 0);
        Game.RunUntil(() => distanceAtLanding != null);
        // The icon moved by 1.5, so a flight to its old place would miss it by far more than 0.01.
        Assert.InRange(distanceAtLanding!.Value, 0, 0.01f);
    }

    [Fact]
    public void TheCallbacksOfAllFlightsAreCalledOnceWhenTheLastRewardHasLanded()
    {
        GoHome();
        var landedBoosters = new RecordedBusEvents<BoardEvents.BoosterRewardArrived>();
        List<int> landedBoostersAtCallbacks = [];
        GrantRewards(RewardEntry.CreateForCurrency(CoinCurrencyId, 8), RewardEntry.CreateForBooster(1, 1)).FlyToCounters(OnFlightCompleted);
        // The second grant must come while the first is still in flight, since the test is about
        // overlapping flights.
        Game.RunFor(0.3f);
        GrantRewards(
                RewardEntry.CreateForCurrency(GemCurrencyId, 3),
                RewardEntry.CreateForBooster(2, 1),
                RewardEntry.CreateForBooster(3, 1)
            )
            .FlyToCounters(OnFlightCompleted);

        WaitUntilRewardsHaveLanded();
        // The extra time would reveal a callback that is called a second time.
        Game.RunFor(2);
        Assert.Equal([1, 2, 3], landedBoosters.Select(booster => booster.BoosterId));
        // Each callback notes how many boosters had landed. If the first grant did not wait for
        // the second, its entry would be 1 instead of 3.
        Assert.Equal([3, 3], landedBoostersAtCallbacks);
        AssertCurrencyCountersMatchSave();

        void OnFlightCompleted() => landedBoostersAtCallbacks.Add(landedBoosters.Count);
    }

    /// <summary>Flying objects are destroyed with their screen.</summary>
    [Fact]
    public void RewardsAreCountedAndTheirCallbackIsCalledEvenIfAChangeOfScreenEndsTheirFlight()
    {
        var callbacks = 0;
        GrantRewards(RewardEntry.CreateForCurrency(CoinCurrencyId, 8), RewardEntry.CreateForBooster(1, 1))
            .FlyToCounters(() => callbacks++, allowsPlayerInput: true);
        Game.RunUntil(() => FlyingObject.FlyingObjectCount > 0);
        // At the change of screen, these gems are still in the queue. The final check of the
        // counters includes them as well.
        GrantRewards(RewardEntry.CreateForCurrency(GemCurrencyId, 3)).QueueForFlight();
        // This closes the board while the coins fly and the gems wait for their flight.
        BoardSceneController.Instance!.ScreenNavigator.ExitEventBoard();
        Game.RunUntil(() => Game.ScreenName == "home" && Game.AcceptsInput);
        Assert.False(RewardFlights.AreRewardsFlying);
        Assert.Equal(0, FlyingObject.FlyingObjectCount);
        Assert.Equal(1, callbacks);
        AssertCurrencyCountersMatchSave();
    }

    [Fact]
    public void RewardsWithoutATargetAreCountedAtOnceAndDoNotBlockTheInput()
    {
        const int GrantedCoins = 7;
        // Rewards can no longer fly to the counter and the buttons.
        RewardFlights.FlightTargets.BoardCoinCounter = null;
        RewardFlights.FlightTargets.ClearBoosterButtons();
        GrantRewards(RewardEntry.CreateForCurrency(CoinCurrencyId, GrantedCoins), RewardEntry.CreateForBooster(1, 1)).FlyToCounters();
        // No frame has run since the grant, so the coins must be counted within the call itself.
        Assert.Equal(GrantedCoins, CurrencyCounters.DisplayedCoins);
        WaitUntilRewardsHaveLanded();
        // Only the registration as a target was cleared. The button is still on the board and must
        // show the new count.
        var booster = Node.Root.GetComponentsInChildren<BoosterButton>().Single(button => button.ID == 1);
        Assert.Equal($"{booster.BoosterEntity!.BoosterCount}", booster.BoosterCountText.Text);
        Assert.True(Game.AcceptsInput);
    }

    [Fact]
    public void AGrantWithoutRewardsDoesNotBlockTheInput()
    {
        // With an empty list, no reward ever lands whose landing could end an input block.
        GrantRewards().FlyToCounters();
        Game.RunFor(0.5f);
        Assert.True(Game.AcceptsInput);
    }

    [Fact]
    public void RewardsOnTheBoardStartInViewAndAreCountedWhenTheyLand()
    {
        const int Granted = 5;
        var (coins, gems, energy) = (User.Coin, User.Gem, User.Energy);
        GrantRewards(
                RewardEntry.CreateForCurrency(CoinCurrencyId, Granted),
                RewardEntry.CreateForCurrency(GemCurrencyId, Granted),
                RewardEntry.CreateForCurrency(EnergyCurrencyId, Granted),
                RewardEntry.CreateForCurrency(ExperienceCurrencyId, 1)
            )
            .FlyToCounters();
        AssertDisplayed(coins, gems, energy);

        Game.RunFor(1);
        Assert.All(Node.Root.GetComponentsInChildren<FlyingObject>(), flyingObject =>
            Assert.True(Camera.CurrentVisibleArea.Contains(flyingObject.Node.WorldPosition))
        );

        WaitUntilRewardsHaveLanded();
        AssertDisplayed(coins + Granted, gems + Granted, energy + Granted);
        // This also checks the experience.
        AssertCurrencyCountersMatchSave();

        void AssertDisplayed(int expectedCoins, int expectedGems, int expectedEnergy)
        {
            Assert.Equal(expectedCoins, CurrencyCounters.DisplayedCoins);
            Assert.Equal(expectedGems, CurrencyCounters.DisplayedGems);
            Assert.Equal(expectedEnergy, CurrencyCounters.DisplayedEnergy);
        }
    }

    [Fact]
    public void AWrongCounterIsCorrectedOnlyAfterTheQueuedRewardsHaveLanded()
    {
        const int QueuedCoins = 20,
            CoinsThatNeverFly = 10;
        // The balance is now 30 and the counter 0. Only 20 of the coins are queued, so 10 are
        // missing even after the flight.
        User.ChangeCoins(QueuedCoins + CoinsThatNeverFly, updatesCounter: false, "test");
        RewardFlights.QueueRewards(RewardEntry.CreateForCurrency(CoinCurrencyId, QueuedCoins));
        const int SecondsUntilCorrection = 3;
        // Runs longer than the three seconds until a correction. The waiting coins must hold it
        // back.
        Game.RunFor(SecondsUntilCorrection + 2);
        Assert.Equal(0, CurrencyCounters.DisplayedCoins);

        RewardFlights.FlyQueuedRewards();
        WaitUntilRewardsHaveLanded();
        Assert.Equal(QueuedCoins, CurrencyCounters.DisplayedCoins);
        Game.RunFor(SecondsUntilCorrection + 0.2f);
        AssertCurrencyCountersMatchSave();
    }

    [Fact]
    public void TheCoinCounterNeverShowsLessThanZeroOrMoreThanThePlayerHas()
    {
        const int Won = 80,
            Spent = 50;
        User.ChangeCoins(Won, updatesCounter: false);
        var updates = new RecordedBusEvents<CurrencyCounterEvents.UpdateCoinCounter>();
        // The player spends coins that are still flying to the counter.
        User.ChangeCoins(-Spent);
        CurrentGame.CurrencyCounters?.ShowCoinChange(Won);
        // The same coins land twice by mistake.
        CurrentGame.CurrencyCounters?.ShowCoinChange(Won);

        // The balance is 80 - 50 = 30. Spending would take the counter from 0 to -50, which is
        // raised to 0. The landing coins would bring it to 80, which is limited to 30, and the
        // second landing changes nothing.
        Assert.Equal([0, Won - Spent, Won - Spent], updates.Select(update => update.CurrentCoins));
    }
}
