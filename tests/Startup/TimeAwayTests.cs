/*
 * Checks what a player gains for time spent out of the game or off a board: spawner items, energy,
 * unlimited energy and play time. The first four time tests set timers to known values, let time
 * pass, mostly through GoAway, and compare counts with the refill interval. The last two switch
 * between the main and the event's board, where the board that is not shown has to keep its items
 * and catch up later. Game time comes from a simulated clock, and starting takes some of it, so
 * several results are checked as ranges.
 */
using Tests.BoardWeeksTests;

namespace Tests.StartupTests;

/// <summary>Spawners and energy refill for the time away exactly once, however the player leaves the game.</summary>
public class TimeAwayTests
{
    private const int SecondsPerHour = 3600;

    [Theory]
    [InlineData("closed")]
    [InlineData("crashed")]
    [InlineData("minimised")]
    [InlineData("minimised, then closed")]
    [InlineData("asleep")]
    public void SpawnersAndEnergyRefillForTheTimeAway(string wayToLeave)
    {
        using var game = new HeadlessGame().Start();
        // Looked up anew on each call, because a restart loads the board again and an item held
        // from before would show old numbers.
        ItemController GetSpawner() => game.Board.Spawners.First(item => item.Entity.IsMovable());
        // Long enough for 20 items of the spawner and 3 energy.
        var seconds = 20.4 * ((BoardItemSpawnerData)GetSpawner().Data).GetRechargeIntervalMs() / 1000;
        // The next energy is set to be due two intervals and nine seconds before the return.
        // Energy is then due at three moments while away, the last one nine seconds before the
        // return, which makes exactly 3.
        var energyStep = game.Master.MainBoardData.GetEnergyRefillIntervalMs();
        // The method takes a difference, so this leaves one item whatever was there: with 30 items
        // the change is -29.
        GetSpawner().ChangeCurrentCapacity(1 - GetSpawner().Entity.CurrentCapacity, "test");
        var backAt = DateUtils.GetCurrentUnixMilliseconds() + (long)(seconds * 1000);
        (game.User.Energy, game.User.NextEnergyUpdatesAt) = (0, backAt - 2 * energyStep - 9000);
        // A crash gives no later chance to save, so the prepared state must be on disk before the
        // player leaves.
        game.Master.SaveToDiskNow();

        GoAway(game, wayToLeave, seconds);
        // One item was there before, and a start itself takes long enough for about one more.
        Assert.InRange(GetSpawner().Entity.CurrentCapacity, 21, 22);
        // A second start right after the first must not grant the same absence again. That would
        // add about 20 items and 3 energy, far beyond these limits.
        game.Restart();
        Assert.InRange(GetSpawner().Entity.CurrentCapacity, 21, 23);
        Assert.Equal(3, game.User.Energy);
    }

    /// <summary>An old save does not contain the time at which a spawner gets its next item.</summary>
    [Fact]
    public void InAnOldSaveSpawnersRefillFromTheTimeTheBoardWasLeft()
    {
        using var game = new HeadlessGame().Start();
        ItemController GetSpawner() => game.Board.Spawners.First(item => item.Entity.IsMovable());
        var step = ((BoardItemSpawnerData)GetSpawner().Data).GetRechargeIntervalMs() / 1000.0;
        GetSpawner().ChangeCurrentCapacity(1 - GetSpawner().Entity.CurrentCapacity, "test");
        // Zero stands for the missing time, so the refill has to be worked out from the time at
        // which the board was left.
        GetSpawner().Entity.NextRechargeAt = 0;
        game.Board.Save();
        game.Master.SaveToDiskNow();

        // 20.4 intervals give 20 whole items on top of the one left, and the remaining 0.6 of an
        // interval is slack for the start.
        GoAway(game, "crashed", 20.4 * step);
        Assert.InRange(GetSpawner().Entity.CurrentCapacity, 21, 22);
    }

