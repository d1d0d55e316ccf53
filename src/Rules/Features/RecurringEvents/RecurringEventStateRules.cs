namespace RibbonRoom;

/// <summary>Determines the state of a recurring event from its times, the player's level and the save.</summary>
internal static class RecurringEventStateRules
{
    /// <summary>The level is ignored if the player has already joined the event run.</summary>
    /// <param name="savedEvent">The player's saved run, which may be an earlier one. Null if the player has none.</param>
    public static RecurringEventState DetermineState(
        RecurringEventMainConfig config,
        ScheduledRecurringEvent eventRun,
        RecurringEventEntity? savedEvent,
        int playerLevel,
        bool takesPartInThisRun,
        bool areAllRewardsClaimed
    )
    {
        var now = DateUtils.GetCurrentUnixMilliseconds();
        if (eventRun.EndMs < now)
            return RecurringEventState.Finished;
        if (eventRun.TeaserStartMs > now)
            return RecurringEventState.BeforeTeaser;
        if (takesPartInThisRun)
        {
            if (areAllRewardsClaimed)
                return RecurringEventState.Finished;
            return savedEvent is { IsStarted: true } ? RecurringEventState.Active : RecurringEventState.StartTime;
        }

        if (playerLevel < config.MinimumLevelForTeaserShow)
            return RecurringEventState.NonEligible;
        if (playerLevel < config.MinimumLevel)
            return RecurringEventState.EligibleOnlyTeaser;
        if (eventRun.StartMs > now)
            return RecurringEventState.Teaser;
        return savedEvent != null ? RecurringEventState.StartTime : RecurringEventState.None;
    }

    /// <summary>True if the system clock was set back to a time when the previous event run was active.</summary>
    public static bool IsClockSetBackToPreviousRun(ScheduledRecurringEvent eventRun, RecurringEventEntity? previousRun)
    {
        var now = DateUtils.GetCurrentUnixMilliseconds();
        return eventRun.TeaserStartMs > now
            && previousRun != null
            && FeatureCalendar.IsEventRunActiveForPlayer(previousRun.StartUnix, previousRun.EndUnix, isEndPopupPending: false, now);
    }
}
