namespace Tests.StartupTests;

/// <summary>One wrong clock after the other, each put right again, with the computer started anew at every chance or never.</summary>
public sealed class WrongClockTests
{
    private const int Hour = 3600,
        Day = 24 * Hour,
        TenYears = 3650 * Day;

    private static long Now => DateUtils.CurrentMillisecond();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatHadEndedStaysEndedWhatRunsGoesOnAndTimeAwayCounts(bool restartsComputer)
    {
        using var game = new PlayedGame(developer: true);
        game.ReturnAt(14);
        (int SetBy, bool IsClosed)[] clocks =
        [
            (-600, false),
            (-Day, false),
            (-Day, true),
            (-TenYears, false),
            (-TenYears, true),
            (Day, false),
            (TenYears, false),
            (TenYears, true),
        ];
        foreach (var (setBy, isClosed) in clocks)
        {
            GiveUnlimitedEnergy();
            StayAway();
            Assert.False(game.User.UnlimitedEnergyEntity.Active);

            game.Master.BoardEntity.Inventory.ArchiveTaskItems = [new(Now / 1000 + 2 * Day, new ItemLinkID(1, 0)) { Activated = true }];
            EventBusRaiser.SaveBoard();
            SetClock(setBy, isClosed);
            Assert.False(game.User.UnlimitedEnergyEntity.Active, $"{setBy}");
            SetClock(-setBy, isClosed);
            Assert.False(game.User.UnlimitedEnergyEntity.Active, $"{setBy}");
            var trade = Assert.Single(game.Master.BoardEntity.Inventory.ArchiveTaskItems);
            Assert.Equal(2 * Day, trade.EndTimeSeconds - Now / 1000, tolerance: 60.0);

            (game.User.Energy, game.User.NextEnergyUpdatesAt) = (0, Now + 120_000);
            StayAway();
            Assert.Equal(100, game.User.Energy);
        }

        void GiveUnlimitedEnergy() =>
            game.User.UnlimitedEnergyEntity = new()
            {
                Active = true,
                StartedTimeStampMs = Now,
                Duration = 900_000,
            };

        void StayAway()
        {
            game.Close();
            Device.Advance(10 * Hour);
            Start();
        }

        void SetClock(int seconds, bool isClosed)
        {
            if (isClosed)
                game.Close();
            game.MoveClock(seconds);
            if (isClosed)
                Start();
            else
                App.NoticeSleep();
            game.Step(1);
        }

        void Start()
        {
            if (restartsComputer)
            {
                var uptime = Device.SystemUptime;
                Device.Advance(-uptime);
                game.MoveClock(uptime);
            }
            game.Start();
            game.Step(1);
        }
    }

    /// <param name="course">By how many hours the clock is set, in the open or the closed game, or for how many the computer is off.</param>
    [Theory]
    [InlineData("+24", "-24", "-2", "closed +2", "off 10")]
    [InlineData("+24", "-24", "off 26")]
    [InlineData("-20", "off 10", "closed +20", "off 26")]
    [InlineData("closed -87600", "off 10", "closed +87600", "off 10")]
    public void OnlyTimeThatHasPassedCounts(params string[] course)
    {
        using var game = new PlayedGame(developer: true);
        game.ReturnAt(14);
        game.Master.BoardEntity.Inventory.ArchiveTaskItems = [new(Now / 1000 + 2 * Day, new ItemLinkID(1, 0)) { Activated = true }];
        EventBusRaiser.SaveBoard();
        var hoursLeft = 48;
        foreach (var step in course)
        {
            (game.User.Energy, game.User.NextEnergyUpdatesAt) = (0, Now + 120_000);
            var hours = int.Parse(step.Split(' ')[^1]);
            if (step.StartsWith("off"))
            {
                game.Close();
                // Then it is on for longer than it had been.
                Device.Advance(1800);
                game.MoveClock(hours * Hour - 1800);
                game.Start();
                hoursLeft -= hours;
                Assert.Equal(100, game.User.Energy);
            }
            else if (step.StartsWith("closed"))
                game.Reopen(hours * Hour);
            else
            {
                game.MoveClock(hours * Hour);
                App.NoticeSleep();
            }
            game.Step(1);
            var trade = Assert.Single(game.Master.BoardEntity.Inventory.ArchiveTaskItems);
            Assert.Equal(hoursLeft, (trade.EndTimeSeconds - Now / 1000.0) / Hour, tolerance: 0.05);
        }
    }
}
