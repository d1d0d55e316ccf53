/*
 * Checks which run of an event RecurringEventSchedule chooses for a player, from the weekly
 * calendar and a run that may already be saved. FindEventRun adds the saved run to the player's
 * features, asks for the run at a given day and converts its dates back to days. Day 0 is
 * MondayMs, so day 7 is the Monday of the second week.
 */
namespace RulesTests;

public sealed class RecurringEventScheduleTests : RulesTestBase
{
    private const int EventId = 7;
    private const long MondayMs = FeatureCalendar.StartOfWeekZeroMs;

    /// <summary>The event takes place from Monday to Wednesday, every week.</summary>
    private static readonly FeatureCalendarConfig WeeklyCalendar = new()
    {
        WeeklyRotation = new() { CycleWeeks = 2, Weeks = [CreateWeek(0), CreateWeek(1)] },
    };

    /// <summary>
    /// Three days from Monday give a run from day 0 to day 3. The second week holds the same event,
    /// from day 7 to day 10.
    /// </summary>
    private static EventWeekConfig CreateWeek(int index) =>
        new() { WeekIndex = index, Parts = [new() { DurationDays = 3, Events = [new() { EventID = EventId }] }] };

    private static long GetDayMs(double daysAfterMonday) => MondayMs + (long)(daysAfterMonday * DateUtils.MsPerDay);

    /// <summary>Returns the days on which the event run of the player starts and ends, counted from Monday.</summary>
    private static (double Start, double End) FindEventRun(double today, RecurringEventEntity? savedRun, bool isEventDisabled = false)
    {
        var features = Player.FeatureEntity;
        if (savedRun != null)
            features.RecurringEventEntities.Add(savedRun);
        RecurringEventMainConfig config = new() { ID = EventId, Disable = isEventDisabled };
        var run = RecurringEventSchedule.FindSavedOrNextEventRun(config, WeeklyCalendar, features, GetDayMs(today))!.Value;
        return (GetDaysAfterMonday(run.StartMs), GetDaysAfterMonday(run.EndMs));

        // The division by a double keeps parts of a day, which the test of the disabled event
        // needs.
        static double GetDaysAfterMonday(long timeMs) => (timeMs - MondayMs) / (double)DateUtils.MsPerDay;
    }

    private static RecurringEventEntity CreateSavedRun(double start, double end, bool isFinished = false) =>
        new()
        {
            ID = EventId,
            IsStarted = true,
            IsFinishedCompletely = isFinished,
            StartUnix = GetDayMs(start),
            EndUnix = GetDayMs(end),
        };

    [Theory]
    [InlineData(1, 0, 3)]
    [InlineData(4, 7, 10)]
    public void ANewPlayerGetsTheCurrentOrNextRunInTheCalendar(double today, double expectedStart, double expectedEnd) =>
        Assert.Equal((expectedStart, expectedEnd), FindEventRun(today, savedRun: null));

    /// <summary>
    /// No run in the calendar has these dates. Without the saved run, day 4 would give the run from
    /// 7 to 10.
    /// </summary>
    [Fact]
    public void AJoinedRunKeepsItsDatesIfTheCalendarHasChanged() => Assert.Equal((-1, 5), FindEventRun(today: 4, CreateSavedRun(-1, 5)));

    /// <summary>
    /// On day 2 the finished run is not over yet, so it is still returned instead of the run from
    /// day 7.
    /// </summary>
    [Fact]
    public void ARunThatThePlayerFinishedEarlyIsNotRepeated() =>
        Assert.Equal((0, 3), FindEventRun(today: 2, CreateSavedRun(0, 3, isFinished: true)));

    [Fact]
    public void TheNextRunFollowsWhenAFinishedRunIsOver() =>
        Assert.Equal((7, 10), FindEventRun(today: 4, CreateSavedRun(0, 3, isFinished: true)));

    [Fact]
    public void AJoinedRunEndsWhenItsEventIsDisabled()
    {
        var (start, end) = FindEventRun(today: 1, CreateSavedRun(0, 3), isEventDisabled: true);
        Assert.Equal(0, start);
        // The end must lie just before day 1. One millisecond is about 0.0000000116 days, so the
        // upper limit accepts an end one millisecond earlier but not day 1 itself.
        Assert.InRange(end, 0.99, 0.999999999);
    }
}
