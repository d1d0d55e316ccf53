namespace Tests.GroundworkTests;

public sealed class ClockTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData(-SecondsPerHour, 0)]
    [InlineData(SecondsPerHour, MsPerHour)]
    public void ADebugClockOffsetMovesTheClockOnlyForward(long offsetSeconds, long expectedShift)
    {
        var before = DateUtils.GetCurrentUnixMilliseconds();
        DateUtils.TesterClockOffsetSeconds = offsetSeconds;
        Assert.Equal(expectedShift, DateUtils.GetCurrentUnixMilliseconds() - before);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(364)]
    [InlineData(-2)]
    public void AClockChangeOfAnyNumberOfDaysIsReportedAsOneDayChange(int days)
    {
        const int OneDay = 86_400;
        SetClock("2026-03-02 12:00");
        var tracker = new NewDayNotifier();
        var dayChanges = new RecordedBusEvents<HomeScreenEvents.DayChanged>();
        _game.FrameCompleted = tracker.UpdateDayAndServerTime;

        _game.RunFrames(3);
        _game.ShiftClock(days * OneDay);
        _game.RunFrames(3);

        Assert.Single(dayChanges);
    }

    [Theory]
    [InlineData("a day of 23 hours", "2026-03-28 23:30", 22.5)]
    [InlineData("a day of 25 hours", "2026-10-24 22:30", 24.5)]
    [InlineData("a day of 24 hours", "2026-10-25 23:30", 23.5)]
    public void TheTimeToMidnightAccountsForDaylightSavingTime(string day, string utcTimeOfHalfPastMidnight, double expectedHours)
    {
        Device.TimeZone = TimeZoneInfo.FindSystemTimeZoneById(OperatingSystem.IsWindows() ? "W. Europe Standard Time" : "Europe/Berlin");
        SetClock(utcTimeOfHalfPastMidnight);
        var hours = DateUtils.GetMillisecondsToMidnight(useUTC: false) / (double)DateUtils.MsPerHour;
        Assert.True(Math.Abs(expectedHours - hours) <= 0.001, $"{day}: {hours}");
    }

    [Fact]
    public void DaysBeginAtLocalMidnight()
    {
        SetClockToOneAm();
        var now = DateUtils.GetCurrentUnixMilliseconds();
        var elevenPmYesterday = now - 2 * DateUtils.MsPerHour;
        var halfPastMidnight = now - 30 * DateUtils.MsPerMinute;

        // Full days are counted up to the end of today, so their number is the same as that of calendar days.
        Assert.Equal(1, DateUtils.GetFullDaysSince(elevenPmYesterday));
        Assert.Equal(0, DateUtils.GetFullDaysSince(halfPastMidnight));
        Assert.Equal(1, DateUtils.GetCalendarDaysSince(elevenPmYesterday));
        Assert.Equal(0, DateUtils.GetCalendarDaysSince(halfPastMidnight));
    }

    /// <summary>The last millisecond of the day does not count.</summary>
    [Fact]
    public void LocalMidnightIsTwentyThreeHoursAwayAtOneAm()
    {
        SetClockToOneAm();
        Assert.Equal(23 * DateUtils.MsPerHour - 1, DateUtils.GetMillisecondsToMidnight(useUTC: false));
    }

    private static void SetClockToOneAm()
    {
        SetTimeZone(hoursFromUtc: 9);
        SetClock("2024-03-04 16:00");
    }

    [Fact]
    public void DateTextsContainTheUtcDate()
    {
        // The local date is already 5 March.
        SetTimeZone(hoursFromUtc: 9);
        SetClock("2024-03-04 16:00");
        Assert.Equal("04-03-2024", DateUtils.GetUtcDateText(DateUtils.GetCurrentUnixMilliseconds()));
    }

    private const int ResultIfNoPeriodIsInProgress = -1,
        SecondsPerHour = 3600;

    [Theory]
    [InlineData("between the ends of the first and the second period", 30, 48)]
    [InlineData("just after the end of the second period", 50, 1000)]
    [InlineData("after the end of all periods", 1001, ResultIfNoPeriodIsInProgress)]
    [InlineData("in the future", -1, ResultIfNoPeriodIsInProgress)]
    public void TheShortestUnfinishedPeriodWithAGivenStartIsFound(string situation, int hoursAgo, int expectedPeriodHours)
    {
        var time = DateUtils.GetCurrentUnixMilliseconds() - hoursAgo * DateUtils.MsPerHour;
        int[] periodsInHours = [24, 48, 1000];
        var periodHours = DateUtils.FindLengthInHoursOfFirstUnfinishedPeriod(periodsInHours, time);
        Assert.True(expectedPeriodHours == periodHours, $"{situation}: {periodHours}");
    }

    [Theory]
    [InlineData("Friday", "2026-03-06 23:59", false)]
    [InlineData("Saturday", "2026-03-07 00:00", true)]
    [InlineData("Sunday", "2026-03-08 12:30:04", true)]
    [InlineData("Sunday", "2026-03-08 12:30:05", false)]
    public void TheTimesOfAWeeklyOfferAreHoursSinceMonday(string day, string time, bool isOpen)
    {
        SetClock(time);
        var weekend = new OfferTimeWindowConfig
        {
            TimeStart = $"{5 * 24}:00:00", // Saturday, 0:00
            TimeEnd = $"{6 * 24 + 12}:30:05", // Sunday, 12:30:05
            UseWeeklySchedule = true,
        };
        Assert.True(isOpen == weekend.IncludesTime(DateUtils.GetCurrentUnixMilliseconds()), $"{day}, {time}");
    }

    private const long MsPerSecond = 1000,
        MsPerMinute = 60 * MsPerSecond,
        MsPerHour = 60 * MsPerMinute,
        MsPerDay = 24 * MsPerHour;

    [Theory]
    // Below one minute, only the padded text contains the minutes.
    [InlineData(0, "0s", "00m 00s")]
    [InlineData(-5 * MsPerSecond, "0s", "00m 00s")]
    [InlineData(MsPerMinute, "1m 0s", "01m 00s")]
    [InlineData(MsPerHour - 1, "59m 59s", "59m 59s")]
    [InlineData(MsPerHour, "1h 0m", "01h 00m")]
    [InlineData(MsPerDay - 1, "23h 59m", "23h 59m")]
    // From one day on, both texts are the same.
    [InlineData(MsPerDay, "1d 0h", "1d 0h")]
    [InlineData(MsPerDay + MsPerHour + MsPerMinute + MsPerSecond, "1d 1h", "1d 1h")]
    public void CountdownsShowTheTwoLargestUnits(long milliseconds, string text, string paddedText)
    {
        Assert.Equal(text, TimeFormatter.GetCountdownText(milliseconds));
        Assert.Equal(paddedText, TimeFormatter.GetZeroPaddedCountdownText(milliseconds));
    }

    [Theory]
    [InlineData(59.9, "59")]
    [InlineData(60, "01:00")]
    [InlineData(61, "01:01")]
    [InlineData(100 * SecondsPerHour, "100:00:00")]
    public void TimesWithColonsShowNoLeadingZeroUnits(double seconds, string text) =>
        Assert.Equal(text, TimeFormatter.GetColonSeparatedTimeText(seconds));

    [Fact]
    public void AnUnreadableTimeOfTheLastVisitToTheBoardCountsAsNow()
    {
        KeyValueStore.SetString("last_known_time", "yesterday");
        Assert.Equal(DateUtils.GetCurrentUnixMilliseconds(), LastSessionTimes.GetLastKnownBoardTime("BoardController"));
        Assert.Contains(_game.LogMessages, line => line.Contains("GetLastKnownBoardTime exception"));
    }

    private static void SetTimeZone(int hoursFromUtc) =>
        Device.TimeZone = TimeZoneInfo.CreateCustomTimeZone("test", TimeSpan.FromHours(hoursFromUtc), null, null);

    private static void SetClock(string utcTime) => Device.VirtualUtcNow = DateTime.SpecifyKind(DateTime.Parse(utcTime), DateTimeKind.Utc);
}