    /// <summary>The saved time is ten hours ahead, as after playing on another device with a wrong clock.</summary>
    [Fact]
    public void TheNextEnergyIsDueWithinOneRefillInterval()
    {
        using var game = new HeadlessGame().Start();
        (game.User.Energy, game.User.NextEnergyUpdatesAt) = (0, DateUtils.GetCurrentUnixMilliseconds() + 36_000_000);
        game.User.SaveBoard();
        // The restart has to pull the due time back. Otherwise the player would wait ten hours for
        // one energy.
        game.Restart();
        Assert.InRange(
            game.User.NextEnergyUpdatesAt - DateUtils.GetCurrentUnixMilliseconds(),
            0,
            game.Master.MainBoardData.GetEnergyRefillIntervalMs()
        );
    }

    [Theory]
    [InlineData("minimised")]
    [InlineData("asleep")]
    public void EventEnergyRefillsAtOnceAndMainEnergyWhenLeavingTheEventBoard(string wayToLeave)
    {
        using var game = new BoardWeekGame();
        game.OpenEventBoard();
        // Event energy is first due after one full interval and main energy after five seconds, so
        // during the absence both become due.
        var (now, step) = (DateUtils.GetCurrentUnixMilliseconds(), game.Master.EnergyRefillIntervalMs);
        (game.EventSave.SpecialEnergy, game.EventSave.NextEnergyUpdatesAt) = (10, now + step);
        (game.User.Energy, game.User.NextEnergyUpdatesAt) = (10, now + 5000);

        // In 3.3 intervals event energy is due after 1, 2 and 3 of them, which turns 10 into 13.
        // Main energy stays at 10 until its own board is shown.
        GoAway(game, wayToLeave, 3.3 * step / 1000);
        Assert.Equal((13, 10), (game.EventSave.SpecialEnergy, game.User.Energy));

        game.ReturnToMainBoard();
        // Read again, because the interval now belongs to the main board and may differ from the
        // event's.
        var mainStep = game.Master.EnergyRefillIntervalMs;
        // One energy is due five seconds after the start and one more per full interval after
        // that. If 400 seconds had passed with an interval of 120, this would be 11 + 395 / 120 =
        // 14.
        Assert.Equal(11 + (DateUtils.GetCurrentUnixMilliseconds() - now - 5000) / mainStep, game.User.Energy);
    }

    [Theory]
    [InlineData("minimised")]
    [InlineData("asleep")]
    public void TimeAwayDoesNotUseUpPausedUnlimitedEnergyOrCountAsPlayTime(string wayToLeave)
    {
        using var game = new HeadlessGame();
        game.StartAtLevel(9);
        game.RunFor(5);
        // Unlimited energy was won, but its reward animation has not finished, so it is paused.
        (game.User.UnlimitedEnergyEntity.Active, game.User.UnlimitedEnergyEntity.Duration) = (true, 600_000);
        // The start time is set before pausing, so that all 600 seconds are still left when the
        // pause begins.
        game.User.UnlimitedEnergyEntity.StartedTimeStampMs = DateUtils.GetCurrentUnixMilliseconds();
        game.Master.PauseUnlimitedEnergy();

        // Eight hours are far longer than the 600 seconds of unlimited energy, so any time wrongly
        // counted would end it.
        GoAway(game, wayToLeave, 8 * SecondsPerHour);
        game.RunFor(5);
        var unlimited = game.User.UnlimitedEnergyEntity;
        Assert.True(unlimited.Active);
        // Only the five seconds after the return are used up.
        Assert.Equal(
            600 - 5,
            (unlimited.StartedTimeStampMs + unlimited.Duration - DateUtils.GetCurrentUnixMilliseconds()) / 1000.0,
            tolerance: 1
        );
        // Play time is read after pausing. The two runs of five seconds make about 10,000 ms,
        // while the absence would add 28,800,000.
        App.SetPaused(true);
        Assert.InRange(game.Master.BoardEntity.BoardTask.CurrentLevelBoardTimeMs, 5_000, 13_000);
    }

