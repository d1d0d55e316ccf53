/*
 * Checks the free and paid steps of endless treasure on two levels. The first tests call the
 * calculations directly: the cycle end and parity of a moment, the steps offered after earlier
 * purchases, and what follows the last step. The later ones run a headless game, open or skip the
 * popup, set the saved step index, and shift the clock or restart to cross from one trail to the
 * next. They read the result from the current handler, the user data and the recorded analytics
 * reports. Most helpers that buy a step write the index of the standard trail, so they need a game
 * that is still in that trail.
 */
using Tests.StartupTests;

namespace Tests.EndlessTreasureTests;

/// <summary>Endless treasure is a trail of free and paid steps. The standard trail and the fashion trail alternate.</summary>
public class EndlessTreasureTests
{
    /// <summary>
    /// A step stores its package id as text in ProductId, so tests compare it with "101" and the
    /// like. The order matters too: 103 is the package that is sold again once there is nothing
    /// left to buy.
    /// </summary>
    private const int FirstPackageId = 101,
        SecondPackageId = 102,
        LastPackageId = 103;

    /// <summary>
    /// The store finds the first package by "endless_1", not by its id 101. The unknown id is text
    /// because it is written into the ProductId of a step.
    /// </summary>
    private const string FirstPackageProductId = "endless_1",
        UnknownPackageId = "9999";

    /// <summary>
    /// Small numbers keep the cycle limits easy to check by hand: 1000, 1500, 2000, 2500.
    /// </summary>
    private const long FirstTreasureTrailStartMs = 1000,
        TreasureTrailDurationMs = 500;

    private const int SecondsPerHour = 3600,
        SecondsPerDay = 86_400;

    private const int FreeStepCountAtTreasureTrailStart = 3;

    /// <summary>
    /// Indexes begin at 0, so the free steps are 0, 1 and 2, and the first paid step has index 3,
    /// which equals the number of free steps.
    /// </summary>
    private const int FirstPaidStepIndex = FreeStepCountAtTreasureTrailStart;

    /// <summary>
    /// These are the amounts in the free steps at index 4 and 5, right after the paid step at index
    /// 3. They must match the config that the game runs with.
    /// </summary>
    private const int EnergyOfFirstGiftAfterPurchase = 50,
        EnergyOfSecondGiftAfterPurchase = 20;

    private static readonly int[] PackageIds = [FirstPackageId, SecondPackageId, LastPackageId];

    /// <summary>
    /// Looked up on each access, so that code after a restart works with the current handler and
    /// not with one kept from before.
    /// </summary>
    private static EndlessTreasureHandler TreasureHandler => EndlessTreasureHandler.Current!;

    private static bool IsFashionTrailActive => TreasureHandler.IsFashionTrail;

    /// <summary>
    /// The last millisecond of a cycle still belongs to it, so callers add 1 or 60 seconds to be
    /// sure they land behind the end. The value depends on the clock: a test that wants to return
    /// to the same moment must store it before it shifts the clock.
    /// </summary>
    private static double SecondsUntilTreasureTrailEnds => (TreasureHandler.TrailEndTimeMs - DateUtils.GetCurrentUnixMilliseconds()) / 1000;

    private static EndlessTreasureConfig BuiltInConfig => Assets.ReadJson<EndlessTreasureConfig>("defaults/default_endless_config.json");

    /// <summary>
    /// A cycle excludes its start and includes its end. With start 1000 and duration 500, the
    /// moment 1500 still ends at 1500, while 1501 ends at 2000. Counting from 0, the standard trail
    /// has cycles 0 and 2 and the fashion trail has cycle 1. The time up to 1000 counts as cycle
    /// -1, which is odd too and ends at the start time.
    /// </summary>
    [Theory]
    [InlineData("before the first cycle", 0, FirstTreasureTrailStartMs, true)]
    [InlineData("last millisecond before the first cycle", FirstTreasureTrailStartMs, FirstTreasureTrailStartMs, true)]
    [InlineData(
        "first millisecond of the first cycle",
        FirstTreasureTrailStartMs + 1,
        FirstTreasureTrailStartMs + TreasureTrailDurationMs,
        false
    )]
    [InlineData(
        "last millisecond of the first cycle",
        FirstTreasureTrailStartMs + TreasureTrailDurationMs,
        FirstTreasureTrailStartMs + TreasureTrailDurationMs,
        false
    )]
    [InlineData(
        "first millisecond of the second cycle",
        FirstTreasureTrailStartMs + TreasureTrailDurationMs + 1,
        FirstTreasureTrailStartMs + 2 * TreasureTrailDurationMs,
        true
    )]
    [InlineData(
        "first millisecond of the third cycle",
        FirstTreasureTrailStartMs + 2 * TreasureTrailDurationMs + 1,
        FirstTreasureTrailStartMs + 3 * TreasureTrailDurationMs,
        false
    )]
    public void TheTwoTreasureTrailsAlternateFromCycleToCycle(string moment, long now, long expectedEnd, bool expectsFashionTrail)
    {
        // The fashion trail is open in all cycles with an odd number.
        var (end, isFashionTrail) = EndlessTreasureHandler.GetTrailEndTimeAndParity(
            now,
            FirstTreasureTrailStartMs,
            TreasureTrailDurationMs
        );
        // The moment is put into the message because the bare numbers of a failed row do not tell
        // which limit was missed.
        Assert.True(expectedEnd == end, $"{moment}: the cycle ends at {end}");
        Assert.True(expectsFashionTrail == isFashionTrail, $"{moment}: the {(isFashionTrail ? "fashion" : "standard")} trail is open");
    }

