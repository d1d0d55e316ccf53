namespace Tests.StartupTests;

/// <summary>One wrong clock after the other, each put right again, with the computer started anew at every chance or never.</summary>
public sealed class WrongClockTests
{
    private const int Hour = 3600,
        Day = 24 * Hour,
        TenYears = 3650 * Day;

    private static long Now => DateUtils.GetCurrentMilliseconds();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatHadEndedStaysEndedWhatRunsGoesOnAndTimeAwayCounts(bool restartsComputer)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.ReturnAt(14);
        (int SetBy, bool IsClosed)[] clocks =
        [
            (-600, false),
            (-Day, false),
            (-Day, true),
            (-TenYears, false),
            (-TenYears, true),
            (Day, false),
            (600, true),
            (Day, true),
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
            Device.AdvanceVirtualTime(10 * Hour);
            Start();
        }

        void SetClock(int seconds, bool isClosed)
        {
            if (isClosed)
                game.Close();
            game.ShiftClock(seconds);
            if (isClosed)
                Start();
            else
                App.TryPauseForSleep();
            game.RunFor(1);
        }

        void Start()
        {
            if (restartsComputer)
            {
                var uptime = Device.SystemUptime;
                Device.AdvanceVirtualTime(-uptime);
                game.ShiftClock(uptime);
            }
            game.Start();
            game.RunFor(1);
        }
    }

    /// <param name="course">
    /// By how many hours the clock is set, in the open or the closed game, or for how many the computer is off or sleeps; each with what is then
    /// left of a trade's 48. Overnight the game is closed for ten hours besides, and the computer sleeps.
    /// </param>
    [Theory]
    [InlineData("+24: 48", "-24: 48", "-2: 48", "closed +2: 48", "off 10: 38")]
    [InlineData("+24: 48", "-24: 48", "off 26: 22")]
    [InlineData("+24: 48", "closed -24: 48", "off 10: 38", "+5: 38", "closed -5: 38")]
    [InlineData("-20: 48", "off 10: 38", "closed +20: 38", "off 26: 12")]
    [InlineData("closed -87600: 48", "off 10: 38", "closed +87600: 38", "off 10: 28")]
    // To a closed game a clock that runs ahead is time that has passed, until it is put right.
    [InlineData("closed +24: 24", "-24: 48", "closed +2: 46", "closed -2: 48", "off 26: 22")]
    [InlineData("closed +24: 24", "off 10: 14", "-22: 36", "-2: 38", "off 10: 28")]
    [InlineData("closed +40: 8", "off 10: 0", "asleep 5: 0", "closed -40: 33")]
    [InlineData("closed +45: 3", "asleep 10: 0", "-45: 38")]
    [InlineData("closed +87600: 0", "closed -87600: 48", "off 10: 38")]
    // After a night with the computer off nobody knows which clock was wrong, until both agree.
    [InlineData("off 10: 38", "-2: 40", "+2: 38", "-24: 38", "closed +24: 38")]
    [InlineData("closed +50: 0", "closed +10: 0", "-60: 48")]
    [InlineData("+24: 48", "closed +24: 24", "-48: 48", "off 10: 38", "-2: 40")]
    [InlineData("-50: 48", "closed +24: 24", "+26: 48")]
    [InlineData("closed +24: 24", "closed -48: 24", "closed +24: 48")]
    [InlineData("+2: 48", "off 10: 38", "-2: 38")]
    [InlineData("+24: 48", "overnight -24: 38")]
    [InlineData("overnight -5: 38", "+5: 38")]
    public void OnlyTimeThatHasPassedCounts(params string[] course)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.ReturnAt(14);
        game.Master.BoardEntity.Inventory.ArchiveTaskItems = [new(Now / 1000 + 2 * Day, new ItemLinkID(1, 0)) { Activated = true }];
        EventBusRaiser.SaveBoard();
        foreach (var step in course)
        {
            (game.User.Energy, game.User.NextEnergyUpdatesAt) = (0, Now + 120_000);
            var deed = step.Split(':')[0];
            var hours = int.Parse(deed.Split(' ')[^1]);
            if (deed.StartsWith("off"))
            {
                game.Close();
                // Then it is on for longer than it had been.
                Device.AdvanceVirtualTime(1800);
                game.ShiftClock(hours * Hour - 1800);
                game.Start();
                Assert.Equal(100, game.User.Energy);
            }
            else if (deed.StartsWith("asleep"))
                game.SleepFor(hours * Hour);
            else if (deed.StartsWith("overnight"))
            {
                game.Close();
                Device.AdvanceVirtualTime(10 * Hour);
                game.ShiftClock(hours * Hour);
                game.Start();
                Assert.Equal(100, game.User.Energy);
            }
            else if (deed.StartsWith("closed"))
                game.Restart(hours * Hour);
            else
            {
                game.ShiftClock(hours * Hour);
                App.TryPauseForSleep();
            }
            game.RunFor(1);
            var left = game.Master.BoardEntity.Inventory.ArchiveTaskItems.Sum(trade => (trade.EndTimeSeconds - Now / 1000.0) / Hour);
            Assert.Equal(step, $"{deed}: {Math.Round(left)}");
        }
    }

    /// <summary>The computer was off for a while, too, before its clock was right again.</summary>
    [Theory]
    [InlineData(-24)]
    [InlineData(-55)]
    public void ADayThatSheHasHadDoesNotComeAgain(int hours)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.ReturnAt(14);
        var calendar = new DailyCalendarHandler();
        game.User.DailyReward.VolatileProgress = 4;
        game.User.DailyReward.CheckInToday();
        EventBusRaiser.SaveBoard();
        var streak = game.User.DailyReward.VolatileProgress;
        game.Restart(hours * Hour);
        game.Restart(-hours * Hour + 1800);
        game.RunFor(1);
        Assert.Equal((false, streak), (calendar.IsDayClaimable, game.User.DailyReward.VolatileProgress));
    }

    /// <summary>With her files on a stick, for instance. That one has been on for a hundred days.</summary>
    [Fact]
    public void AnotherComputersUptimeIsNoClock()
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.ReturnAt(14);
        game.Master.BoardEntity.Inventory.ArchiveTaskItems = [new(Now / 1000 + 2 * Day, new ItemLinkID(1, 0)) { Activated = true }];
        game.Close();
        game.ShiftClock(10 * Hour);
        (Device.VirtualSystemUptime, Device.ComputerHash) = (100 * Day, "another");
        game.Start();
        Assert.Equal(
            38,
            (game.Master.BoardEntity.Inventory.ArchiveTaskItems.Single().EndTimeSeconds - Now / 1000.0) / Hour,
            tolerance: 0.1
        );
    }
}