    [Fact]
    public void ARestartFromAnEventsBoardKeepsBothBoards()
    {
        using var game = new BoardWeekGame();
        var mainBoard = game.ItemsOnBoardAsText;
        game.OpenEventBoard();
        game.Drag("2,3", "3,3");
        // Very little time passes after the move, so the restart has to keep a change that was
        // made only just before it.
        game.RunFor(0.05f);
        var eventBoard = game.ItemsOnBoardAsText;

        game.Master.RestartApp();
        game.RunUntilIdle();
        Assert.Equal(mainBoard, game.ItemsOnBoardAsText);
        game.GoHome();
        game.OpenEventBoard();
        Assert.Equal(eventBoard, game.ItemsOnBoardAsText);
    }

    [Fact]
    public void EachBoardRefillsForTheTimeSinceItWasLeft()
    {
        const string Barrow = "10101_4",
            Backpack = "20_5";
        using var game = new BoardWeekGame();
        // Leaves one item in the spawner and saves the board, so that the refill starts from a
        // known count. The returned entity later serves to find the cell again.
        ItemEntity PutEmptySpawner(string spawner)
        {
            var place = game.Board.GetFreePositions().First().Coordinate;
            var item = game.PutItem(spawner, place.x, place.y).Entity;
            item.CurrentCapacity = 1;
            game.Board.Save();
            return item;
        }
        // Reads the cell of the board that is open now, so the item's own board must be open when
        // this is called.
        float GetCapacity(ItemEntity item) => game.Board.GetPosition(item.BoardIndex)!.Item!.Entity.CurrentCapacity;

        // The barrow gets one item every two seconds, up to 80.
        game.OpenEventBoard();
        var barrow = PutEmptySpawner(Barrow);
        game.ReturnToMainBoard();
        game.OpenEventBoard();
        // At least one item was added to the first one, and the count is still well below the
        // limit of 80.
        Assert.InRange(GetCapacity(barrow), 2, 25);

        PutEmptySpawner(Barrow);
        game.ReturnToMainBoard();
        game.Restart();
        // 600 seconds would give 300 items, so the barrow must be full at 80 although its board
        // was not open in that time.
        game.MinimizeWindowFor(600);
        game.GoHome();
        game.OpenEventBoard();
        Assert.Equal(80, GetCapacity(barrow));

        game.ReturnToMainBoard();
        var bag = PutEmptySpawner(Backpack);
        game.GoHome();
        game.OpenEventBoard();
        // Now the main board is the one left behind: the two hours pass while the event's board is
        // open.
        game.MinimizeWindowFor(2 * SecondsPerHour);
        game.Restart();
        Assert.InRange(GetCapacity(bag), 20, 100);
    }

    /// <summary>
    /// Leaves the game, moves the clock and comes back, in this order, so that the time passes
    /// while the game is paused or not running.
    /// </summary>
    private static void GoAway(HeadlessGame game, string wayToLeave, double seconds)
    {
        // The simulated sleep already takes the seconds, so returning here keeps the clock from
        // being moved twice.
        if (wayToLeave == "asleep")
        {
            game.SimulateComputerSleep(seconds);
            return;
        }
        // Matches both "minimised" and "minimised, then closed". The exact comparison further down
        // tells them apart, and the second one ends in a restart without being resumed first.
        if (wayToLeave.StartsWith("minimised"))
            App.SetPaused(true);
        if (wayToLeave == "closed")
            game.Close();
        if (wayToLeave == "crashed")
            game.SimulateCrash();
        game.ShiftClock(seconds);

        if (wayToLeave == "minimised")
            App.SetPaused(false);
        else if (wayToLeave is "closed" or "crashed")
            game.Start();
        else
            game.Restart();
        game.RunFrames(3);
    }
}
