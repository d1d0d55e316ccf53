/*
 * Checks that spawners and energy catch up by the right amount after the player was away, on the
 * main board and on an event's board. The tests set a known state, pass time through LeaveGameFor,
 * MinimizeWindowFor or a visit to the other board, and then compare counts or due times. Expected
 * numbers come from the game's own refill intervals where possible, plus a margin for the time
 * that a start takes. Spawners and boards are looked up again after each return, because a restart
 * builds new ones.
 */
using Tests.BoardWeeksTests;
using static Tests.ItemCodes;

namespace Tests.StartupTests;

public class SpawnerAndEnergyRefillTests
{
    private const int SecondsPerHour = 3600;

    /// <summary>The player returns between two refills, so a short delay does not change their number.</summary>
    private const double ElapsedFractionOfNextRefill = 0.4;

    [Theory]
    [InlineData("closed")]
    [InlineData("crashed")]
    [InlineData("minimized")]
    [InlineData("minimized, then closed")]
    [InlineData("asleep")]
    public void TheTimeAwayRefillsSpawnersAndEnergyExactlyOnce(string wayToLeave)
    {
        const int ItemsBefore = 1,
            ItemsWhileAway = 20,
            EnergyWhileAway = 3;
        using var game = new HeadlessGame().Start();
        // Looks the spawner up on each call, since the item found before a restart no longer
        // belongs to the board.
        ItemController GetSpawner() => game.Board.SpawnerControl.Spawners.First(item => item.Entity.IsMovable());
        // The time away is 20.4 refills. If one item took 60,000 ms, this would be 20.4 * 60,000 /
        // 1000 = 1224 seconds.
        var secondsAway =
            (ItemsWhileAway + ElapsedFractionOfNextRefill)
            * ((RechargingSpawnerBoardItem)GetSpawner().Data).GetMsToRechargeOneItem()
            / 1000;
        // The method takes a difference, not a new value: a spawner with 8 items gets 1 - 8 = -7
        // and keeps one.
        GetSpawner().Charging.ChangeSpawnerCapacity(ItemsBefore - GetSpawner().Entity.CurrentCapacity, "test");
        UseUpEnergySoThatLastRefillIsDueShortlyBeforeReturn();
        // A crash gives the game no chance to save, so the prepared state must be on disk before
        // the player leaves.
        game.GameRoot.SaveStore.SaveToDiskNow();

        LeaveGameFor(game, wayToLeave, secondsAway);
        // Each start takes long enough for about one more item.
        const int Items = ItemsBefore + ItemsWhileAway,
            MaxItemsDuringStart = 1;
        Assert.InRange(GetSpawner().Entity.CurrentCapacity, Items, Items + MaxItemsDuringStart);
        // The second restart would add the time away again if the first had not recorded it as
        // used. Only one more start's worth of items is allowed, and the energy must still be
        // exactly 3.
        game.Restart();
        Assert.InRange(GetSpawner().Entity.CurrentCapacity, Items, Items + 2 * MaxItemsDuringStart);
        Assert.Equal(EnergyWhileAway, game.User.Energy);

        // The last energy would be missing if the game did not count the whole time away.
        void UseUpEnergySoThatLastRefillIsDueShortlyBeforeReturn()
        {
            const int MsFromLastEnergyToReturn = 9000;
            // The last refill falls 9 seconds before the return. With 1224 seconds away and an
            // interval of 120 seconds, the refills are due at 975, 1095 and 1215 seconds, which
            // makes three.
            var lastEnergyDueAt = DateUtils.GetCurrentUnixMilliseconds() + (long)(secondsAway * 1000) - MsFromLastEnergyToReturn;
            // The first refill is itself one of the three, so only two intervals lie between it
            // and the last.
            var firstEnergyDueAt = lastEnergyDueAt - (EnergyWhileAway - 1) * CurrentGame.MainBoardData.GetEnergyRefillIntervalMs();
            (game.User.Energy, game.User.NextEnergyUpdatesAt) = (0, firstEnergyDueAt);
        }
    }

