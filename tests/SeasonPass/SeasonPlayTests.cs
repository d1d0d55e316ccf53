using Tests.TasksTests;
using PassType = RibbonRoom.ShopSeasonPassPackage.SeasonPassPackageType;

namespace Tests.SeasonPassTests;

/// <summary>A season as its player lives through it.</summary>
public sealed class SeasonPlayTests
{
    [Fact]
    public void APresentIsClaimedOnceHoweverTheGameEnds()
    {
        using var season = new SeasonGame().OpenSeason();
        int energy = season.User.Energy;
        var claims = new Heard<ReportEvents.SeasonPassRewardClaimed>();
        season.Game.Tap("FreeRewardTile/ClaimButton");
        season.Game.RunFor(0.1f);
        Assert.Equal(new(0, IsPaid: false, (0, 15)), Assert.Single(claims));
        season.Crash();
        Assert.Equal(energy + 10, season.User.Energy);
        season.GoHome();
        season.Tap("SeasonPassIcon/Button");
        var present = PopupManager.FindActivePopup<SeasonPassTrackPopup>()!.Node.GetComponentInChildren<SeasonPassRewardTile>()!;
        Assert.Equal((false, true), (present.ClaimButton.Node.Active, present.CheckMarkImage.Active));
    }

    [Fact]
    public void APresentIsOpenOnlyWhenItsPhaseIsFullAndItsSideUnlocked()
    {
        using var game = new SeasonGame().OpenSeason();
        var season = game.Play(new(15) { Point = 100 });
        Assert.Equal([true, true, false], Enumerable.Range(0, 3).Select(phase => Claim(phase, withPass: false)));
        Assert.False(Claim(1, withPass: true));
        season.SavedProgress.SetPass(PassType.SuperPass);
        Assert.Equal((true, false), (Claim(1, withPass: true), Claim(1, withPass: true)));

        bool Claim(int phase, bool withPass) =>
            season.ClaimReward(season.TrackConfig.Phases.Prepend(season.TrackConfig.FreePhase).ElementAt(phase), withPass) != null;
    }

    [Fact]
    public void TasksThrowPointsAtTheStripAndTheReplayWaitsUntilItHasBeenSeen()
    {
        using var season = new SeasonGame().OpenSeason();
        season.Tap("FreeRewardTile/ClaimButton");
        season.Close();
        season.Tap("PlayButton");
        season.Game.Board.BoardEntity.BoardTask.ActiveTasks[0].SeasonPoint = 28;
        season.Game.PutTaskItems();
        season.Settle();
        season.Tap("DoneButton");
        Assert.Equal((28, 28, 2), (season.Record.Point, season.Record.WaitingPopupPoint, season.Record.Phase));
        season.Game.RunUntil(() => SeasonPassHandler.Current is { AreNewPhasePointsFlying: false });
        Assert.Equal(LocalizedTexts.Get("key_claim_big"), SeasonPassHandler.FindTaskStripIcon()!.StatusText.Text);

        season.SwipeStrip();
        season.Game.Tap("SeasonPassStripIcon/Button");
        season.Game.RunFor(1.5f);
        season.Crash();
        Assert.Equal((28, 28), (season.Record.Point, season.Record.WaitingPopupPoint));
        season.SwipeStrip();
        season.Tap("SeasonPassStripIcon/Button");
        Assert.Equal((28, 0), (season.Record.Point, season.Record.WaitingPopupPoint));
        Assert.Equal("8/50", PopupManager.FindActivePopup<SeasonPassTrackPopup>()!.ProgressBar.ProgressTextRatio!.Text);

        season.Close();
        Assert.True(ArePointsPromised());
        var whole = Enumerable.Range(0, 99_999).First(season.Season.IsEverythingEarnedAtPoints);
        SeasonPassCheats.AddSeasonPoints(whole - season.Record.Point - 1);
        season.Game.Board.BoardEntity.BoardTask.ActiveTasks.ForEach(task => task.SeasonPoint = 2);
        season.Game.PutTaskItems();
        season.Settle();
        season.Tap("DoneButton");
        season.Game.RunUntil(() => SeasonPassHandler.Current is { AreNewPhasePointsFlying: false });
        Assert.False(ArePointsPromised());
        // Its presents are still to be fetched, also another day.
        season.Crash();
        Assert.True(SeasonPassHandler.FindTaskStripIcon() is { IsDestroyed: false });

        bool ArePointsPromised() =>
            Node
                .Root.GetComponentsInChildren<TaskCardRewardsPanel>(activeOnly: true)
                .Exists(reward =>
                    reward
                        .Node.GetComponentsInChildren<Picture>(activeOnly: true)
                        .Exists(picture => picture.Sprite == season.Season.PointSprite)
                );
    }

