/*
 * Plays a season on a headless game and checks what the saved record, the popups and the icons
 * make of it. Apart from the test on an event board, the tests start from OpenSeason, which leaves
 * the track popup open, so those that need the home screen close it first. Points come from
 * completed tasks or straight from SeasonPassCheats, a pass from a purchase or straight from the
 * record. SeasonGame.Tap waits until the game has come to rest, while Game.Tap returns at once;
 * the choice decides whether a test meets an animation under way or its result.
 */
using Tests.TasksTests;
using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace Tests.SeasonPassTests;

/// <summary>A running season: points, rewards, buying the pass, and the popups around them.</summary>
public sealed class SeasonPlayTests
{
    /// <summary>
    /// These amounts are written out and not read from the season's configuration, so a change of
    /// the configured rewards must be repeated here.
    /// </summary>
    private const int EnergyOfFreePhase = 10,
        EnergyOfGoldPass = 200,
        PointsOfUpgrade = 30;

    [Fact]
    public void ACrashAfterClaimingARewardNeitherLosesNorRepeatsIt()
    {
        // OpenSeason returns the object it is called on, so the using declaration disposes the
        // game in spite of the chained call.
        using var season = new SeasonGame().OpenSeason();
        int energy = season.User.Energy;
        var claims = new RecordedEvents<ReportEvents.SeasonPassRewardClaimed>();
        // Game.Tap does not wait for the reward to land. The crash a tenth of a second later
        // therefore falls between the claim and the end of its flight.
        season.Game.Tap("FreeRewardTile/ClaimButton");
        season.Game.RunFor(0.1f);
        Assert.Equal(new(0, IsPaid: false, Season: (0, 15)), Assert.Single(claims));
        season.CrashAndRestart();
        // A lost reward would leave the old energy, a repeated one would add 20 instead of 10.
        Assert.Equal(energy + EnergyOfFreePhase, season.User.Energy);
        season.GoHome();
        season.Tap("SeasonPassIcon/Button");
        var reward = PopupManager.FindActivePopup<SeasonPassTrackPopup>()!.Node.GetComponentInChildren<SeasonPassRewardTile>()!;
        Assert.False(reward.ClaimButton.Node.Active);
        Assert.True(reward.CheckMarkImage.Active);
    }

    [Fact]
    public void ARewardIsClaimableOnlyIfItsPhaseIsFullAndItsTrackUnlocked()
    {
        using var game = new SeasonGame().OpenSeason();
        // The first phase needs 100 points. Phase 0 needs none.
        var season = game.CreateShortSeason(new(15) { Point = 100 });
        Assert.True(TryClaim(0, isPaidTrack: false));
        Assert.True(TryClaim(1, isPaidTrack: false));
        Assert.False(TryClaim(2, isPaidTrack: false));

        // The phase is full, but the paid track needs a pass as well. With the super pass the same
        // call succeeds once, and its repetition is refused because the reward is already claimed.
        Assert.False(TryClaim(1, isPaidTrack: true));
        season.SavedProgress.SetPassType(PassType.SuperPass);
        Assert.True(TryClaim(1, isPaidTrack: true));
        Assert.False(TryClaim(1, isPaidTrack: true));

        // ClaimReward answers null when it refuses. The free phase is put before the others, so
        // index 0 means the free phase and index 1 the first phase that needs points.
        bool TryClaim(int phase, bool isPaidTrack) =>
            season.ClaimReward(season.TrackConfig.Phases.Prepend(season.TrackConfig.FreePhase).ElementAt(phase), isPaidTrack) != null;
    }

