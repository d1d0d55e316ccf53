namespace Tests.EndlessTreasureTests;

/// <summary>Endless treasure is a trail of steps. Free steps give a gift, the others are bought. Two trails with other steps take turns.</summary>
public class EndlessTreasureTests
{
    /// <summary>The ids of the packages that the paid steps of a trail sell.</summary>
    private const int FirstPackageId = 101,
        SecondPackageId = 102,
        LastPackageId = 103;

    private const string FirstPackageProductId = "endless_1",
        UnknownPackageId = "9999";

    private const int SecondsPerHour = 3600,
        SecondsPerDay = 86_400;

    /// <summary>Both trails begin with this many free steps; the next step is paid.</summary>
    private const int FreeStepCountAtStart = 3;

    private static readonly int[] PackageIds = [FirstPackageId, SecondPackageId, LastPackageId];

    private static EndlessTreasureHandler CurrentTrail => EndlessTreasureHandler.Current!;

    private static double SecondsUntilTrailEnds => (CurrentTrail.CycleEndMs - DateUtils.GetCurrentUnixMilliseconds()) / 1000;

    private static EndlessTreasureConfig BuiltInConfig => Assets.ReadJson<EndlessTreasureConfig>("defaults/default_endless_config.json");

    [Theory]
    [InlineData(0L, 1000L, true)]
    [InlineData(1000L, 1000L, true)]
    [InlineData(1001L, 1500L, false)]
    [InlineData(1500L, 1500L, false)]
    [InlineData(1501L, 2000L, true)]
    [InlineData(2001L, 2500L, false)]
    public void TwoTrailsAlternateAndEachIncludesItsLastMillisecond(long now, long end, bool isOdd) =>
        Assert.Equal((end, isOdd), EndlessTreasureHandler.GetCycleAt(now, 1000, 500));

    [Theory]
    [InlineData(3)]
    [InlineData(3, FirstPackageId)]
    [InlineData(3, SecondPackageId)]
    [InlineData(3, LastPackageId)]
    [InlineData(6)]
    [InlineData(6, FirstPackageId)]
    [InlineData(6, LastPackageId, SecondPackageId)]
    public void RestartsDoNotChangeTheStepsOfATrail(int repeatedSteps, params int[] bought)
    {
        var layout = new EndlessTreasureLayout(
            repeatedSteps == 3 ? BuiltInConfig.EndlessOfferDataList! : BuiltInConfig.FashionOfferDataList!,
            repeatedSteps
        );
        var steps = WalkTrail(restarts: false);
        Assert.Equal(steps, WalkTrail(restarts: true));
        Assert.Equal(FreeStepCountAtStart, steps.TakeWhile(step => step == EndlessTreasureLayout.FreePackageID).Count());
        Assert.Equal($"{LastPackageId}", steps.Last(step => step != EndlessTreasureLayout.FreePackageID));

        List<string> WalkTrail(bool restarts)
        {
            const int UnrelatedPackage = 7;
            List<int> history = [UnrelatedPackage, .. bought];
            int index = 0;
            var trail = layout.GetStepsForPlayer(index, PackageIds, history);
            List<string> products = [];
            while (products.Count < 40)
            {
                if (restarts)
                    trail = layout.GetStepsForPlayer(index, PackageIds, history);
                string product = layout.GetStepAt(trail, index, startsOver: false).ProductId;
                products.Add(product);
                if (product != EndlessTreasureLayout.FreePackageID)
                    history.Add(int.Parse(product));
                index = layout.GetNextStepIndex(index, PackageIds, history, startsOver: false);
            }

            return products;
        }
    }

    [Fact]
    public void ATrailStartsAtItsFirstStepForAPlayerWhoBoughtAPackageThatItDoesNotSell()
    {
        const int OtherPackage = 104;
        var layout = EndlessTreasureLayout.CreateStandard(BuiltInConfig);
        var steps = layout.GetStepsForPlayer(0, [.. PackageIds, OtherPackage], [FirstPackageId, OtherPackage]);
        Assert.Equal(layout.Steps, steps);
    }

