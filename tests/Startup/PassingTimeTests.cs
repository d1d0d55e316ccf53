namespace Tests.StartupTests;

public sealed class PassingTimeTests
{
    private const long Step = 120_000;

    private static long Now => DateUtils.GetCurrentMilliseconds();

    [Theory]
    [InlineData(1_250_000, 60, 3, 1_360_000)]
    [InlineData(1_250_000, 1, 1, 1_360_000)]
    [InlineData(1_250_000, -20, 0, 1_360_000)]
    [InlineData(1_000_000, 60, 0, 1_120_000)]
    [InlineData(999_999, 60, 0, 1_000_000)]
    public void OfflineEnergyStaysOnItsGridAndBelowTheMaximum(long now, int room, int units, long nextDueAt) =>
        Assert.Equal(new(units, nextDueAt), OfflineEnergy.Calculate(now, 1_000_000, Step, room));

    [Theory]
    [InlineData(true, 3)]
    [InlineData(false, 3)]
    [InlineData(false, 1)]
    public void EnergyComesBackWhileTheGameIsClosedOrMinimised(bool closed, int units)
    {
        using var game = new HeadlessGame().Start();
        var dueAt = Now + 50_000;
        (game.User.Energy, game.User.NextEnergyUpdatesAt) = (40, dueAt);
        EventBusRaiser.SaveBoard();

        if (closed)
            game.Restart(120 * units - 60);
        else
            game.MinimizeFor(120 * units - 60);

        Assert.Equal((40 + units, dueAt + units * Step), (game.User.Energy, game.User.NextEnergyUpdatesAt));
    }

    [Fact]
    public void AfterALongFullSpellTheFirstUnitSpentComesBackAtOnce()
    {
        using var game = new HeadlessGame().Start();
        game.ShiftClock(3600);
        game.RunFrames();
        game.User.Energy = 97;

        game.RunFor(1);
        Assert.Equal(98, game.User.Energy);
        game.ShiftClock(120);
        game.RunFor(1);
        Assert.Equal(99, game.User.Energy);
    }

    [Theory]
    [InlineData(15, true, 4)]
    [InlineData(15, false, 0)]
    [InlineData(39, true, 0)]
    public void MidnightResetsTheDayOnceAndKeepsOnlyAnUnbrokenStreak(int hoursAway, bool checkedIn, int streak)
    {
        using var game = new HeadlessGame().Start();
        UserEntity.DailyRewardEntity Daily() => game.User.DailyReward;
        UserEntity.RewardedAdEntityModel Clips() => game.User.RewardedAdEntity;
        OutOfEnergyPackEntity Packs() => game.Master.BoardEntity.GetShopEntity().OutOfEnergyPackEntity;
        (Daily().VolatileProgress, Daily().CheckedInToday, game.User.CurrentEnergyPriceIndex) = (4, checkedIn, 3);
        (Clips().EnergyRefillAdCount, game.User.DailyInterstitialCount, Packs().DailyPacksPurchased) = (2, 5, 1);

        game.MinimizeFor(hoursAway * 3600);
        Assert.Equal((0, 0, 0), (Clips().EnergyRefillAdCount, game.User.DailyInterstitialCount, Packs().DailyPacksPurchased));
        Assert.Equal((streak, false, 0), (Daily().VolatileProgress, Daily().CheckedInToday, game.User.CurrentEnergyPriceIndex));

        // Back over midnight and forward again: the same night does not count twice.
        game.User.CurrentEnergyPriceIndex = 2;
        game.MinimizeFor(-2 * 3600);
        game.MinimizeFor(2 * 3600);
        Assert.Equal(2, game.User.CurrentEnergyPriceIndex);
        game.Merge();
    }

    [Theory]
    [InlineData(-600, 900)]
    [InlineData(60, 840)]
    public void SettingTheClockBackDoesNotStretchUnlimitedEnergy(int seconds, int left)
    {
        using var game = new HeadlessGame().Start();
        game.User.UnlimitedEnergyEntity = new()
        {
            Active = true,
            StartedTimeStampMs = Now,
            Duration = 900_000,
        };
        game.MinimizeFor(seconds);
        var unlimited = game.User.UnlimitedEnergyEntity;
        Assert.Equal(left, (unlimited.StartedTimeStampMs + unlimited.Duration - Now) / 1000.0, tolerance: 1);
    }

