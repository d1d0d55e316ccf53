/*
 * Checks that energy refills, daily limits, unlimited energy and paused bubbles come through
 * absences and clock changes correctly, and that the server time ignores the device clock. Each
 * test starts its own game, sets values, lets time pass and compares what is left. RunFor plays
 * the time, MinimizeWindowFor and Restart let it pass while the player is away, and ShiftClock
 * moves the clock under a running game. Negative seconds set the clock back. Tolerances absorb the
 * time that the game itself needs.
 */
using static Tests.ItemCodes;

namespace Tests.StartupTests;

public sealed class EnergyAndTimerTests
{
    private const long EnergyRefillIntervalMs = 120_000;

    /// <summary>
    /// A new game starts at a time of day from which 15 hours lead past one midnight and 39 hours
    /// past two. One test goes back 2 hours from the 15 to get before midnight again, so midnight
    /// has to lie between 13 and 15 hours after the start.
    /// </summary>
    private const int SecondsPerHour = 3600,
        UnlimitedEnergySeconds = 900,
        HoursUntilNextDay = 15,
        HoursUntilDayAfterNext = HoursUntilNextDay + 24;

    /// <summary>
    /// Follows the device clock, so after a ShiftClock it contains the shift as well.
    /// </summary>
    private static long CurrentTimeMs => DateUtils.GetCurrentUnixMilliseconds();

    [Theory]
    [InlineData("closed", 3)]
    [InlineData("minimized", 3)]
    [InlineData("minimized", 1)]
    public void EnergyRefillsWhileTheGameIsClosedOrMinimized(string wayToLeave, int refilledEnergy)
    {
        const int EnergyBefore = 40,
            SecondsUntilFirstEnergy = 50,
            SecondsPerFurtherEnergy = (int)EnergyRefillIntervalMs / 1000;
        using var game = new HeadlessGame().Start();
        var firstEnergyDueAt = CurrentTimeMs + SecondsUntilFirstEnergy * 1000;
        (game.User.Energy, game.User.NextEnergyUpdatesAt) = (EnergyBefore, firstEnergyDueAt);
        EventRaiser.RequestPlayerDataSave();

        // For three points this gives 50 + 2 * 120 + 10 = 300 seconds, and the points fall due
        // after 50, 170 and 290. The extra 10 seconds are far less than an interval, so no further
        // point can slip in.
        var secondsAway = SecondsUntilFirstEnergy + (refilledEnergy - 1) * SecondsPerFurtherEnergy + 10;
        if (wayToLeave == "closed")
            game.Restart(secondsAway);
        else
            game.MinimizeWindowFor(secondsAway);

        Assert.Equal(EnergyBefore + refilledEnergy, game.User.Energy);
        // The next refill keeps to the old schedule instead of counting from the return: after
        // three points it is due 50 + 3 * 120 = 410 seconds after the start.
        Assert.Equal(firstEnergyDueAt + refilledEnergy * EnergyRefillIntervalMs, game.User.NextEnergyUpdatesAt);
    }

    [Fact]
    public void AfterAnHourOfFullEnergyOneSpentPointReturnsAtOnceAndTheNextAfterTheUsualTime()
    {
        using var game = new HeadlessGame().Start();
        var maxEnergy = CurrentGame.MainBoardData.GetMaxEnergy();
        Assert.Equal(maxEnergy, game.User.Energy);
        // A refill becomes due, but waits until there is room for it.
        game.ShiftClock(SecondsPerHour);
        game.RunFrames();
        // Three below the maximum leaves room for one point more than the two expected, so the
        // limit cannot hide a surplus.
        var energyLeft = maxEnergy - 3;
        game.User.Energy = energyLeft;

        game.RunFor(1);
        // The hour spans 30 refill intervals, yet a single point may have been held back.
        Assert.Equal(energyLeft + 1, game.User.Energy);

        const int UsualSecondsPerEnergy = 120;
        game.ShiftClock(UsualSecondsPerEnergy);
        game.RunFor(1);
        Assert.Equal(energyLeft + 2, game.User.Energy);
    }

