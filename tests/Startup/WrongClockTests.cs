namespace Tests.StartupTests;

public sealed class WrongClockTests
{
    private const int SecondsPerHour = 3600,
        SecondsPerDay = 24 * SecondsPerHour,
        TenMinutesInSeconds = 600,
        TenYearsInSeconds = 3650 * SecondsPerDay,
        EnergyRefillIntervalMs = 120_000;

    private static long CurrentTimeMs => DateUtils.GetCurrentUnixMilliseconds();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void CorrectingAWrongClockLeavesRunningAndExpiredTimersUnchanged(bool restartsComputer)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.StartAtLevel(14);
        (int SecondsAhead, bool IsClosed)[] clocks =
        [
            (-TenMinutesInSeconds, false),
            (-SecondsPerDay, false),
            (-SecondsPerDay, true),
            (-TenYearsInSeconds, false),
            (-TenYearsInSeconds, true),
            (SecondsPerDay, false),
            (TenMinutesInSeconds, true),
            (SecondsPerDay, true),
            (TenYearsInSeconds, false),
            (TenYearsInSeconds, true),
        ];
        foreach (var (secondsAhead, isClosed) in clocks)
        {
            // Unlimited energy expires before the clock is changed.
            GiveUnlimitedEnergy();
            StayAway();
            Assert.False(game.User.UnlimitedEnergyEntity.Active);

            game.StartItemChainTrade(hours: 48);
            EventRaiser.RequestPlayerDataSave();
            SetClock(secondsAhead, isClosed);
            Assert.False(game.User.UnlimitedEnergyEntity.Active, $"{secondsAhead}");
            SetClock(-secondsAhead, isClosed);
            Assert.False(game.User.UnlimitedEnergyEntity.Active, $"{secondsAhead}");
            Assert.Single(game.GameRoot.PlayerSave.Inventory.ArchiveTaskItems);
            Assert.Equal(48, game.GetHoursLeftForItemChainTrade(), tolerance: 60.0 / SecondsPerHour);

            // The energy is full again after ten hours.
            (game.User.Energy, game.User.NextEnergyUpdatesAt) = (0, CurrentTimeMs + EnergyRefillIntervalMs);
            StayAway();
            Assert.Equal(100, game.User.Energy);
        }

        void GiveUnlimitedEnergy() =>
            game.User.UnlimitedEnergyEntity = new()
            {
                Active = true,
                StartedTimeStampMs = CurrentTimeMs,
                Duration = 15 * 60 * 1000,
            };

        void StayAway()
        {
            game.Close();
            Device.AdvanceVirtualTime(10 * SecondsPerHour);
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
                App.TryNotifyListenersOfComputerSleep();
            game.RunFor(1);
        }

