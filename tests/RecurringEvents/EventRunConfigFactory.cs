/*
 * Builds a config whose teaser and start share one timestamp, so the event has no teaser phase and
 * is open at once to players from level 5.
 */
namespace Tests.RecurringEventsTests;

internal static class EventRunConfigFactory
{
    /// <summary>The event run starts now and lasts a week.</summary>
    public static RecurringEventMainConfig CreateConfigForThisWeek(int eventID, params List<RecurringEventStepData> steps)
    {
        var now = DateUtils.GetCurrentUnixMilliseconds();
        return new()
        {
            ID = eventID,
            MinimumLevel = 5,
            TeaserStartTime = now,
            StartTime = now,
            EndTime = now + FeatureCalendar.MsPerWeek,
            Rewards = steps,
        };
    }
}