    [Theory]
    [InlineData(HoursUntilNextDay)]
    [InlineData(HoursUntilDayAfterNext)]
    public void MidnightResetsTheDailyLimits(int absenceHours)
    {
        using var game = new HeadlessGame().Start();
        // Functions, because a restart replaces the current save.
        WatchedAdCountsEntity AdCounts() => game.User.RewardedAdEntity;
        OutOfEnergyPackEntity EnergyPack() => game.GameRoot.PlayerSave.GetShopEntity().OutOfEnergyPackEntity;
        (game.User.DailyReward.CheckedInToday, game.User.CurrentEnergyPriceIndex) = (true, 3);
        (AdCounts().EnergyRefillAdCount, game.User.DailyInterstitialCount, EnergyPack().DailyPacksPurchased) = (2, 5, 1);

        // All five values were given something other than their reset state above, so each
        // assertion below can fail.
        game.MinimizeWindowFor(absenceHours * SecondsPerHour);

        Assert.Equal(0, AdCounts().EnergyRefillAdCount);
        Assert.Equal(0, game.User.DailyInterstitialCount);
        Assert.Equal(0, EnergyPack().DailyPacksPurchased);
        Assert.Equal(0, game.User.CurrentEnergyPriceIndex);
        Assert.False(game.User.DailyReward.CheckedInToday);
    }

    [Fact]
    public void TheSameMidnightDoesNotResetTheDailyLimitsAgainAfterTheClockWasSetBack()
    {
        using var game = new HeadlessGame().Start();
        game.MinimizeWindowFor(HoursUntilNextDay * SecondsPerHour);
        const int PriceIndex = 2;
        // Set after the first midnight has done its reset, so a second reset would turn the 2 into
        // 0.
        game.User.CurrentEnergyPriceIndex = PriceIndex;

        const int SecondsSinceShortlyBeforeMidnight = 2 * SecondsPerHour;
        // Goes back to before midnight, and the next line crosses the same midnight once more.
        game.MinimizeWindowFor(-SecondsSinceShortlyBeforeMidnight);
        game.MinimizeWindowFor(SecondsSinceShortlyBeforeMidnight);

        Assert.Equal(PriceIndex, game.User.CurrentEnergyPriceIndex);
        game.MergeTwoItems();
    }

    [Theory]
    [InlineData(HoursUntilNextDay, true, true)]
    [InlineData(HoursUntilNextDay, false, false)]
    [InlineData(HoursUntilDayAfterNext, true, false)]
    public void TheDailyStreakIsKeptOnlyIfThePlayerCheckedInOnThePreviousDay(int absenceHours, bool checkedInBefore, bool isKept)
    {
        const int Streak = 4;
        using var game = new HeadlessGame().Start();
        (game.User.DailyReward.VolatileProgress, game.User.DailyReward.CheckedInToday) = (Streak, checkedInBefore);

        game.MinimizeWindowFor(absenceHours * SecondsPerHour);

        // After 15 hours the check-in was on the previous day and the 4 stays. Without a check-in,
        // or after 39 hours with a whole day left out, the streak falls to 0.
        Assert.Equal(isKept ? Streak : 0, game.User.DailyReward.VolatileProgress);
    }

    [Fact]
    public void UnlimitedEnergyKeepsCountingDownWhileTheGameIsMinimized()
    {
        const int SecondsMinimized = 60;
        using var game = new HeadlessGame().Start();
        StartUnlimitedEnergy(game);
        game.MinimizeWindowFor(SecondsMinimized);
        Assert.Equal(UnlimitedEnergySeconds - SecondsMinimized, GetRemainingUnlimitedEnergySeconds(game), tolerance: 1);
    }

    [Fact]
    public void SettingTheClockBackDoesNotExtendUnlimitedEnergy()
    {
        using var game = new HeadlessGame().Start();
        StartUnlimitedEnergy(game);
        const int TenMinutesBack = -600;
        game.MinimizeWindowFor(TenMinutesBack);
        // With an unchanged start time, 900 + 600 = 1500 seconds would be left, so the start has
        // to move back with the clock.
        Assert.Equal(UnlimitedEnergySeconds, GetRemainingUnlimitedEnergySeconds(game), tolerance: 1);
    }

    [Fact]
    public void UnlimitedEnergyContinuesAfterTheClockWasBrieflyAhead()
    {
        using var game = new HeadlessGame().Start();
        StartUnlimitedEnergy(game);
        game.RunFor(1);
        game.ShiftClock(SecondsPerHour);
        game.RunFor(1);
        // The clock now stands an hour past the start, well beyond the 900 seconds, but the jump
        // alone must not end the energy.
        Assert.True(game.User.UnlimitedEnergyEntity.Active);
        game.ShiftClock(-SecondsPerHour);
        game.RunFor(1);
        // The hour forward and the hour back cancel out, which leaves the three seconds that were
        // played.
        Assert.Equal(UnlimitedEnergySeconds - 3, GetRemainingUnlimitedEnergySeconds(game), tolerance: 0.5);
    }

