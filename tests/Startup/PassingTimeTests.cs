/*
 * Checks how energy, daily limits, bubbles and the server time behave when time passes or the
 * device clock jumps. Apart from one theory that calls the offline calculation directly, each test
 * starts its own headless game, sets values in the save, moves time by running, minimising,
 * restarting or shifting the clock, and reads the values again. Negative seconds set the clock
 * back. The tests of unlimited energy share two helpers, one that starts it at the current time
 * and one that computes what remains.
 */
namespace Tests.StartupTests;

/// <summary>Energy, daily limits and timers while time passes or the clock changes.</summary>
public sealed class PassingTimeTests
{
    private const long EnergyIntervalMs = 120_000;

    private const int SecondsPerHour = 3600,
        UnlimitedEnergySeconds = 900;

    /// <summary>
    /// Read anew at each use, so it follows the clock shifts made by a test.
    /// </summary>
    private static long CurrentTimeMs => DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>The next energy is due at 1,000,000 milliseconds, and one more every 120,000 milliseconds.</summary>
    /// <param name="missingEnergy">The energy that is missing to the maximum.</param>
    [Theory]
    // Due at 1,000,000, 1,120,000 and 1,240,000.
    [InlineData(1_250_000, 60, 3, 1_360_000)]
    [InlineData(1_250_000, 1, 1, 1_360_000)]
    [InlineData(1_250_000, -20, 0, 1_360_000)]
    [InlineData(1_000_000, 60, 0, 1_120_000)]
    [InlineData(999_999, 60, 0, 1_000_000)]
    public void OfflineEnergyIsGrantedInFixedStepsUpToTheMaximum(long now, int missingEnergy, int energy, long nextDueAt) =>
        Assert.Equal(new(energy, nextDueAt), OfflineEnergy.Calculate(now, 1_000_000, EnergyIntervalMs, missingEnergy));

    [Theory]
    [InlineData(true, 3)]
    [InlineData(false, 3)]
    [InlineData(false, 1)]
    public void EnergyComesBackWhileTheGameIsClosedOrMinimised(bool isClosed, int energy)
    {
        using var game = new HeadlessGame().Start();
        var dueAt = CurrentTimeMs + 50_000;
        (game.User.Energy, game.User.NextEnergyUpdatesAt) = (40, dueAt);
        // The values were set directly on the user, so they are saved before the game may be
        // restarted from its save.
        EventBusRaiser.SaveBoard();

        // The first energy is due after 50 seconds, and each further one 120 seconds later.
        var secondsAway = 60 + 120 * (energy - 1);
        if (isClosed)
            game.Restart(secondsAway);
        else
            game.MinimizeWindowFor(secondsAway);

        // For three energy the absence lasts 300 seconds. Energy is due after 50, 170 and 290
        // seconds, and the next after 410, which is 50 + 3 * 120.
        Assert.Equal((40 + energy, dueAt + energy * EnergyIntervalMs), (game.User.Energy, game.User.NextEnergyUpdatesAt));
    }

    [Fact]
    public void OneEnergyIsRefilledAtOnceWhenEnergyIsSpentAfterAnHourOfFullEnergy()
    {
        using var game = new HeadlessGame().Start();
        game.ShiftClock(SecondsPerHour);
        // Lets the game notice the passed hour while its energy is still full, before energy is
        // spent.
        game.RunFrames();
        game.User.Energy = 97;

        game.RunFor(1);
        // The hour holds 30 intervals of 120 seconds, but only one energy may come back at once.
        // The next one needs another full interval, as the following steps check.
        Assert.Equal(98, game.User.Energy);
        game.ShiftClock(120);
        game.RunFor(1);
        Assert.Equal(99, game.User.Energy);
    }

