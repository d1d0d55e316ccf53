/*
 * Plays a running season pass in a headless game and checks claims, points, the track popup,
 * purchases and the end of the season. Apart from one test on an event board, the tests start a
 * SeasonTestGame, bring the season into a state by taps, cheats or direct changes of SavedSeason,
 * let game time pass and then compare saved data with visible nodes. SavedSeason.Point holds the
 * earned points and WaitingPopupPoint those whose animation is still due, so helpers that add
 * points often have to settle the second value too. Crash tests restart in the middle of an
 * animation and expect neither loss nor repetition.
 */
using Tests.TasksTests;

namespace Tests.SeasonPassTests;

public sealed class RunningSeasonTests
{
    private const int EnergyRewardClaimableAtSeasonStart = 10,
        EnergyInGoldPass = 200,
        PointsFromSuperPassUpgrade = 30;

    [Fact]
    public void AClaimedRewardIsReportedWithItsPhaseAndSeason()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        // The recorder has to exist before the tap, or it would miss the event.
        var claims = new RecordedBusEvents<AnalyticsEvents.SeasonPassRewardClaimed>();
        season.Game.Tap("FreeRewardTile/ClaimButton");
        season.Game.RunFor(0.1f);
        Assert.Equal(
            new(PhaseNumber: 0, IsPaidPassReward: false, SeasonPointsAndId: (Points: 0, season.SavedSeason.ID)),
            Assert.Single(claims)
        );
    }

    [Fact]
    public void ACrashAfterClaimingARewardNeitherLosesNorRepeatsIt()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        int energy = season.User.Energy;
        var claims = new RecordedBusEvents<AnalyticsEvents.SeasonPassRewardClaimed>();
        season.Game.Tap("FreeRewardTile/ClaimButton");
        season.Game.RunFor(0.1f);
        // The reward has not landed when the game crashes.
        Assert.Single(claims);
        season.CrashAndRestart();
        // The exact sum covers both errors: a lost reward would leave the old energy, and a
        // repeated one would add 20 instead of 10.
        Assert.Equal(energy + EnergyRewardClaimableAtSeasonStart, season.User.Energy);
        season.GoHome();
        season.Tap("SeasonPassIcon/Button");
        var freeReward = PopupManager.FindActivePopup<SeasonPassTrackPopup>()!.Node.GetComponentInChildren<SeasonPassRewardTile>()!;
        Assert.False(freeReward.ClaimButton.Node.Active);
        Assert.True(freeReward.CheckMarkImage.Active);
    }

    [Fact]
    public void ARewardCanBeClaimedOnlyOnceAndOnlyInAFullPhaseOfAnUnlockedTrack()
    {
        const int FreePhase = 0,
            FullPhase = 1,
            EmptyPhase = 2,
            PointsOfFirstPhase = 100;
        using var game = new SeasonTestGame().StartSeasonAndOpenTrack();
        // The 100 points fill phase 1 and leave phase 2 without its reward. The free phase 0 can
        // be claimed as well.
        var season = game.CreateSeasonWithThreePhases(new(id: 15) { Point = PointsOfFirstPhase });
        Assert.True(TryClaim(FreePhase, isPaidTrack: false));
        Assert.True(TryClaim(FullPhase, isPaidTrack: false));
        Assert.False(TryClaim(EmptyPhase, isPaidTrack: false));

        // The same phase has just been claimed on the free track, so its points suffice and the
        // missing pass is what prevents this claim. After SetPassType, the same call succeeds.
        Assert.False(TryClaim(FullPhase, isPaidTrack: true));
        season.SavedSeasonProgress.SetPassType(SeasonPassType.SuperPass);
        Assert.True(TryClaim(FullPhase, isPaidTrack: true));
        var canClaimAgain = TryClaim(FullPhase, isPaidTrack: true);
        Assert.False(canClaimAgain);

        // The free phase is not part of Phases. Putting it in front makes the index equal to the
        // phase number, so 0 is the free phase and 1 the first one with points. ClaimReward
        // returns null when it refuses.
        bool TryClaim(int phase, bool isPaidTrack) =>
            season.ClaimReward(season.TrackConfig.Phases.Prepend(season.TrackConfig.FreePhase).ElementAt(phase), isPaidTrack) != null;
    }

    /// <summary>
    /// The task's 28 points fill the first phase of 20 and leave 8 of the 50 points for the second
    /// one.
    /// </summary>
    private const int PointsForFirstPhase = 20,
        PointsForSecondPhase = 50,
        PointsFromTask = 28;

    [Fact]
    public void NewPointsAreAnimatedAgainAfterACrashDuringTheirAnimation()
    {
        using var season = StartSeasonAndFillFirstPhaseWithTask();
        AssertPointsWaitForAnimation();
        season.ScrollTaskStripToFeatureIcons();
        season.Game.Tap("SeasonPassStripIcon/Button");
        // After 1.5 seconds the points animation is still under way. The crash must not count it
        // as seen, so all 28 points have to wait again after the restart.
        season.Game.RunFor(1.5f);
        season.CrashAndRestart();
        AssertPointsWaitForAnimation();

        season.ScrollTaskStripToFeatureIcons();
        season.Tap("SeasonPassStripIcon/Button");
        Assert.Equal(PointsFromTask, season.SavedSeason.Point);
        AssertNoPointsWaitForAnimation(season);
        // The bar shows the points within the current phase, not the total: 28 - 20 = 8, so the
        // text is "8/50".
        Assert.Equal(
            $"{PointsFromTask - PointsForFirstPhase}/{PointsForSecondPhase}",
            PopupManager.FindActivePopup<SeasonPassTrackPopup>()!.ProgressBar.ProgressText!.Text
        );

        // Both values are 28 because the task is the sole source of points so far and none of them
        // has been animated to the end.
        void AssertPointsWaitForAnimation()
        {
            Assert.Equal(PointsFromTask, season.SavedSeason.Point);
            Assert.Equal(PointsFromTask, season.SavedSeason.WaitingPopupPoint);
        }
    }

    [Fact]
    public void TheSeasonIconOnTheBoardShowsWhenATaskHasEarnedAReward()
    {
        using var season = StartSeasonAndFillFirstPhaseWithTask();
        const int PhaseAfterTheFirst = 2;
        // Phase 1 needs 20 points and the task gave 28, so the season has moved on to phase 2 and
        // the reward of phase 1 can be claimed.
        Assert.Equal(PhaseAfterTheFirst, season.SavedSeason.Phase);
        Assert.Equal(LocalizedTexts.Get("key_claim_big"), SeasonPassHandler.FindTaskStripIcon()!.ClaimOrCountdownText.Text);
    }

    private static SeasonTestGame StartSeasonAndFillFirstPhaseWithTask()
    {
        var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        // The free reward is claimed first. Otherwise it would still be claimable, and the claim
        // text on the board icon could not be traced to the task.
        season.Tap("FreeRewardTile/ClaimButton");
        season.CloseTopPopup();
        season.Tap("PlayButton");
        // The task's points are overwritten before it is completed, so the result does not depend
        // on the points that the game gave it.
        season.Game.Board.PlayerSave.BoardTask.ActiveTasks[0].SeasonPoint = PointsFromTask;
        CompleteTask(season);
        WaitUntilSeasonPointsHaveLanded(season);
        return season;
    }

    [Fact]
    public void TaskCardsStopShowingSeasonPointsWhenAllPointsAreEarned()
    {
        const int PointsPerTask = 2;
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        season.CloseTopPopup();
        season.Tap("PlayButton");
        season.Game.Board.PlayerSave.BoardTask.ActiveTasks[0].SeasonPoint = PointsPerTask;
        CompleteTask(season);
        WaitUntilSeasonPointsHaveLanded(season);
        Assert.True(DoTaskCardsShowPoints());

        // One point is missing for the last reward.
        SeasonPassCheats.AddSeasonPoints(GetPointsForAllRewards(season) - season.SavedSeason.Point - 1);
        // Each active task gets points again. If a task had none, a missing point picture on its
        // card would prove nothing.
        season.Game.Board.PlayerSave.BoardTask.ActiveTasks.ForEach(task => task.SeasonPoint = PointsPerTask);
        // The total is one point below the last reward, so the 2 points of this task go beyond it
        // and no further points are needed.
        CompleteTask(season);
        WaitUntilSeasonPointsHaveLanded(season);
        Assert.False(DoTaskCardsShowPoints());

        // Looks for the season's point sprite in the active pictures of the active reward panels.
        // One card that shows it is enough for true, so false means that no visible card does.
        bool DoTaskCardsShowPoints() =>
            Node
                .Root.GetComponentsInChildren<TaskCardRewardsPanel>(activeOnly: true)
                .Exists(reward =>
                    reward
                        .Node.GetComponentsInChildren<Picture>(activeOnly: true)
                        .Exists(picture => picture.Sprite == season.Season.PointSprite)
                );
    }

    [Fact]
    public void TheSeasonIconStaysOnTheBoardWhileEarnedRewardsAreUnclaimed()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        season.CloseTopPopup();
        season.Tap("PlayButton");
        SeasonPassCheats.AddSeasonPoints(GetPointsForAllRewards(season));
        // The restart creates the icons on the board again.
        season.CrashAndRestart();
        // The pattern fails both for a missing icon and for one that has been found but is already
        // destroyed.
        Assert.True(SeasonPassHandler.FindTaskStripIcon() is { IsDestroyed: false });
    }

    /// <param name="isPaid">True if the only unclaimed reward is on the paid track.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheTrackOpensAtTheOnlyUnclaimedReward(bool isPaid)
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        season.CloseTopPopup();
        season.SavedSeason.SetPassType(SeasonPassType.GoldPass);
        // The player is in the last phase, far below the unclaimed reward.
        SeasonPassCheats.AddSeasonPoints(season.PointsForAllPhases - 1);
        // With one point less than the phases need, the player stands in the last phase. A track
        // that opened at the current phase would therefore not show phase 3.
        ClaimAllRewardsExceptOne(unclaimedPhase: 3);
        SkipAnimationsThatScrollTheTrack();

        season.Tap("SeasonPassIcon/Button");
        var rewardTiles = Node.Root.GetComponentsInChildren<SeasonPassRewardTile>();
        // Single throws unless exactly one tile is claimable, so this line also checks that the
        // setup left one reward.
        var claimButton = rewardTiles.Single(tile => tile.IsRewardClaimable).ClaimButton.Node;
        const float TopOfVisibleTrack = 300,
            BottomOfVisibleTrack = 1700;
        // The position is in screen pixels, with Y growing downwards. The button's center must lie
        // between 300 and 1700, so a button that exists but is scrolled out of view fails.
        Assert.InRange(VisibleElement.GetScreenArea(claimButton).Center.Y, TopOfVisibleTrack, BottomOfVisibleTrack);

        // Goes through both tracks of each phase, including the free phase 0, which Phases does
        // not contain. With isPaid true, the pair (3, true) is left out while (3, false) is still
        // marked as claimed.
        void ClaimAllRewardsExceptOne(int unclaimedPhase)
        {
            const int FreePhase = 0;
            foreach (var phase in season.Season.TrackConfig.Phases.Select(phase => phase.PhaseID).Append(FreePhase))
            foreach (var isPaidTrack in new[] { false, true })
                if ((phase, isPaidTrack) != (unclaimedPhase, isPaid))
                    season.SavedSeason.TryMarkRewardAsClaimed(phase, isPaidTrack);
        }

        // Has to run after the pass and the points are set and before the track opens. An
        // animation that is still due would move the track and hide where it opens by itself.
        void SkipAnimationsThatScrollTheTrack()
        {
            season.SavedSeason.IsPaidAnimationWaiting = false;
            season.SavedSeason.WaitingPopupPoint = 0;
        }
    }

    /// <summary>The locks stay visible for about a second before they open.</summary>
    [Fact]
    public void AllLocksOfThePaidTrackOpenInTheSameFrame()
    {
        using var season = BuyPassAndOpenTrack();
        // The lock nodes are collected once, so a lock that has become inactive stays in the list
        // and can be counted as open.
        var locks = PaidRewardTiles.ConvertAll(reward => reward.LockFigure.Node);
        List<int> visibleLocksByFrame = [];
        // An empty list does not match the pattern, so at least one frame runs. The loop ends
        // after the first frame in which no lock is active.
        while (visibleLocksByFrame is not [.., 0])
        {
            season.Game.RunFrames(1);
            visibleLocksByFrame.Add(locks.Count(each => each.Active));
        }
        var (allLocks, noLocks) = (locks.Count, 0);
        // Distinct keeps the order of first appearance. With five locks, the counts 5, 5, 5, 0
        // become 5, 0 and pass, while 5, 5, 2, 0 become 5, 2, 0 and fail because the locks opened
        // in different frames.
        Assert.Equal([allLocks, noLocks], visibleLocksByFrame.Distinct());
        // The limits assume 60 frames per second. They fail both for locks that vanish at once, so
        // that the player would not see them, and for locks that stay too long.
        const int HalfASecondInFrames = 30,
            TwoSecondsInFrames = 120;
        Assert.InRange(visibleLocksByFrame.Count, HalfASecondInFrames, TwoSecondsInFrames);
    }

    [Fact]
    public void TappingAPaidRewardThatIsAboutToOpenShowsNoWarningAboutMissingPoints()
    {
        using var season = BuyPassAndOpenTrack();
        // The track was tapped open 0.5 seconds ago, so the lock of this reward is still closed
        // although the pass is already owned.
        season.Game.TapNode(PaidRewardTiles[1].RewardBackground.Node);
        Assert.Empty(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true));
    }

    [Fact]
    public void TheClaimButtonsOfPaidRewardsGrowToFullSizeWhenTheirLocksOpen()
    {
        using var season = BuyPassAndOpenTrack();
        var reward = PaidRewardTiles[1];
        season.Game.RunUntil(() => !reward.LockFigure.Node.Active);
        Assert.True(reward.IsRewardClaimable);
        // In the frame in which the lock disappears, the button must still be below half its size.
        // A button that appeared at full size would fail here, and one that stopped growing would
        // fail at the last check.
        Assert.True(reward.ClaimButton.Node.Scale.X < 0.5f);
        season.WaitUntilRewardsHaveLanded();
        Assert.Equal(Vector2.One, reward.ClaimButton.Node.Scale);
    }

    [Fact]
    public void DraggingTheTrackDuringThePointsAnimationKeepsTheScrollPosition()
    {
        using var season = OpenTrackDuringPointsAnimation();
        // Dragging upwards by 1100 pixels scrolls the track further down, well beyond the 500 that
        // IsTrackScrolledAwayFromStart requires.
        season.Game.Drag("px:300,2000", "px:300,900");
        season.WaitUntilRewardsHaveLanded();
        Assert.True(IsTrackScrolledAwayFromStart());
    }

    [Fact]
    public void TurningTheMouseWheelDuringThePointsAnimationKeepsTheScrollPosition()
    {
        using var season = OpenTrackDuringPointsAnimation();
        season.Game.ScrollWheel("px:300,1500", -3);
        season.WaitUntilRewardsHaveLanded();
        Assert.True(IsTrackScrolledAwayFromStart());
    }

    /// <summary>
    /// The counterpart of the two tests above: without input, the animation itself does not scroll
    /// beyond the limit, so a larger offset there comes from the player.
    /// </summary>
    [Fact]
    public void ATrackThatIsNotScrolledStaysNearItsStartAfterThePointsAnimation()
    {
        using var season = OpenTrackDuringPointsAnimation();
        season.WaitUntilRewardsHaveLanded();
        Assert.False(IsTrackScrolledAwayFromStart());
    }

    /// <summary>
    /// With phases of 20 and 50 points, 60 points fill the first phase and leave 40 in the second.
    /// </summary>
    private const int PointsForFirstRewards = 60;

    /// <summary>
    /// Returns while the points animation is still running, so callers must give their input before
    /// they let more time pass. WaitingPopupPoint is not cleared here, because it is what makes the
    /// animation play.
    /// </summary>
    private static SeasonTestGame OpenTrackDuringPointsAnimation()
    {
        var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        season.CloseTopPopup();
        SeasonPassCheats.AddSeasonPoints(PointsForFirstRewards);
        season.Game.Tap("SeasonPassIcon/Button");
        season.Game.RunFor(2);
        return season;
    }

    private static bool IsTrackScrolledAwayFromStart() =>
        PopupManager.FindActivePopup<SeasonPassTrackPopup>()!.TrackScrollView.ScrollOffset.Y > 500;

    /// <summary>
    /// Searches the node tree again at each access, so the track must be open. Keep a tile in a
    /// variable to follow the same one over several frames.
    /// </summary>
    private static List<SeasonPassPaidRewardTile> PaidRewardTiles => Node.Root.GetComponentsInChildren<SeasonPassPaidRewardTile>();

    private static SeasonTestGame BuyPassAndOpenTrack()
    {
        var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        season.CloseTopPopup();
        SeasonPassCheats.AddSeasonPoints(PointsForFirstRewards);
        // Clearing the points after they were added leaves out the points animation.
        // IsPaidAnimationWaiting is not cleared, because the callers want to see the locks open.
        season.SavedSeason.WaitingPopupPoint = 0;
        season.SavedSeason.SetPassType(SeasonPassType.GoldPass);
        season.Game.Tap("SeasonPassIcon/Button");
        season.Game.RunFor(0.5f);
        return season;
    }

    /// <summary>The pass is granted after 0.5 seconds, and its popup has opened after 1.3 seconds.</summary>
    [Theory]
    [InlineData(1.05f)]
    [InlineData(1.5f)]
    [InlineData(1.6f)]
    [InlineData(4)]
    public void ACrashAfterBuyingAPassNeitherLosesNorRepeatsItsEnergy(float secondsFromPurchaseToCrash)
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        season.Tap("OfferButton");
        int energy = season.User.Energy;
        season.Game.Tap("GoldPassPurchaseButton");
        season.Game.ConfirmPurchase();
        // The first time, 1.05 seconds, lies between the grant at 0.5 and the open popup at 1.3.
        // The next two lie shortly after the popup has opened, and 4 seconds lies well after it.
        season.Game.RunFor(secondsFromPurchaseToCrash);
        season.CrashAndRestart();
        season.Game.RunFor(2);
        Assert.True(season.SavedSeason.IsPaid);
        Assert.False(season.SavedSeason.IsPaidSuper);
        Assert.Equal(energy + EnergyInGoldPass, season.User.Energy);
        // A second crash shows that the first restart has also saved the purchase as done. If it
        // had not, this start would add the 200 energy again.
        season.CrashAndRestart();
        Assert.Equal(energy + EnergyInGoldPass, season.User.Energy);
    }

    [Fact]
    public void UpgradingToTheSuperPassGrantsPointsButNoEnergy()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        int energy = season.User.Energy;
        UpgradeGoldPassToSuperPass(season);
        Assert.Equal(PointsFromSuperPassUpgrade, season.SavedSeason.Point);
        Assert.Equal(energy, season.User.Energy);
    }

    [Fact]
    public void UpgradingToTheSuperPassRaisesThePointsOfTasksByHalf()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        UpgradeGoldPassToSuperPass(season);
        // The multiplication comes first: 4 * 3 / 2 = 6. In whole numbers, 3 / 2 alone would be 1
        // and the points would not rise.
        const int TaskPoints = 4,
            TaskPointsWithSuperPass = TaskPoints * 3 / 2;
        Assert.Equal(TaskPointsWithSuperPass, new CustomerTask { SeasonPoint = TaskPoints }.GetSeasonPointsWithMultiplier());
    }

    [Fact]
    public void AfterAnUpgradeToTheSuperPassTheTrackOpensAndAnimatesTheNewPoints()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        UpgradeGoldPassToSuperPass(season);
        season.Tap("ContinueButton");
        Assert.Equal(nameof(SeasonPassTrackPopup), season.Game.PopupName);
        // No points are left waiting, so the track has taken over the 30 points of the upgrade and
        // will not animate them again.
        AssertNoPointsWaitForAnimation(season);
    }

    /// <summary>
    /// The gold pass is set directly instead of being bought, so its energy does not blur what the
    /// upgrade itself grants. Returns with the purchase popup still open, and callers continue from
    /// there.
    /// </summary>
    private static void UpgradeGoldPassToSuperPass(SeasonTestGame season)
    {
        season.SavedSeason.SetPassType(SeasonPassType.GoldPass);
        PurchaseButton.StartPurchase(season.Season.GetPassPackage(SeasonPassType.Upgrade)!);
        season.Game.ConfirmPurchase();
        season.Game.RunUntil(() => season.Game.PopupName == nameof(SeasonPassPurchaseSuccessPopup));
        season.WaitUntilRewardsHaveLanded();
    }

    [Fact]
    public void ThePointsOfAnUpgradeCanEarnTheLastReward()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        season.SavedSeason.SetPassType(SeasonPassType.GoldPass);
        SeasonPassCheats.AddSeasonPoints(GetPointsForAllRewards(season) - 1);
        Assert.False(season.Season.AreAllRewardsEarned);
        // Grants the package directly, without store or popup. One point is missing and the
        // upgrade brings 30, so the last reward is reached.
        season.Season.GetPassPackage(SeasonPassType.Upgrade)!.OnPurchaseGranted(season.Game.GameRoot.PlayerSave, new(), new());
        Assert.True(season.Season.AreAllRewardsEarned);
    }

    /// <summary>The super pass differs from the gold pass only by more points.</summary>
    [Fact]
    public void WhenAllPointsAreEarnedTheSuperPassIsNotSold()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        SeasonPassCheats.AddSeasonPoints(GetPointsForAllRewards(season));
        season.Tap("OfferButton");
        Assert.Null(HeadlessEngine.FindVisibleNode("SuperPassPurchaseButton"));

        BuyGoldPass();
        AssertNeitherTrackNorShopOffersUpgrade();

        void BuyGoldPass()
        {
            // The full path makes sure that the offer is the gold one. While points can still be
            // earned, the same offer button opens SeasonSuperPassOfferPopup instead.
            season.Game.Tap("SeasonGoldPassOfferPopup/PurchaseButton");
            season.Game.ConfirmPurchase();
            season.Game.RunUntil(() => season.Game.PopupName == nameof(SeasonPassPurchaseSuccessPopup));
            season.WaitUntilRewardsHaveLanded();
            season.Tap("ContinueButton");
        }

        // Expects the track to be open, as it is after the purchase popup. The track is checked
        // first and then closed, because the shop has an OfferButton of its own.
        void AssertNeitherTrackNorShopOffersUpgrade()
        {
            Assert.Null(HeadlessEngine.FindVisibleNode("OfferButton"));
            season.CloseTopPopup();
            ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
            season.WaitUntilRewardsHaveLanded();
            Assert.Null(HeadlessEngine.FindVisibleNode("SeasonPassSection"));
        }
    }

    [Fact]
    public void TheSeasonEndPopupFollowsIfTheSeasonEndsDuringThePurchasePopup()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        EndSeasonDuringPurchasePopup(season);
        AssertEndPopupOpens(season);
    }

    [Fact]
    public void TheEndPopupWaitsForTheHomeScreenIfTheSeasonEndsOnTheBoard()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        season.CloseTopPopup();
        season.Tap("PlayButton");
        // On the home screen, the end popup would open when the purchase popup closes.
        EndSeasonDuringPurchasePopup(season);
        // Three seconds give an end popup the chance to appear wrongly over the board. Without
        // this wait, the next check could pass just because the popup had not opened yet.
        season.Game.RunFor(3);
        Assert.Equal("none", season.Game.PopupName);

        season.Tap("HomeButton");
        AssertEndPopupOpens(season);
    }

    private static void EndSeasonDuringPurchasePopup(SeasonTestGame season)
    {
        PurchaseButton.StartPurchase(season.Season.GetPassPackage(SeasonPassType.GoldPass)!);
        season.Game.ConfirmPurchase();
        season.Game.RunUntil(() => season.Game.PopupName == nameof(SeasonPassPurchaseSuccessPopup));
        season.WaitUntilRewardsHaveLanded();
        // The clock passes the end of the season by one second while the purchase popup is still
        // open. The second of game time lets the game notice this before the popup is closed, and
        // that order is what the callers test.
        season.Game.ShiftClock(SeasonTestGame.SecondsUntilSeasonEnd + 1);
        season.Game.RunFor(1);
        season.Game.Tap("ContinueButton");
    }

    private static void AssertEndPopupOpens(SeasonTestGame season)
    {
        // Skips the moments without a popup and the purchase popup that may still be closing. The
        // first other popup must be the one for remaining rewards, so a different popup in between
        // fails the test.
        season.Game.RunUntil(() => season.Game.PopupName is not ("none" or nameof(SeasonPassPurchaseSuccessPopup)));
        Assert.Equal(nameof(SeasonPassRemainingRewardsPopup), season.Game.PopupName);
    }

    [Fact]
    public void TheTrackNumbersItsPhasesFromTopToBottom()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        // World Y grows upwards, so descending order lists the rows from top to bottom. The range
        // has one number more than there are phases because the free phase is row 0: three phases
        // give 0, 1, 2, 3.
        var phases = Node.Root.GetComponentsInChildren<SeasonPassTrackRow>().OrderByDescending(row => row.Node.WorldPosition.Y);
        Assert.Equal(
            Enumerable.Range(0, season.Season.TrackConfig.Phases.Count + 1).Select(phase => $"{phase}"),
            phases.Select(row => row.PhaseNumberText.Text)
        );
    }

    [Fact]
    public void ClosingAPassOfferReturnsToThePopupThatOpenedIt()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        // The offer must not return to the closed info popup.
        season.Tap("InfoIcon");
        season.CloseTopPopup();
        OpenAndCloseOffer("OfferButton");
        Assert.Equal(nameof(SeasonPassTrackPopup), season.Game.PopupName);
        season.CloseTopPopup();
        // Nothing may remain below the track, such as the info popup that was closed before.
        Assert.Equal("none", season.Game.PopupName);

        ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        season.WaitUntilRewardsHaveLanded();
        OpenAndCloseOffer("SeasonPassSection/OfferButton");
        Assert.Equal(nameof(ShopPopup), season.Game.PopupName);
        season.CloseTopPopup();

        season.Tap("EnergyPanel");
        OpenAndCloseOffer("SeasonPassEnergyPopupBanner/OfferButton");
        Assert.Equal(nameof(EnergyPopup), season.Game.PopupName);

        // Checks that the offer is really open before it closes the top popup. Otherwise a tap
        // without effect would close the popup that should have opened the offer.
        void OpenAndCloseOffer(string button)
        {
            season.Tap(button);
            Assert.Equal(nameof(SeasonSuperPassOfferPopup), season.Game.PopupName);
            season.CloseTopPopup();
        }
    }

    [Fact]
    public void TheEnergyPopupOffersNoPassToAPassHolder()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        season.CloseTopPopup();
        season.SavedSeason.SetPassType(SeasonPassType.GoldPass);
        season.Tap("EnergyPanel");
        Assert.Equal(nameof(EnergyPopup), season.Game.PopupName);
        // The energy popup has just been confirmed as open, so a missing banner is due to the pass
        // and not to a missing popup.
        Assert.Null(HeadlessEngine.FindVisibleNode("SeasonPassEnergyPopupBanner"));
    }

    [Fact]
    public void TheShopOpensTheSeasonPassOfferOnlyOnline()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        season.CloseTopPopup();
        // The demo store also sells offline.
        season.RestartLater(60, new ShopTests.ScriptedPaymentStore());
        ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        season.WaitUntilRewardsHaveLanded();

        // The connection is cut after the shop has opened, so the test covers the tap on the offer
        // and not the opening of the shop.
        Device.IsOnline = false;
        season.Tap("SeasonPassSection/OfferButton");
        Assert.Equal(nameof(ShopPopup), season.Game.PopupName);

        // The same tap now works, which shows that the connection made the difference. It also
        // leaves the device online.
        Device.IsOnline = true;
        season.Tap("SeasonPassSection/OfferButton");
        Assert.Equal(nameof(SeasonSuperPassOfferPopup), season.Game.PopupName);
    }

    [Fact]
    public void TheSuperPassMultipliesTaskPointsByOneAndAHalfAndRoundsDown()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        season.SavedSeason.SetPassType(SeasonPassType.SuperPass);
        Assert.Equal(1, MultiplyPoints(1)); // 1.5
        Assert.Equal(4, MultiplyPoints(3)); // 4.5
        Assert.Equal(6, MultiplyPoints(4));
        Assert.Equal(10, MultiplyPoints(7)); // 10.5
        Assert.Equal(16, MultiplyPoints(11)); // 16.5

        // The task is given no season or pass. The multiplier comes from the running season, so
        // SetPassType has to be called first.
        static int MultiplyPoints(int points) => new CustomerTask { SeasonPoint = points }.GetSeasonPointsWithMultiplier();
    }

    [Fact]
    public void TheSeasonHasOnlyTheFreeTrackWithoutAPaymentStore()
    {
        using var season = new SeasonTestGame(store: false).StartSeasonAndOpenTrack();
        Assert.Null(HeadlessEngine.FindVisibleNode("PaidRewardTile"));
        Assert.Null(HeadlessEngine.FindVisibleNode("OfferButton"));
    }

    /// <summary>With a payment store, the bonus bank after the last phase would have more rewards.</summary>
    [Fact]
    public void WithoutAPaymentStoreAllRewardsAreEarnedWhenTheLastPhaseIsFull()
    {
        using var season = new SeasonTestGame(store: false).StartSeasonAndOpenTrack();
        // Tests the exact limit: one point below the sum of the phases is not enough, and the next
        // point is.
        SeasonPassCheats.AddSeasonPoints(season.PointsForAllPhases - 1);
        Assert.False(season.Season.AreAllRewardsEarned);
        SeasonPassCheats.AddSeasonPoints(1);
        Assert.True(season.Season.AreAllRewardsEarned);
    }

    [Fact]
    public void WithoutAPaymentStoreAFinishedSeasonIsRemovedAfterItsRemainingRewards()
    {
        using var season = new SeasonTestGame(store: false).StartSeasonAndOpenTrack();
        SeasonPassCheats.AddSeasonPoints(season.PointsForAllPhases);
        // The game restarts 100 seconds after the end of the season, so the popup for the
        // remaining rewards appears at the start. The season counts as removed once that popup and
        // the board week popup are closed.
        season.RestartLater(SeasonTestGame.SecondsUntilSeasonEnd + 100);
        season.Tap("SeasonPassRemainingRewardsPopup/ContinueButton");
        season.CloseBoardWeekPopup();
        Assert.True(season.SavedSeason.Removed);
        Assert.Equal("none", season.Game.PopupName);
    }

    [Fact]
    public void WithoutAPaymentStoreThePointsAnimationEndsAtTheLastPhase()
    {
        const int SurplusPoints = 5;
        using var season = new SeasonTestGame(store: false).StartSeasonAndOpenTrack();
        season.CloseTopPopup();
        SeasonPassCheats.AddSeasonPoints(season.PointsForAllPhases + SurplusPoints);
        season.Tap("SeasonPassIcon/Button");
        var popup = PopupManager.FindActivePopup<SeasonPassTrackPopup>()!;
        var numberOfLastPhase = $"{season.Season.TrackConfig.Phases.Count}";
        Assert.Equal(numberOfLastPhase, popup.PhaseNumberText.Text);
        // No phase follows the last one, so the progress bar is hidden. The 5 surplus points must
        // not stay behind as waiting, or the animation would be due again the next time.
        Assert.False(popup.ProgressParent.Active);
        AssertNoPointsWaitForAnimation(season);
    }

    [Fact]
    public void TheHomeIconOfAFullTrackShowsAFullBarAndTheNumberOfRewards()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        var icon = FillTrackAndFindHomeIcon(season);
        Assert.Equal(icon.ProgressRing.maxValue, icon.ProgressRing.currentValue);
        Assert.True(icon.NotificationBadge!.NotificationText.Node.Active);
        Assert.False(icon.NotificationBadge.ExclamationMark.Active);
    }

    [Fact]
    public void TheHomeIconOfAFinishedSeasonShowsAnExclamationMark()
    {
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        var icon = FillTrackAndFindHomeIcon(season);
        // The icon was found before the season ends, so this same icon has to change from the
        // number to the exclamation mark. The short run after IsFinished gives it time to do so.
        season.Game.ShiftClock(SeasonTestGame.SecondsUntilSeasonEnd + 100);
        season.Game.RunUntil(() => season.SavedSeason.IsFinished);
        season.Game.RunFor(0.1f);
        Assert.False(icon.NotificationBadge!.NotificationText.Node.Active);
        Assert.True(icon.NotificationBadge.ExclamationMark.Active);
    }

    /// <summary>
    /// The 5 points beyond the phases make sure that the last one is full. The track must be open
    /// at the call, since its popup is closed first to reach the icon on the home screen.
    /// </summary>
    private static SeasonPassHomeIcon FillTrackAndFindHomeIcon(SeasonTestGame season)
    {
        season.CloseTopPopup();
        SeasonPassCheats.AddSeasonPoints(season.PointsForAllPhases + 5);
        season.WaitUntilRewardsHaveLanded();
        return HeadlessEngine.FindVisibleNode("SeasonPassIcon")!.GetComponent<SeasonPassHomeIcon>()!;
    }

    /// <summary>A claimed reward flies when the track is closed.</summary>
    [Fact]
    public void ARewardClaimedAboveAnEventBoardFliesOnThatBoard()
    {
        using var game = new BoardWeeksTests.BoardWeekTestGame();
        // The feature is enabled before the restart, so the game starts with the season pass
        // available.
        HeadlessGame.EnableGameFeatures("SeasonPass");
        game.Restart();
        game.SkipIntroductionPopups();
        game.GoHome();
        game.OpenEventBoard();
        SeasonPassTrackPopup.OpenTrackPopup(CurrentGame.Season!);
        const int SecondsUntilTrackIsOpen = 6;
        game.RunFor(SecondsUntilTrackIsOpen);
        game.Tap("FreeRewardTile/ClaimButton");
        game.RunFor(1);
        game.Tap("SeasonPassTrackPopup/CloseButton");
        // Short enough that the reward is still in the air. After a longer wait it could have
        // landed, and the count would be 0 again.
        const float SecondsUntilRewardIsFlying = 0.3f;
        game.RunFor(SecondsUntilRewardIsFlying);
        Assert.True(FlyingObject.FlyingObjectCount > 0);
    }

    /// <summary>In another balance test group, phases may need more or fewer points.</summary>
    [Fact]
    public void ANewBalanceTestGroupKeepsTheReachedPhaseButNotThePointsWithinIt()
    {
        const int PointsInMiddleOfPhase = 161;
        using var season = new SeasonTestGame().StartSeasonAndOpenTrack();
        SeasonPassCheats.AddSeasonPoints(PointsInMiddleOfPhase);
        var phase = season.SavedSeason.Phase;
        var pointsAtPhaseStart = season.Season.TrackConfig.GetPointsAtPhaseStart(phase);
        // Makes sure that 161 lies inside a phase. At the exact start of one, no points could be
        // lost and the later comparison would prove nothing.
        Assert.True(pointsAtPhaseStart < PointsInMiddleOfPhase);
        // The next start detects a change of the balance test group.
        const int FormerBalanceGroup = -1;
        // The saved group differs from the one that the game assigns, which looks like a change of
        // group. It must be saved before the restart, because the next start reads the saved data.
        season.User.BalanceTestEntity = new() { SavedGroup = FormerBalanceGroup };
        season.User.SavePlayerData();
        season.RestartLater(60);
        Assert.Equal(phase, season.SavedSeason.Phase);
        Assert.Equal(pointsAtPhaseStart, season.SavedSeason.Point);
        AssertNoPointsWaitForAnimation(season);
    }

    /// <summary>
    /// Tries 0, 1, 2 and so on and returns the first total at which the last reward is earned. This
    /// is a total and not the missing amount, so a caller with points must subtract them. First
    /// throws if no number below 99,999 is enough.
    /// </summary>
    private static int GetPointsForAllRewards(SeasonTestGame season) =>
        Enumerable.Range(0, 99_999).First(season.Season.AreAllRewardsEarnedAtPoints);

    private static void AssertNoPointsWaitForAnimation(SeasonTestGame season) => Assert.Equal(0, season.SavedSeason.WaitingPopupPoint);

    /// <summary>
    /// The pattern also fails while there is no current handler, so the wait goes on until one
    /// exists and no flying points are about to complete a phase.
    /// </summary>
    private static void WaitUntilSeasonPointsHaveLanded(SeasonTestGame season) =>
        season.Game.RunUntil(() => SeasonPassHandler.Current is { WillFlyingPointsCompletePhase: false });

    /// <summary>
    /// Returns right after the tap on the done button, while the season points may still be flying.
    /// Callers that check points wait for them with WaitUntilSeasonPointsHaveLanded.
    /// </summary>
    private static void CompleteTask(SeasonTestGame season)
    {
        season.Game.PutItemsForNextTaskOnBoard();
        season.WaitUntilRewardsHaveLanded();
        season.Tap("DoneButton");
    }
}
