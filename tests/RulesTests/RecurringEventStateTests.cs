/*
 * Checks RecurringEventStateRules.DetermineState on its own: each test passes the config, the
 * dates, the saved event and the player level, and compares the returned state. CreateEventRun
 * places the dates around the current time, so a test chooses the moment by choosing how long ago
 * the event started.
 */
namespace RulesTests;

public sealed class RecurringEventStateTests : RulesTestBase
{
    private static readonly RecurringEventMainConfig Config = new() { MinimumLevelForTeaserShow = 4, MinimumLevel = 5 };

    /// <summary>The event is announced one day before it starts, and takes three days. All times are in days from its start.</summary>
    private static ScheduledRecurringEvent CreateEventRun(double daysSinceStart)
    {
        // For 4 days since the start, the three days of the event ended one day ago, which gives
        // Finished.
        var start = DateUtils.GetCurrentUnixMilliseconds() - (long)(daysSinceStart * DateUtils.MsPerDay);
        return default(ScheduledRecurringEvent) with
        {
            TeaserStartMs = start - DateUtils.MsPerDay,
            StartMs = start,
            EndMs = start + 3 * DateUtils.MsPerDay,
        };
    }

    [Theory]
    [InlineData(-2, 5, RecurringEventState.BeforeTeaser)]
    [InlineData(-0.5, 3, RecurringEventState.NonEligible)]
    [InlineData(-0.5, 4, RecurringEventState.EligibleOnlyTeaser)]
    [InlineData(-0.5, 5, RecurringEventState.Teaser)]
    [InlineData(1, 4, RecurringEventState.EligibleOnlyTeaser)]
    [InlineData(1, 5, RecurringEventState.StartTime)]
    [InlineData(4, 5, RecurringEventState.Finished)]
    public void TheStateDependsOnTheTimeAndThePlayerLevel(double daysSinceStart, int playerLevel, RecurringEventState expectedState)
    {
        var eventRun = CreateEventRun(daysSinceStart);
        // The two last arguments say that the player does not take part and has not claimed all
        // rewards, so only time and level decide.
        Assert.Equal(expectedState, RecurringEventStateRules.DetermineState(Config, eventRun, new(), playerLevel, false, false));
    }

    [Theory]
    [InlineData(false, RecurringEventState.Active)]
    [InlineData(true, RecurringEventState.Finished)]
    public void APlayerWhoTakesPartContinuesAtAnyLevelUntilAllRewardsAreClaimed(
        bool areAllRewardsClaimed,
        RecurringEventState expectedState
    )
    {
        // Level 1 is too low for the teaser and the event, and day 1 is within the run. So Active
        // can only come from taking part, and Finished only from the claimed rewards.
        RecurringEventEntity savedEvent = new() { IsStarted = true };
        var state = RecurringEventStateRules.DetermineState(
            Config,
            CreateEventRun(daysSinceStart: 1),
            savedEvent,
            playerLevel: 1,
            takesPartInThisRun: true,
            areAllRewardsClaimed
        );
        Assert.Equal(expectedState, state);
    }
}