    /// <summary>
    /// An absence of 39 hours is one day longer than one of 15, so it includes a whole day without
    /// a check-in and ends the streak even though the player had checked in before. After 15 hours
    /// the streak of 4 survives only with a check-in.
    /// </summary>
    [Theory]
    [InlineData(15, true, 4)]
    [InlineData(15, false, 0)]
    [InlineData(39, true, 0)]
    public void MidnightResetsDailyLimitsOnceAndKeepsOnlyAnUnbrokenStreak(int hoursAway, bool checkedIn, int streak)
    {
        using var game = new HeadlessGame().Start();
        // Properties of the current save, which is replaced when the game restarts.
        UserEntity.DailyRewardEntity Daily() => game.User.DailyReward;
        UserEntity.RewardedAdEntityModel Clips() => game.User.RewardedAdEntity;
        OutOfEnergyPackEntity Packs() => game.Master.BoardEntity.GetShopEntity().OutOfEnergyPackEntity;
        (Daily().VolatileProgress, Daily().CheckedInToday, game.User.CurrentEnergyPriceIndex) = (4, checkedIn, 3);
        (Clips().EnergyRefillAdCount, game.User.DailyInterstitialCount, Packs().DailyPacksPurchased) = (2, 5, 1);

        // All the counters were given values other than zero, so a zero below can only come from
        // the reset.
        game.MinimizeWindowFor(hoursAway * SecondsPerHour);
        Assert.Equal(0, Clips().EnergyRefillAdCount);
        Assert.Equal(0, game.User.DailyInterstitialCount);
        Assert.Equal(0, Packs().DailyPacksPurchased);
        Assert.Equal(0, game.User.CurrentEnergyPriceIndex);
        Assert.False(Daily().CheckedInToday);
        Assert.Equal(streak, Daily().VolatileProgress);

        // If the clock is set back before midnight and forward again, the same midnight does not reset the limits twice.
        game.User.CurrentEnergyPriceIndex = 2;
        // The index was just set to 2 as a marker. A second reset would bring it back to 0.
        game.MinimizeWindowFor(-2 * SecondsPerHour);
        game.MinimizeWindowFor(2 * SecondsPerHour);
        Assert.Equal(2, game.User.CurrentEnergyPriceIndex);
        // Merging shows that the board is still playable after the clock changes.
        game.MergeTwoItems();
    }

    /// <summary>
    /// When the clock goes back by 600 seconds, 900 seconds must remain and not 1500. A normal
    /// minute away leaves 840.
    /// </summary>
    [Theory]
    [InlineData(-600, UnlimitedEnergySeconds)]
    [InlineData(60, UnlimitedEnergySeconds - 60)]
    public void SettingTheClockBackDoesNotExtendUnlimitedEnergy(int secondsMinimised, int remainingSeconds)
    {
        using var game = new HeadlessGame().Start();
        StartUnlimitedEnergy(game);
        game.MinimizeWindowFor(secondsMinimised);
        Assert.Equal(remainingSeconds, GetUnlimitedEnergySeconds(game), tolerance: 1);
    }

    [Fact]
    public void UnlimitedEnergyContinuesAfterTheClockWasAheadForASecond()
    {
        using var game = new HeadlessGame().Start();
        StartUnlimitedEnergy(game);
        game.RunFor(1);
        game.ShiftClock(SecondsPerHour);
        game.RunFor(1);
        // The shifted clock is far beyond the 900 seconds, yet the energy must not be ended by
        // that one second.
        Assert.True(game.User.UnlimitedEnergyEntity.Active);
        game.ShiftClock(-SecondsPerHour);
        game.RunFor(1);
        // Only the three simulated seconds count, and neither of the two clock shifts.
        Assert.Equal(UnlimitedEnergySeconds - 3, GetUnlimitedEnergySeconds(game), tolerance: 0.5);
    }