    /// <summary>Old saves do not contain the time of a spawner's next item.</summary>
    [Fact]
    public void SpawnersOfAnOldSaveRefillForTheTimeSinceTheBoardWasLeft()
    {
        const int ItemsBefore = 1,
            ItemsWhileAway = 20;
        using var game = new HeadlessGame().Start();
        ItemController GetSpawner() => game.Board.SpawnerControl.Spawners.First(item => item.Entity.IsMovable());
        // Dividing by 1000.0 keeps fractions of a second, which would add up over 20 items.
        var secondsPerItem = ((RechargingSpawnerBoardItem)GetSpawner().Data).GetMsToRechargeOneItem() / 1000.0;
        GetSpawner().Charging.ChangeSpawnerCapacity(ItemsBefore - GetSpawner().Entity.CurrentCapacity, "test");
        // Zero represents the missing time, so the game has to work out the refill from when the
        // board was left.
        GetSpawner().Entity.NextRechargeAt = 0;
        // The board must be written to the player data before the store goes to disk, or the crash
        // would bring back the earlier spawner.
        game.Board.SavePlayerData();
        game.GameRoot.SaveStore.SaveToDiskNow();

        LeaveGameFor(game, "crashed", (ItemsWhileAway + ElapsedFractionOfNextRefill) * secondsPerItem);
        // The 20 items gained are added to the one left, and one more may come during the start.
        Assert.InRange(GetSpawner().Entity.CurrentCapacity, ItemsBefore + ItemsWhileAway, ItemsBefore + ItemsWhileAway + 1);
    }

    /// <summary>The player may have used another device with a wrong clock.</summary>
    [Fact]
    public void TheNextEnergyIsDueWithinOneRefillIntervalEvenIfTheSavedTimeIsHoursAhead()
    {
        const long TenHoursInMs = 36_000_000;
        using var game = new HeadlessGame().Start();
        (game.User.Energy, game.User.NextEnergyUpdatesAt) = (0, DateUtils.GetCurrentUnixMilliseconds() + TenHoursInMs);
        // The restart reads the saved time, so the wrong one has to be saved first.
        game.User.SavePlayerData();
        game.Restart();
        var msUntilNextEnergy = game.User.NextEnergyUpdatesAt - DateUtils.GetCurrentUnixMilliseconds();
        // The time must have been pulled back from ten hours to at most one interval, and must not
        // lie in the past.
        Assert.InRange(msUntilNextEnergy, 0, CurrentGame.MainBoardData.GetEnergyRefillIntervalMs());
    }

    [Theory]
    [InlineData("minimized")]
    [InlineData("asleep")]
    public void EachBoardGetsItsEnergyForTheTimeAwayWhenThatBoardIsOpen(string wayToLeave)
    {
        const int EnergyBefore = 10,
            EventEnergyWhileAway = 3,
            MsUntilFirstMainEnergy = 5000;
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        // The interval is read while the event's board is open. The same property is read again at
        // the end, with the main board open, for the main energy.
        var (now, eventIntervalMs) = (DateUtils.GetCurrentUnixMilliseconds(), game.GameRoot.EnergyRefill.IntervalMs);
        (game.EventSave.SpecialEnergy, game.EventSave.NextEnergyUpdatesAt) = (EnergyBefore, now + eventIntervalMs);
        var mainEnergyDueAt = now + MsUntilFirstMainEnergy;
        (game.User.Energy, game.User.NextEnergyUpdatesAt) = (EnergyBefore, mainEnergyDueAt);

        // The event's refills are due after 1, 2 and 3 intervals. The player returns after 3.4, so
        // the fourth is not due yet.
        LeaveGameFor(game, wayToLeave, (EventEnergyWhileAway + ElapsedFractionOfNextRefill) * eventIntervalMs / 1000);
        Assert.Equal(EnergyBefore + EventEnergyWhileAway, game.EventSave.SpecialEnergy);
        // The main energy has been due since five seconds into the absence, but must wait until
        // its board is open.
        Assert.Equal(EnergyBefore, game.User.Energy);

        game.ReturnToMainBoard();
        // Counts the refill at the due time itself and one for each whole interval since. If it
        // were overdue by 2.5 intervals, this would give 1 + 2 = 3.
        var dueMainEnergy = 1 + (DateUtils.GetCurrentUnixMilliseconds() - mainEnergyDueAt) / game.GameRoot.EnergyRefill.IntervalMs;
        Assert.Equal(EnergyBefore + dueMainEnergy, game.User.Energy);
    }

