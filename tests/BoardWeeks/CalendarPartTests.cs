/*
 * Runs a headless game against a small published calendar and checks what the end of a calendar
 * part does to a recurring event. The test writes both configs, starts the game, registers a
 * handler with a fixed state, then moves the clock past the end of the part. The handler is told
 * of the end in each listed state, but the event's StartTime moves on only for NonEligible and
 * BeforeTeaser.
 */
using Tests.EngineTests;
using Tests.ModelTests;

namespace Tests.BoardWeeksTests;

public sealed class CalendarPartTests : IDisposable
{
    private const int EventID = 7;

    /// <summary>
    /// Field initialisers run in this order, so the content copy exists before the game is made;
    /// Dispose goes the other way round.
    /// </summary>
    private readonly ContentCopy _content = new();
    private readonly HeadlessGame _game = new();

    public void Dispose()
    {
        _game.Dispose();
        _content.Dispose();
    }

    /// <summary>The game starts on a Wednesday. The event runs from Monday to Wednesday, every week.</summary>
    [Theory]
    [InlineData(EventState.NonEligible, true)]
    [InlineData(EventState.BeforeTeaser, true)]
    [InlineData(EventState.Teaser, false)]
    [InlineData(EventState.StartTime, false)]
    [InlineData(EventState.Active, false)]
    [InlineData(EventState.Finished, false)]
    public void AnEventGetsItsNextDateAtTheEndOfACalendarPartOnlyIfItIsNotRunning(EventState state, bool getsNextDate)
    {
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
        var monday = DateUtils.ToUnixMilliseconds(new DateTime(2026, 3, 2));
        Assert.Equal(monday, config.StartTime);

        var running = new RecurringFeature { ID = EventID, EventState = state };
        _game.Master.MasterFeatureHandler.RegisterHandler(running);
        _game.RunFor(1);
        Assert.Equal((monday, 0), (config.StartTime, running.EndedPartCount));
        // The part ends at midnight, less than 14 hours after the start of the game.
        _game.ShiftClock(14 * 3600);
        _game.RunFor(1);
        Assert.Equal(1, running.EndedPartCount);
        // Both weeks of the cycle hold event 7 on the same days, so its next date is one week on:
        // 9 March.
        Assert.Equal(monday + (getsNextDate ? FeatureCalendarResolver.MsPerWeek : 0), config.StartTime);
    }

    /// <summary>
    /// The value is pasted into the rule as raw JSON, so it must be valid JSON itself; with $$,
    /// single braces stay literal.
    /// </summary>
    private void PublishConfig(string feature, string value) =>
        _content.Write($"service/default/{feature}.json", $$"""{ "Rules": [{ "Force": {{value}} }] }""");

    private sealed class RecurringFeature : TestFeatureHandler, IRecurringEventHandler
    {
        public EventState EventState { get; init; }

        public int EndedPartCount { get; private set; }

        public void OnCalendarPartEnded() => EndedPartCount++;
    }
}