    [Theory]
    [InlineData("ShopButton", -3600)]
    [InlineData("ShopButton", 3600)]
    [InlineData("Wand", -3600)]
    [InlineData("Wand", 3600)]
    public void ABubblePausedByAPopupKeepsItsTimeWhenTheClockChanges(string buttonOfPopup, int clockShift)
    {
        using var game = new HeadlessGame().Start();
        game.SetLevelAndBoosters(9, 1);
        const string BubbledLipstick = "11_3 bubbled";
        game.PutItem(BubbledLipstick, 3, 4);
        // The entity is kept, so the checks at the end concern this same item and not whatever
        // lies on the place by then.
        var bubble = game.FindItem(3, 4)!.Entity;
        bubble.BubbleFinishAtTick = CurrentTimeMs + 30_000;
        game.Tap(buttonOfPopup);
        game.RunFor(1);
        game.ShiftClock(clockShift);
        // The popup stays open for twice the 30 seconds the bubble had left, so a bubble that was
        // not paused would be over.
        game.RunFor(60);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.True(bubble.IsBubbled);
        // The bubble has lost only the one second since the popup was closed.
        Assert.Equal(30 - 1, (bubble.BubbleFinishAtTick - CurrentTimeMs) / 1000.0, tolerance: 1);
    }

    [Fact]
    public void UndoingATestersClockShiftDoesNotExtendUnlimitedEnergy()
    {
        using var game = new HeadlessGame().Start();
        DateCheats.ShiftClock(server: false, SecondsPerHour);
        game.RunFor(1);
        StartUnlimitedEnergy(game);
        // This shift is a total and not an addition, so 0 undoes the hour. ShiftClock of the
        // headless game adds to the clock instead and needs the negative value.
        DateCheats.ShiftClock(server: false, 0);
        game.RunFor(1);
        Assert.Equal(UnlimitedEnergySeconds - 1, GetUnlimitedEnergySeconds(game), tolerance: 0.5);
    }

    [Fact]
    public void UnlimitedEnergyContinuesAfterARestartWithTheClockSetBack()
    {
        using var game = new HeadlessGame().Start();
        StartUnlimitedEnergy(game);
        game.Restart(-9 * SecondsPerHour);
        // The two shifts cancel each other out, so the clock is correct again when the remaining
        // time is checked.
        game.Restart(9 * SecondsPerHour);
        Assert.True(game.User.UnlimitedEnergyEntity.Active);
        // The two starts took a few seconds.
        Assert.InRange(GetUnlimitedEnergySeconds(game), UnlimitedEnergySeconds - 50, UnlimitedEnergySeconds);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(2 * SecondsPerHour, 0)]
    [InlineData(0, 50_000)]
    [InlineData(2 * SecondsPerHour, -50_000)]
    public void TheServerTimeIsIndependentOfTheDeviceClockAndOfMinimising(int secondsMinimised, int clockShift)
    {
        using var game = new HeadlessGame().Start();
        game.RunFor(20);
        game.ShiftClock(clockShift);
        // The rows with zero keep the game open, so they test the clock shift without any absence.
        if (secondsMinimised > 0)
            game.MinimizeWindowFor(secondsMinimised);
        game.RunFor(1);
        // The shift is in seconds and the clock in milliseconds. Subtracting it from the shifted
        // device clock gives the true time; the largest product, 50,000,000, still fits into an
        // int.
        var correctTime = CurrentTimeMs - clockShift * 1000;
        Assert.InRange(SDKController.Instance!.GetLastServerTimeMs() - correctTime, -50, 50);
    }

    /// <summary>
    /// Replaces any earlier period with one that starts now, so a test must call this after the
    /// clock change it wants to leave out.
    /// </summary>
    private static void StartUnlimitedEnergy(HeadlessGame game) =>
        game.User.UnlimitedEnergyEntity = new()
        {
            Active = true,
            StartedTimeStampMs = CurrentTimeMs,
            Duration = UnlimitedEnergySeconds * 1000,
        };

    /// <summary>
    /// The end is the start plus the duration, both in milliseconds. The result is negative once
    /// the end has passed.
    /// </summary>
    private static double GetUnlimitedEnergySeconds(HeadlessGame game)
    {
        var unlimited = game.User.UnlimitedEnergyEntity;
        return (unlimited.StartedTimeStampMs + unlimited.Duration - CurrentTimeMs) / 1000.0;
    }
}