    /// <summary>Unlimited energy is paused until its reward animation has finished.</summary>
    [Theory]
    [InlineData("minimized")]
    [InlineData("asleep")]
    public void TimeAwayDoesNotUseUpPausedUnlimitedEnergy(string wayToLeave)
    {
        const int UnlimitedSeconds = 600,
            SecondsAfterReturn = 5;
        using var game = new HeadlessGame();
        game.StartAtLevel(9);
        game.RunFor(5);
        (game.User.UnlimitedEnergyEntity.Active, game.User.UnlimitedEnergyEntity.Duration) = (true, UnlimitedSeconds * 1000);
        // The end of the unlimited energy is this time plus the duration, so without the pause the
        // eight hours away would far exceed its 600 seconds.
        game.User.UnlimitedEnergyEntity.StartedTimeStampMs = DateUtils.GetCurrentUnixMilliseconds();
        game.GameRoot.EnergyRefill.PauseUnlimitedEnergy();

        LeaveGameFor(game, wayToLeave, 8 * SecondsPerHour);
        // These seconds use up the unlimited energy.
        game.RunFor(SecondsAfterReturn);
        var unlimited = game.User.UnlimitedEnergyEntity;
        Assert.True(unlimited.Active);
        // About 595 seconds must be left. This works only if the stored start or duration has
        // moved along with the time away.
        var secondsLeft = (unlimited.StartedTimeStampMs + unlimited.Duration - DateUtils.GetCurrentUnixMilliseconds()) / 1000.0;
        Assert.Equal(UnlimitedSeconds - SecondsAfterReturn, secondsLeft, tolerance: 1);
    }

