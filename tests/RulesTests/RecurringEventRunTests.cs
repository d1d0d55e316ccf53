/*
 * Follows one RecurringEventRun through time, player levels and reloads of the save.
 * CreateAnnouncedRun sets the schedule and the level, starts a new save and updates the state
 * once; a test then changes the clock, the level, the points or the schedule and checks what the
 * run reports. The run gets its schedule from a delegate that reads _schedule, so a test can swap
 * that field under a living run.
 */
namespace RulesTests;

/// <summary>The event is announced one day before it starts, and takes three days.</summary>
public sealed class RecurringEventRunTests : RulesTestBase
{
    /// <summary>
    /// The test data counts from these limits: TeaserLevel - 1 is 3, which is too low even for the
    /// announcement.
    /// </summary>
    private const int TeaserLevel = 4,
        EventLevel = 5;

    /// <summary>
    /// The only reward step needs 10 points, so 9 points leave it open and 10 points complete the
    /// whole event.
    /// </summary>
    private readonly RecurringEventMainConfig _config = new()
    {
        ID = FeatureIDs.DateNight,
        MinimumLevelForTeaserShow = TeaserLevel,
        MinimumLevel = EventLevel,
        Rewards = [new() { NeededPoint = 10 }],
    };

    /// <summary>
    /// Assign a new schedule before LoadSave, because the delegate returns whatever this field
    /// holds at the time of the call.
    /// </summary>
    private ScheduledRecurringEvent _schedule;

    /// <summary>
    /// The base constructor has already run here, so the player exists and can receive its feature
    /// data.
    /// </summary>
    public RecurringEventRunTests() => Player.FeatureEntity = FeatureEntity.CreateFeatureEntity();

    /// <summary>
    /// Day -2 is before the announcement on day -1, and day 4 is after the end on day 3.
    /// </summary>
    [Theory]
    [InlineData(-2, EventLevel, RecurringEventState.BeforeTeaser)]
    [InlineData(-0.5, TeaserLevel - 1, RecurringEventState.NonEligible)]
    [InlineData(-0.5, TeaserLevel, RecurringEventState.EligibleOnlyTeaser)]
    [InlineData(-0.5, EventLevel, RecurringEventState.Teaser)]
    [InlineData(1, TeaserLevel, RecurringEventState.EligibleOnlyTeaser)]
    [InlineData(1, EventLevel, RecurringEventState.StartTime)]
    [InlineData(4, EventLevel, RecurringEventState.Finished)]
    public void TheStateDependsOnTheTimeAndThePlayerLevel(double daysSinceStart, int playerLevel, RecurringEventState expectedState) =>
        Assert.Equal(expectedState, CreateAnnouncedRun(daysSinceStart, playerLevel).State);

    [Theory]
    [InlineData(9, RecurringEventState.Active)]
    [InlineData(10, RecurringEventState.Finished)]
    public void APlayerWhoTakesPartContinuesAtAnyLevelUntilAllStepsAreClaimed(int points, RecurringEventState expectedState)
    {
        var eventRun = CreateAnnouncedRun(daysSinceStart: 1, EventLevel);
        eventRun.Start();
        // Level 1 is below both minimum levels, so only taking part can keep the event active.
        Player.User.Level = 1;
        eventRun.Progress.AddPoints(points);
        eventRun.Progress.ClaimSteps("test");
        eventRun.UpdateState(isPlayerTakingPart: true);
        Assert.Equal(expectedState, eventRun.State);
    }

    /// <summary>
    /// The first two numbers of days are added: -2 + 0.5 = -1.5 is still before the announcement,
    /// while -2 + 1.5 = -0.5 is after it. In the last row the player also reaches the event level,
    /// but 1 + 2.5 = 3.5 is past the end, and that change wins.
    /// </summary>
    [Theory]
    [InlineData(-2, EventLevel, 0.5, EventLevel, EventRunChange.None)]
    [InlineData(-2, EventLevel, 1.5, EventLevel, EventRunChange.Announced)]
    [InlineData(1, TeaserLevel - 1, 0, TeaserLevel, EventRunChange.Announced)]
    [InlineData(1, TeaserLevel, 0, EventLevel, EventRunChange.StateChanged)]
    [InlineData(-0.5, EventLevel, 1, EventLevel, EventRunChange.StateChanged)]
    [InlineData(1, EventLevel, 1, EventLevel, EventRunChange.None)]
    [InlineData(1, EventLevel, 2.5, EventLevel, EventRunChange.TimeOver)]
    [InlineData(1, TeaserLevel, 2.5, EventLevel, EventRunChange.TimeOver)]
    public void AChangeIsDueWhenTimePassesOrThePlayerReachesALevel(
        double daysSinceStart,
        int playerLevel,
        double passedDays,
        int newPlayerLevel,
        EventRunChange expectedChange
    )
    {
        var eventRun = CreateAnnouncedRun(daysSinceStart, playerLevel);
        PassTime(passedDays * DateUtils.SecondsPerDay);
        Player.User.Level = newPlayerLevel;
        Assert.Equal(expectedChange, eventRun.FindDueChange());
    }

    [Fact]
    public void AWrongClockStartsTheNextRunAndTheCorrectedClockBringsThePlayerBackToThePreviousOne()
    {
        const int PointsInFirstRun = 7;
        var eventRun = CreateAnnouncedRun(daysSinceStart: 1, EventLevel);
        var firstSchedule = _schedule;
        eventRun.Start();
        eventRun.Progress.AddPoints(PointsInFirstRun);

        // This schedule starts half a day later than the first one, so the run must not take over
        // the 7 points of the first run.
        _schedule = CreateSchedule(daysSinceStart: 0.5);
        eventRun.LoadSave();
        Assert.Equal((false, 0), (eventRun.HasPlayerStarted, eventRun.Progress.PointsInCurrentStep));

        // The first run must still be in the save after the switch, or its points could not
        // return.
        _schedule = firstSchedule;
        eventRun.LoadSave();
        Assert.Equal((true, PointsInFirstRun), (eventRun.HasPlayerStarted, eventRun.Progress.PointsInCurrentStep));
    }

    private RecurringEventRun CreateAnnouncedRun(double daysSinceStart, int playerLevel)
    {
        _schedule = CreateSchedule(daysSinceStart);
        Player.User.Level = playerLevel;
        RecurringEventRun eventRun = new(Player, _config, () => _schedule);
        eventRun.StartNewSave();
        eventRun.UpdateState(isPlayerTakingPart: false);
        return eventRun;
    }

    private static ScheduledRecurringEvent CreateSchedule(double daysSinceStart)
    {
        // A negative number puts the start in the future: -0.5 gives a start in half a day and an
        // announcement half a day ago.
        var start = DateUtils.GetCurrentUnixMilliseconds() - (long)(daysSinceStart * DateUtils.MsPerDay);
        return default(ScheduledRecurringEvent) with
        {
            TeaserStartMs = start - DateUtils.MsPerDay,
            StartMs = start,
            EndMs = start + 3 * DateUtils.MsPerDay,
        };
    }
}