        void Start()
        {
            if (restartsComputer)
            {
                // Restarts the computer's uptime without changing the clock.
                var uptime = Device.SystemUptimeSeconds;
                Device.AdvanceVirtualTime(-uptime);
                game.ShiftClock(uptime);
            }
            game.Start();
            game.RunFor(1);
        }
    }

    /// <summary>A trade has 48 hours left at the start.</summary>
    /// <param name="steps">
    /// Each step is an action with a number of hours, and after the colon the remaining hours of the trade. "+24" changes the clock in the
    /// open game, "closed +24" in the closed game. "off 10" switches the computer off for ten hours, "asleep 10" lets it sleep. "overnight
    /// -5" changes the clock while the game is closed and the computer sleeps for ten hours.
    /// </param>
    [Theory]
    [InlineData("+24: 48", "-24: 48", "-2: 48", "closed +2: 48", "off 10: 38")]
    [InlineData("+24: 48", "-24: 48", "off 26: 22")]
    [InlineData("+24: 48", "closed -24: 48", "off 10: 38", "+5: 38", "closed -5: 38")]
    [InlineData("-20: 48", "off 10: 38", "closed +20: 38", "off 26: 12")]
    [InlineData("closed -87600: 48", "off 10: 38", "closed +87600: 38", "off 10: 28")]
    // A start with the clock ahead treats the difference as time that has passed, until the clock is corrected.
    [InlineData("closed +24: 24", "-24: 48", "closed +2: 46", "closed -2: 48", "off 26: 22")]
    [InlineData("closed +24: 24", "off 10: 14", "-22: 36", "-2: 38", "off 10: 28")]
    [InlineData("closed +40: 8", "off 10: 0", "asleep 5: 0", "closed -40: 33")]
    [InlineData("closed +45: 3", "asleep 10: 0", "-45: 38")]
    [InlineData("closed +87600: 0", "closed -87600: 48", "off 10: 38")]
    // Only the clock shows how long the computer was off, so setting it back gives the trade this time back.
    [InlineData("off 10: 38", "-2: 40", "+2: 38", "-24: 38", "closed +24: 38")]
    [InlineData("closed +50: 0", "closed +10: 0", "-60: 48")]
    [InlineData("+24: 48", "closed +24: 24", "-48: 48", "off 10: 38", "-2: 40")]
    [InlineData("-50: 48", "closed +24: 24", "+26: 48")]
    [InlineData("closed +24: 24", "closed -48: 24", "closed +24: 48")]
    [InlineData("+2: 48", "off 10: 38", "-2: 38")]
    [InlineData("+24: 48", "overnight -24: 38")]
    [InlineData("overnight -5: 38", "+5: 38")]
    public void TheTimeLeftForAnItemChainTradeFallsOnlyByTheTimeThatReallyPassed(params string[] steps)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.StartAtLevel(14);
        game.StartItemChainTrade(hours: 48);
        EventRaiser.RequestPlayerDataSave();
        foreach (var step in steps)
        {
            (game.User.Energy, game.User.NextEnergyUpdatesAt) = (0, CurrentTimeMs + EnergyRefillIntervalMs);
            var action = step.Split(':')[0];
            var hours = int.Parse(action.Split(' ')[^1]);
            if (action.StartsWith("off"))
            {
                game.Close();
                // The computer then runs for longer than before it was switched off.
                Device.AdvanceVirtualTime(1800);
                game.ShiftClock(hours * SecondsPerHour - 1800);
                game.Start();
                Assert.Equal(100, game.User.Energy);
            }
            else if (action.StartsWith("asleep"))
                game.SimulateComputerSleep(hours * SecondsPerHour);
            else if (action.StartsWith("overnight"))
            {
                game.Close();
                Device.AdvanceVirtualTime(10 * SecondsPerHour);
                game.ShiftClock(hours * SecondsPerHour);
                game.Start();
                Assert.Equal(100, game.User.Energy);
            }
            else if (action.StartsWith("closed"))
                game.Restart(hours * SecondsPerHour);
            else
            {
                game.ShiftClock(hours * SecondsPerHour);
                App.TryNotifyListenersOfComputerSleep();
            }
            game.RunFor(1);
            Assert.Equal(step, $"{action}: {Math.Round(game.GetHoursLeftForItemChainTrade())}");
        }
    }

    /// <summary>The clock is correct again at the next start half an hour later.</summary>
    [Theory]
    [InlineData(-24)]
    [InlineData(-55)]
    public void SettingTheClockBackNeitherOffersAClaimedCalendarGiftAgainNorEndsTheStreak(int clockErrorInHours)
    {
        using var game = new HeadlessGame(isDeveloper: true);
        game.StartAtLevel(14);
        var calendar = new DailyCalendar();
        const int DaysOfStreakBefore = 4;
        game.User.DailyReward.VolatileProgress = DaysOfStreakBefore;
        game.User.DailyReward.CheckInToday();
        EventRaiser.RequestPlayerDataSave();
        const int HalfAnHour = 1800;
        game.Restart(clockErrorInHours * SecondsPerHour);
        game.Restart(-clockErrorInHours * SecondsPerHour + HalfAnHour);
        game.RunFor(1);
        Assert.False(calendar.IsTodaysGiftClaimable);
        Assert.Equal(DaysOfStreakBefore + 1, game.User.DailyReward.VolatileProgress);
    }

    /// <summary>The player moves the save to a computer that has been running for a hundred days.</summary>
    [Fact]
    public void TheUptimeOfAnotherComputerIsNotUsedToMeasureTime()
    {
        const int HoursOfTrade = 48,
            HoursAway = 10;
        using var game = new HeadlessGame(isDeveloper: true);
        game.StartAtLevel(14);
        game.StartItemChainTrade(HoursOfTrade);
        game.Close();
        game.ShiftClock(HoursAway * SecondsPerHour);
        (Device.VirtualSystemUptimeSeconds, Device.ComputerNameHash) = (100 * SecondsPerDay, "another");
        game.Start();
        Assert.Equal(HoursOfTrade - HoursAway, game.GetHoursLeftForItemChainTrade(), tolerance: 0.1);
    }
}