    [Theory]
    [InlineData("ShopButton", -SecondsPerHour)]
    [InlineData("ShopButton", SecondsPerHour)]
    [InlineData("Wand", -SecondsPerHour)]
    [InlineData("Wand", SecondsPerHour)]
    public void ABubblePausedByAPopupKeepsItsTimeWhenTheClockChanges(string buttonOfPopup, int clockShift)
    {
        using var game = new HeadlessGame().Start();
        game.SetPlayerLevelAndBoosters(9, 1);
        game.PutItem($"{MakeupLevel3} bubbled", 3, 4);
        var bubble = game.FindItem(3, 4)!.Entity;
        const int SecondsLeft = 30;
        bubble.BubbleFinishAtTick = CurrentTimeMs + SecondsLeft * 1000;
        game.Tap(buttonOfPopup);
        game.RunFor(1);
        game.ShiftClock(clockShift);
        // Twice the 30 seconds that the bubble has left, so it would run out here if the popup did
        // not pause it.
        game.RunFor(60);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.True(bubble.IsBubbled);
        // The bubble's time was paused while the popup was open.
        Assert.Equal(SecondsLeft - 1, (bubble.BubbleFinishAtTick - CurrentTimeMs) / 1000.0, tolerance: 1);
    }

    [Fact]
    public void UndoingATestersClockShiftDoesNotExtendUnlimitedEnergy()
    {
        using var game = new HeadlessGame().Start();
        ClockCheats.ShiftClock(server: false, SecondsPerHour);
        game.RunFor(1);
        StartUnlimitedEnergy(game);
        const int NoShift = 0;
        // The argument is the whole shift and not a change to it, so 0 takes the hour back. With
        // an unchanged start time, about 900 + 3600 seconds would then be left.
        ClockCheats.ShiftClock(server: false, NoShift);
        game.RunFor(1);
        Assert.Equal(UnlimitedEnergySeconds - 1, GetRemainingUnlimitedEnergySeconds(game), tolerance: 0.5);
    }

    [Fact]
    public void UnlimitedEnergyContinuesAfterARestartWithTheClockSetBack()
    {
        using var game = new HeadlessGame().Start();
        StartUnlimitedEnergy(game);
        // Puts the clock 9 hours before the recorded start, and the next restart brings it back.
        // Neither may end the energy or add to it.
        game.Restart(-9 * SecondsPerHour);

        game.Restart(9 * SecondsPerHour);
        Assert.True(game.User.UnlimitedEnergyEntity.Active);
        // The two starts took a few seconds.
        Assert.InRange(GetRemainingUnlimitedEnergySeconds(game), UnlimitedEnergySeconds - 50, UnlimitedEnergySeconds);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(2 * SecondsPerHour, 0)]
    [InlineData(0, 50_000)]
    [InlineData(2 * SecondsPerHour, -50_000)]
    public void TheServerTimeIsIndependentOfTheDeviceClockAndOfMinimizing(int secondsMinimized, int clockShift)
    {
        using var game = new HeadlessGame().Start();
        game.RunFor(20);
        game.ShiftClock(clockShift);
        if (secondsMinimized > 0)
            game.MinimizeWindowFor(secondsMinimized);
        game.RunFor(1);
        const int ToleranceMs = 50;
        // The shift is in seconds, hence the factor 1000. Time spent minimized is not taken off,
        // because it has really passed for the server too.
        var correctTime = CurrentTimeMs - clockShift * 1000;
        Assert.InRange(Installation.LastKnownServerTimeMs - correctTime, -ToleranceMs, ToleranceMs);
    }

    /// <summary>
    /// Sets the entity directly with its start at this moment, so the full 900 seconds are left
    /// whatever the game had before.
    /// </summary>
    private static void StartUnlimitedEnergy(HeadlessGame game) =>
        game.User.UnlimitedEnergyEntity = new()
        {
            Active = true,
            StartedTimeStampMs = CurrentTimeMs,
            Duration = UnlimitedEnergySeconds * 1000,
        };

    /// <summary>
    /// Fetches the entity from the current user, so it also works after a restart. The result turns
    /// negative once the time is over.
    /// </summary>
    private static double GetRemainingUnlimitedEnergySeconds(HeadlessGame game)
    {
        var unlimited = game.User.UnlimitedEnergyEntity;
        return (unlimited.StartedTimeStampMs + unlimited.Duration - CurrentTimeMs) / 1000.0;
    }
}