    /// <summary>Whether the trail is the fashion trail, and the packages bought before it began.</summary>
    public static TheoryData<bool, int[]> TreasureTrailsAndBoughtPackages =>
        new()
        {
            { false, [] },
            { false, [FirstPackageId] },
            { false, [SecondPackageId] },
            { false, [LastPackageId] },
            { true, [] },
            { true, [FirstPackageId] },
            { true, [LastPackageId, SecondPackageId] },
        };

    /// <summary>
    /// Both lists come from the same walk over 40 steps. One keeps the steps calculated at the
    /// beginning, the other calculates them again before each step from the current index and the
    /// grown purchase history. A difference means that a player would see other steps after a
    /// restart.
    /// </summary>
    [Theory]
    [MemberData(nameof(TreasureTrailsAndBoughtPackages))]
    public void RestartsDoNotChangeTheStepsOfATreasureTrail(bool isFashionTrail, int[] boughtPackages) =>
        Assert.Equal(
            GetProductIdsOfNextSteps(isFashionTrail, boughtPackages, restartsBeforeEachStep: false),
            GetProductIdsOfNextSteps(isFashionTrail, boughtPackages, restartsBeforeEachStep: true)
        );

    [Theory]
    [MemberData(nameof(TreasureTrailsAndBoughtPackages))]
    public void ATreasureTrailBeginsWithThreeFreeSteps(bool isFashionTrail, int[] boughtPackages)
    {
        // Earlier purchases may change which package comes first, but not the free start.
        // TakeWhile stops at the first paid step, so a fourth free step fails as well as a missing
        // one.
        var products = GetProductIdsOfNextSteps(isFashionTrail, boughtPackages, restartsBeforeEachStep: false);
        Assert.Equal(
            FreeStepCountAtTreasureTrailStart,
            products.TakeWhile(product => product == EndlessTreasureTrail.FreeStepProductId).Count()
        );
    }

    [Theory]
    [MemberData(nameof(TreasureTrailsAndBoughtPackages))]
    public void ATreasureTrailSellsItsLastPackageAgainAfterAllPackagesAreBought(bool isFashionTrail, int[] boughtPackages)
    {
        // The 40 steps are enough to buy everything and go on. The last paid one among them must
        // sell 103, even for a player who had bought 103 before the trail began.
        var products = GetProductIdsOfNextSteps(isFashionTrail, boughtPackages, restartsBeforeEachStep: false);
        Assert.Equal($"{LastPackageId}", products.Last(product => product != EndlessTreasureTrail.FreeStepProductId));
    }

    /// <summary>Usually the next paid step sells the package that follows the last bought one.</summary>
    [Fact]
    public void APlayerWhoseLastPurchaseIsNotSoldOnTheTreasureTrailGetsTheWholeTrail()
    {
        // The package is known, as it is added to the package ids, but no step of the standard
        // trail sells it.
        const int PackageOfNoStep = 104;
        var layout = EndlessTreasureTrail.CreateStandardTrail(BuiltInConfig);
        // The history ends with 104, so 104 is the last purchase and not 101. If 101 decided
        // instead, the paid steps would go on with 102 and the result would differ from the full
        // list of steps.
        var steps = layout.GetStepsOfferedToPlayer(
            currentStepIndex: 0,
            packageIds: [.. PackageIds, PackageOfNoStep],
            boughtPackageIds: [FirstPackageId, PackageOfNoStep]
        );
        Assert.Equal(layout.Steps, steps);
    }

    /// <summary>
    /// Both rows use the same gem reward of level 2. Only ForceAsItem decides whether it becomes a
    /// collectable or an item.
    /// </summary>
    [Theory]
    [InlineData(false, RewardKind.Collectable)]
    [InlineData(true, RewardKind.Item)]
    public void AStepGivesGemsAsCurrencyOrAsAnItemToMerge(bool forceAsItem, RewardKind kind)
    {
        var gems = new BundledItemReward
        {
            SetId = (int)CollectableType.Gem,
            Level = 2,
            ForceAsItem = forceAsItem,
        };
        Assert.Equal(kind, gems.ToRewardEntry().Kind);
    }

    [Fact]
    public void ATreasureTrailEndsAfterItsLastStepIfItWouldRepeatOnlyFreeSteps()
    {
        var (paid, free) = (new RewardBundleData { ProductId = "endless_1" }, new RewardBundleData { ProductId = "FREE" });
        // With blocks of three, the last block holds indexes 1 to 3, which are all free. Repeating
        // it would never ask for a payment, so the trail ends. Repeating the whole trail includes
        // the paid step at index 0, so it goes on.
        var layout = new EndlessTreasureTrail([paid, free, free, free], StepsPerBlock: 3);
        Assert.True(layout.EndsAfterLastStep(repeatsWholeTrail: false), "Only the last three steps repeat");
        Assert.False(layout.EndsAfterLastStep(repeatsWholeTrail: true), "All steps repeat");
    }

    [Fact]
    public void ATreasureTrailRepeatsItsLastBlockAfterItsLastStep()
    {
        // Step ids begin at 1 while indexes begin at 0. The last block of 12 steps begins with id
        // 12 - 3 + 1 = 10, so indexes 12 and 13 must give the ids 10 and 11.
        const int StepsOfStandardTrail = 12,
            StepsPerBlock = 3,
            FirstStepOfLastBlock = StepsOfStandardTrail - StepsPerBlock + 1;
        Assert.Equal([FirstStepOfLastBlock, FirstStepOfLastBlock + 1], GetStepIdsAfterEndOfTreasureTrail(startsOver: false));
    }

    [Fact]
    public void ATreasureTrailThatStartsOverContinuesWithItsFirstStepAfterItsLastStep()
    {
        // Index 12, the first one behind the end, gives id 1 again and index 13 gives id 2.
        const int FirstStep = 1;
        Assert.Equal([FirstStep, FirstStep + 1], GetStepIdsAfterEndOfTreasureTrail(startsOver: true));
    }