    [Fact]
    public void NewPointsAreAnimatedOnTheTrackAgainIfTheGameCrashesMeanwhile()
    {
        // Enough to fill the first phase and reach into the second: 28 - 20 leaves 8, so the
        // progress text must read 8/50 at the end.
        const int Points = 28;
        using var season = new SeasonGame().OpenSeason();
        season.Tap("FreeRewardTile/ClaimButton");
        season.CloseTopPopup();
        season.Tap("PlayButton");
        season.Game.Board.BoardEntity.BoardTask.ActiveTasks[0].SeasonPoint = Points;
        CompleteTask(season);
        // Point is the whole sum; WaitingPopupPoint is the part that the track popup has yet to
        // animate. The task raises both at once.
        Assert.Equal((Points, Points), (season.SavedSeason.Point, season.SavedSeason.WaitingPopupPoint));
        // Phase names the step under way, not the last one filled.
        Assert.Equal(2, season.SavedSeason.Phase);
        season.Game.RunUntil(() => SeasonPassHandler.Current is { AreNewPhasePointsFlying: false });
        Assert.Equal(LocalizedTexts.Get("key_claim_big"), SeasonPassHandler.FindTaskStripIcon()!.StatusText.Text);

        season.ScrollTaskStripToFeatures();
        season.Game.Tap("SeasonPassStripIcon/Button");
        // Long enough for the track to open, too short for the animation to end. The points must
        // still be waiting after the crash, since only a finished animation may clear them.
        season.Game.RunFor(1.5f);
        season.CrashAndRestart();
        Assert.Equal((Points, Points), (season.SavedSeason.Point, season.SavedSeason.WaitingPopupPoint));
        season.ScrollTaskStripToFeatures();
        // This tap waits for the animation to finish, so the waiting points fall to 0 while the
        // sum stays.
        season.Tap("SeasonPassStripIcon/Button");
        Assert.Equal((Points, 0), (season.SavedSeason.Point, season.SavedSeason.WaitingPopupPoint));
        // The first phase takes 20 points, the second 50.
        Assert.Equal($"{Points - 20}/50", PopupManager.FindActivePopup<SeasonPassTrackPopup>()!.ProgressBar.ProgressText!.Text);
    }

    [Fact]
    public void TaskCardsStopShowingSeasonPointsWhenAllPointsAreEarned()
    {
        using var season = new SeasonGame().OpenSeason();
        season.CloseTopPopup();
        season.Tap("PlayButton");
        season.Game.Board.BoardEntity.BoardTask.ActiveTasks[0].SeasonPoint = 2;
        CompleteTask(season);
        season.Game.RunUntil(() => SeasonPassHandler.Current is { AreNewPhasePointsFlying: false });
        Assert.True(DoTaskCardsShowPoints());

        // Leaves the player one point short of the last reward. If N points are needed and the
        // first task gave 2, this adds N - 3 and makes N - 1; the next task's 2 points then go
        // past the goal.
        SeasonPassCheats.AddSeasonPoints(GetPointsForAllRewards(season) - season.SavedSeason.Point - 1);
        // CompleteTask does not choose which task it finishes, so all of them get the same points.
        season.Game.Board.BoardEntity.BoardTask.ActiveTasks.ForEach(task => task.SeasonPoint = 2);
        CompleteTask(season);
        season.Game.RunUntil(() => SeasonPassHandler.Current is { AreNewPhasePointsFlying: false });
        Assert.False(DoTaskCardsShowPoints());
        // The icon stays after a restart, because the rewards are still unclaimed.
        season.CrashAndRestart();
        Assert.True(SeasonPassHandler.FindTaskStripIcon() is { IsDestroyed: false });

        // Searches the visible reward panels of the task cards for the season's point sprite. A
        // single card that shows it is enough for true, so false means that none does.
        bool DoTaskCardsShowPoints() =>
            Node
                .Root.GetComponentsInChildren<TaskCardRewardsPanel>(activeOnly: true)
                .Exists(reward =>
                    reward
                        .Node.GetComponentsInChildren<Picture>(activeOnly: true)
                        .Exists(picture => picture.Sprite == season.Season.PointSprite)
                );
    }

    /// <param name="isPaid">True if the only unclaimed reward is on the paid track.</param>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheTrackOpensAtTheClaimableReward(bool isPaid)
    {
        using var season = new SeasonGame().OpenSeason();
        season.CloseTopPopup();
        season.SavedSeason.SetPassType(PassType.GoldPass);
        // One point below the full track, so the last phase stays unfilled and its rewards cannot
        // be claimed. The loop marks the others as claimed, phase 0 included, except the one under
        // test.
        SeasonPassCheats.AddSeasonPoints(season.PointsOfAllPhases - 1);
        const int UnclaimedPhase = 3;
        foreach (var phase in season.Season.TrackConfig.Phases.Select(phase => phase.PhaseID).Append(0))
        foreach (var isPaidTrack in new[] { false, true })
            if ((phase, isPaidTrack) != (UnclaimedPhase, isPaid))
                season.SavedSeason.TryMarkRewardAsClaimed(phase, isPaidTrack);
        (season.SavedSeason.IsPaidAnimationWaiting, season.SavedSeason.WaitingPopupPoint) = (false, 0);
        // With no points and no pass animation waiting, the position of the track on opening
        // depends on the claimable reward alone.
        season.Tap("SeasonPassIcon/Button");
        // Single also proves the preparation: it throws if no reward, or more than one, can be
        // claimed.
        var button = Node.Root.GetComponentsInChildren<SeasonPassRewardTile>().Single(present => present.IsClaimable).ClaimButton.Node;
        // The button's existence would prove nothing, since rows outside the view exist too; its
        // centre has to lie within the visible part of the screen.
        Assert.InRange(VisibleElement.GetScreenArea(button).Center.Y, 300, 1700);
    }