    /// <summary>The icon has told her that there is one.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheTrackOpensAtThePresentThatWaits(bool isPaid)
    {
        using var season = new SeasonGame().OpenSeason();
        season.Close();
        season.Record.SetPass(PassType.GoldPass);
        SeasonPassCheats.AddSeasonPoints(season.WholeTrack - 1);
        foreach (var phase in season.Season.TrackConfig.Phases.Select(phase => phase.PhaseID).Append(0))
        foreach (var side in new[] { false, true })
            if ((phase, side) != (3, isPaid))
                season.Record.TryMarkAsClaimed(phase, side);
        (season.Record.IsPaidAnimationWaiting, season.Record.WaitingPopupPoint) = (false, 0);
        season.Tap("SeasonPassIcon/Button");
        var button = Node.Root.GetComponentsInChildren<SeasonPassRewardTile>().Single(present => present.IsClaimable).ClaimButton.Node;
        Assert.InRange(Seen.PlaceOf(button).Center.Y, 300, 1700);
    }

    /// <summary>She sees them hang for a second. Until then a tap does not send her to fill a bar that is full.</summary>
    [Fact]
    public void WithThePassAllLocksSpringOpenTogetherAndTheButtonsGrow()
    {
        using var season = new SeasonGame().OpenSeason();
        season.Close();
        SeasonPassCheats.AddSeasonPoints(60);
        season.Record.WaitingPopupPoint = 0;
        season.Record.SetPass(PassType.GoldPass);
        season.Game.Tap("SeasonPassIcon/Button");
        season.Game.RunFor(0.5f);
        var presents = Node.Root.GetComponentsInChildren<SeasonPassPaidRewardTile>();
        season.Game.TapOn(presents[1].RewardBackground.Node);
        Assert.Empty(Node.Root.GetComponentsInChildren<WarningText>(activeOnly: true));

        var locks = presents.ConvertAll(present => present.LockFigure.Node);
        List<int> hanging = [];
        while (hanging is not [.., 0])
        {
            season.Game.RunFrames(1);
            hanging.Add(locks.Count(each => each.Active));
        }
        Assert.Equal([locks.Count, 0], hanging.Distinct());
        Assert.InRange(hanging.Count, 30, 120);
        Assert.Equal((true, true), (presents[1].IsClaimable, presents[1].ClaimButton.Node.Scale.X < 0.5f));
        season.Settle();
        Assert.Equal(Vector2.One, presents[1].ClaimButton.Node.Scale);
    }

    /// <summary>The replay of new points ends at the first present, at the top.</summary>
    [Theory]
    [InlineData("")]
    [InlineData("drag")]
    [InlineData("wheel")]
    public void TheTrackStaysWhereSheHasScrolledItDuringTheReplay(string way)
    {
        using var season = new SeasonGame().OpenSeason();
        season.Close();
        SeasonPassCheats.AddSeasonPoints(60);
        season.Game.Tap("SeasonPassIcon/Button");
        season.Game.RunFor(2);
        if (way == "drag")
            season.Game.Drag("px:300,2000", "px:300,900");
        else if (way == "wheel")
            season.Game.ScrollWheel("px:300,1500", -3);
        season.Settle();
        Assert.Equal(way != "", PopupManager.FindActivePopup<SeasonPassTrackPopup>()!.TrackScrollView.Offset.Y > 500);
    }

    [Theory]
    [InlineData(1.05f)]
    [InlineData(1.5f)]
    [InlineData(1.6f)]
    [InlineData(4)]
    public void APassIsBoughtOnceWhateverHappens(float secondsAfterTheTap)
    {
        using var season = new SeasonGame().OpenSeason();
        season.Tap("OfferButton");
        int energy = season.User.Energy;
        season.Game.Tap("GoldPassPurchaseButton");
        season.Game.ConfirmPurchase();
        season.Game.RunFor(secondsAfterTheTap);
        season.Crash();
        season.Game.RunFor(2);
        Assert.Equal((true, false, energy + 200), (season.Record.IsPaid, season.Record.IsPaidSuper, season.User.Energy));
        season.Crash();
        Assert.Equal(energy + 200, season.User.Energy);
    }

    [Fact]
    public void AnUpgradeBringsPointsAtOnceAndMoreForEveryTask()
    {
        using var season = new SeasonGame().OpenSeason();
        season.Record.SetPass(PassType.GoldPass);
        int energy = season.User.Energy;
        PurchaseButton.StartPurchase(season.Season.GetPackage(PassType.Upgrade)!);
        season.Game.ConfirmPurchase();
        season.Game.RunUntil(() => season.Game.PopupName == nameof(SeasonPassPurchaseSuccessPopup));
        season.Settle();
        Assert.Equal(
            (30, energy, 6),
            (season.Record.Point, season.User.Energy, new BoardTaskItem { SeasonPoint = 4 }.GetMultipliedSeasonPoints())
        );
        season.Tap("ContinueButton");
        Assert.Equal((nameof(SeasonPassTrackPopup), 0), (season.Game.PopupName, season.Record.WaitingPopupPoint));
        // They may be the last that there are to earn.
        SeasonPassCheats.AddSeasonPoints(Enumerable.Range(0, 99_999).First(season.Season.IsEverythingEarnedAtPoints) - 31);
        Assert.False(season.Season.IsEverythingEarned);
        season.Record.IsPaidSuper = false;
        season.Season.GetPackage(PassType.Upgrade)!.OnGranted(season.Game.Master.BoardEntity, new(), new());
        Assert.True(season.Season.IsEverythingEarned);
    }

