namespace Tests.GroundworkTests;

public sealed class ClockTests : IDisposable
{
    private readonly HeadlessEngine _engine = new();

    public void Dispose() => _engine.Dispose();

    [Theory]
    [InlineData(-3600, 0)]
    [InlineData(3600, 3_600_000)]
    public void ATestersOffsetOnlyMovesTheClockForward(long offset, long shift)
    {
        var before = DateUtils.GetCurrentUnixMilliseconds();
        DateUtils.LocalDateOffsetSeconds = offset;
        Assert.Equal(shift, DateUtils.GetCurrentUnixMilliseconds() - before);
    }

    [Theory]
    [InlineData(1)]
    [InlineData(364)]
    [InlineData(-2)]
    public void AClockChangeOfAnyNumberOfDaysIsReportedAsOneDayChange(int days)
    {
        const int OneDay = 86_400;
        SetClock("2026-03-02 12:00");
        var tracker = new DayAndServerTimeTracker();
        var dayChanges = new RecordedEvents<MetaEvents.DayChanged>();
        _engine.FrameCompleted = tracker.UpdateTimes;

        _engine.RunFrames(3);
        _engine.ShiftClock(days * OneDay);
        _engine.RunFrames(3);

        Assert.Single(dayChanges);
    }

    [Fact]
    public void TheTimeToMidnightAccountsForDaylightSavingTime()
    {
        Device.TimeZone = TimeZoneInfo.FindSystemTimeZoneById(OperatingSystem.IsWindows() ? "W. Europe Standard Time" : "Europe/Berlin");
        // Half past midnight in Berlin, on a day of 23, 25 and 24 hours.
        (string UtcTime, double HoursToMidnight)[] cases =
        [
            ("2026-03-28 23:30", 22.5),
            ("2026-10-24 22:30", 24.5),
            ("2026-10-25 23:30", 23.5),
        ];
        foreach (var (utcTime, hoursToMidnight) in cases)
        {
            SetClock(utcTime);
            Assert.Equal(hoursToMidnight, DateUtils.GetMillisecondsToMidnight(useUTC: false) / 3600_000.0, tolerance: 0.001);
        }
    }

    [Fact]
    public void DaysBeginAtLocalMidnight()
    {
        SetTimeZone(hoursFromUtc: 9);
        SetClock("2024-03-04 16:00"); // 1:00 in the night of 5 March, local time
        var now = DateUtils.GetCurrentUnixMilliseconds();

        Assert.Equal(1, DateUtils.GetDaysSince(now - 2 * DateUtils.OneHourInMilliSeconds));
        Assert.Equal(0, DateUtils.GetDaysSince(now - 30 * DateUtils.OneMinuteInMilliSeconds));
        Assert.Equal(1, DateUtils.GetCalendarDaysSince(now - 2 * DateUtils.OneHourInMilliSeconds));
        Assert.Equal(0, DateUtils.GetCalendarDaysSince(now - 30 * DateUtils.OneMinuteInMilliSeconds));
        Assert.Equal(23 * DateUtils.OneHourInMilliSeconds - 1, DateUtils.GetMillisecondsToMidnight(useUTC: false));
    }

    [Fact]
    public void DateTokensHaveTheDateInUtc()
    {
        SetTimeZone(hoursFromUtc: 9);
        SetClock("2024-03-04 16:00");
        Assert.Equal("04-03-2024", DateUtils.GetDateToken(DateUtils.GetCurrentUnixMilliseconds()));
    }

    [Theory]
    [InlineData(30, 48)]
    [InlineData(50, 1000)]
    [InlineData(1001, -1)]
    [InlineData(-1, -1)]
    public void TheShortestHourSpanThatContainsATimeIsFound(int hoursAgo, int span) =>
        Assert.Equal(
            span,
            DateUtils.FindShortestHourSpanSince([24, 48, 1000], DateUtils.GetCurrentUnixMilliseconds() - hoursAgo * 3_600_000L)
        );

    [Theory]
    [InlineData("2026-03-06 23:59", false)]
    [InlineData("2026-03-07 00:00", true)]
    [InlineData("2026-03-08 12:30:04", true)]
    [InlineData("2026-03-08 12:30:05", false)]
    public void TheTimesOfAWeeklyOfferAreHoursSinceMonday(string time, bool isOpen)
    {
        SetClock(time);
        var weekend = new OfferTimeWindow
        {
            TimeStart = $"{5 * 24}:00:00", // Saturday, 0:00
            TimeEnd = $"{6 * 24 + 12}:30:05", // Sunday, 12:30:05
            UseWeeklySchedule = true,
        };
        var schedule = new OfferSchedule { ActiveDates = [weekend] };
        Assert.Equal(isOpen, schedule.FindActiveTimeWindow(alwaysUsesFirstWindow: false, useServerTime: false) != null);
    }

    [Theory]
    [InlineData(0, "0s", "00m 00s")]
    [InlineData(-5000, "0s", "00m 00s")]
    [InlineData(60_000, "1m 0s", "01m 00s")]
    [InlineData(3_599_999, "59m 59s", "59m 59s")]
    [InlineData(3_600_000, "1h 0m", "01h 00m")]
    [InlineData(86_399_999, "23h 59m", "23h 59m")]
    [InlineData(86_400_000, "1d 0h", "1d 0h")]
    [InlineData(90_061_000, "1d 1h", "1d 1h")]
    public void CountdownsShowTheTwoLargestUnits(long milliseconds, string text, string paddedText)
    {
        Assert.Equal(text, TimeTexts.GetCountdownText(milliseconds));
        Assert.Equal(paddedText, TimeTexts.GetPaddedCountdownText(milliseconds));
    }

    [Theory]
    [InlineData(59.9, "59")]
    [InlineData(60, "01:00")]
    [InlineData(61, "01:01")]
    [InlineData(360_000, "100:00:00")]
    public void TimesWithColonsShowNoLeadingZeroUnits(double seconds, string text) =>
        Assert.Equal(text, TimeTexts.GetColonSeparatedTimeText(seconds));

    [Fact]
    public void AnUnreadableSavedTimeCountsAsNow()
    {
        Store.SetString("last_known_time", "yesterday");
        Assert.Equal(DateUtils.GetCurrentUnixMilliseconds(), AbsenceTimes.GetLastKnownBoardTime("BoardController"));
        Assert.Contains(_engine.LogMessages, line => line.Contains("GetLastKnownBoardTime exception"));
    }

    private static void SetTimeZone(int hoursFromUtc) =>
        Device.TimeZone = TimeZoneInfo.CreateCustomTimeZone("test", TimeSpan.FromHours(hoursFromUtc), null, null);

    private static void SetClock(string utc) => Device.VirtualUtcNow = DateTime.SpecifyKind(DateTime.Parse(utc), DateTimeKind.Utc);
}
