/*
 * Checks which offers and timers return after the clock ran ahead and was set right: those that
 * merely expired do, those that were completed or bought do not. ExpirableOffersAndTimers lets the
 * tests set and check all of them in the same way. Tests with Restart go through saving and
 * loading, so they request a save after changing state by hand. Tests with SavedTimers take the
 * single steps on the save: report the absence, back up, shift the timers, restore. SetClockBack
 * corrects the clock of a running game and gives it a second to respond.
 */
using Tests.TasksTests;

namespace Tests.StartupTests;

public sealed class ExpiryByWrongClockTests
{
    /// <summary>
    /// GemsInFullSafe is used both to fill the safe and in the constant pattern that recognizes it,
    /// so the two cannot drift apart.
    /// </summary>
    private const int SecondsPerHour = 3600,
        ThreeDaysInSeconds = 72 * SecondsPerHour,
        GemsInFullSafe = 180;

    /// <summary>Everything that can expire, the screen that shows it, and how to set and check its end.</summary>
    private static readonly (
        string Name,
        string Screen,
        Action<HeadlessGame, long> SetEnd,
        Func<HeadlessGame, bool> IsActive
    )[] ExpirableOffersAndTimers =
    [
        (
            "trade",
            "board",
            (game, end) =>
                game.GameRoot.PlayerSave.Inventory.ArchiveTaskItems = [new(end / 1000, new ItemChainVersionId(1, 0)) { Activated = true }],
            _ => IsComponentVisible<ArchiveTaskIcon>()
        ),
        (
            "customer",
            "board",
            (game, end) => game.SavedTasks.TimeLimitedTaskEntity!.TaskEndTime = end,
            game => game.FindTaskCard(BoardTaskType.TimeLimited) is { ContentNode.Active: true }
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
                // Filling comes first; the lines below then replace the end of the offer and clear
                // the waiting gems, which leaves the same state whatever the safe held before.
                GemSafeCheats.FillSafe(GemsInFullSafe);
                var safe = game.User.PiggyBankEntity;
                (safe.FullPiggyBankPopupEndTime, safe.ShowPiggyOnStart, safe.WaitingPiggyBankGems) = (end, false, 0);
            },
            game => game.User.PiggyBankEntity is { PiggyBankTotalGemCount: GemsInFullSafe, FullPiggyBankPopupEndTime: > 0 }
        ),
        (
            "starter pack",
            "home",
            (game, end) => game.GameRoot.PlayerSave.GetShopEntity().StarterPackEntity.StarterPackFinishTime = end,
            _ => IsComponentVisible<StarterPackHomeIcon>()
        ),
    ];

    /// <param name="screen">The screen that is open when the clock is corrected.</param>
    /// <param name="secondsAhead">By how many seconds the clock was ahead.</param>
    /// <param name="secondsCorrectedFirst">How many of these seconds are corrected first; 0 if all are corrected at once.</param>
    [Theory]
    [InlineData("board", 2 * SecondsPerHour)]
    [InlineData("home", 2 * SecondsPerHour)]
    // After three days, another timed customer has come.
    [InlineData("board", ThreeDaysInSeconds)]
    // The player corrects the date first, and then the hour.
    [InlineData("home", 26 * SecondsPerHour, 24 * SecondsPerHour)]
    public void EverythingThatExpiredUnderAFastClockReturnsWhenTheClockIsCorrected(
        string screen,
        int secondsAhead,
        int secondsCorrectedFirst = 0
    )
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessGame.EnableGameFeatures("Safe");
        game.StartAtLevel(14, isStarterPackOffered: true);
        OpenScreen("board");
        // The table sets the customer's end on the saved task, which must exist by then.
        game.RunUntil(() => game.FindTaskCard(BoardTaskType.TimeLimited) != null);
        // The table takes milliseconds, here now + 3,600,000. The trade converts them to seconds
        // itself. The smallest shift in the test cases is two hours, so everything set here is
        // over after the restart.
        foreach (var timedItem in ExpirableOffersAndTimers)
            timedItem.SetEnd(game, DateUtils.GetCurrentUnixMilliseconds() + SecondsPerHour * 1000);
        // Without this save, the restart would not know the ends that were just set.
        EventRaiser.RequestPlayerDataSave();

        game.Restart(secondsAhead);
        // Opening one screen after the other gives the items of both the chance to disappear. Only
        // then does their return prove anything.
        OpenScreen("board");
        OpenScreen("home");
        // Another timed customer may have come.
        Assert.DoesNotContain(ExpirableOffersAndTimers, timedItem => timedItem.Name != "customer" && timedItem.IsActive(game));
        OpenScreen(screen);
        // For most cases this step is 0 and the next one corrects everything. In the case of 26
        // hours, the clock is still two hours ahead after this step, so items that had one hour
        // left are not due back before the next.
        SetClockBack(game, secondsCorrectedFirst);
        SetClockBack(game, secondsAhead - secondsCorrectedFirst);
        // Items of the open screen have to reappear while the player stays on it, without a reload
        // of the screen.
        Assert.All(ExpirableOffersAndTimers.Where(timedItem => timedItem.Screen == screen), timedItem =>
            Assert.True(timedItem.IsActive(game), timedItem.Name)
        );
        // The remaining items show on the other screen only, so it must be opened before they can
        // be checked.
        OpenScreen(screen == "home" ? "board" : "home");
        Assert.All(ExpirableOffersAndTimers.Where(timedItem => timedItem.Screen != screen), timedItem =>
            Assert.True(timedItem.IsActive(game), timedItem.Name)
        );

        // Can be called for the screen that is already open: it then closes popups and taps
        // nothing. Otherwise it waits for the new screen and closes the popups that came with it.
        void OpenScreen(string name)
        {
            game.CloseAllPopups();
            if (game.ScreenName == name)
                return;
            game.Tap(name == "home" ? "HomeButton" : "PlayButton");
            game.RunUntil(() => game.ScreenName == name);
            game.CloseAllPopups();
        }
    }

    /// <summary>An expired trade or safe stays in the save only if a start is interrupted or the payment store does not respond.</summary>
    [Fact]
    public void ATradeAndAGemSafeThatExpiredByAWrongClockAreRestoredOnceIfTheyAreStillInTheSave()
    {
        using var game = new HeadlessGame().Start();
        var (save, now) = (game.GameRoot.PlayerSave, DateUtils.GetCurrentUnixMilliseconds());
        // The trade and the safe both get one hour, the safe in milliseconds: now + 1000 * 3600.
        game.StartItemChainTrade(hours: 1);
        var safe = save.User.PiggyBankEntity;
        (safe.PiggyBankTotalGemCount, safe.FullPiggyBankPopupEndTime) = (GemsInFullSafe, now + 1000 * SecondsPerHour);

        SetClockAheadAndBackUpExpiredItems();
        CorrectClockAndRestoreExpiredItems();

        // The restored trade replaces the expired one, which is still in the save.
        Assert.Equal(now / 1000 + SecondsPerHour, Assert.Single(save.Inventory.ArchiveTaskItems).EndTimeSeconds);
        // The safe was never emptied here, so restoring it must not add the gems of the backup to
        // those it still has.
        Assert.Equal(GemsInFullSafe, save.User.PiggyBankEntity.PiggyBankTotalGemCount);
        // If the safe were restored twice, the next safe would get these gems.
        Assert.Equal(0, save.User.PiggyBankEntity.NextLevelPiggyBankGems);

        // The steps must run in this order: the clock has to be ahead before the backup, or
        // nothing would have expired yet.
        void SetClockAheadAndBackUpExpiredItems()
        {
            game.ShiftClock(ThreeDaysInSeconds);
            // The absence starts at the time read before the shift and lasts as long as the shift
            // itself. Each step creates a new SavedTimers, so what the later steps need has to be
            // kept in the save.
            new SavedTimers(save).AddAbsenceMeasuredBySystemClock(now, ThreeDaysInSeconds * 1000L, clockAheadByMs: 0);
            new SavedTimers(save).BackUpExpiringEntities();
            // The game is interrupted before it removes the expired trade and safe.
        }

        // The timers are shifted by the same negative amount as the clock before anything is
        // restored, so that the restored ends are compared with the corrected time.
        void CorrectClockAndRestoreExpiredItems()
        {
            game.ShiftClock(-ThreeDaysInSeconds);
            new SavedTimers(save).ShiftAllTimersByClockChange(-ThreeDaysInSeconds * 1000L);
            new SavedTimers(save).RestoreExpiredEntities();
        }
    }

    /// <summary>
    /// Items are backed up shortly before they expire, and the player can still use them after
    /// that. This test uses all but one in that short time and then corrects the clock.
    /// </summary>
    [Fact]
    public void ItemsThatWereUsedBeforeTheyExpiredAreNotRestored()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        HeadlessGame.EnableGameFeatures("Safe");
        game.StartAtLevel(14, isStarterPackOffered: true);
        game.RunUntil(() => game.FindTaskCard(BoardTaskType.TimeLimited) != null);
        var customer = game.FindTaskCard(BoardTaskType.TimeLimited)!;
        // This and the run after it come before the ends are set, because the customer must be
        // ready to be served within the last second.
        game.PutTaskItemsOnBoard(customer);
        game.RunFor(2);

        LetEverythingExpireInASecond();
        game.TapDoneButton(customer);
        CompleteTrade();
        BuyStarterPackAndSafe();
        // The 900 milliseconds pass here, and unlimited energy, which nobody used up, expires.
        game.RunFor(2);
        SetClockBack(game, SecondsPerHour);

        const string OnlyUnusedItem = "unlimited energy";
        Assert.Equal(
            [OnlyUnusedItem],
            ExpirableOffersAndTimers.Where(timedItem => timedItem.IsActive(game)).Select(timedItem => timedItem.Name)
        );
        // That the icon is gone could also be due to the expiry, so the flag set by the purchase
        // is checked too.
        Assert.True(game.GameRoot.PlayerSave.GetShopEntity().StarterPackEntity.StarterPackDisabled);

        void LetEverythingExpireInASecond()
        {
            var (save, now) = (game.GameRoot.PlayerSave, DateUtils.GetCurrentUnixMilliseconds());
            foreach (var timedItem in ExpirableOffersAndTimers)
                timedItem.SetEnd(game, now + 900);
            // The reported absence began two hours ago and lasted one hour, as long as the clock
            // is set back later. The ends have to be set before this and the backup, so that the
            // backup contains them.
            new SavedTimers(save).AddAbsenceMeasuredBySystemClock(
                now - 2 * SecondsPerHour * 1000,
                SecondsPerHour * 1000,
                clockAheadByMs: 0
            );
            new SavedTimers(save).BackUpExpiringEntities();
        }

        // The ID is the one that the table gives to its trade; another one would leave the trade
        // open, and it would be restored.
        static void CompleteTrade() => CurrentGame.ItemChains.ArchivedItemExchange.MarkTaskAsCompleted(new ItemChainVersionId(1, 0));

        void BuyStarterPackAndSafe()
        {
            // Granting the packages directly needs no payment store. Both must exist at this
            // point: the safe's package is available because the table has filled the safe.
            foreach (
                var package in new ShopPackage[] { IAPController.GetPackagesConfig().FindStarterPack()!, GemSafeHandler.CurrentPackage! }
            )
                PurchaseGranter.GrantPackage(
                    package,
                    PendingPurchase.CreatePendingPurchase(package, click: default),
                    game.GameRoot.PlayerSave
                );
        }
    }

    [Fact]
    public void ATimedCustomerWhoLeftBecauseOfAWrongClockReturnsEvenIfTheNextOneWasServed()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.StartAtLevel(14);
        game.RunUntil(() => game.FindTaskCard(BoardTaskType.TimeLimited) != null);
        // The required items identify this customer later, when another one has come and gone.
        var itemsForPreviousCustomer = game.FindTaskCard(BoardTaskType.TimeLimited)!.CustomerTask.GetRequiredItems();
        // After three days, another customer has come.
        game.Restart(ThreeDaysInSeconds);
        // The card alone is not enough, because the test goes on to use the board and needs it to
        // accept input.
        game.RunUntil(() => game.FindTaskCard(BoardTaskType.TimeLimited) != null && game.AcceptsInput);
        var nextCustomer = game.FindTaskCard(BoardTaskType.TimeLimited)!;
        game.PutTaskItemsOnBoard(nextCustomer);
        game.RunFor(2);
        game.TapDoneButton(nextCustomer);
        game.RunFor(5);
        // With the next customer served, no timed card remains that could be mistaken for the
        // restored one.
        Assert.Null(game.FindTaskCard(BoardTaskType.TimeLimited));

        SetClockBack(game, ThreeDaysInSeconds);
        var restoredCustomer = game.FindTaskCard(BoardTaskType.TimeLimited);
        Assert.NotNull(restoredCustomer);
        // Any timed customer would pass the check for null. Equal items show that it is the
        // previous one.
        Assert.Equal(itemsForPreviousCustomer, restoredCustomer.CustomerTask.GetRequiredItems());
    }

    [Fact]
    public void UnlimitedEnergyThatExpiredByAWrongClockIsAddedToLaterUnlimitedEnergy()
    {
        using var game = new HeadlessGame().Start();
        game.GameRoot.PlayerSave.ExtendUnlimitedEnergy(SecondsPerHour * 1000);
        game.GameRoot.EnergyRefill.ResumeUnlimitedEnergy();

        // The first hour of unlimited energy is over.
        game.Restart(24 * SecondsPerHour);
        // The game needs a moment to notice the end before Active can be checked.
        game.RunFor(1);
        Assert.False(game.User.UnlimitedEnergyEntity.Active);
        // The second hour is granted while the clock is still a day ahead, so the correction has
        // to move its end back and also add the hour that was lost.
        game.GameRoot.PlayerSave.ExtendUnlimitedEnergy(SecondsPerHour * 1000);

        game.Restart(-24 * SecondsPerHour);
        var remainingMs = game.User.UnlimitedEnergyEntity.EndsAtMs - DateUtils.GetCurrentUnixMilliseconds();
        // Dividing by 1000.0 keeps the fraction; whole numbers would cut off almost an hour and
        // break the comparison.
        var remainingHours = remainingMs / 1000.0 / SecondsPerHour;
        Assert.Equal(1 + 1, remainingHours, tolerance: 0.02);
    }

    /// <summary>A trade's time starts only when the player sees it.</summary>
    [Fact]
    public void AnItemChainTradeFirstSeenUnderAWrongClockKeepsItsFullTime()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.StartAtLevel(14);
        const int HoursOfTrade = 48;
        var end = DateUtils.GetCurrentUnixSeconds() + HoursOfTrade * SecondsPerHour;
        // Activated is not set, so the trade has not been shown yet and its 48 hours have not
        // begun.
        game.GameRoot.PlayerSave.Inventory.ArchiveTaskItems = [new(end, new ItemChainVersionId(1, 0))];
        EventRaiser.RequestPlayerDataSave();

        game.Restart(24 * SecondsPerHour);
        // The trade is read again from the restarted game and then marked as the game does on
        // showing it, with an end based on the fast clock.
        var trade = game.GameRoot.PlayerSave.Inventory.ArchiveTaskItems[0];
        (trade.Activated, trade.EndTimeSeconds) = (true, DateUtils.GetCurrentUnixSeconds() + HoursOfTrade * SecondsPerHour);
        game.ShiftClock(-24 * SecondsPerHour);
        game.RunFor(1);
        // An end that stayed where it was would leave 72 hours after the clock went back by 24.
        // The tolerance equals 72 seconds.
        Assert.Equal(HoursOfTrade, game.GetHoursLeftForItemChainTrade(), tolerance: 0.02);
    }

    [Fact]
    public void TheBackupOfAnOldItemChainTradeDoesNotPreventRestoringANewOne()
    {
        using var game = new HeadlessGame().Start();
        var (save, now) = (game.GameRoot.PlayerSave, DateUtils.GetCurrentUnixSeconds());
        // The save still contains the backup of an older trade.
        save.ExpiryBackup = new() { Trades = [new(now - SecondsPerHour, new ItemChainVersionId(2, 0)) { Activated = true }] };
        // The new trade has another ID than the backup and expires during the day that the next
        // restart adds.
        game.StartItemChainTrade(hours: 1);
        EventRaiser.RequestPlayerDataSave();

        game.Restart(24 * SecondsPerHour);
        game.Restart(-24 * SecondsPerHour);
        // The count must be one: with none, the new trade was lost, and with two, the outdated one
        // returned too.
        Assert.Single(game.GameRoot.PlayerSave.Inventory.ArchiveTaskItems);
    }

    /// <summary>
    /// Takes a positive number of seconds. With 0 the clock stays as it is and the game only runs
    /// on for a second, which lets a caller pass an empty first step.
    /// </summary>
    private static void SetClockBack(HeadlessGame game, int seconds)
    {
        game.ShiftClock(-seconds);
        // The game window calls this before each frame.
        App.TryNotifyListenersOfComputerSleep();
        game.RunFor(1);
    }

    /// <summary>
    /// Looks at the first component of this type in the scene. If there is none, the comparison
    /// with true yields false, so an icon that was never created counts as hidden.
    /// </summary>
    private static bool IsComponentVisible<T>()
        where T : Component => Node.Root.GetComponentInChildren<T>()?.Node.IsActiveInTree == true;
}