    /// <summary>All that the super pass has beyond the gold one is points.</summary>
    [Fact]
    public void WhereNoPointCountsAnyMoreTheSuperPassIsNotSold()
    {
        using var season = new SeasonGame().OpenSeason();
        SeasonPassCheats.AddSeasonPoints(Enumerable.Range(0, 99_999).First(season.Season.IsEverythingEarnedAtPoints));
        season.Tap("OfferButton");
        Assert.Null(HeadlessEngine.FindVisibleNode("SuperPassPurchaseButton"));
        season.Game.Tap("SeasonPassGoldOfferPopup/PurchaseButton");
        season.Game.ConfirmPurchase();
        season.Game.RunUntil(() => season.Game.PopupName == nameof(SeasonPassPurchaseSuccessPopup));
        season.Settle();
        season.Tap("ContinueButton");
        Assert.Null(HeadlessEngine.FindVisibleNode("OfferButton"));
        season.Close();
        ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        season.Settle();
        Assert.Null(HeadlessEngine.FindVisibleNode("SeasonPassSection"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheThanksForAPassLeadToTheFarewellIfTheSeasonEndsMeanwhile(bool isAtBoard)
    {
        using var season = new SeasonGame().OpenSeason();
        if (isAtBoard)
        {
            season.Close();
            season.Tap("PlayButton");
        }
        PurchaseButton.StartPurchase(season.Season.GetPackage(PassType.GoldPass)!);
        season.Game.ConfirmPurchase();
        season.Game.RunUntil(() => season.Game.PopupName == nameof(SeasonPassPurchaseSuccessPopup));
        season.Settle();
        season.Game.ShiftClock(SeasonGame.UntilTheEnd + 1);
        season.Game.RunFor(1);
        season.Game.Tap("ContinueButton");
        // It waits at home.
        if (isAtBoard)
        {
            season.Game.RunFor(3);
            Assert.Equal("none", season.Game.PopupName);
            season.Tap("HomeButton");
        }
        season.Game.RunUntil(() => season.Game.PopupName is not ("none" or nameof(SeasonPassPurchaseSuccessPopup)));
        Assert.Equal(nameof(SeasonPassRemainingRewardsPopup), season.Game.PopupName);
    }

    [Fact]
    public void AnOfferLeadsBackToWhereItWasOpened()
    {
        using var season = new SeasonGame().OpenSeason();
        var phases = Node.Root.GetComponentsInChildren<SeasonPassTrackRow>().OrderByDescending(row => row.Node.WorldPosition.Y);
        Assert.Equal(
            Enumerable.Range(0, season.Season.TrackConfig.Phases.Count + 1).Select(phase => $"{phase}"),
            phases.Select(row => row.PhaseNumberText.Text)
        );
        season.Tap("InfoIcon");
        season.Close();
        season.Tap("OfferButton");
        season.Close();
        Assert.Equal(nameof(SeasonPassTrackPopup), season.Game.PopupName);
        season.Close();
        Assert.Equal("none", season.Game.PopupName);

        ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        season.Settle();
        season.Tap("SeasonPassSection/OfferButton");
        Assert.Equal(nameof(SeasonPassSuperOfferPopup), season.Game.PopupName);
        season.Close();
        Assert.Equal(nameof(ShopPopup), season.Game.PopupName);
        season.Close();

        season.Tap("EnergyPanel");
        season.Tap("SeasonPassEnergyBanner/OfferButton");
        Assert.Equal(nameof(SeasonPassSuperOfferPopup), season.Game.PopupName);
        season.Close();
        Assert.Equal(nameof(EnergyPopup), season.Game.PopupName);
        season.Close();

        season.Record.SetPass(PassType.GoldPass);
        season.Tap("EnergyPanel");
        Assert.Null(HeadlessEngine.FindVisibleNode("SeasonPassEnergyBanner"));
    }

    [Fact]
    public void WithoutANetworkTheShopLeadsToNoOffer()
    {
        using var season = new SeasonGame().OpenSeason();
        season.Close();
        season.Return(60, new ShopTests.ScriptedStore());
        ShopPopup.Open(new(IsOpenedByPlayer: true, IsShopIconClick: true));
        season.Settle();
        foreach (var isOnline in new[] { false, true })
        {
            Device.IsOnline = isOnline;
            season.Tap("SeasonPassSection/OfferButton");
            Assert.Equal(isOnline ? nameof(SeasonPassSuperOfferPopup) : nameof(ShopPopup), season.Game.PopupName);
        }
    }

    [Fact]
    public void TheSuperPassGivesHalfAsManyPointsMoreInWholePoints()
    {
        using var season = new SeasonGame().OpenSeason();
        season.Record.SetPass(PassType.SuperPass);
        Assert.Equal(
            [1, 4, 6, 10, 16],
            new[] { 1, 3, 4, 7, 11 }.Select(points => new BoardTaskItem { SeasonPoint = points }.GetMultipliedSeasonPoints())
        );
    }

    [Fact]
    public void WithoutAStoreTheFreeTrackStandsAloneAndEndsWithoutALastChance()
    {
        using var season = new SeasonGame(store: false).OpenSeason();
        Assert.Null(HeadlessEngine.FindVisibleNode("PaidRewardTile"));
        Assert.Null(HeadlessEngine.FindVisibleNode("OfferButton"));
        SeasonPassCheats.AddSeasonPoints(season.WholeTrack - 1);
        Assert.False(season.Season.IsEverythingEarned);
        SeasonPassCheats.AddSeasonPoints(1);
        Assert.True(season.Season.IsEverythingEarned);
        season.Return(SeasonGame.UntilTheEnd + 100);
        season.Tap("ContinueButton");
        season.PassTheGarden();
        Assert.Equal((true, "none"), (season.Record.Removed, season.Game.PopupName));
    }

    [Fact]
    public void TheReplayOfAFreeTrackThatStandsAloneEndsWithItsLastPhase()
    {
        using var season = new SeasonGame(store: false).OpenSeason();
        season.Close();
        SeasonPassCheats.AddSeasonPoints(season.WholeTrack + 5);
        season.Tap("SeasonPassIcon/Button");
        var popup = PopupManager.FindActivePopup<SeasonPassTrackPopup>()!;
        var last = $"{season.Season.TrackConfig.Phases.Count}";
        Assert.Equal((last, false, 0), (popup.PhaseNumberText.Text, popup.ProgressParent.Active, season.Record.WaitingPopupPoint));
    }

    [Fact]
    public void TheIconHasAFullRingWhenTheTrackIsDoneAndAnExclamationMarkWhenTheTimeIsUp()
    {
        using var season = new SeasonGame().OpenSeason();
        season.Close();
        SeasonPassCheats.AddSeasonPoints(season.WholeTrack + 5);
        season.Settle();
        var icon = HeadlessEngine.FindVisibleNode("SeasonPassIcon")!.GetComponent<SeasonPassHomeIcon>()!;
        Assert.Equal(icon.ProgressBar.maxValue, icon.ProgressBar.currentValue);
        Assert.Equal((true, false), (icon.NotificationBadge!.NotificationText.Node.Active, icon.NotificationBadge.ExclamationMark.Active));
        season.Game.ShiftClock(SeasonGame.UntilTheEnd + 100);
        season.Game.RunUntil(() => season.Record.IsFinished);
        season.Game.RunFor(0.1f);
        Assert.Equal((false, true), (icon.NotificationBadge.NotificationText.Node.Active, icon.NotificationBadge.ExclamationMark.Active));
    }

    [Fact]
    public void WhatIsClaimedOverAnEventsBoardFliesThere()
    {
        using var game = new BoardWeeksTests.EventPlay();
        HeadlessEngine.EnableFeatures("SeasonPass");
        game.Restart();
        game.SkipIntroductions();
        game.GoHome();
        game.Enter();
        SeasonPassTrackPopup.Open(CurrentGame.Season!);
        game.RunFor(6);
        game.Tap("FreeRewardTile/ClaimButton");
        game.RunFor(1);
        game.Tap("SeasonPassTrackPopup/CloseButton");
        game.RunFor(0.3f);
        Assert.True(FlyingObject.FlyingCount > 0);
    }

    /// <summary>The first balance that she comes under has other numbers of points.</summary>
    [Fact]
    public void ANewBalanceLeavesThePhaseThatSheHasReached()
    {
        using var season = new SeasonGame().OpenSeason();
        SeasonPassCheats.AddSeasonPoints(161);
        var (phase, points) = (season.Record.Phase, season.Season.TrackConfig.GetPointsAtPhaseStart(season.Record.Phase));
        Assert.True(points < 161);
        season.User.BalanceTestEntity = new() { SavedGroup = -1 };
        season.User.SaveBoard();
        season.Return(60);
        Assert.Equal((phase, points, 0), (season.Record.Phase, season.Record.Point, season.Record.WaitingPopupPoint));
    }
}
