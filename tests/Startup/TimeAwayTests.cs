using Tests.BoardWeeksTests;

namespace Tests.StartupTests;

/// <summary>However the player leaves, the time away is credited, and only once.</summary>
public class TimeAwayTests
{
    [Theory]
    [InlineData("closed")]
    [InlineData("crashed")]
    [InlineData("minimised")]
    [InlineData("minimised, then closed")]
    [InlineData("asleep")]
    public void SpawnersAndEnergyCatchUp(string how)
    {
        using var game = new HeadlessGame().Start();
        ItemController Spawner() => game.Board.Spawners.First(item => item.Entity.IsMovable());
        var seconds = 20.4 * ((BoardItemSpawnerData)Spawner().Data).GetRechargeIntervalMs() / 1000;
        var energyStep = game.Master.MainBoardData.GetEnergyRefillIntervalMs();
        Spawner().ChangeCurrentCapacity(1 - Spawner().Entity.CurrentCapacity, "test");
        var backAt = DateUtils.GetCurrentMilliseconds() + (long)(seconds * 1000);
        (game.User.Energy, game.User.NextEnergyUpdatesAt) = (0, backAt - 2 * energyStep - 9000);
        game.Master.SaveToDiskNow();

        GoAway(game, how, seconds);
        // A start itself takes about one of this spawner's steps.
        Assert.InRange(Spawner().Entity.CurrentCapacity, 21, 22);
        game.Restart();
        Assert.InRange(Spawner().Entity.CurrentCapacity, 21, 23);
        Assert.Equal(3, game.User.Energy);
    }

    /// <summary>It doesn't say when its spawners get the next item.</summary>
    [Fact]
    public void InAnOldRecordSpawnersCountFromWhenTheBoardWasLeft()
    {
        using var game = new HeadlessGame().Start();
        ItemController Spawner() => game.Board.Spawners.First(item => item.Entity.IsMovable());
        var step = ((BoardItemSpawnerData)Spawner().Data).GetRechargeIntervalMs() / 1000.0;
        Spawner().ChangeCurrentCapacity(1 - Spawner().Entity.CurrentCapacity, "test");
        Spawner().Entity.NextRechargeAt = 0;
        game.Board.Save();
        game.Master.SaveToDiskNow();

        GoAway(game, "crashed", 20.4 * step);
        Assert.InRange(Spawner().Entity.CurrentCapacity, 21, 22);
    }

    /// <summary>As in a game that was last played on another device, whose clock ran ahead.</summary>
    [Fact]
    public void TheNextEnergyIsNeverFurtherOffThanOneStep()
    {
        using var game = new HeadlessGame().Start();
        (game.User.Energy, game.User.NextEnergyUpdatesAt) = (0, DateUtils.GetCurrentMilliseconds() + 36_000_000);
        game.User.SaveBoard();
        game.Restart();
        Assert.InRange(
            game.User.NextEnergyUpdatesAt - DateUtils.GetCurrentMilliseconds(),
            0,
            game.Master.MainBoardData.GetEnergyRefillIntervalMs()
        );
    }

    [Theory]
    [InlineData("minimised")]
    [InlineData("asleep")]
    public void OnAnEventsBoardItsOwnEnergyCatchesUpAndTheMainEnergyOnTheWayBack(string how)
    {
        using var game = new EventPlay();
        game.Enter();
        var (now, step) = (DateUtils.GetCurrentMilliseconds(), game.Master.EnergyRefillIntervalMs);
        (game.Record.SpecialEnergy, game.Record.NextEnergyUpdatesAt) = (10, now + step);
        (game.User.Energy, game.User.NextEnergyUpdatesAt) = (10, now + 5000);

        GoAway(game, how, 3.3 * step / 1000);
        Assert.Equal((13, 10), (game.Record.SpecialEnergy, game.User.Energy));

        game.Leave();
        var mainStep = game.Master.EnergyRefillIntervalMs;
        Assert.Equal(11 + (DateUtils.GetCurrentMilliseconds() - now - 5000) / mainStep, game.User.Energy);
    }

    [Theory]
    [InlineData("minimised")]
    [InlineData("asleep")]
    public void NothingIsUsedUpMeanwhileAndNobodyPlays(string how)
    {
        using var game = new HeadlessGame();
        game.ReturnAt(9);
        game.RunFor(5);
        // Won, but not yet flown to its counter.
        (game.User.UnlimitedEnergyEntity.Active, game.User.UnlimitedEnergyEntity.Duration) = (true, 600_000);
        game.User.UnlimitedEnergyEntity.StartedTimeStampMs = DateUtils.GetCurrentMilliseconds();
        game.Master.PauseUnlimitedEnergy();

        GoAway(game, how, 8 * 3600);
        game.RunFor(5);
        var unlimited = game.User.UnlimitedEnergyEntity;
        Assert.True(unlimited.Active);
        Assert.Equal(595, (unlimited.StartedTimeStampMs + unlimited.Duration - DateUtils.GetCurrentMilliseconds()) / 1000.0, tolerance: 1);
        App.SetPaused(true);
        Assert.InRange(game.Master.BoardEntity.BoardTask.CurrentLevelBoardTimeMs, 5_000, 13_000);
    }

    [Fact]
    public void ARestartFromAnEventsBoardKeepsBothBoards()
    {
        using var game = new EventPlay();
        var mainBoard = game.Cells;
        game.Enter();
        game.Drag("2,3", "3,3");
        game.RunFor(0.05f);
        var eventBoard = game.Cells;

        game.Master.RestartApp();
        game.Settle();
        Assert.Equal(mainBoard, game.Cells);
        game.GoHome();
        game.Enter();
        Assert.Equal(eventBoard, game.Cells);
    }

    [Fact]
    public void EachBoardCatchesUpWithTheTimeSinceItWasLeftItself()
    {
        using var game = new EventPlay();
        ItemEntity Drain(string spawner)
        {
            var place = game.Board.GetFreePositions().First().Coordinate;
            var item = game.PutItem(spawner, place.x, place.y).Entity;
            item.CurrentCapacity = 1;
            game.Board.Save();
            return item;
        }
        float Left(ItemEntity item) => game.Board.GetPosition(item.BoardIndex)!.Item!.Entity.CurrentCapacity;

        // Two seconds bring the barrow one item more.
        game.Enter();
        var barrow = Drain("10101_4");
        game.Leave();
        game.Enter();
        Assert.InRange(Left(barrow), 2, 25);

        Drain("10101_4");
        game.Leave();
        game.Restart();
        game.MinimizeFor(600);
        game.GoHome();
        game.Enter();
        Assert.Equal(80, Left(barrow));

        game.Leave();
        var bag = Drain("20_5");
        game.GoHome();
        game.Enter();
        game.MinimizeFor(2 * 3600);
        game.Restart();
        Assert.InRange(Left(bag), 20, 100);
    }

    private static void GoAway(HeadlessGame game, string how, double seconds)
    {
        if (how == "asleep")
        {
            game.SleepFor(seconds);
            return;
        }
        if (how.StartsWith("minimised"))
            App.SetPaused(true);
        if (how == "closed")
            game.Close();
        if (how == "crashed")
            game.SimulateCrash();
        game.ShiftClock(seconds);

        if (how == "minimised")
            App.SetPaused(false);
        else if (how is "closed" or "crashed")
            game.Start();
        else
            game.Restart();
        game.RunFrames(3);
    }
}
