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
        var claims = new Heard<ReportEvent.SeasonPassClaimClicked>();
        season.Game.Tap("FreeClaimableController/ClaimButton");
        season.Game.Step(0.1f);
        Assert.Equal(new(0, IsPaid: false, (0, 15)), Assert.Single(claims));
        season.Crash();
        Assert.Equal(energy + 10, season.User.Energy);
        season.GoHome();
        season.Tap("SeasonPassIcon/ButtonComponent");
        var present = PopupManager.GetActivePopup<SeasonPassUIController>()!.Node.GetInChildren<SeasonPassClaimableController>()!;
        Assert.Equal((false, true), (present.ClaimButton.Node.Active, present.TickImage.Active));
    }

    [Fact]
    public void APresentIsOpenOnlyWhenItsPhaseIsFullAndItsSideUnlocked()
    {
        using var game = new SeasonGame().OpenSeason();
        var season = game.Play(new(15) { Point = 100 });
        Assert.Equal([true, true, false], Enumerable.Range(0, 3).Select(phase => Claim(phase, withPass: false)));
        Assert.False(Claim(1, withPass: true));
        season.Record.SetPass(PassType.SuperPass);
        Assert.Equal((true, false), (Claim(1, withPass: true), Claim(1, withPass: true)));

        bool Claim(int phase, bool withPass) =>
            season.Claim(season.Rules.Phases.Prepend(season.Rules.FreePhase).ElementAt(phase), withPass) != null;
    }

    [Fact]
    public void TasksThrowPointsAtTheStripAndTheReplayWaitsUntilItHasBeenSeen()
    {
        using var season = new SeasonGame().OpenSeason();
        season.Tap("FreeClaimableController/ClaimButton");
        season.Close();
        season.Tap("PlayButton");
        season.Game.Board.BoardEntity.BoardTask.ActiveTasks[0].SeasonPoint = 28;
        season.Game.Stock();
        season.Settle();
        season.Tap("DoneButton");
        Assert.Equal((28, 28, 2), (season.Record.Point, season.Record.WaitingPopupPoint, season.Record.Phase));
        season.Game.StepUntil(() => SeasonPassHandler.Current is { IsPhaseUpdating: false });
        Assert.Equal(LocalizedTexts.Get("key_claim_big"), SeasonPassHandler.FindStripIcon()!.ClockText.Text);

        season.SwipeStrip();
        season.Game.Tap("SeasonPassStripIcon/Button");
        season.Game.Step(1.5f);
        season.Crash();
        Assert.Equal((28, 28), (season.Record.Point, season.Record.WaitingPopupPoint));
        season.SwipeStrip();
        season.Tap("SeasonPassStripIcon/Button");
        Assert.Equal((28, 0), (season.Record.Point, season.Record.WaitingPopupPoint));
        Assert.Equal("8/50", PopupManager.GetActivePopup<SeasonPassUIController>()!.ProgressBar.ProgressTextRatio!.Text);

        season.Close();
        Assert.True(ArePointsPromised());
        var whole = Enumerable.Range(0, 99_999).First(season.Season.IsFullWith);
        SeasonPassCheats.AddSeasonPoints(whole - season.Record.Point - 1);
        season.Game.Board.BoardEntity.BoardTask.ActiveTasks.ForEach(task => task.SeasonPoint = 2);
        season.Game.Stock();
        season.Settle();
        season.Tap("DoneButton");
        season.Game.StepUntil(() => SeasonPassHandler.Current is { IsPhaseUpdating: false });
        Assert.False(ArePointsPromised());
        // Its presents are still to be fetched, also another day.
        season.Crash();
        Assert.True(SeasonPassHandler.FindStripIcon() is { IsDestroyed: false });

        bool ArePointsPromised() =>
            Node
                .Root.GetAllInChildren<BoardTaskItemCurrencyPanelView>(activeOnly: true)
                .Exists(reward =>
                    reward.Node.GetAllInChildren<Picture>(activeOnly: true).Exists(picture => picture.Sprite == season.Season.Coin)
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
        foreach (var phase in season.Season.Rules.Phases.Select(phase => phase.PhaseID).Append(0))
        foreach (var side in new[] { false, true })
            if ((phase, side) != (3, isPaid))
                season.Record.PerformClaim(phase, side);
        (season.Record.IsPaidAnimationWaiting, season.Record.WaitingPopupPoint) = (false, 0);
        season.Tap("SeasonPassIcon/ButtonComponent");
        var button = Node.Root.GetAllInChildren<SeasonPassClaimableController>().Single(present => present.IsWaiting).ClaimButton.Node;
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
        season.Game.Tap("SeasonPassIcon/ButtonComponent");
        season.Game.Step(0.5f);
        var presents = Node.Root.GetAllInChildren<SeasonPassPaidClaimableController>();
        season.Game.TapOn(presents[1].RewardBackground.Node);
        Assert.Empty(Node.Root.GetAllInChildren<WarningText>(activeOnly: true));

        var locks = presents.ConvertAll(present => present.PhaseLock.Node);
        List<int> hanging = [];
        while (hanging is not [.., 0])
        {
            season.Game.Frames(1);
            hanging.Add(locks.Count(each => each.Active));
        }
        Assert.Equal([locks.Count, 0], hanging.Distinct());
        Assert.InRange(hanging.Count, 30, 120);
        Assert.Equal((true, true), (presents[1].IsWaiting, presents[1].ClaimButton.Node.Scale.X < 0.5f));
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
        season.Game.Tap("SeasonPassIcon/ButtonComponent");
        season.Game.Step(2);
        if (way == "drag")
            season.Game.Drag("px:300,2000", "px:300,900");
        else if (way == "wheel")
            season.Game.Wheel("px:300,1500", -3);
        season.Settle();
        Assert.Equal(way != "", PopupManager.GetActivePopup<SeasonPassUIController>()!.Track.Offset.Y > 500);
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
        season.Game.TakeFromStore();
        season.Game.Step(secondsAfterTheTap);
        season.Crash();
        season.Game.Step(2);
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
        PurchaseButton.Buy(season.Season.GetPackage(PassType.Upgrade)!);
        season.Game.TakeFromStore();
        season.Game.StepUntil(() => season.Game.PopupName == nameof(SeasonPassPurchaseSuccessPopup));
        season.Settle();
        Assert.Equal((30, energy, 6), (season.Record.Point, season.User.Energy, new BoardTaskItem { SeasonPoint = 4 }.GetSeasonPoint()));
        season.Tap("ContinueButton");
        Assert.Equal((nameof(SeasonPassUIController), 0), (season.Game.PopupName, season.Record.WaitingPopupPoint));
        // They may be the last that there are to earn.
        SeasonPassCheats.AddSeasonPoints(Enumerable.Range(0, 99_999).First(season.Season.IsFullWith) - 31);
        Assert.False(season.Season.IsFull);
        season.Record.IsPaidSuper = false;
        season.Season.GetPackage(PassType.Upgrade)!.Book(season.Game.Master.BoardEntity, new(), new());
        Assert.True(season.Season.IsFull);
    }

    /// <summary>All that the super pass has beyond the gold one is points.</summary>
    [Fact]
    public void WhereNoPointCountsAnyMoreTheSuperPassIsNotSold()
    {
        using var season = new SeasonGame().OpenSeason();
        SeasonPassCheats.AddSeasonPoints(Enumerable.Range(0, 99_999).First(season.Season.IsFullWith));
        season.Tap("OfferButton");
        Assert.Null(HeadlessEngine.Visible("SuperPassPurchaseButton"));
        season.Game.Tap("SeasonPassGoldOfferPopup/PurchaseButton");
        season.Game.TakeFromStore();
        season.Game.StepUntil(() => season.Game.PopupName == nameof(SeasonPassPurchaseSuccessPopup));
        season.Settle();
        season.Tap("ContinueButton");
        Assert.Null(HeadlessEngine.Visible("OfferButton"));
        season.Close();
        ShopPopup.Open(new(IsUserClick: true, IsShopIconClick: true));
        season.Settle();
        Assert.Null(HeadlessEngine.Visible("SeasonPassSection"));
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
        PurchaseButton.Buy(season.Season.GetPackage(PassType.GoldPass)!);
        season.Game.TakeFromStore();
        season.Game.StepUntil(() => season.Game.PopupName == nameof(SeasonPassPurchaseSuccessPopup));
        season.Settle();
        season.Game.MoveClock(SeasonGame.UntilTheEnd + 1);
        season.Game.Step(1);
        season.Game.Tap("ContinueButton");
        // It waits at home.
        if (isAtBoard)
        {
            season.Game.Step(3);
            Assert.Equal("none", season.Game.PopupName);
            season.Tap("HomeButton");
        }
        season.Game.StepUntil(() => season.Game.PopupName is not ("none" or nameof(SeasonPassPurchaseSuccessPopup)));
        Assert.Equal(nameof(SeasonPassPresentsPopup), season.Game.PopupName);
    }

    [Fact]
    public void AnOfferLeadsBackToWhereItWasOpened()
    {
        using var season = new SeasonGame().OpenSeason();
        var phases = Node.Root.GetAllInChildren<SeasonPassPhaseItemUI>().OrderByDescending(row => row.Node.WorldPosition.Y);
        Assert.Equal(
            Enumerable.Range(0, season.Season.Rules.Phases.Count + 1).Select(phase => $"{phase}"),
            phases.Select(row => row.PhaseNo.Text)
        );
        season.Tap("InfoIcon");
        season.Close();
        season.Tap("OfferButton");
        season.Close();
        Assert.Equal(nameof(SeasonPassUIController), season.Game.PopupName);
        season.Close();
        Assert.Equal("none", season.Game.PopupName);

        ShopPopup.Open(new(IsUserClick: true, IsShopIconClick: true));
        season.Settle();
        season.Tap("SeasonPassSection/OfferButton");
        Assert.Equal(nameof(SeasonPassSuperOfferPopup), season.Game.PopupName);
        season.Close();
        Assert.Equal(nameof(ShopPopup), season.Game.PopupName);
        season.Close();

        season.Tap("EnergyPanelBackground");
        season.Tap("SeasonPassEnergyStrip/OfferButton");
        Assert.Equal(nameof(SeasonPassSuperOfferPopup), season.Game.PopupName);
        season.Close();
        Assert.Equal(nameof(EnergyPopup), season.Game.PopupName);
        season.Close();

        season.Record.SetPass(PassType.GoldPass);
        season.Tap("EnergyPanelBackground");
        Assert.Null(HeadlessEngine.Visible("SeasonPassEnergyStrip"));
    }

    [Fact]
    public void WithoutANetworkTheShopLeadsToNoOffer()
    {
        using var season = new SeasonGame().OpenSeason();
        season.Close();
        season.Return(60, new ShopTests.ScriptedStore());
        ShopPopup.Open(new(IsUserClick: true, IsShopIconClick: true));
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
            new[] { 1, 3, 4, 7, 11 }.Select(points => new BoardTaskItem { SeasonPoint = points }.GetSeasonPoint())
        );
    }

    [Fact]
    public void WithoutAStoreTheFreeTrackStandsAloneAndEndsWithoutALastChance()
    {
        using var season = new SeasonGame(store: false).OpenSeason();
        Assert.Null(HeadlessEngine.Visible("PaidClaimableController"));
        Assert.Null(HeadlessEngine.Visible("OfferButton"));
        SeasonPassCheats.AddSeasonPoints(season.WholeTrack - 1);
        Assert.False(season.Season.IsFull);
        SeasonPassCheats.AddSeasonPoints(1);
        Assert.True(season.Season.IsFull);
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
        season.Tap("SeasonPassIcon/ButtonComponent");
        var popup = PopupManager.GetActivePopup<SeasonPassUIController>()!;
        var last = $"{season.Season.Rules.Phases.Count}";
        Assert.Equal((last, false, 0), (popup.PhaseNoText.Text, popup.ProgressParent.Active, season.Record.WaitingPopupPoint));
    }

    [Fact]
    public void TheIconHasAFullRingWhenTheTrackIsDoneAndAnExclamationMarkWhenTheTimeIsUp()
    {
        using var season = new SeasonGame().OpenSeason();
        season.Close();
        SeasonPassCheats.AddSeasonPoints(season.WholeTrack + 5);
        season.Settle();
        var icon = HeadlessEngine.Visible("SeasonPassIcon")!.Get<SeasonPassButtonController>()!;
        Assert.Equal(icon.ProgressBar.maxValue, icon.ProgressBar.currentValue);
        Assert.Equal((true, false), (icon.NotificationBadge!.NotificationText.Node.Active, icon.NotificationBadge.ExclamationMark.Active));
        season.Game.MoveClock(SeasonGame.UntilTheEnd + 100);
        season.Game.StepUntil(() => season.Record.IsFinished);
        season.Game.Step(0.1f);
        Assert.Equal((false, true), (icon.NotificationBadge.NotificationText.Node.Active, icon.NotificationBadge.ExclamationMark.Active));
    }

    [Fact]
    public void WhatIsClaimedOverAnEventsBoardFliesThere()
    {
        using var game = new BoardWeeksTests.EventPlay();
        HeadlessEngine.AlsoRun("SeasonPass");
        game.Reopen();
        game.SkipIntroductions();
        game.GoHome();
        game.Enter();
        SeasonPassUIController.Open(CurrentGame.Season!);
        game.Step(6);
        game.Tap("FreeClaimableController/ClaimButton");
        game.Step(1);
        game.Tap("SeasonPassUIController/CloseButton");
        game.Step(0.3f);
        Assert.True(FlyingObject.Airborne > 0);
    }

    /// <summary>The first balance that she comes under has other numbers of points.</summary>
    [Fact]
    public void ANewBalanceLeavesThePhaseThatSheHasReached()
    {
        using var season = new SeasonGame().OpenSeason();
        SeasonPassCheats.AddSeasonPoints(161);
        var (phase, points) = (season.Record.Phase, season.Season.Rules.FindPointsFromPhase(season.Record.Phase));
        Assert.True(points < 161);
        season.User.BalanceTestEntity = new() { SavedGroup = -1 };
        season.User.SaveBoard();
        season.Return(60);
        Assert.Equal((phase, points, 0), (season.Record.Phase, season.Record.Point, season.Record.WaitingPopupPoint));
    }
}