    [Theory]
    [InlineData(false, GameRewardType.Collectable)]
    [InlineData(true, GameRewardType.Item)]
    public void AStepGivesGemsAsCurrencyOrAsAnItemToMerge(bool forceAsItem, GameRewardType kind)
    {
        var gems = new EndlessTreasureItem
        {
            SetId = (int)CollectableType.Gem,
            Level = 2,
            ForceAsItem = forceAsItem,
        };
        Assert.Equal(kind, gems.ToRewardEntry().Kind);
    }

    [Fact]
    public void ATrailIsFreeForeverIfAllStepsThatItRepeatsAreFree()
    {
        var (paid, free) = (new EndlessTreasureOfferData { ProductId = "endless_1" }, new EndlessTreasureOfferData { ProductId = "FREE" });
        var layout = new EndlessTreasureLayout([paid, free, free, free], StepsPerBlock: 3);
        Assert.True(layout.AreRepeatedStepsFree(startsOver: false), "Only the last three steps repeat");
        Assert.False(layout.AreRepeatedStepsFree(startsOver: true), "All steps repeat");
    }

    [Theory]
    [InlineData(false, 10, 11)]
    [InlineData(true, 1, 2)]
    public void AfterItsLastStepATrailRepeatsItsLastBlockOrStartsOver(bool startsOver, params int[] nextStepIds)
    {
        var layout = EndlessTreasureLayout.CreateStandard(BuiltInConfig);
        var next = nextStepIds.Select((_, index) => layout.GetStepAt(layout.Steps, layout.Steps.Count + index, startsOver).Id);
        Assert.Equal(nextStepIds, next);
    }

    /// <summary>If such a trail did not end, a config with a shortened list would give endless gifts.</summary>
    [Theory]
    [InlineData(2, true)]
    [InlineData(3, true)]
    [InlineData(6, false)]
    public void ATrailWithoutAPaidStepEnds(int stepCount, bool ends)
    {
        var layout = EndlessTreasureLayout.CreateStandard(
            new() { EndlessOfferDataList = BuiltInConfig.EndlessOfferDataList![..stepCount] }
        );
        int index = 0;
        for (int step = 0; step < 2 * stepCount; step++)
            index = layout.GetNextStepIndex(index, PackageIds, [LastPackageId], startsOver: false);
        Assert.Equal(ends, layout.AreRepeatedStepsFree(startsOver: false));
        Assert.Equal(ends, index >= layout.Steps.Count);
    }

    [Fact]
    public void FreeAndPaidStepsAreTakenInOrderAndStayTakenAfterARestart()
    {
        using var game = StartGameWithNewTrail();
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        var claims = new RecordedEvents<ReportEvents.EndlessOfferClaimed>();
        HashSet<EndlessTreasureStepCard> takenCards = [];
        game.FrameCompleted = () =>
        {
            takenCards.UnionWith(
                Node.Root.GetComponentsInChildren<EndlessTreasureStepCard>(activeOnly: true).Where(card => card.CheckMark.Active)
            );
            Assert.DoesNotContain(takenCards, card => card.OpenStepGlow.Active || card.PurchaseButton.Node.Active);
        };

        for (int gift = 1; gift <= FreeStepCountAtStart; gift++)
        {
            TakeStep(game);
            Assert.Equal(gift, CurrentTrail.OpenStepIndex);
        }

        var paid = CurrentTrail.GetStepAhead(0)!;
        Assert.Equal($"{FirstPackageId}", paid.ProductId);
        TakeStep(game);
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
        game.Tap("PurchaseCompletePopup/ContinueButton");
        game.RunUntil(() => game.PopupName == nameof(EndlessTreasurePopup) && game.AcceptsInput);
        game.RunFor(3);
        const int TakenSteps = FreeStepCountAtStart + 1;
        Assert.Equal(TakenSteps, CurrentTrail.OpenStepIndex);
        Assert.Equal(TakenSteps, takenCards.Count);
        Assert.Equal([(1, 1), (2, 1), (3, 1), (4, 0)], claims.Select(claim => (claim.OfferID, claim.FreeFlag)));
        game.PressKey(Key.Escape);
        game.RunFor(5);
        Assert.Equal(game.User.Gem, int.Parse(TopBarController.CurrentTopBar!.GemText.Text));
        game.Restart(SecondsPerHour);
        Assert.Equal(TakenSteps, CurrentTrail.OpenStepIndex);
    }

