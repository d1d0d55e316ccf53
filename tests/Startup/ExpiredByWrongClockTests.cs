using Tests.TasksTests;

namespace Tests.StartupTests;

/// <summary>What a clock that ran ahead has ended in a closed game is there again as soon as the clock is right, without a change of screen.</summary>
public sealed class RunOutTests
{
    private const int Hour = 3600;

    /// <summary>Each runs for another hour; some are seen on the board and some at home.</summary>
    private static readonly (string Name, string Screen, Action<HeadlessGame, long> RunUntil, Func<HeadlessGame, bool> IsSeen)[] Things =
    [
        (
            "trade",
            "board",
            (game, end) =>
                game.Master.BoardEntity.Inventory.ArchiveTaskItems = [new(end / 1000, new ItemLinkID(1, 0)) { Activated = true }],
            _ => IsShown<ArchiveTaskIcon>()
        ),
        (
            "customer",
            "board",
            (game, end) => game.Tasks.TimeLimitedTaskEntity!.TaskEndTime = end,
            game => game.CardOf(BoardTaskType.TimeLimited) is { ContentNode.Active: true }
        ),
        (
            "unlimited energy",
            "board",
            (game, end) =>
                game.User.UnlimitedEnergyEntity = new()
                {
                    Active = true,
                    StartedTimeStampMs = end - 1,
                    Duration = 1,
                },
            game => game.User.UnlimitedEnergyEntity.Active
        ),
        (
            "full safe",
            "home",
            (game, end) =>
            {
                SafeCheats.FillSafe(180);
                var safe = game.User.PiggyBankEntity;
                (safe.FullPiggyBankPopupEndTime, safe.ShowPiggyOnStart, safe.WaitingPiggyBankGems) = (end, false, 0);
            },
            game => game.User.PiggyBankEntity is { PiggyBankTotalGemCount: 180, FullPiggyBankPopupEndTime: > 0 }
        ),
        (
            "starter pack",
            "home",
            (game, end) => game.Master.BoardEntity.GetShopEntity().StarterPackEntity.StarterPackFinishTime = end,
            _ => IsShown<StarterPackHomeIcon>()
        ),
    ];

    [Theory]
    [InlineData("board", 2 * Hour)]
    [InlineData("home", 2 * Hour)]
    // By then another customer has come.
    [InlineData("board", 72 * Hour)]
    // The date is set first, and the hour after it.
    [InlineData("home", 26 * Hour, 24 * Hour)]
    public void ItIsBackWhenTheClockIsRight(string screen, int ahead, int firstStep = 0)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessEngine.EnableFeatures("Safe");
        game.ReturnAt(14, starterPack: true);
        LookAt("board");
        game.RunUntil(() => game.CardOf(BoardTaskType.TimeLimited) != null);
        foreach (var thing in Things)
            thing.RunUntil(game, DateUtils.GetCurrentMilliseconds() + Hour * 1000);
        EventBusRaiser.SaveBoard();

        game.Restart(ahead);
        LookAt("board");
        LookAt("home");
        Assert.DoesNotContain(Things, thing => thing.Name != "customer" && thing.IsSeen(game));
        LookAt(screen);
        foreach (var step in new[] { firstStep, ahead - firstStep })
        {
            game.ShiftClock(-step);
            App.TryPauseForSleep();
            game.RunFor(1);
        }
        Assert.All(Things.Where(thing => thing.Screen == screen), thing => Assert.True(thing.IsSeen(game), thing.Name));
        LookAt(screen == "home" ? "board" : "home");
        Assert.All(Things.Where(thing => thing.Screen != screen), thing => Assert.True(thing.IsSeen(game), thing.Name));