    /// <summary>If all steps of a short trail are free, repeating them would give endless gifts.</summary>
    [Theory]
    [InlineData(FreeStepCountAtTreasureTrailStart - 1)]
    [InlineData(FreeStepCountAtTreasureTrailStart)]
    public void ATreasureTrailWithoutAPaidStepEnds(int stepCount)
    {
        // The rows cut the trail to two and to three steps, so one case is shorter than a block
        // and the other exactly fills it.
        var trail = CreateShortTreasureTrail(stepCount);
        // The rule and the walk are checked separately: this asks whether the trail ends, and the
        // next line advances step by step to see that it really does.
        Assert.True(trail.EndsAfterLastStep(repeatsWholeTrail: false));
        Assert.True(DoesTreasureTrailEnd(trail));
    }

    [Fact]
    public void ATreasureTrailWithAPaidStepDoesNotEnd()
    {
        const int StepsOfFirstBlock = 3;
        // Three free steps plus the first block make six. The paid step has index 3, so the last
        // block contains it and can be repeated.
        var trail = CreateShortTreasureTrail(FreeStepCountAtTreasureTrailStart + StepsOfFirstBlock);
        Assert.False(trail.EndsAfterLastStep(repeatsWholeTrail: false));
        Assert.False(DoesTreasureTrailEnd(trail));
    }