    /// <summary>A worn mouse button can click twice, and a slow frame can contain two clicks.</summary>
    [Fact]
    public void TwoClicksWithinAFrameTakeOneStep()
    {
        using var game = StartGameWithNewTrail();
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        game.RunUntil(() => game.AcceptsInput);
        game.RunFor(0.5f);
        var button = game.GetScreenPosition("CardSlots/PurchaseButton");
        foreach (var action in new[] { PointerAction.Press, PointerAction.Release, PointerAction.Press, PointerAction.Release })
            Pointer.QueueAction(action, button);
        game.RunFor(3);
        Assert.Equal(1, CurrentTrail.OpenStepIndex);
    }

    [Fact]
    public void TheSecondTrailHasItsOwnStepsAndKeepsItsProgress()
    {
        using var game = StartGameWithNewTrail();
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        TakeStep(game);
        game.Restart(SecondsUntilTrailEnds + 60);
        Assert.Equal(
            BuiltInConfig.FashionOfferDataList!.Take(10).Select(step => (step.Id, step.ProductId)),
            Enumerable.Range(0, 10).Select(index => CurrentTrail.GetStepAhead(index)!).Select(step => (step.Id, step.ProductId))
        );
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        TakeStep(game);
        game.Restart(60);
        Assert.True(CurrentTrail.IsFashionTrail);
        Assert.Equal(1, CurrentTrail.OpenStepIndex);

        // A clock that is set forward and back does not reset the progress either.
        double toNextTrail = SecondsUntilTrailEnds + 60;
        foreach (var seconds in new[] { toNextTrail, -toNextTrail })
        {
            game.ShiftClock(seconds);
            game.RunFor(0.5f);
        }
        Assert.True(CurrentTrail.IsFashionTrail);
        Assert.Equal(1, CurrentTrail.OpenStepIndex);
    }

    /// <summary>The clock is set back and forth between two trails. Each time, the gifts are put before the open step of the current trail.</summary>
    [Fact]
    public void GiftsOfABoughtStepSkipNoStepOfTheOtherTrail()
    {
        using var game = StartGameWithNewTrail();
        game.GoHomeAndClosePopupsUntil(() => false);
        game.ShiftClock(SecondsUntilTrailEnds + 60);
        game.RunFor(0.5f);
        game.User.EndlessTreasureFashionIndex = FreeStepCountAtStart;
        StartPurchaseOfFirstPackage();
        game.ConfirmPurchase();
        game.ClosePopupsUntil(() => false);
        foreach (var days in new[] { -3, 3, -3 })
        {
            game.ShiftClock(days * SecondsPerDay);
            game.RunFor(0.5f);
        }
        Assert.False(CurrentTrail.IsFashionTrail);
        var gifts = game.User.EndlessTreasureGifts!.Count;
        Assert.Equal(5, gifts);
        Assert.Equal(-gifts, CurrentTrail.OpenStepIndex);
    }