    /// <summary>The locks stay visible for about a second before they open.</summary>
    [Fact]
    public void BuyingThePassOpensAllLocksInTheSameFrame()
    {
        using var season = new SeasonGame().OpenSeason();
        season.CloseTopPopup();
        // The waiting points are cleared so that no points animation comes before the locks.
        // Setting the pass leaves its own animation waiting, and opening the track plays it.
        SeasonPassCheats.AddSeasonPoints(60);
        season.SavedSeason.WaitingPopupPoint = 0;
        season.SavedSeason.SetPassType(PassType.GoldPass);
        // A tap that waits would return only after the locks had opened, so the test looks in
        // after half a second.
        season.Game.Tap("SeasonPassIcon/Button");
        season.Game.RunFor(0.5f);
        var rewards = Node.Root.GetComponentsInChildren<SeasonPassPaidRewardTile>();
        // A tap on a reward that is about to open shows no warning about missing points.
        season.Game.TapOn(rewards[1].RewardBackground.Node);
        Assert.Empty(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true));

        // The nodes are gathered while the locks are still closed, so that the same ones are
        // counted in every frame.
        var locks = rewards.ConvertAll(reward => reward.LockFigure.Node);
        List<int> visibleLocksByFrame = [];
        // An empty list does not match the pattern, so at least one frame is run. The loop ends
        // with the first frame in which no lock is visible.
        while (visibleLocksByFrame is not [.., 0])
        {
            season.Game.RunFrames(1);
            visibleLocksByFrame.Add(locks.Count(each => each.Active));
        }
        // Distinct keeps one entry for each different count. With 5 locks, the counts 5, 5, 0
        // become 5, 0 and pass, while 5, 3, 0 would betray a frame in which only some had opened.
        Assert.Equal([locks.Count, 0], visibleLocksByFrame.Distinct());
        // Counted in frames from the half second already run: the locks must neither vanish at
        // once nor linger.
        Assert.InRange(visibleLocksByFrame.Count, 30, 120);

