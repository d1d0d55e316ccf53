/*
 * Checks that what expired only because the clock was ahead comes back when the clock is
 * corrected, and that what was used or bought does not. TimedItems describes each kind of offer or
 * timer by a way to set its end and a way to see whether it runs, so that tests can treat them
 * alike. Some tests go the whole way: set ends, save, restart with a shifted clock, shift it back.
 * Others call the steps of the save directly, in the order mark, back up, shift, restore. After
 * ShiftClock, App.TryPauseForSleep and a short run let the game react to the change.
 */
using Tests.TasksTests;

namespace Tests.StartupTests;

/// <summary>
/// The clock was ahead when the game started, so offers and timers expired too early. They are restored as soon as the clock is corrected.
/// </summary>
public sealed class ExpiredByWrongClockTests
{
    /// <summary>
    /// Times in this class are built from seconds and multiplied by 1000 where milliseconds are
    /// needed. The gem count must stay a constant, because the pattern that recognizes the full
    /// safe compares with it.
    /// </summary>
    private const int OneHour = 3600,
        GemsOfFullSafe = 180;

    /// <summary>
    /// What can expire: the screen on which it is visible, how to set its end, and how to find out whether it still runs. The trade exchanges old
    /// items for a reward.
    /// </summary>
    private static readonly (
        string Name,
        string Screen,
        Action<HeadlessGame, long> SetEnd,
        Func<HeadlessGame, bool> IsActive
    )[] TimedItems =
    [
        (
            "trade",
            "board",
            (game, end) =>
                game.Master.BoardEntity.Inventory.ArchiveTaskItems = [new(end / 1000, new ItemLinkID(1, 0)) { Activated = true }],
            _ => IsVisible<ArchiveTaskIcon>()
        ),
        (
            "customer",
            "board",
            (game, end) => game.Tasks.TimeLimitedTaskEntity!.TaskEndTime = end,
            game => game.FindCard(BoardTaskType.TimeLimited) is { ContentNode.Active: true }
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
                // The safe is filled before its end is set, so that the end chosen by the test is
                // the one that remains.
                SafeCheats.FillSafe(GemsOfFullSafe);
                var safe = game.User.PiggyBankEntity;
                (safe.FullPiggyBankPopupEndTime, safe.ShowPiggyOnStart, safe.WaitingPiggyBankGems) = (end, false, 0);
            },
            game => game.User.PiggyBankEntity is { PiggyBankTotalGemCount: GemsOfFullSafe, FullPiggyBankPopupEndTime: > 0 }
        ),
        (
            "starter pack",
            "home",
            (game, end) => game.Master.BoardEntity.GetShopEntity().StarterPackEntity.StarterPackFinishTime = end,
            _ => IsVisible<StarterPackHomeIcon>()
        ),
    ];

    /// <param name="screen">The screen that is open when the clock is corrected.</param>
    /// <param name="ahead">By how many seconds the clock was ahead.</param>
    /// <param name="firstStep">How many of these seconds are corrected first; 0 if all are corrected at once.</param>
    [Theory]
    [InlineData("board", 2 * OneHour)]
    [InlineData("home", 2 * OneHour)]
    // After 72 hours, another timed customer has come.
    [InlineData("board", 72 * OneHour)]
    // The player corrects the date first, and then the hour.
    [InlineData("home", 26 * OneHour, 24 * OneHour)]
    public void WhatAFastClockEndedReturnsWhenTheClockIsCorrected(string screen, int ahead, int firstStep = 0)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessEngine.EnableFeatures("Safe");
        game.StartAtLevel(14, starterPack: true);
        OpenScreen("board");
        // Setting the customer's end needs an existing TimeLimitedTaskEntity, so the customer must
        // have come before the loop below.
        game.RunUntil(() => game.FindCard(BoardTaskType.TimeLimited) != null);
        // Each end is one hour from now in milliseconds. The trade divides it by 1000 because it
        // stores seconds, and unlimited energy gets a start one millisecond earlier with a
        // duration of 1. As every test case is at least two hours ahead, all of them are over
        // after the restart.
        foreach (var timedItem in TimedItems)
            timedItem.SetEnd(game, DateUtils.GetCurrentMilliseconds() + OneHour * 1000);
        // The restart reads the save, so the new ends must be written first.
        EventBusRaiser.SaveBoard();

        game.Restart(ahead);
        // Both screens are visited, so that the items of either one have had the chance to expire
        // visibly before the check.
        OpenScreen("board");
        OpenScreen("home");
        Assert.DoesNotContain(TimedItems, timedItem => timedItem.Name != "customer" && timedItem.IsActive(game));
        OpenScreen(screen);
        // With firstStep 0, the first round moves the clock by nothing and the second by
        // everything. With 26 hours ahead and 24 first, the rounds correct 24 and 2 hours. Items
        // that ended after one hour can return only after the second.
        foreach (var step in new[] { firstStep, ahead - firstStep })
        {
            game.ShiftClock(-step);
            App.TryPauseForSleep();
            game.RunFor(1);
        }
        // What belongs to the open screen must be back without leaving it. The rest is checked
        // after the change of screen, since its icons are not visible before.
        Assert.All(TimedItems.Where(timedItem => timedItem.Screen == screen), timedItem =>
            Assert.True(timedItem.IsActive(game), timedItem.Name)
        );
        OpenScreen(screen == "home" ? "board" : "home");
        Assert.All(TimedItems.Where(timedItem => timedItem.Screen != screen), timedItem =>
            Assert.True(timedItem.IsActive(game), timedItem.Name)
        );

        // Popups are closed before the tap, as they could cover the button, and again afterwards,
        // as the new screen may open its own. If the screen is already open, nothing is tapped.
        void OpenScreen(string other)
        {
            game.ClosePopupsUntil(() => false);
            if (game.ScreenName == other)
                return;
            game.Tap(other == "home" ? "HomeButton" : "PlayButton");
            game.RunUntil(() => game.ScreenName == other);
            game.ClosePopupsUntil(() => false);
        }
    }

    /// <summary>Expired items remain in the save if a start is interrupted before the board is built, or if the payment store does not respond.</summary>
    [Fact]
    public void ExpiredItemsThatWereNeverRemovedAreRestoredOnce()
    {
        // The steps are called directly on the save instead of restarting, so nothing removes the
        // expired trade and safe between backup and restoration.
        using var game = new HeadlessGame().Start();
        var (save, now) = (game.Master.BoardEntity, DateUtils.GetCurrentMilliseconds());
        game.StartTrade(hours: 1);
        var safe = save.User.PiggyBankEntity;
        (safe.PiggyBankTotalGemCount, safe.FullPiggyBankPopupEndTime) = (GemsOfFullSafe, now + 1000 * OneHour);
        // Both end one hour after now, so at 72 hours ahead they have been over for 71 hours.
        game.ShiftClock(72 * OneHour);
        save.MarkTimeUnverifiedSince(now, 72 * OneHour * 1000L, clockAheadBy: 0);
        // The backup has to be made while the clock is still ahead, because only then do the trade
        // and the safe count as expired.
        save.BackUpExpiringEntities();
        game.ShiftClock(-72 * OneHour);
        save.ShiftAllTimers(-72 * OneHour * 1000L);
        save.RestoreExpiredEntities();
        // Single proves that the expired trade and its backup did not both stay. The end is the
        // one from before the clock changed, not one moved by 72 hours.
        Assert.Equal(now / 1000 + OneHour, Assert.Single(save.Inventory.ArchiveTaskItems).EndTimeSeconds);
        Assert.Equal(GemsOfFullSafe, save.User.PiggyBankEntity.PiggyBankTotalGemCount);
        Assert.Equal(0, save.User.PiggyBankEntity.NextLevelPiggyBankGems);
    }

    [Fact]
    public void WhatThePlayerUsedBeforeItExpiredIsNotRestored()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessEngine.EnableFeatures("Safe");
        game.StartAtLevel(14, starterPack: true);
        game.RunUntil(() => game.FindCard(BoardTaskType.TimeLimited) != null);
        var customer = game.FindCard(BoardTaskType.TimeLimited)!;
        // The items are laid out before the ends are set, because less than a second remains
        // afterwards.
        game.PutItemsForTask(customer);
        game.RunFor(2);
        // Everything expires within the next second. The clock is an hour ahead.
        var (save, now) = (game.Master.BoardEntity, DateUtils.GetCurrentMilliseconds());
        foreach (var timedItem in TimedItems)
            timedItem.SetEnd(game, now + 900);
        // The save is told of an hour of unverified time that began two hours ago. This makes the
        // coming ends doubtful, so the backup takes in items that are still running.
        save.MarkTimeUnverifiedSince(now - 2 * OneHour * 1000, OneHour * 1000, clockAheadBy: 0);
        save.BackUpExpiringEntities();

        // From here on the items are used although they are already in the backup. Using them must
        // therefore also keep the backup from bringing them back.
        game.TapDoneButton(customer);
        // The ID must be that of the trade created in TimedItems.
        CurrentGame.ItemChains.MarkArchiveTaskRemoved(new ItemLinkID(1, 0));
        foreach (var package in new ShopBasePackage[] { IAPController.GetPackagesConfig().FindStarterPack()!, SafeHandler.CurrentPackage! })
            PurchaseGranter.GrantPackage(package, PendingPurchase.CreatePendingPurchase(package, click: default), save);
        // Two seconds are more than the 900 milliseconds left, so the unused unlimited energy runs
        // out here.
        game.RunFor(2);
        game.ShiftClock(-OneHour);
        App.TryPauseForSleep();
        game.RunFor(1);
        // Everything else was completed, traded or bought.
        Assert.Equal(["unlimited energy"], TimedItems.Where(timedItem => timedItem.IsActive(game)).Select(timedItem => timedItem.Name));
        // A missing icon does not tell a bought pack from an expired one, so the purchase is
        // checked in the save.
        Assert.True(save.GetShopEntity().StarterPackEntity.StarterPackDisabled);
    }

    [Fact]
    public void ServingTheNextTimedCustomerStillRestoresThePreviousOne()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.StartAtLevel(14);
        game.RunUntil(() => game.FindCard(BoardTaskType.TimeLimited) != null);
        // The clock is three days ahead, so the first customer has left and another one has come.
        game.Restart(72 * OneHour);
        game.RunUntil(() => game.FindCard(BoardTaskType.TimeLimited) != null && game.AcceptsInput);
        var next = game.FindCard(BoardTaskType.TimeLimited)!;
        game.PutItemsForTask(next);
        game.RunFor(2);
        game.TapDoneButton(next);
        game.RunFor(5);
        // No timed customer is left, so one found after the correction must have been restored.
        Assert.Null(game.FindCard(BoardTaskType.TimeLimited));
        game.ShiftClock(-72 * OneHour);
        App.TryPauseForSleep();
        game.RunFor(1);
        Assert.NotNull(game.FindCard(BoardTaskType.TimeLimited));
    }

    [Fact]
    public void RestoredUnlimitedEnergyIsAddedToLaterUnlimitedEnergy()
    {
        using var game = new HeadlessGame().Start();
        game.Master.BoardEntity.AddUnlimitedEnergyDuration(OneHour * 1000);
        game.Master.ResumeUnlimitedEnergy();
        // A day is longer than the hour of unlimited energy, so it is over after this restart.
        game.Restart(24 * OneHour);
        game.RunFor(1);
        Assert.False(game.User.UnlimitedEnergyEntity.Active);
        game.Master.BoardEntity.AddUnlimitedEnergyDuration(OneHour * 1000);
        game.Restart(-24 * OneHour);
        var remainingMs = game.User.UnlimitedEnergyEntity.EndsAtMs - DateUtils.GetCurrentMilliseconds();
        // One restored hour and one added later make two. The tolerance of 0.02 hours, or 72
        // seconds, covers the time the game itself runs.
        Assert.Equal(1 + 1, remainingMs / 1000.0 / OneHour, tolerance: 0.02);
    }

    /// <summary>The time of a trade starts when the game shows it to the player.</summary>
    [Fact]
    public void ATradeStartedUnderAWrongClockKeepsItsFullTime()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.StartAtLevel(14);
        var end = DateUtils.GetCurrentSeconds() + 48 * OneHour;
        // The trade is not activated, so its end is only provisional until the player sees it.
        game.Master.BoardEntity.Inventory.ArchiveTaskItems = [new(end, new ItemLinkID(1, 0))];
        EventBusRaiser.SaveBoard();
        game.Restart(24 * OneHour);
        // This does what showing the trade does: it activates it and counts 48 hours from the
        // wrong clock. If the end were not moved with the clock, 48 + 24 = 72 hours would be left
        // after the correction.
        var trade = game.Master.BoardEntity.Inventory.ArchiveTaskItems[0];
        (trade.Activated, trade.EndTimeSeconds) = (true, DateUtils.GetCurrentSeconds() + 48 * OneHour);
        game.ShiftClock(-24 * OneHour);
        game.RunFor(1);
        Assert.Equal(48, game.GetTradeHours(), tolerance: 0.02);
    }

    [Fact]
    public void AnOldBackupDoesNotPreventRestoringANewTrade()
    {
        using var game = new HeadlessGame().Start();
        var (save, now) = (game.Master.BoardEntity, DateUtils.GetCurrentSeconds());
        // This backup holds a trade with another ID that ended an hour ago.
        save.RunOut = new() { Trades = [new(now - OneHour, new ItemLinkID(2, 0)) { Activated = true }] };
        game.StartTrade(hours: 1);
        EventBusRaiser.SaveBoard();
        game.Restart(24 * OneHour);
        game.Restart(-24 * OneHour);
        // No trade would mean that the old backup blocked the new one, and two that the old trade
        // came back as well.
        Assert.Single(game.Master.BoardEntity.Inventory.ArchiveTaskItems);
    }

    /// <summary>
    /// A component that is absent counts as not visible, just like one whose node is inactive:
    /// comparing null with true gives false.
    /// </summary>
    private static bool IsVisible<T>()
        where T : Component => Node.Root.GetComponentInChildren<T>()?.Node.IsActiveInTree == true;
}