    [Fact]
    public void AStepThatWasPaidForBeforeACrashIsTakenWhenTheTrailOpensAgain()
    {
        using var game = StartGameWithNewTrail();
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        for (int step = 1; step <= FreeStepCountAtStart + 1; step++)
            TakeStep(game);
        game.ConfirmPurchase();
        game.RunFor(0.1f);
        game.SimulateCrash();
        game.Start();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
        game.Tap("PurchaseCompletePopup/ContinueButton");
        game.RunFor(5);
        if (game.ScreenName == "board")
            game.Tap("HomeButton");
        game.RunUntil(() => game.PopupName == nameof(EndlessTreasurePopup));
        Assert.Equal(FreeStepCountAtStart + 1, CurrentTrail.OpenStepIndex);
        Assert.Equal(FirstPackageId, FirstCard().Package?.ID);
        game.RunFor(3);
        Assert.Null(FirstCard().Package);

        static EndlessTreasureStepCard FirstCard() =>
            PopupManager.FindActivePopup<EndlessTreasurePopup>()!.CardSlots[0].GetComponentInChildren<EndlessTreasureStepCard>()!;
    }

    [Fact]
    public void TheTrailClosesWhenItEndsAndTheOpenPopupGivesNothingOfTheNextTrail()
    {
        using var game = StartGameWithNewTrail();
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        TakeStep(game);
        var (coins, energy) = (game.User.Coin, game.User.Energy);
        game.ShiftClock(SecondsUntilTrailEnds + 1);
        game.Tap("CardSlots/PurchaseButton");
        game.RunFor(3);
        Assert.False(PopupManager.IsPopupActive<EndlessTreasurePopup>());
        Assert.Equal((0, coins, energy), (CurrentTrail.OpenStepIndex, game.User.Coin, game.User.Energy));
    }

    /// <param name="stepIndex">The open step when the store confirms: the paid step, or a later one that the player has reached meanwhile.</param>
    [Theory]
    [InlineData(FreeStepCountAtStart)]
    [InlineData(FreeStepCountAtStart + 3)]
    public void APurchaseGivesTheGiftsOfItsStepEvenIfTheTrailEndsWhileTheStoreIsOpen(int stepIndex)
    {
        using var game = StartGameWithNewTrail();
        game.GoHomeAndClosePopupsUntil(() => false);
        game.User.EndlessTreasureIndex = FreeStepCountAtStart;
        StartPurchaseOfFirstPackage();
        game.RunFor(1);
        game.User.EndlessTreasureIndex = stepIndex;
        // With this start time, the other trail would have been open at the time of the purchase.
        EndlessTreasureFeature.Config.Value.StartTimeMs -= EndlessTreasureFeature.Config.Value.DurationMs;
        game.ShiftClock(SecondsUntilTrailEnds + 1);
        game.RunFor(1);
        Assert.Equal(0, game.User.EndlessTreasureIndex);
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        // The paid step opens two gifts of energy.
        Assert.Equal([$"{50 + 20}"], game.Journal!.TakeNewEntries("energy_get").Select(entry => $"{entry["amount"]}"));
    }