        // As soon as the reward can be claimed, its claim button starts to grow to its full size.
        Assert.True(rewards[1].IsClaimable);
        Assert.True(rewards[1].ClaimButton.Node.Scale.X < 0.5f);
        season.WaitUntilRewardsHaveLanded();
        Assert.Equal(Vector2.One, rewards[1].ClaimButton.Node.Scale);
    }

    /// <summary>
    /// The drag moves the track while the animation would also scroll it. Afterwards the track must
    /// still be where the player left it, far from its start.
    /// </summary>
    [Fact]
    public void DraggingTheTrackDuringThePointsAnimationKeepsThePlayersPosition()
    {
        using var season = OpenTrackDuringPointsAnimation();
        season.Game.Drag("px:300,2000", "px:300,900");
        season.WaitUntilRewardsHaveLanded();
        Assert.True(IsTrackScrolledFar());
    }

    [Fact]
    public void TurningTheWheelDuringThePointsAnimationKeepsThePlayersPosition()
    {
        using var season = OpenTrackDuringPointsAnimation();
        season.Game.ScrollWheel("px:300,1500", -3);
        season.WaitUntilRewardsHaveLanded();
        Assert.True(IsTrackScrolledFar());
    }

    [Fact]
    public void WithoutScrollingTheTrackStaysNearItsStartAfterThePointsAnimation()
    {
        using var season = OpenTrackDuringPointsAnimation();
        // The counterpart of the two tests above: the animation by itself stays below the limit of
        // IsTrackScrolledFar, so a greater offset there can only come from the player.
        season.WaitUntilRewardsHaveLanded();
        Assert.False(IsTrackScrolledFar());
    }

    /// <summary>
    /// Leaves the animation of 60 points under way: the points wait for the popup, the tap does not
    /// wait for rest, and two seconds bring the game into the middle of it. The caller owns the
    /// returned game and must dispose it.
    /// </summary>
    private static SeasonGame OpenTrackDuringPointsAnimation()
    {
        var season = new SeasonGame().OpenSeason();
        season.CloseTopPopup();
        SeasonPassCheats.AddSeasonPoints(60);
        season.Game.Tap("SeasonPassIcon/Button");
        season.Game.RunFor(2);
        return season;
    }

    /// <summary>
    /// Tells a track moved by the player from one moved only by the animation of 60 points; another
    /// number of points may need another limit.
    /// </summary>
    private static bool IsTrackScrolledFar() => PopupManager.FindActivePopup<SeasonPassTrackPopup>()!.TrackScrollView.Offset.Y > 500;

    /// <summary>
    /// The crash comes this many seconds after the purchase is confirmed, at different stages of
    /// the granting. The outcome has to be the same each time: the gold pass is kept and its 200
    /// energy is added once.
    /// </summary>
    [Theory]
    [InlineData(1.05f)]
    [InlineData(1.5f)]
    [InlineData(1.6f)]
    [InlineData(4)]
    public void ACrashAfterBuyingAPassNeitherLosesNorRepeatsItsEnergy(float secondsAfterTheTap)
    {
        using var season = new SeasonGame().OpenSeason();
        season.Tap("OfferButton");
        int energy = season.User.Energy;
        season.Game.Tap("GoldPassPurchaseButton");
        season.Game.ConfirmPurchase();
        season.Game.RunFor(secondsAfterTheTap);
        season.CrashAndRestart();
        season.Game.RunFor(2);
        Assert.Equal((true, false), (season.SavedSeason.IsPaid, season.SavedSeason.IsPaidSuper));
        Assert.Equal(energy + EnergyOfGoldPass, season.User.Energy);
        // A grant made good at the first start must not be made again at the second, so the energy
        // is compared after another crash.
        season.CrashAndRestart();
        Assert.Equal(energy + EnergyOfGoldPass, season.User.Energy);
    }

    [Fact]
    public void UpgradingToTheSuperPassGrantsPointsAndRaisesTaskPoints()
    {
        using var season = new SeasonGame().OpenSeason();
        // Set straight on the record, the gold pass brings no energy of its own, so the energy
        // read next is a clean starting value for the upgrade.
        season.SavedSeason.SetPassType(PassType.GoldPass);
        int energy = season.User.Energy;
        PurchaseButton.StartPurchase(season.Season.GetPassPackage(PassType.Upgrade)!);
        season.Game.ConfirmPurchase();
        season.Game.RunUntil(() => season.Game.PopupName == nameof(SeasonPassPurchaseSuccessPopup));
        season.WaitUntilRewardsHaveLanded();
        Assert.Equal(PointsOfUpgrade, season.SavedSeason.Point);
        // The upgrade gives points but, unlike the purchase of the gold pass, no energy.
        Assert.Equal(energy, season.User.Energy);
        // The super pass counts half as much again: 4 points become 6.
        Assert.Equal(6, new BoardTaskItem { SeasonPoint = 4 }.GetMultipliedSeasonPoints());
        season.Tap("ContinueButton");
        // The track popup has already animated the 30 points when the tap returns, so none are
        // waiting.
        Assert.Equal((nameof(SeasonPassTrackPopup), 0), (season.Game.PopupName, season.SavedSeason.WaitingPopupPoint));
    }

    [Fact]
    public void ThePointsOfAnUpgradeCanEarnTheLastReward()
    {
        using var season = new SeasonGame().OpenSeason();
        season.SavedSeason.SetPassType(PassType.GoldPass);
        SeasonPassCheats.AddSeasonPoints(GetPointsForAllRewards(season) - 1);
        Assert.False(season.Season.AreAllRewardsEarned);
        // Grants the package without going through the store. One point was missing and the
        // upgrade brings 30, so the last reward is now earned.
        season.Season.GetPassPackage(PassType.Upgrade)!.OnGranted(season.Game.Master.BoardEntity, new(), new());
        Assert.True(season.Season.AreAllRewardsEarned);
    }

    /// <summary>The super pass differs from the gold pass only in its points.</summary>
    [Fact]
    public void TheSuperPassIsNotSoldWhenAllPointsAreEarned()
    {
        using var season = new SeasonGame().OpenSeason();
        SeasonPassCheats.AddSeasonPoints(GetPointsForAllRewards(season));
        // With no points left to earn, the button leads to the offer of the gold pass alone.
        season.Tap("OfferButton");
        Assert.Null(HeadlessEngine.FindVisibleNode("SuperPassPurchaseButton"));
        season.Game.Tap("SeasonPassGoldOfferPopup/PurchaseButton");
        season.Game.ConfirmPurchase();
        season.Game.RunUntil(() => season.Game.PopupName == nameof(SeasonPassPurchaseSuccessPopup));
        season.WaitUntilRewardsHaveLanded();
        season.Tap("ContinueButton");
        // Nor is the upgrade offered to the new holder of a gold pass, either on the track or in
        // the shop below.
        Assert.Null(HeadlessEngine.FindVisibleNode("OfferButton"));
        season.CloseTopPopup();
        ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        season.WaitUntilRewardsHaveLanded();
        Assert.Null(HeadlessEngine.FindVisibleNode("SeasonPassSection"));
    }

    [Fact]
    public void IfTheSeasonEndsDuringThePurchasePopupTheEndPopupFollows()
    {
        using var season = new SeasonGame().OpenSeason();
        EndSeasonDuringPurchasePopup(season);
        AssertEndPopupOpens(season);
    }

    [Fact]
    public void IfTheSeasonEndsOnTheBoardTheEndPopupWaitsForTheHomeScreen()
    {
        using var season = new SeasonGame().OpenSeason();
        season.CloseTopPopup();
        season.Tap("PlayButton");
        EndSeasonDuringPurchasePopup(season);
        // Three seconds give the end popup time to appear wrongly over the board; only going home
        // may bring it.
        season.Game.RunFor(3);
        Assert.Equal("none", season.Game.PopupName);

        season.Tap("HomeButton");
        AssertEndPopupOpens(season);
    }

    /// <summary>
    /// Buys the gold pass and, while the success popup is open, moves the clock one second past the
    /// end of the season. The last tap does not wait, so the caller can watch what follows.
    /// </summary>
    private static void EndSeasonDuringPurchasePopup(SeasonGame season)
    {
        PurchaseButton.StartPurchase(season.Season.GetPassPackage(PassType.GoldPass)!);
        season.Game.ConfirmPurchase();
        season.Game.RunUntil(() => season.Game.PopupName == nameof(SeasonPassPurchaseSuccessPopup));
        season.WaitUntilRewardsHaveLanded();
        season.Game.ShiftClock(SeasonGame.SecondsUntilSeasonEnd + 1);
        season.Game.RunFor(1);
        season.Game.Tap("ContinueButton");
    }

    private static void AssertEndPopupOpens(SeasonGame season)
    {
        // The success popup may still be closing, and a moment without a popup may come after it.
        // Both are passed over, and the first other popup has to be the one for the remaining
        // rewards.
        season.Game.RunUntil(() => season.Game.PopupName is not ("none" or nameof(SeasonPassPurchaseSuccessPopup)));
        Assert.Equal(nameof(SeasonPassRemainingRewardsPopup), season.Game.PopupName);
    }

    [Fact]
    public void TheTrackNumbersItsPhasesFromTopToBottom()
    {
        using var season = new SeasonGame().OpenSeason();
        // A greater Y is higher on the screen, so the descending order reads the rows from the
        // top. One more row than there are phases is expected, because phase 0 is among them.
        var phases = Node.Root.GetComponentsInChildren<SeasonPassTrackRow>().OrderByDescending(row => row.Node.WorldPosition.Y);
        Assert.Equal(
            Enumerable.Range(0, season.Season.TrackConfig.Phases.Count + 1).Select(phase => $"{phase}"),
            phases.Select(row => row.PhaseNumberText.Text)
        );
    }

    [Fact]
    public void ClosingAPassOfferReturnsToThePopupThatOpenedIt()
    {
        using var season = new SeasonGame().OpenSeason();
        // The offer is opened from the track, then the shop, then the energy popup, and each time
        // closing it must uncover the popup below. The second close from the track proves that
        // nothing else was left open.
        season.Tap("InfoIcon");
        season.CloseTopPopup();
        season.Tap("OfferButton");
        season.CloseTopPopup();
        Assert.Equal(nameof(SeasonPassTrackPopup), season.Game.PopupName);
        season.CloseTopPopup();
        Assert.Equal("none", season.Game.PopupName);

        ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        season.WaitUntilRewardsHaveLanded();
        season.Tap("SeasonPassSection/OfferButton");
        Assert.Equal(nameof(SeasonPassSuperOfferPopup), season.Game.PopupName);
        season.CloseTopPopup();
        Assert.Equal(nameof(ShopPopup), season.Game.PopupName);
        season.CloseTopPopup();

        season.Tap("EnergyPanel");
        season.Tap("SeasonPassEnergyBanner/OfferButton");
        Assert.Equal(nameof(SeasonPassSuperOfferPopup), season.Game.PopupName);
        season.CloseTopPopup();
        Assert.Equal(nameof(EnergyPopup), season.Game.PopupName);
    }

    [Fact]
    public void TheEnergyPopupOffersNoPassToAPassHolder()
    {
        using var season = new SeasonGame().OpenSeason();
        season.CloseTopPopup();
        season.SavedSeason.SetPassType(PassType.GoldPass);
        season.Tap("EnergyPanel");
        Assert.Equal(nameof(EnergyPopup), season.Game.PopupName);
        Assert.Null(HeadlessEngine.FindVisibleNode("SeasonPassEnergyBanner"));
    }

    [Fact]
    public void TheShopOpensThePassOfferOnlyOnline()
    {
        using var season = new SeasonGame().OpenSeason();
        season.CloseTopPopup();
        season.RestartLater(60, new ShopTests.ScriptedPaymentStore());
        ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        season.WaitUntilRewardsHaveLanded();

        // The same button is tapped twice and only the connection differs: offline the shop stays
        // on top, online the offer opens.
        Device.IsOnline = false;
        season.Tap("SeasonPassSection/OfferButton");
        Assert.Equal(nameof(ShopPopup), season.Game.PopupName);

        Device.IsOnline = true;
        season.Tap("SeasonPassSection/OfferButton");
        Assert.Equal(nameof(SeasonPassSuperOfferPopup), season.Game.PopupName);
    }

    [Fact]
    public void TheSuperPassMultipliesTaskPointsByOneAndAHalfAndRounds()
    {
        using var season = new SeasonGame().OpenSeason();
        season.SavedSeason.SetPassType(PassType.SuperPass);
        // Halves are dropped, not rounded up: 1 gives 1.5 and counts 1, 3 gives 4.5 and counts 4,
        // 7 gives 10.5 and counts 10, 11 gives 16.5 and counts 16. Only 4 comes out even, at 6.
        Assert.Equal(
            [1, 4, 6, 10, 16],
            new[] { 1, 3, 4, 7, 11 }.Select(points => new BoardTaskItem { SeasonPoint = points }.GetMultipliedSeasonPoints())
        );
    }

    [Fact]
    public void WithoutAPaymentStoreTheSeasonHasOnlyTheFreeTrack()
    {
        using var season = new SeasonGame(store: false).OpenSeason();
        Assert.Null(HeadlessEngine.FindVisibleNode("PaidRewardTile"));
        Assert.Null(HeadlessEngine.FindVisibleNode("OfferButton"));
        // On the free track the points of the phases are the whole goal: one less is not enough,
        // and the exact sum is.
        SeasonPassCheats.AddSeasonPoints(season.PointsOfAllPhases - 1);
        Assert.False(season.Season.AreAllRewardsEarned);
        SeasonPassCheats.AddSeasonPoints(1);
        Assert.True(season.Season.AreAllRewardsEarned);
        season.RestartLater(SeasonGame.SecondsUntilSeasonEnd + 100);
        season.Tap("ContinueButton");
        // The board week's popup may open by itself after the season's; it has to go before the
        // test can demand that no popup is left.
        season.CloseBoardWeekPopup();
        Assert.Equal((true, "none"), (season.SavedSeason.Removed, season.Game.PopupName));
    }

    [Fact]
    public void WithoutAPaymentStoreThePointsAnimationEndsAtTheLastPhase()
    {
        using var season = new SeasonGame(store: false).OpenSeason();
        season.CloseTopPopup();
        // Five points more than the track holds. The animation must stop at the last phase, hide
        // the progress and still clear the waiting points, surplus included.
        SeasonPassCheats.AddSeasonPoints(season.PointsOfAllPhases + 5);
        season.Tap("SeasonPassIcon/Button");
        var popup = PopupManager.FindActivePopup<SeasonPassTrackPopup>()!;
        var last = $"{season.Season.TrackConfig.Phases.Count}";
        Assert.Equal(last, popup.PhaseNumberText.Text);
        Assert.False(popup.ProgressParent.Active);
        Assert.Equal(0, season.SavedSeason.WaitingPopupPoint);
    }

    [Fact]
    public void TheHomeIconShowsAFullRingForAFullTrackAndAnExclamationMarkAtTheEnd()
    {
        using var season = new SeasonGame().OpenSeason();
        season.CloseTopPopup();
        SeasonPassCheats.AddSeasonPoints(season.PointsOfAllPhases + 5);
        season.WaitUntilRewardsHaveLanded();
        var icon = HeadlessEngine.FindVisibleNode("SeasonPassIcon")!.GetComponent<SeasonPassHomeIcon>()!;
        // The surplus must not push the ring beyond its maximum.
        Assert.Equal(icon.ProgressBar.maxValue, icon.ProgressBar.currentValue);
        var badge = icon.NotificationBadge!;
        Assert.Equal((true, false), (badge.NotificationText.Node.Active, badge.ExclamationMark.Active));
        season.Game.ShiftClock(SeasonGame.SecondsUntilSeasonEnd + 100);
        // The record is marked as finished only while the game runs on after the clock has moved;
        // the icon then gets a moment to change its badge.
        season.Game.RunUntil(() => season.SavedSeason.IsFinished);
        season.Game.RunFor(0.1f);
        Assert.Equal((false, true), (badge.NotificationText.Node.Active, badge.ExclamationMark.Active));
    }

    [Fact]
    public void ARewardClaimedAboveAnEventBoardFliesOnThatBoard()
    {
        using var game = new BoardWeeksTests.BoardWeekGame();
        HeadlessEngine.EnableFeatures("SeasonPass");
        // The restart lets the game begin with the season enabled.
        game.Restart();
        game.SkipIntroductions();
        game.GoHome();
        game.OpenEventBoard();
        SeasonPassTrackPopup.Open(CurrentGame.Season!);
        game.RunFor(6);
        game.Tap("FreeRewardTile/ClaimButton");
        game.RunFor(1);
        game.Tap("SeasonPassTrackPopup/CloseButton");
        // The reward is looked for shortly after the track closes, while it is still in the air;
        // waiting for rest would miss it.
        game.RunFor(0.3f);
        Assert.True(FlyingObject.FlyingObjectCount > 0);
    }

    /// <summary>
    /// Phases may need other points in another balance group, so the player's points are set to the start of the reached phase.
    /// </summary>
    [Fact]
    public void ANewBalanceGroupKeepsTheReachedPhase()
    {
        const int Points = 161;
        using var season = new SeasonGame().OpenSeason();
        SeasonPassCheats.AddSeasonPoints(Points);
        var phase = season.SavedSeason.Phase;
        var pointsAtPhaseStart = season.Season.TrackConfig.GetPointsAtPhaseStart(phase);
        // Guards the choice of 161: if the points lay exactly at the start of a phase, the reset
        // to that start could not be seen.
        Assert.True(pointsAtPhaseStart < Points);
        season.User.BalanceTestEntity = new() { SavedGroup = -1 };
        // The changed group has to be saved before the restart, which goes on from the saved
        // state.
        season.User.SaveBoard();
        season.RestartLater(60);
        Assert.Equal((phase, pointsAtPhaseStart), (season.SavedSeason.Phase, season.SavedSeason.Point));
        // The 161 points were still waiting to be animated. They are dropped with the reset, since
        // the sum they belonged to no longer holds.
        Assert.Equal(0, season.SavedSeason.WaitingPopupPoint);
    }

    /// <summary>
    /// Tries 0, 1, 2 and so on and returns the smallest sum that earns everything, so one point
    /// less is never enough. First throws if no sum below 99,999 will do.
    /// </summary>
    private static int GetPointsForAllRewards(SeasonGame season) =>
        Enumerable.Range(0, 99_999).First(season.Season.AreAllRewardsEarnedAtPoints);

    /// <summary>
    /// Lays out the items that the tasks ask for, lets the board come to rest and then finishes one
    /// task. Points may still be on their way to the season's icon afterwards, which is why callers
    /// wait for them.
    /// </summary>
    private static void CompleteTask(SeasonGame season)
    {
        season.Game.PutItemsForTasks();
        season.WaitUntilRewardsHaveLanded();
        season.Tap("DoneButton");
    }
}