    [Fact]
    public void FreeAndPaidStepsAreTakenInOrderAndStayTakenAfterARestart()
    {
        // The three free steps and the first paid one make four, which is also the index of the
        // step that is open afterwards.
        const int TakenSteps = FreeStepCountAtTreasureTrailStart + 1;
        using var game = StartGameWithNewTreasureTrail();
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        // Both recorders must exist before the first tap, or the claims and cards of the first
        // step would be missing.
        var claims = new RecordedBusEvents<AnalyticsEvents.EndlessTreasureStepClaimed>();
        var takenCards = RecordTakenCardsAndAssertThatTheyStayTaken();
        for (int gift = 1; gift <= FreeStepCountAtTreasureTrailStart; gift++)
        {
            TapButtonOfCurrentTreasureTrailStep(game);
            Assert.Equal(gift, TreasureHandler.CurrentStepIndex);
        }
        Assert.Equal($"{FirstPackageId}", TreasureHandler.GetUpcomingStep(stepsAhead: 0)!.ProductId);
        BuyOpenStep();
        Assert.Equal(TakenSteps, TreasureHandler.CurrentStepIndex);
        Assert.Equal(TakenSteps, takenCards.Count);
        // The reported step index counts from 1, unlike CurrentStepIndex. The paid step at index 3
        // is therefore reported as 4 with the flag 0.
        const int Free = 1,
            Paid = 0;
        Assert.Equal([(1, Free), (2, Free), (3, Free), (4, Paid)], claims.Select(claim => (claim.StepIndex, claim.OneIfStepWasFree)));

        game.PressKey(Key.Escape);
        game.RunFor(5);
        Assert.Equal(game.User.Gem, int.Parse(TopBarController.CurrentTopBar!.GemText.Text));
        // One hour later the same trail must still be open, so the index has to come from the
        // saved progress.
        game.Restart(secondsLater: SecondsPerHour);
        Assert.Equal(TakenSteps, TreasureHandler.CurrentStepIndex);

        // Collects each card whose check mark has been visible. Since the callback looks at all
        // collected cards again each time, it also catches a taken card that shows its glow or
        // button for just a moment. The set holds a card once, however often it is seen, so its
        // size is the number of taken cards.
        HashSet<EndlessTreasureStepCard> RecordTakenCardsAndAssertThatTheyStayTaken()
        {
            HashSet<EndlessTreasureStepCard> cards = [];
            game.FrameCompleted = () =>
            {
                cards.UnionWith(
                    Node.Root.GetComponentsInChildren<EndlessTreasureStepCard>(activeOnly: true).Where(card => card.CheckMark.Active)
                );
                Assert.DoesNotContain(cards, card => card.CurrentStepGlow.Active || card.PurchaseButton.Node.Active);
            };
            return cards;
        }

        // Takes the paid step the way a player does: tap, confirm, continue in the purchase popup,
        // and wait until the trail popup accepts input again.
        void BuyOpenStep()
        {
            TapButtonOfCurrentTreasureTrailStep(game);
            game.ConfirmPurchase();
            game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
            game.Tap("PurchaseCompletePopup/ContinueButton");
            game.RunUntil(() => game.PopupName == nameof(EndlessTreasurePopup) && game.AcceptsInput);
            game.RunFor(3);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TapsOnThePlaceOfFreeNeverStartAPurchase(bool isFashionTrail)
    {
        using var game = StartGameWithNewTreasureTrail();
        // The game begins in the standard trail. Restarting a minute behind its end opens the
        // fashion trail.
        if (isFashionTrail)
            game.Restart(secondsLater: SecondsUntilTreasureTrailEnds + 60);
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        Assert.Equal(isFashionTrail, IsFashionTrailActive);
        game.RunUntil(() => game.AcceptsInput);
        game.RunFor(0.5f);
        // The position is read once and reused. Looking the button up before each tap would follow
        // it to its new place, and the test would no longer tap where the free button was.
        var placeOfFree = game.GetScreenPosition("StepCardSlots/PurchaseButton");
        // The loop taps five times: three taps take the free steps, and the last two meet the paid
        // step. They must neither take it nor open the payment store, so the index stays at 3.
        for (int tap = 0; tap <= FreeStepCountAtTreasureTrailStart + 1; tap++)
        {
            game.Tap(placeOfFree);
            game.RunFor(3);
        }
        Assert.Equal(FirstPaidStepIndex, TreasureHandler.CurrentStepIndex);
        Assert.Null(HeadlessEngine.FindVisibleNode("PaymentStoreDialog/TakeButton"));
    }

    /// <summary>A worn mouse button can click twice.</summary>
    [Fact]
    public void TwoClicksWithinAFrameTakeOneStep()
    {
        using var game = StartGameWithNewTreasureTrail();
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        game.RunUntil(() => game.AcceptsInput);
        game.RunFor(0.5f);
        // Both clicks are in the queue before the game runs on, so they are handled together. The
        // second one must not take the step that the first one has opened.
        QueueClick();
        QueueClick();
        game.RunFor(3);
        Assert.Equal(1, TreasureHandler.CurrentStepIndex);

        void QueueClick()
        {
            var button = game.GetScreenPosition("StepCardSlots/PurchaseButton");
            Pointer.QueueAction(PointerAction.Press, button);
            Pointer.QueueAction(PointerAction.Release, button);
        }
    }

    [Fact]
    public void TheFashionTrailHasItsOwnStepsAndItsOwnProgress()
    {
        using var game = StartGameWithNewTreasureTrail();
        // A step is taken in the standard trail first, so that progress shared by both trails
        // would show up as a wrong first step in the fashion trail.
        TakeFirstStepOfOpenTrail();
        game.Restart(secondsLater: SecondsUntilTreasureTrailEnds + 60);
        AssertNextTenStepsAre(BuiltInConfig.FashionOfferDataList!);

        TakeFirstStepOfOpenTrail();
        game.Restart(secondsLater: 60);
        AssertOneStepOfFashionTrailIsTaken();

        // A visit to the next trail and back must not reset the fashion trail, which still has its
        // single taken step.
        SetClockToNextTrailAndBack();
        AssertOneStepOfFashionTrailIsTaken();

        void TakeFirstStepOfOpenTrail()
        {
            Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
            TapButtonOfCurrentTreasureTrailStep(game);
        }

        // GetUpcomingStep counts from the current step, so this comparison with the start of the
        // config list holds only while no step has been taken.
        static void AssertNextTenStepsAre(List<RewardBundleData> expectedSteps)
        {
            var steps = Enumerable.Range(0, 10).Select(index => TreasureHandler.GetUpcomingStep(index)!);
            Assert.Equal(expectedSteps.Take(10).Select(step => (step.Id, step.ProductId)), steps.Select(step => (step.Id, step.ProductId)));
        }

        static void AssertOneStepOfFashionTrailIsTaken()
        {
            Assert.True(IsFashionTrailActive);
            Assert.Equal(1, TreasureHandler.CurrentStepIndex);
        }

        void SetClockToNextTrailAndBack()
        {
            // Stored before the shift, because afterwards the property would measure the end of
            // the other trail and the clock would not return to where it was. The short runs give
            // the game time to notice each change.
            double secondsToNextTrail = SecondsUntilTreasureTrailEnds + 60;
            game.ShiftClock(secondsToNextTrail);
            game.RunFor(0.5f);
            game.ShiftClock(-secondsToNextTrail);
            game.RunFor(0.5f);
        }
    }

    /// <summary>Gifts are the free steps after a paid step.</summary>
    [Fact]
    public void UnclaimedGiftsOfOneTreasureTrailAreFollowedByTheFirstStepOfTheOtherTrail()
    {
        // The fashion trail has blocks of six steps, one paid and five free, so a purchase brings
        // five gifts. A shift by three days is enough to get from one trail into the other.
        const int GiftsOfBoughtStep = 5,
            DaysBetweenTrails = 3;
        using var game = StartGameWithNewTreasureTrail();
        game.GoHomeAndCloseAllPopups();
        // From the standard trail into the fashion trail, a minute behind its beginning. Three
        // days back from there is the standard trail again.
        ShiftClock(SecondsUntilTreasureTrailEnds + 60);
        BuyFirstPaidStepOfFashionTrail();
        ShiftClockToStandardTrail();
        ShiftClockToFashionTrail();
        ShiftClockToStandardTrail();
        Assert.False(IsFashionTrailActive);
        // The fashion trail was left twice since the purchase. The count must still be 5 and not
        // 10, so leaving it again must not add the same gifts once more.
        Assert.Equal(GiftsOfBoughtStep, game.User.EndlessTreasureGifts!.Count);
        // The gifts have negative indexes. The trail itself begins at index 0.
        Assert.Equal(-GiftsOfBoughtStep, TreasureHandler.CurrentStepIndex);

        void BuyFirstPaidStepOfFashionTrail()
        {
            // Writing the index skips the three free steps. It must happen before the purchase,
            // which belongs to the step that is open when it starts.
            game.User.EndlessTreasureFashionIndex = FirstPaidStepIndex;
            StartPurchaseOfFirstPackage();
            game.ConfirmPurchase();
            game.CloseAllPopups();
        }

        void ShiftClockToStandardTrail() => ShiftClock(-DaysBetweenTrails * SecondsPerDay);

        void ShiftClockToFashionTrail() => ShiftClock(DaysBetweenTrails * SecondsPerDay);

        void ShiftClock(double seconds)
        {
            game.ShiftClock(seconds);
            game.RunFor(0.5f);
        }
    }

    [Fact]
    public void AStepThatWasPaidForBeforeACrashIsCompletedWhenTheTreasureTrailOpensAgain()
    {
        using var game = StartGameWithNewTreasureTrail();
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        TakeFreeSteps();
        TapButtonOfCurrentTreasureTrailStep(game);
        game.ConfirmPurchase();
        // Long enough to confirm the payment but not to finish the step, so the crash leaves a
        // paid step that has to be completed after the start.
        game.RunFor(0.1f);
        game.SimulateCrash();
        game.Start();
        ClosePurchasePopupAndGoHome();
        game.RunUntil(() => game.PopupName == nameof(EndlessTreasurePopup));
        Assert.Equal(FirstPaidStepIndex + 1, TreasureHandler.CurrentStepIndex);
        // The popup still shows the card of the paid step for a moment.
        Assert.Equal(FirstPackageId, GetFirstCard().Package?.ID);
        // Now the first slot shows the step after the paid one. That is a gift, and a free step
        // has no package.
        game.RunFor(3);
        Assert.Null(GetFirstCard().Package);

        void TakeFreeSteps()
        {
            for (int step = 1; step <= FreeStepCountAtTreasureTrailStart; step++)
                TapButtonOfCurrentTreasureTrailStep(game);
        }

        // After the purchase popup the game may be on the board. The trail popup is awaited on the
        // home screen, so the helper goes there only if needed.
        void ClosePurchasePopupAndGoHome()
        {
            game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
            game.Tap("PurchaseCompletePopup/ContinueButton");
            game.RunFor(5);
            if (game.ScreenName == "board")
                game.Tap("HomeButton");
        }

        static EndlessTreasureStepCard GetFirstCard() =>
            PopupManager.FindActivePopup<EndlessTreasurePopup>()!.StepCardSlots[0].GetComponentInChildren<EndlessTreasureStepCard>()!;
    }

    [Fact]
    public void ATapInThePopupOfATreasureTrailThatHasEndedGivesNothing()
    {
        using var game = StartGameWithNewTreasureTrail();
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        TapButtonOfCurrentTreasureTrailStep(game);
        // Read after the first gift was taken, so that its coins and energy are not counted as a
        // result of the later tap.
        var (coins, energy) = (game.User.Coin, game.User.Energy);
        // The tap follows the clock change directly, while the popup of the ended trail is still
        // there to be tapped.
        game.ShiftClock(SecondsUntilTreasureTrailEnds + 1);
        game.Tap("StepCardSlots/PurchaseButton");
        game.RunFor(3);
        Assert.False(PopupManager.IsPopupActive<EndlessTreasurePopup>());
        // The next trail is open now, and index 0 shows that the tap did not take its first step
        // either.
        Assert.Equal(0, TreasureHandler.CurrentStepIndex);
        Assert.Equal(coins, game.User.Coin);
        Assert.Equal(energy, game.User.Energy);
    }

    /// <param name="openStepAtEndOfTrail">
    /// The paid step, or a later one that the player has reached while the payment store was open.
    /// </param>
    [Theory]
    [InlineData(FirstPaidStepIndex)]
    [InlineData(FirstPaidStepIndex + 3)]
    public void APurchaseGivesTheGiftsOfItsStepEvenIfTheTreasureTrailEndsBeforeThePaymentIsConfirmed(int openStepAtEndOfTrail)
    {
        using var game = StartGameWithUnconfirmedPurchase();
        game.User.EndlessTreasureIndex = openStepAtEndOfTrail;
        // According to the new start time, the fashion trail was open at the time of the purchase. The player must not get its gifts.
        EndlessTreasureFeature.RemoteConfig.Value.StartTimeMs -= EndlessTreasureFeature.RemoteConfig.Value.DurationMs;
        // An earlier start by one duration swaps the trails but keeps the cycle ends. With
        // duration 500, moment 1200 is in cycle 0 (standard) for start 1000, but in cycle 1
        // (fashion) for start 500, and both end at 1500. The cycle after that is then a standard
        // one, which is why the standard index is expected to go back to 0.
        game.ShiftClock(SecondsUntilTreasureTrailEnds + 1);
        game.RunFor(1);
        Assert.Equal(0, game.User.EndlessTreasureIndex);
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        // The energy of all gifts is reported as one amount.
        Assert.Equal(
            [$"{EnergyOfFirstGiftAfterPurchase + EnergyOfSecondGiftAfterPurchase}"],
            game.AnalyticsReportJournal!.GetReportsSinceLastCall("energy_get").Select(entry => $"{entry["amount"]}")
        );
    }

    /// <summary>While the payment store is open, the player may reach a later step.</summary>
    [Theory]
    [InlineData(FirstPaidStepIndex, FirstPaidStepIndex + 1)]
    [InlineData(FirstPaidStepIndex + 2, FirstPaidStepIndex + 2)]
    public void APurchaseOpensTheNextStepOnlyIfItsOwnStepIsStillOpen(int openStepAtConfirmation, int openStepAfterwards)
    {
        // The purchase belongs to step 3. If step 3 is still open at confirmation, the index moves
        // to 4. If the player is already at 5, the purchase must leave it there.
        using var game = StartGameWithUnconfirmedPurchase();
        game.RunFor(1);
        Assert.False(IsFashionTrailActive);
        game.User.EndlessTreasureIndex = openStepAtConfirmation;
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(openStepAfterwards, TreasureHandler.CurrentStepIndex);
    }

    [Fact]
    public void APurchaseFromAnEndedTreasureTrailDoesNotAdvanceTheNextTrail()
    {
        using var game = StartGameWithUnconfirmedPurchase();
        game.ShiftClock(SecondsUntilTreasureTrailEnds + 1);
        game.RunFor(1);
        Assert.True(IsFashionTrailActive);
        // The open step of the next trail sells the same package.
        game.User.EndlessTreasureFashionIndex = FirstPaidStepIndex;
        // Package 101 alone does not tell the two trails apart here. The index must stay at 3,
        // because the purchase was made in the standard trail.
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(FirstPaidStepIndex, TreasureHandler.CurrentStepIndex);
    }

    [Fact]
    public void GiftsOfAPaidStepAreGrantedOnceWhenTheTreasureTrailEndsWhileTheGameIsOpen()
    {
        using var game = StartGameWithNewTreasureTrail();
        game.GoHomeAndCloseAllPopups();
        // The first gift is energy too, so the popup shows both gifts as a single reward.
        LeaveOnlyEnergyInSecondGift();
        BuyFirstPaidStep(game);
        // Stored before the shift, since the same distance is needed later to go back to the
        // purchase and forward again.
        var secondsUntilNextTrail = SecondsUntilTreasureTrailEnds + 1;
        game.ShiftClock(secondsUntilNextTrail);
        ReceiveRemainingGifts(game);
        SetClockBackToPurchaseAndForward(game, secondsUntilNextTrail);
        AssertEachGiftWasGrantedOnce(game);

        // The index counts from the current step, which is still 0 here, so it finds the gift at
        // index 5. After the purchase has set the index to 3, the same call would look at index 8.
        static void LeaveOnlyEnergyInSecondGift() =>
            TreasureHandler.GetUpcomingStep(FirstPaidStepIndex + 2)!.Items.RemoveAll(item => item.SetId != (int)CollectableType.Energy);
    }

    [Fact]
    public void GiftsOfAPaidStepAreGrantedOnceWhenTheTreasureTrailEndsWhileTheGameIsClosed()
    {
        using var game = StartGameWithNewTreasureTrail();
        game.GoHomeAndCloseAllPopups();
        BuyFirstPaidStep(game);
        var secondsUntilNextTrail = SecondsUntilTreasureTrailEnds + 1;
        // Here the trail ends between two sessions, so the remaining gifts must be offered after
        // the start and not during play.
        game.Restart(secondsLater: secondsUntilNextTrail);
        ReceiveRemainingGifts(game);
        SetClockBackToPurchaseAndForward(game, secondsUntilNextTrail);
        AssertEachGiftWasGrantedOnce(game);
    }

    [Fact]
    public void AGiftThatCannotBeGrantedDoesNotHoldBackTheOthersWhenTheTreasureTrailEnds()
    {
        using var game = StartGameWithNewTreasureTrail();
        game.GoHomeAndCloseAllPopups();
        BuyFirstPaidStep(game);
        // The null item makes the first gift fail with this exception. It is declared beforehand
        // because the test wants the error.
        game.ExpectedErrorText = nameof(NullReferenceException);
        game.User.EndlessTreasureGifts![0].Items = [null!];
        int energyBefore = game.User.Energy;

        TreasureHandler.ClaimRemainingRewards();
        // Only the 20 energy of the second gift arrive, not 70. The failed gift leaves the list as
        // well, so it is not tried again.
        Assert.Equal(energyBefore + EnergyOfSecondGiftAfterPurchase, game.User.Energy);
        Assert.Empty(game.User.EndlessTreasureGifts);
    }

    [Fact]
    public void AStepWhosePackageIsUnknownCannotBeTaken()
    {
        using var game = StartGameWithNewTreasureTrail();
        // The free steps get the unknown id as well, so even the first step is no longer free.
        // This has to happen before the popup is built from the steps.
        ReplaceAllPackagesByUnknownOnes();
        game.GoHomeAndCloseAllPopups();
        // Opened by hand, because the popup opens automatically only when the current step is
        // free.
        PopupManager.Open<EndlessTreasurePopup>(popup => popup.Initialize(), TreasureHandler.PopupViewName);
        game.RunFor(1);
        var reactions = GameReactionRecorder.PerformActionAndGetReactions(game, () => TapButtonOfCurrentTreasureTrailStep(game));
        Assert.Contains($"“{LocalizedTexts.Get("key_notready")}”", reactions);
        Assert.Equal(0, TreasureHandler.CurrentStepIndex);

        static void ReplaceAllPackagesByUnknownOnes()
        {
            var config = EndlessTreasureFeature.RemoteConfig.Value;
            foreach (var step in config.EndlessOfferDataList!.Concat(config.FashionOfferDataList!))
                step.ProductId = UnknownPackageId;
        }
    }

    [Fact]
    public void ASavedTreasureTrailWithAPackageThatIsNoLongerSoldIsReplacedByTheTrailOfTheConfig()
    {
        // The changed list is stored as the player's saved trail. Its step 3 sells 9999, so
        // getting 101 at that index proves that the steps were taken from the config instead.
        var savedSteps = BuiltInConfig.EndlessOfferDataList!;
        savedSteps[FirstPaidStepIndex].ProductId = UnknownPackageId;
        using var game = StartGameWithSavedTreasureTrail(savedSteps, openStepIndex: FirstPaidStepIndex);
        Assert.Equal($"{FirstPackageId}", TreasureHandler.GetUpcomingStep(stepsAhead: 0)?.ProductId);
        Assert.True(TreasureHandler.IsActive);
    }

    [Fact]
    public void ASavedTreasureTrailWithoutPaidStepsEndsAfterItsLastGift()
    {
        // The open index equals the number of steps, so each gift has been taken. With no paid
        // step to repeat there is no upcoming step, and the trail is not active.
        var freeSteps = BuiltInConfig.EndlessOfferDataList![..FreeStepCountAtTreasureTrailStart];
        using var game = StartGameWithSavedTreasureTrail(freeSteps, openStepIndex: freeSteps.Count);
        Assert.Null(TreasureHandler.GetUpcomingStep(stepsAhead: 0));
        Assert.False(TreasureHandler.IsActive);
    }

    [Fact]
    public void ATreasureTrailWithoutPaidStepsClosesAfterItsLastGiftUntilTheNextTrailBegins()
    {
        using var game = StartGameWithNewTreasureTrail();
        var config = EndlessTreasureFeature.RemoteConfig.Value;
        config.EndlessOfferDataList = config.EndlessOfferDataList![..FreeStepCountAtTreasureTrailStart];
        TreasureHandler.StartNewTrailIfDue();
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        for (int gift = 1; gift <= FreeStepCountAtTreasureTrailStart; gift++)
            TapButtonOfCurrentTreasureTrailStep(game);
        game.RunFor(3);
        Assert.False(PopupManager.IsPopupActive<EndlessTreasurePopup>());
        Assert.False(TreasureHandler.IsActive);

        // The shift must reach beyond the end of the current trail, or the handler would stay
        // inactive.
        const int DaysUntilNextTrailHasBegun = 4;
        game.ShiftClock(DaysUntilNextTrailHasBegun * SecondsPerDay);
        game.RunFor(1);
        Assert.True(TreasureHandler.IsActive);
    }

    [Fact]
    public void SettingALaterStartTimeDelaysOnlyTheNextTreasureTrail()
    {
        using var game = StartGameWithNewTreasureTrail();
        const int OneMinuteMs = 60_000;
        // One second behind the current end lies inside the break, because the new start time is a
        // full minute behind it. The running trail must stay active until then.
        double secondsUntilBreakBetweenTrails = SecondsUntilTreasureTrailEnds + 1;
        EndlessTreasureFeature.RemoteConfig.Value.StartTimeMs = TreasureHandler.TrailEndTimeMs + OneMinuteMs;
        Assert.True(TreasureHandler.IsActive);
        game.ShiftClock(secondsUntilBreakBetweenTrails);
        game.RunFor(1);
        Assert.False(TreasureHandler.IsActive);
    }

    [Fact]
    public void EachTreasureTrailOpensAutomaticallyOnce()
    {
        using var game = StartGameWithNewTreasureTrail();
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        // Still the same trail, which has already been shown, so the popup must stay closed.
        game.Restart(secondsLater: SecondsPerHour);
        Assert.False(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());

        game.Restart(secondsLater: SecondsUntilTreasureTrailEnds + 60);
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        game.Restart(secondsLater: SecondsPerDay);
        // The popup opens automatically only if the current step is free and the popup was not shown yet.
        Assert.True(TreasureHandler.IsCurrentStepFree());
        Assert.False(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
    }

    [Fact]
    public void APlayerWhoHasSeenEndlessTreasureKeepsItWhenItsStartLevelIsRaised()
    {
        using var game = StartGameWithNewTreasureTrail();
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        // This has the same effect as a higher start level in the config.
        game.User.Level = EndlessTreasureFeature.RemoteConfig.Value.StartLevel - 1;
        // The level is now one below the start level, yet the running trail stays active. The
        // restart then shows that the next trail opens as well.
        Assert.True(TreasureHandler.IsActive);
        game.Restart(secondsLater: SecondsUntilTreasureTrailEnds + 60);
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
    }

    [Fact]
    public void BoughtUnlimitedEnergyIsPausedUntilItHasFlownToTheCounter()
    {
        using var game = StartGameWithNewTreasureTrail();
        // The bonus is added to the step before its purchase. The step index is set next, so that
        // the purchase finds step 3 open.
        TreasureHandler.FindStepOfPackage(FirstPackageId)!.UnlimitedEnergy = new() { Level = 1 };
        game.User.EndlessTreasureIndex = FirstPaidStepIndex;
        StartPurchaseOfFirstPackage();
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
        game.RunFor(1);
        // The bonus already counts as active while the popup is open, but it is paused so that the
        // player loses no time before the energy arrives.
        Assert.True(game.User.UnlimitedEnergyEntity.Active);
        Assert.True(game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
        // The energy flies to the counter when the popup closes.
        game.PressKey(Key.Escape);
        game.RunFor(6);
        Assert.False(game.GameRoot.EnergyRefill.IsUnlimitedEnergyPaused);
    }

    /// <summary>Returns the package ids of the next 40 steps. A restart calculates the steps again.</summary>
    private static List<string> GetProductIdsOfNextSteps(bool isFashionTrail, int[] boughtPackages, bool restartsBeforeEachStep)
    {
        // This package is in no step and not in PackageIds. It keeps the history from being empty,
        // so rows without bought packages stand for a player who has bought something else.
        const int UnrelatedPackage = 7;
        // Fashion blocks have six steps and standard blocks three. The block size decides which
        // steps repeat behind the end.
        var layout = isFashionTrail
            ? new EndlessTreasureTrail(BuiltInConfig.FashionOfferDataList!, StepsPerBlock: 6)
            : new EndlessTreasureTrail(BuiltInConfig.EndlessOfferDataList!, StepsPerBlock: 3);
        List<int> history = [UnrelatedPackage, .. boughtPackages];
        int index = 0;
        var trail = layout.GetStepsOfferedToPlayer(index, PackageIds, history);
        List<string> products = [];
        while (products.Count < 40)
        {
            if (restartsBeforeEachStep)
                trail = layout.GetStepsOfferedToPlayer(index, PackageIds, history);
            string product = layout.GetStepAt(trail, index, repeatsWholeTrail: false).ProductId;
            products.Add(product);
            // The purchase enters the history before the next index is calculated, since that
            // calculation depends on what has been bought. For a paid step, ProductId is the
            // package id as text and can be parsed.
            if (product != EndlessTreasureTrail.FreeStepProductId)
                history.Add(int.Parse(product));
            index = layout.GetNextStepIndex(index, PackageIds, history, repeatsWholeTrail: false);
        }
        return products;
    }

    private static IEnumerable<int> GetStepIdsAfterEndOfTreasureTrail(bool startsOver)
    {
        var layout = EndlessTreasureTrail.CreateStandardTrail(BuiltInConfig);
        // Reads the two indexes just behind the last step, 12 and 13 for the standard trail.
        // GetStepAt maps them back to a step of the last block or to the beginning.
        return Enumerable.Range(layout.Steps.Count, 2).Select(index => layout.GetStepAt(layout.Steps, index, startsOver).Id);
    }

    /// <summary>
    /// Keeps the first steps of the built-in list. The count must not be larger than that list, or
    /// the range throws.
    /// </summary>
    private static EndlessTreasureTrail CreateShortTreasureTrail(int stepCount) =>
        EndlessTreasureTrail.CreateStandardTrail(new() { EndlessOfferDataList = BuiltInConfig.EndlessOfferDataList![..stepCount] });

    /// <summary>
    /// Makes twice as many moves as the trail has steps, which is enough to pass its end. A trail
    /// with six steps that repeats must still have an index below 6 after twelve moves, while an
    /// ended one stays at or behind its count. The history holds 103, so nothing is left to buy.
    /// </summary>
    private static bool DoesTreasureTrailEnd(EndlessTreasureTrail trail)
    {
        int index = 0;
        for (int step = 0; step < 2 * trail.Steps.Count; step++)
            index = trail.GetNextStepIndex(index, PackageIds, [LastPackageId], repeatsWholeTrail: false);
        return index >= trail.Steps.Count;
    }

    /// <summary>
    /// The returned game begins in the standard trail with no step taken. The journal and the
    /// feature are switched on before the start, so that they cover it. The caller owns the game
    /// and must dispose it.
    /// </summary>
    private static HeadlessGame StartGameWithNewTreasureTrail()
    {
        var game = new HeadlessGame(isDeveloper: true);
        game.StartAnalyticsReportJournal();
        HeadlessGame.EnableGameFeatures("EndlessTreasure");
        game.StartAtLevel(12);
        return game;
    }

    private static HeadlessGame StartGameWithSavedTreasureTrail(List<RewardBundleData> steps, int openStepIndex)
    {
        var game = StartGameWithNewTreasureTrail();
        game.GoHomeAndCloseAllPopups();
        (game.User.EndlessTreasureIndex, game.User.EndlessTreasureSteps) = (openStepIndex, steps);
        // The restart loads the saved data, so the index and steps set above must be saved first.
        game.User.SavePlayerData();
        game.Restart();
        return game;
    }

    /// <summary>
    /// Starts the payment without the trail popup. It stays open until a test calls
    /// ConfirmPurchase, which lets tests change the clock or the index in between.
    /// </summary>
    private static void StartPurchaseOfFirstPackage() =>
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId(FirstPackageProductId)!);

    /// <summary>Starts the game for a player who has not confirmed the purchase of the first paid step yet.</summary>
    private static HeadlessGame StartGameWithUnconfirmedPurchase()
    {
        var game = StartGameWithNewTreasureTrail();
        game.GoHomeAndCloseAllPopups();
        // Set before the purchase starts, so that the purchase belongs to the first paid step.
        game.User.EndlessTreasureIndex = FirstPaidStepIndex;
        StartPurchaseOfFirstPackage();
        game.RunFor(1);
        return game;
    }

    /// <summary>
    /// The same popup can present other rewards, so its title is compared too. A missing title
    /// gives no match.
    /// </summary>
    private static bool IsPopupWithRemainingGiftsOpen(HeadlessGame game) =>
        game.PopupName == nameof(RewardPresentationPopup)
        && HeadlessEngine.FindVisibleNode("TitleText")?.GetComponent<Label>()!.Text == LocalizedTexts.Get("key_offer_gifts_arrive");

    private static void BuyFirstPaidStep(HeadlessGame game)
    {
        // The next line writes the index of the standard trail, which would not move the open step
        // if the fashion trail were active.
        Assert.False(IsFashionTrailActive);
        game.User.EndlessTreasureIndex = FirstPaidStepIndex;
        StartPurchaseOfFirstPackage();
        game.ConfirmPurchase();
        game.CloseAllPopups();
    }

    private static void ReceiveRemainingGifts(HeadlessGame game)
    {
        // Fails if no popup with the remaining gifts turns up. Closing it is how the player
        // receives them.
        Assert.True(game.ClosePopupsUntil(() => IsPopupWithRemainingGiftsOpen(game)));
        game.CloseAllPopups();
    }

    private static void SetClockBackToPurchaseAndForward(HeadlessGame game, double secondsSincePurchase)
    {
        // Goes back to the time of the purchase and forward again, so the trail ends a second
        // time. Gifts that are not marked as received would be granted again here.
        game.Restart(secondsLater: -secondsSincePurchase);
        game.Restart(secondsLater: secondsSincePurchase);
        game.GoHomeAndCloseAllPopups();
    }

    /// <summary>
    /// The whole list is compared in order, so a gift that is missing, merged or granted twice
    /// fails, for example 50, 20, 50, 20. The trigger leaves out energy from other sources.
    /// </summary>
    private static void AssertEachGiftWasGrantedOnce(HeadlessGame game) =>
        Assert.Equal(
            [$"{EnergyOfFirstGiftAfterPurchase}", $"{EnergyOfSecondGiftAfterPurchase}"],
            game.AnalyticsReportJournal!.GetReportsSinceLastCall("energy_get")
                .Where(entry => $"{entry["trigger"]}" == "endless_treasure")
                .Select(entry => $"{entry["amount"]}")
        );

    /// <summary>
    /// Needs the trail popup to be open. A free step is taken when this returns, while a paid step
    /// has only started its purchase, which the caller must confirm. The pauses let the cards come
    /// to rest before and after the tap.
    /// </summary>
    private static void TapButtonOfCurrentTreasureTrailStep(HeadlessGame game)
    {
        game.RunUntil(() => game.AcceptsInput);
        game.RunFor(0.5f);
        game.Tap("StepCardSlots/PurchaseButton");
        game.RunFor(3);
    }
}