    [Fact]
    public void UnlimitedEnergyOutlivesAClockThatRanAheadForAMoment()
    {
        using var game = new HeadlessGame().Start();
        game.User.UnlimitedEnergyEntity = new()
        {
            Active = true,
            StartedTimeStampMs = Now,
            Duration = 900_000,
        };
        game.RunFor(1);
        game.ShiftClock(3600);
        game.RunFor(1);
        Assert.True(game.User.UnlimitedEnergyEntity.Active);
        game.ShiftClock(-3600);
        game.RunFor(1);
        var unlimited = game.User.UnlimitedEnergyEntity;
        Assert.Equal(897, (unlimited.StartedTimeStampMs + unlimited.Duration - Now) / 1000.0, tolerance: 0.5);
    }

    [Theory]
    [InlineData("ShopButton", -3600)]
    [InlineData("ShopButton", 3600)]
    [InlineData("Wand", -3600)]
    [InlineData("Wand", 3600)]
    public void ABubbleThatWaitsKeepsItsTimeWhenTheClockIsSet(string opener, int seconds)
    {
        using var game = new HeadlessGame().Start();
        game.SetLevelAndBoosters(9, 1);
        game.PutItem("11_3 bubbled", 3, 4);
        var bubble = game.FindItem(3, 4)!.Entity;
        bubble.BubbleFinishAtTick = Now + 30_000;
        game.Tap(opener);
        game.RunFor(1);
        game.ShiftClock(seconds);
        game.RunFor(60);
        game.PressKey(Key.Escape);
        game.RunFor(1);
        Assert.True(bubble.IsBubbled);
        Assert.Equal(29, (bubble.BubbleFinishAtTick - Now) / 1000.0, tolerance: 1);
    }

    [Fact]
    public void ATestersShiftThatIsTakenBackDoesNotStretchUnlimitedEnergy()
    {
        using var game = new HeadlessGame().Start();
        DateCheats.ShiftClock(server: false, 3600);
        game.RunFor(1);
        game.User.UnlimitedEnergyEntity = new()
        {
            Active = true,
            StartedTimeStampMs = Now,
            Duration = 900_000,
        };
        DateCheats.ShiftClock(server: false, 0);
        game.RunFor(1);
        var unlimited = game.User.UnlimitedEnergyEntity;
        Assert.Equal(899, (unlimited.StartedTimeStampMs + unlimited.Duration - Now) / 1000.0, tolerance: 0.5);
    }

    [Fact]
    public void UnlimitedEnergyOutlivesARunWhoseClockWasSetBack()
    {
        using var game = new HeadlessGame().Start();
        game.User.UnlimitedEnergyEntity = new()
        {
            Active = true,
            StartedTimeStampMs = Now,
            Duration = 900_000,
        };
        game.Restart(-9 * 3600);
        game.Restart(9 * 3600);
        var unlimited = game.User.UnlimitedEnergyEntity;
        Assert.True(unlimited.Active);
        Assert.InRange(unlimited.StartedTimeStampMs + unlimited.Duration - Now, 850_000, 900_000);
    }

    [Theory]
    [InlineData(0, 0)]
    [InlineData(7200, 0)]
    // The player's clock is not the server's.
    [InlineData(0, 50_000)]
    [InlineData(7200, -50_000)]
    public void TheServerTimeGoesOnWhateverBecomesOfWindowAndClock(int minimised, int clockMoved)
    {
        using var game = new HeadlessGame().Start();
        game.RunFor(20);
        game.ShiftClock(clockMoved);
        if (minimised > 0)
            game.MinimizeFor(minimised);
        game.RunFor(1);
        Assert.InRange(SDKController.Instance!.GetLastServerTimeMs() - (Now - clockMoved * 1000), -50, 50);
    }
}
