/*
 * Checks when a weekly recurring event gets its next date as its scheduled days run out, depending
 * on whether its teaser was shown. Both tests use StartWeeklyEventAndEndItsScheduledDays, which
 * writes the configs, starts the game, registers a handler with a fixed state and moves the clock
 * past the last day. They then compare the start of the scheduled run with this Monday or the
 * next. The configs must be written before the game starts.
 */
using Tests.ModelTests;

namespace Tests.BoardWeeksTests;

public sealed class WeeklyEventDateTests : IDisposable
{
    /// <summary>
    /// March 2, 2026, is a Monday, and StartHourUTC is 0 in the config below, so the event's run
    /// starts exactly here.
    /// </summary>
    private static readonly long s_mondayTimestampMs = DateUtils.ToUnixMilliseconds(new DateTime(2026, 3, 2));

    private const int RecurringEventId = 7;

    private readonly ContentFolderCopy _content = new();
    private readonly HeadlessGame _game = new();

    public void Dispose()
    {
        // The game goes before the content folder that it was started with.
        _game.Dispose();
        _content.Dispose();
    }

    /// <summary>Each event is scheduled for certain days of the week.</summary>
    [Theory]
    // The player's level is too low for the teaser.
    [InlineData(RecurringEventState.NonEligible)]
    [InlineData(RecurringEventState.BeforeTeaser)]
    public void AnEventWhoseTeaserWasNotShownGetsItsNextDateWhenItsScheduledDaysEnd(RecurringEventState state)
    {
        var startMs = StartWeeklyEventAndEndItsScheduledDays(state);
        // Both weeks of the cycle schedule the event alike, so the next date is always seven days
        // later.
        Assert.Equal(s_mondayTimestampMs + FeatureCalendar.MsPerWeek, startMs);
    }

    [Theory]
    [InlineData(RecurringEventState.Teaser)]
    [InlineData(RecurringEventState.StartTime)]
    [InlineData(RecurringEventState.Active)]
    [InlineData(RecurringEventState.Finished)]
    public void AnEventWhoseTeaserWasShownKeepsItsDateWhenItsScheduledDaysEnd(RecurringEventState state)
    {
        var startMs = StartWeeklyEventAndEndItsScheduledDays(state);
        Assert.Equal(s_mondayTimestampMs, startMs);
    }

    /// <summary>The game starts on a Wednesday, the last day of the event.</summary>
    /// <returns>The start of the event run that is scheduled after this day.</returns>
    private long StartWeeklyEventAndEndItsScheduledDays(RecurringEventState state)
    {
        // The ID here must equal the EventID in the calendar and RecurringEventId, or the handler,
        // the config and the dates do not find each other.
        PublishConfig(RemoteFeatures.RecurringEvents.Key, """{ "RecurringEvents": [{ "ID": 7 }] }""");
        PublishConfig(
            RemoteFeatures.FeatureCalendar.Key,
            """
            { "WeeklyRotation": { "CycleWeeks": 2, "StartHourUTC": 0, "Weeks": [
                { "WeekIndex": 0, "Parts": [{ "StartDay": 0, "DurationDays": 3, "Events": [{ "EventID": 7 }] }] },
                { "WeekIndex": 1, "Parts": [{ "StartDay": 0, "DurationDays": 3, "Events": [{ "EventID": 7 }] }] }] } }
            """
        );
        _game.Start();
        var config = RemoteFeatures.RecurringEvents.Value.RecurringEvents[0];
        Assert.Equal(s_mondayTimestampMs, GetScheduledStartMs());

        var feature = new TestRecurringEventHandler { ID = RecurringEventId, EventState = state };
        _game.GameRoot.FeatureManager.RegisterHandler(feature);
        _game.RunFor(1);
        // Registering the handler and running the game must not move the date or notify anyone
        // while the scheduled days last.
        Assert.Equal(s_mondayTimestampMs, GetScheduledStartMs());
        Assert.Equal(0, feature.EndNotificationCount);
        // The event's scheduled days end at midnight.
        _game.ShiftClock(14 * 3600);
        _game.RunFor(1);
        Assert.Equal(1, feature.EndNotificationCount);
        // The new date is kept in the schedule and not written into the config.
        Assert.Equal(0, config.StartTime);
        return GetScheduledStartMs();

        // Asks the schedule again on each call, so the result changes once the event has been
        // given a new run.
        long GetScheduledStartMs() => _game.GameRoot.FeatureManager.RecurringEventSchedule.GetEventRun(config).StartMs;
    }

    /// <summary>
    /// Wraps the config in a forced rule. With two dollar signs only double braces insert a value,
    /// and single ones are plain JSON.
    /// </summary>
    private void PublishConfig(string featureName, string configJson) =>
        _content.WriteFile($"service/default/{featureName}.json", $$"""{ "Rules": [{ "Force": {{configJson}} }] }""");

    /// <summary>
    /// The state is fixed when the handler is created, so the test decides alone which case the
    /// schedule sees.
    /// </summary>
    private sealed class TestRecurringEventHandler : TestFeatureHandler, IRecurringEventHandler
    {
        public RecurringEventState EventState { get; init; }

        public int EndNotificationCount { get; private set; }

        public override void OnCalendarWeekPartEnded() => EndNotificationCount++;
    }
}
