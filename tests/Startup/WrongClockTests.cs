using Tests.BoardEventsTests;

namespace Tests.StartupTests;

/// <summary>The computer's clock is wrong for a while and then right again. That may cost the player a moment, not the time in between.</summary>
public sealed class WrongClockTests
{
    private const int Hour = 3600,
        Day = 24 * Hour;

    private static long Now => DateUtils.CurrentMillisecond();

    [Theory]
    [InlineData(9 * Hour, true)]
    [InlineData(Day, false)]
    [InlineData(365 * Day, true)]
    [InlineData(-Day, false)]
    public void EnergyAndSpawnersGoOnAtTheirPace(int wrongBy, bool isAtTheBoard)
    {
        using var game = new PlayedGame().Start();
        Shift(wrongBy);
        var spawner = game.Board.SpawnerList.First(item => item.Entity.IsMovable());
        var data = (BoardItemSpawnerData)spawner.Data;
        spawner.ChangeCurrentCapacity(data, -spawner.Entity.CurrentCapacity, false, false, "", true);
        game.User.Energy = 0;
        game.User.NextEnergyUpdatesAt = Now + game.Master.CurrentBoardUpdateStepMs;
        game.Step(2);
        var price = spawner.ItemRuntimeData.SkipPrice;

        Shift(-wrongBy);
        game.Step(1);
        // A wait that lay in the past is over, and pays what was waited for; none is longer or dearer than when it began.
        Assert.InRange(spawner.ItemRuntimeData.SkipPrice, 0, price);
        Assert.InRange(spawner.Entity.ChargingFinishAtTick - Now, long.MinValue, data.GetRechargeMs());
        if (wrongBy > 0)
            Assert.InRange(game.User.Energy + spawner.Entity.CurrentCapacity, 0, 2);
        game.Minimise(20 * 60);
        game.Step(1);

        Assert.InRange(game.User.Energy, 10, wrongBy > 0 ? 10 : 100);
        Assert.Equal(data.GetConfigAdaptor().GetBigCapacity(), spawner.Entity.CurrentCapacity);

        void Shift(int seconds)
        {
            if (isAtTheBoard)
                game.MoveClock(seconds);
            else
                game.Minimise(seconds);
        }
    }

    [Fact]
    public void ARecordFromAClockThatRanAheadGoesOnWithoutTheMachinesOwnTimes()
    {
        using var game = new PlayedGame().Start();
        game.MoveClock(30 * Day);
        game.Step(1);
        (game.User.Energy, game.User.NextEnergyUpdatesAt) = (10, Now + 60_000);
        game.Master.FinishSaving();
        foreach (var key in new[] { DateUtils.KeyLastKnownGameTime, DateUtils.KeyLastKnownBoardTime })
            Store.Delete(key);
        Store.Flush();
        game.Kill();
        game.MoveClock(-30 * Day);
        game.Start();
        Assert.InRange(game.User.NextEnergyUpdatesAt - Now, 1, 120_000);
    }

    [Theory]
    [InlineData(9 * Hour, 1)]
    // Tomorrow's gift was had today.
    [InlineData(Day, 2)]
    [InlineData(365 * Day, 1)]
    public void TheNextDayComesSoonAndOnlyOnce(int wrongBy, int days)
    {
        using var game = new PlayedGame().Start();
        game.Minimise(wrongBy);
        game.User.DailyReward.ProgressReward();
        game.User.DailyJackpotSpinLevel = 1;
        game.Reopen(-wrongBy);
        game.Step(1);
        var calendar = new DailyCalendarHandler();
        Assert.Equal((false, 1), (calendar.IsDayClaimable, game.User.DailyJackpotSpinLevel));

        for (var day = 1; day <= days; day++)
        {
            game.Minimise(Day);
            Assert.Equal((day == days, day == days ? 0 : 1), (calendar.IsDayClaimable, game.User.DailyJackpotSpinLevel));
        }
    }

    [Theory]
    [InlineData(30, false)]
    [InlineData(30, true)]
    [InlineData(400, false)]
    public void AStartInAnotherMonthKeepsTheEventsBoard(int days, bool startsTwice)
    {
        using var game = new EventPlay();
        game.Enter();
        game.Drag("2,3", "3,3");
        game.Step(1);
        var (cells, energy) = (game.Cells, game.Record.SpecialEnergy);

        game.Reopen(days * Day);
        if (startsTwice)
            game.Reopen(30 * Day);
        Assert.False(game.Record.IsInitialized);
        game.Reopen(-(startsTwice ? 30 + days : days) * Day);
        game.GoHome();
        game.Enter();

        Assert.Equal(cells, game.Cells);
        Assert.InRange(game.Record.SpecialEnergy, energy, energy + 1);
    }
}