    [Theory]
    [InlineData("minimized")]
    [InlineData("asleep")]
    public void TimeAwayDoesNotCountAsTimeOnTheBoard(string wayToLeave)
    {
        const int SecondsBefore = 5,
            SecondsAfterwards = 5,
            SecondsOfStart = 3;
        using var game = new HeadlessGame();
        game.StartAtLevel(9);
        game.RunFor(SecondsBefore);
        LeaveGameFor(game, wayToLeave, 8 * SecondsPerHour);
        game.RunFor(SecondsAfterwards);
        // Pausing comes before the reading, so that the board time up to this moment is in the
        // save.
        App.SetPaused(true);
        var savedSeconds = game.GameRoot.PlayerSave.BoardTask.CurrentLevelBoardTimeMs / 1000.0;
        // After the return, time may count only from the player's next tap.
        Assert.InRange(savedSeconds, SecondsBefore, SecondsBefore + SecondsAfterwards + SecondsOfStart);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ARestartDuringOrRightAfterAMergeOnAnEventsBoardKeepsBothBoards(bool isMergeFinished)
    {
        // Both boards are noted as text before the restart, which opens the main board again. The
        // event's board has to be opened through the home screen before it can be compared.
        using var game = new BoardWeekTestGame();
        var mainBoard = game.ItemsOnBoardAsText;
        game.OpenEventBoard();
        const string ItemPosition = "2,3",
            PositionOfEqualItem = "3,3";
        var eventBoardBeforeMerge = game.ItemsOnBoardAsText;
        game.Drag(ItemPosition, PositionOfEqualItem);
        // Without this wait, the restart happens while the merge is still running, and the
        // expected board is the unmerged one.
        if (isMergeFinished)
            game.RunUntil(() => game.ItemsOnBoardAsText != eventBoardBeforeMerge);
        // Until the merge has finished, the board still has both items.
        var eventBoard = game.ItemsOnBoardAsText;

        game.GameRoot.GameRestart.RestartApp();
        game.RunUntilIdle();
        Assert.Equal(mainBoard, game.ItemsOnBoardAsText);
        game.GoHome();
        game.OpenEventBoard();
        Assert.Equal(eventBoard, game.ItemsOnBoardAsText);
    }

    [Fact]
    public void TheEventBoardRefillsDuringAShortVisitToTheMainBoard()
    {
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        var barrow = PutSpawnerWithOneItem(game, BarrowItemCode);
        game.ReturnToMainBoard();
        game.OpenEventBoard();
        // The visit lasts only as long as its two screen changes.
        const int ItemsBefore = 1,
            MaxSecondsOfVisit = 48,
            SecondsPerItem = 2;
        // At least one item must have been added. The upper limit is 1 + 48 / 2 = 25 items, so
        // refilling too much fails as well.
        Assert.InRange(GetItemsLeftInSpawner(game, barrow), ItemsBefore + 1, ItemsBefore + MaxSecondsOfVisit / SecondsPerItem);
    }

    [Fact]
    public void TheEventBoardRefillsWhileThePlayerIsAwayWithTheMainBoardOpen()
    {
        // At two seconds per item, the 79 missing items need 158 seconds. The surplus shows that
        // the spawner stops at its maximum.
        const int SecondsUntilBarrowIsFull = 600,
            MaxItemsOfBarrow = 80;
        using var game = new BoardWeekTestGame();
        game.OpenEventBoard();
        var barrow = PutSpawnerWithOneItem(game, BarrowItemCode);
        game.ReturnToMainBoard();
        // After the restart, the game knows the event's board only from the save.
        game.Restart();
        game.MinimizeWindowFor(SecondsUntilBarrowIsFull);
        game.GoHome();
        game.OpenEventBoard();
        Assert.Equal(MaxItemsOfBarrow, GetItemsLeftInSpawner(game, barrow));
    }

    [Fact]
    public void TheMainBoardRefillsWhileThePlayerIsAwayWithTheEventBoardOpen()
    {
        // The bag lacks 52 items, so it fills up in two hours only if an item takes no more than
        // about 138 seconds.
        const int MaxItemsOfBag = 53,
            SecondsUntilBagIsFull = 2 * SecondsPerHour;
        using var game = new BoardWeekTestGame();
        var bag = PutSpawnerWithOneItem(game, SportsBagLevel5);
        game.GoHome();
        game.OpenEventBoard();
        game.MinimizeWindowFor(SecondsUntilBagIsFull);
        // The bag is on the main board, and the restart opens that board again, which the lookup
        // needs.
        game.Restart();
        Assert.Equal(MaxItemsOfBag, GetItemsLeftInSpawner(game, bag));
    }

    /// <summary>Gets one item every two seconds.</summary>
    private const string BarrowItemCode = "10101_4";

    /// <summary>
    /// Puts the spawner on the first free position of the open board and saves the board, so that
    /// the single item survives a change of board or a restart. The returned entity later serves to
    /// find the position again.
    /// </summary>
    private static ItemEntity PutSpawnerWithOneItem(BoardWeekTestGame game, string spawner)
    {
        var place = game.Board.Grid.GetFreePositions().First().Coordinate;
        var item = game.PutItem(spawner, place.x, place.y).Entity;
        item.CurrentCapacity = 1;
        game.Board.SavePlayerData();
        return item;
    }

    /// <summary>
    /// Finds the spawner by its position on the open board, not through the old entity, whose count
    /// may be out of date. The right board must be open and the spawner must not have moved, or the
    /// lookup throws.
    /// </summary>
    private static float GetItemsLeftInSpawner(BoardWeekTestGame game, ItemEntity item) =>
        game.Board.Grid.GetBoardPosition(item.BoardIndex)!.Item!.Entity.CurrentCapacity;

    /// <summary>
    /// Leaves the game, moves the clock on and returns. The order matters: the clock may move only
    /// while the game is paused, closed or crashed, or the time would not count as time away.
    /// "minimized, then closed" pauses first and restarts after the time has passed, without
    /// resuming. An unknown word would also end in a restart.
    /// </summary>
    private static void LeaveGameFor(HeadlessGame game, string wayToLeave, double seconds)
    {
        if (wayToLeave == "asleep")
        {
            game.SimulateComputerSleep(seconds);
            return;
        }
        if (wayToLeave.StartsWith("minimized"))
            App.SetPaused(true);
        if (wayToLeave == "closed")
            game.Close();
        if (wayToLeave == "crashed")
            game.SimulateCrash();
        game.ShiftClock(seconds);

        if (wayToLeave == "minimized")
            App.SetPaused(false);
        else if (wayToLeave is "closed" or "crashed")
            game.Start();
        else
            game.Restart();
        // A few frames let the game handle the return before the caller checks anything.
        game.RunFrames(3);
    }
}