        void LookAt(string other)
        {
            game.ListenFor(() => false);
            if (game.ScreenName == other)
                return;
            game.Tap(other == "home" ? "HomeButton" : "PlayButton");
            game.RunUntil(() => game.ScreenName == other);
            game.ListenFor(() => false);
        }
    }

    /// <summary>As in a start that is broken off before its board stands, or while the store does not answer.</summary>
    [Fact]
    public void WhatNobodyHasClearedAwayComesBackOnce()
    {
        using var game = new HeadlessGame().Start();
        var (record, now) = (game.Master.BoardEntity, DateUtils.GetCurrentMilliseconds());
        record.Inventory.ArchiveTaskItems = [new(now / 1000 + Hour, new ItemLinkID(1, 0)) { Activated = true }];
        (record.User.PiggyBankEntity.PiggyBankTotalGemCount, record.User.PiggyBankEntity.FullPiggyBankPopupEndTime) = (
            180,
            now + 1000 * Hour
        );
        game.ShiftClock(72 * Hour);
        record.MarkTimeUnverifiedSince(now, 72 * Hour * 1000L, clockAheadBy: 0);
        record.BackUpExpiringEntities();
        game.ShiftClock(-72 * Hour);
        record.ShiftAllTimers(-72 * Hour * 1000L);
        record.RestoreExpiredEntities();
        Assert.Equal(now / 1000 + Hour, Assert.Single(record.Inventory.ArchiveTaskItems).EndTimeSeconds);
        Assert.Equal((180, 0), (record.User.PiggyBankEntity.PiggyBankTotalGemCount, record.User.PiggyBankEntity.NextLevelPiggyBankGems));
    }

    [Fact]
    public void WhatSheTakesInItsLastSecondDoesNotComeBack()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessEngine.EnableFeatures("Safe");
        game.ReturnAt(14, starterPack: true);
        game.RunUntil(() => game.CardOf(BoardTaskType.TimeLimited) != null);
        var customer = game.CardOf(BoardTaskType.TimeLimited)!;
        game.Supply(customer);
        game.RunFor(2);
        var (record, now) = (game.Master.BoardEntity, DateUtils.GetCurrentMilliseconds());
        foreach (var thing in Things)
            thing.RunUntil(game, now + 900);
        record.MarkTimeUnverifiedSince(now - 2 * Hour * 1000, Hour * 1000, clockAheadBy: 0);
        record.BackUpExpiringEntities();

        game.PressDone(customer);
        CurrentGame.ItemChains.MarkArchiveTaskRemoved(new ItemLinkID(1, 0));
        foreach (var package in new ShopBasePackage[] { IAPController.GetPackagesConfig().FindStarterPack()!, SafeHandler.CurrentPackage! })
            PurchaseGranter.GrantPackage(package, PendingPurchase.CreatePendingPurchase(package, click: default), record);
        game.RunFor(2);
        game.ShiftClock(-Hour);
        App.TryPauseForSleep();
        game.RunFor(1);
        Assert.Equal(["unlimited energy"], Things.Where(thing => thing.IsSeen(game)).Select(thing => thing.Name));
        Assert.True(record.GetShopEntity().StarterPackEntity.StarterPackDisabled);
    }

    [Fact]
    public void WhoServesTheNextCustomerInAHurryStillGetsTheOneBeforeBack()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.ReturnAt(14);
        game.RunUntil(() => game.CardOf(BoardTaskType.TimeLimited) != null);
        game.Restart(72 * Hour);
        game.RunUntil(() => game.CardOf(BoardTaskType.TimeLimited) != null && game.AcceptsInput);
        var next = game.CardOf(BoardTaskType.TimeLimited)!;
        game.Supply(next);
        game.RunFor(2);
        game.PressDone(next);
        game.RunFor(5);
        Assert.Null(game.CardOf(BoardTaskType.TimeLimited));
        game.ShiftClock(-72 * Hour);
        App.TryPauseForSleep();
        game.RunFor(1);
        Assert.NotNull(game.CardOf(BoardTaskType.TimeLimited));
    }

    [Fact]
    public void UnlimitedEnergyThatSheHasGotSinceComesOnTop()
    {
        using var game = new HeadlessGame().Start();
        game.Master.BoardEntity.AddUnlimitedEnergyDuration(Hour * 1000);
        game.Master.ResumeUnlimitedEnergy();
        game.Restart(24 * Hour);
        game.RunFor(1);
        Assert.False(game.User.UnlimitedEnergyEntity.Active);
        game.Master.BoardEntity.AddUnlimitedEnergyDuration(Hour * 1000);
        game.Restart(-24 * Hour);
        Assert.Equal(2, (game.User.UnlimitedEnergyEntity.EndsAtMs - DateUtils.GetCurrentMilliseconds()) / 3600_000.0, tolerance: 0.02);
    }

    /// <summary>Its time begins when she is told of it.</summary>
    [Fact]
    public void ATradeThatSheWasNotToldOfYetLosesAndWinsNoTime()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.ReturnAt(14);
        var end = DateUtils.GetCurrentSeconds() + 48 * Hour;
        game.Master.BoardEntity.Inventory.ArchiveTaskItems = [new(end, new ItemLinkID(1, 0))];
        EventBusRaiser.SaveBoard();
        game.Restart(24 * Hour);
        var trade = game.Master.BoardEntity.Inventory.ArchiveTaskItems[0];
        (trade.Activated, trade.EndTimeSeconds) = (true, DateUtils.GetCurrentSeconds() + 48 * Hour);
        game.ShiftClock(-24 * Hour);
        game.RunFor(1);
        Assert.Equal(48, (trade.EndTimeSeconds - DateUtils.GetCurrentSeconds()) / (double)Hour, tolerance: 0.02);
    }

    [Fact]
    public void NotesOfEarlierVersionsAreNoHindrance()
    {
        using var game = new HeadlessGame().Start();
        var (record, now) = (game.Master.BoardEntity, DateUtils.GetCurrentSeconds());
        record.RunOut = new() { Trades = [new(now - Hour, new ItemLinkID(2, 0)) { Activated = true }] };
        record.Inventory.ArchiveTaskItems = [new(now + Hour, new ItemLinkID(1, 0)) { Activated = true }];
        EventBusRaiser.SaveBoard();
        game.Restart(24 * Hour);
        game.Restart(-24 * Hour);
        Assert.Single(game.Master.BoardEntity.Inventory.ArchiveTaskItems);
    }

    private static bool IsShown<T>()
        where T : Component => Node.Root.GetComponentInChildren<T>()?.Node.IsActiveInTree == true;
}