    /// <summary>While the store is open, the player may get further in another way, or the next trail may begin.</summary>
    [Theory]
    [InlineData(false, FreeStepCountAtStart, FreeStepCountAtStart + 1)]
    [InlineData(false, FreeStepCountAtStart + 2, FreeStepCountAtStart + 2)]
    [InlineData(true, FreeStepCountAtStart, FreeStepCountAtStart)]
    public void APurchaseOpensTheNextStepOnlyIfItsOwnStepIsStillOpen(bool isNextTrail, int stepBefore, int stepAfter)
    {
        using var game = StartGameWithNewTrail();
        game.GoHomeAndClosePopupsUntil(() => false);
        game.User.EndlessTreasureIndex = FreeStepCountAtStart;
        StartPurchaseOfFirstPackage();
        game.RunFor(1);
        if (isNextTrail)
            game.ShiftClock(SecondsUntilTrailEnds + 1);
        game.RunFor(1);
        Assert.Equal(isNextTrail, CurrentTrail.IsFashionTrail);
        if (isNextTrail)
            game.User.EndlessTreasureFashionIndex = stepBefore;
        else
            game.User.EndlessTreasureIndex = stepBefore;
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup));
        Assert.Equal(stepAfter, CurrentTrail.OpenStepIndex);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void GiftsOfAPaidStepAreGrantedOnceWhenTheTrailEnds(bool isGameClosed)
    {
        using var game = StartGameWithNewTrail();
        game.GoHomeAndClosePopupsUntil(() => false);
        Assert.False(CurrentTrail.IsFashionTrail);
        game.User.EndlessTreasureIndex = FreeStepCountAtStart;
        // In one of the cases, the gifts are of one kind only and are shown as a single reward.
        if (!isGameClosed)
            CurrentTrail.GetStepAhead(2)!.Items.RemoveAll(item => item.SetId != (int)CollectableType.Energy);
        StartPurchaseOfFirstPackage();
        game.ConfirmPurchase();
        game.ClosePopupsUntil(() => false);
        var untilEnd = SecondsUntilTrailEnds + 1;
        if (isGameClosed)
            game.Restart(untilEnd);
        else
            game.ShiftClock(untilEnd);

        Assert.True(game.ClosePopupsUntil(() => ShowsRemainingGifts(game)));
        game.ClosePopupsUntil(() => false);
        game.Restart(-untilEnd);
        game.Restart(untilEnd);
        game.GoHomeAndClosePopupsUntil(() => false);
        Assert.Equal(
            ["50", "20"],
            game.Journal!.TakeNewEntries("energy_get")
                .Where(entry => $"{entry["trigger"]}" == "endless_treasure")
                .Select(entry => $"{entry["amount"]}")
        );
    }

    [Fact]
    public void AStepWithAnUnknownPackageGivesNothingAway()
    {
        using var game = StartGameWithNewTrail();
        foreach (
            var step in EndlessTreasureFeature.Config.Value.EndlessOfferDataList!.Concat(
                EndlessTreasureFeature.Config.Value.FashionOfferDataList!
            )
        )
            step.ProductId = UnknownPackageId;
        game.GoHomeAndClosePopupsUntil(() => false);
        PopupManager.Open<EndlessTreasurePopup>(popup => popup.Initialize(), CurrentTrail.PopupViewName);
        game.RunFor(1);
        Assert.Contains($"“{LocalizedTexts.Get("key_notready")}”", ReactionRecorder.RunAndGetReactions(game, () => TakeStep(game)));
        Assert.Equal(0, CurrentTrail.OpenStepIndex);
    }

    [Fact]
    public void ASavedTrailSkipsAStepWhosePackageIsNoLongerSold()
    {
        var steps = BuiltInConfig.EndlessOfferDataList!;
        steps[FreeStepCountAtStart].ProductId = UnknownPackageId;
        using var game = StartGameWithSavedTrail(steps);
        Assert.Equal($"{FirstPackageId}", CurrentTrail.GetStepAhead(0)?.ProductId);
        Assert.True(CurrentTrail.IsActive);
    }

    [Fact]
    public void ASavedTrailWithoutPaidStepsEndsAfterItsLastGift()
    {
        using var game = StartGameWithSavedTrail(BuiltInConfig.EndlessOfferDataList![..FreeStepCountAtStart]);
        Assert.Null(CurrentTrail.GetStepAhead(0));
        Assert.False(CurrentTrail.IsActive);
    }

    [Fact]
    public void ATrailWithoutPaidStepsClosesAfterItsLastGiftUntilTheNextTrailBegins()
    {
        using var game = StartGameWithNewTrail();
        var config = EndlessTreasureFeature.Config.Value;
        config.EndlessOfferDataList = config.EndlessOfferDataList![..FreeStepCountAtStart];
        CurrentTrail.StartNewCycleIfDue();
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        for (int gift = 1; gift <= FreeStepCountAtStart; gift++)
            TakeStep(game);
        game.RunFor(3);
        Assert.False(PopupManager.IsPopupActive<EndlessTreasurePopup>());
        Assert.False(CurrentTrail.IsActive);

        game.ShiftClock(4 * SecondsPerDay);
        game.RunFor(1);
        Assert.True(CurrentTrail.IsActive);

        // A start time in the future delays the next trail, but does not end the current one.
        double untilEnd = SecondsUntilTrailEnds + 1;
        config.StartTimeMs = CurrentTrail.CycleEndMs + 60_000;
        Assert.True(CurrentTrail.IsActive);
        game.ShiftClock(untilEnd);
        game.RunFor(1);
        Assert.False(CurrentTrail.IsActive);
    }

    [Fact]
    public void EachTrailOpensAutomaticallyOnce()
    {
        using var game = StartGameWithNewTrail();
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        game.Restart(SecondsPerHour);
        Assert.False(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        // A player who has seen the feature keeps it, even if new players need a higher level by now.
        game.User.Level = EndlessTreasureFeature.Config.Value.StartLevel - 1;
        Assert.True(CurrentTrail.IsActive);
        game.Restart(SecondsUntilTrailEnds + 60);
        Assert.True(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
        game.Restart(SecondsPerDay);
        Assert.True(CurrentTrail.IsOpenStepFree());
        Assert.False(game.GoHomeAndClosePopupsUntil<EndlessTreasurePopup>());
    }

    [Fact]
    public void UnlimitedEnergyFromAStepStartsToRunOnlyAfterItHasFlownToTheCounter()
    {
        using var game = StartGameWithNewTrail();
        CurrentTrail.FindStepOfPackage(FirstPackageId)!.UnlimitedEnergy = new() { Level = 1 };
        game.User.EndlessTreasureIndex = game.User.EndlessTreasureFashionIndex = FreeStepCountAtStart;
        StartPurchaseOfFirstPackage();
        game.ConfirmPurchase();
        game.RunUntil(() => game.PopupName == nameof(PurchaseCompletePopup) && game.AcceptsInput);
        game.RunFor(1);
        Assert.True(game.User.UnlimitedEnergyEntity.Active);
        Assert.True(game.Master.IsUnlimitedEnergyPaused);
        game.PressKey(Key.Escape);
        game.RunFor(6);
        Assert.False(game.Master.IsUnlimitedEnergyPaused);
    }

    /// <summary>Starts the game for a player whose trail has just begun.</summary>
    private static HeadlessGame StartGameWithNewTrail()
    {
        var game = new HeadlessGame(isDeveloper: true);
        game.StartReportJournal();
        HeadlessEngine.EnableFeatures("EndlessTreasure");
        game.StartAtLevel(12);
        return game;
    }

    /// <summary>Starts the game for a player who has taken the free steps of a trail that was saved with these steps.</summary>
    private static HeadlessGame StartGameWithSavedTrail(List<EndlessTreasureOfferData> steps)
    {
        var game = StartGameWithNewTrail();
        game.GoHomeAndClosePopupsUntil(() => false);
        (game.User.EndlessTreasureIndex, game.User.EndlessTreasureSteps) = (FreeStepCountAtStart, steps);
        game.User.SaveBoard();
        game.Restart();
        return game;
    }

    private static void StartPurchaseOfFirstPackage() =>
        PurchaseButton.StartPurchase(IAPController.GetPackagesConfig().FindPackageByProductId(FirstPackageProductId)!);

    private static bool ShowsRemainingGifts(HeadlessGame game) =>
        game.PopupName == nameof(RewardsShowPopup)
        && HeadlessEngine.FindVisibleNode("TitleText")?.GetComponent<Label>()!.Text == LocalizedTexts.Get("key_offer_gifts_arrive");

    private static void TakeStep(HeadlessGame game)
    {
        game.RunUntil(() => game.AcceptsInput);
        game.RunFor(0.5f);
        game.Tap("CardSlots/PurchaseButton");
        game.RunFor(3);
    }
}
