namespace RibbonRoom;

// The event's analytics reports, and its notifications while the game is closed.
public abstract partial class RecurringEventHandlerBase : ISystemNotificationHandler, IFeatureWithReportedProgress
{
    public string GetFeatureNameForAnalytics() => Content.CodeName;

    public virtual string GetStepRewardReasonForAnalytics() => $"{Content.CodeName}_{CurrentStepNumber}";

    public virtual string GetSmallRewardReasonForAnalytics(int smallRewardNumber) =>
        $"{Content.CodeName}_{CurrentStepNumber}_{smallRewardNumber}";

    public void ReportGainedPoints(int points, string reason) =>
        EventBus<AnalyticsEvents.RecurringEventPointsReceived>.Raise(new(ID, points, reason));

    public virtual void ReportTaskStripIconShown() =>
        EventRaiser.ReportScreenElementShown(new(AnalyticsEvents.ScreenElement.TaskStripIconType, Content.CodeName));

    /// <summary>
    /// Returns the progress for reports: code name, gained points, points in the current step, missing points, step number, and the
    /// progress within the step's smaller rewards.
    /// </summary>
    public virtual string GetProgressForAnalytics(int gainedPoints)
    {
        var (step, pointsIntoStep) = GetStepProgressForAnalytics();
        var currentOrLastStep = GetStepData(step);
        var missingPoints = (currentOrLastStep?.NeededPoint ?? 0) - pointsIntoStep;
        var areAllStepsReached = step > Steps.Count;
        var missingOrSurplusPoints = areAllStepsReached ? -missingPoints : missingPoints;
        var (smallRewardNumber, pointsIntoSmallReward, pointsToSmallReward) = GetSmallRewardProgressForAnalytics();
        return string.Join(
            "_",
            Content.CodeName,
            gainedPoints,
            pointsIntoStep,
            missingOrSurplusPoints,
            step,
            smallRewardNumber,
            pointsIntoSmallReward,
            pointsToSmallReward
        );
    }

    public virtual (int RewardNumber, int PointsIntoReward, int MissingPoints) GetSmallRewardProgressForAnalytics() => default;

    public virtual (int Step, int Progress) GetStepProgressForAnalytics() => GetProgressAfterClaimingEarnedRewards();

    public string NotificationKeyPrefix => Content.CodeName;

    /// <summary>By how many hours all notifications of the event are delayed.</summary>
    protected virtual int NotificationDelayHours => 0;

    /// <summary>Returns notifications at the start of the event run, a day before its end, and a few hours before its end.</summary>
    public IEnumerable<FeatureNotification> GetNotifications()
    {
        if (_savedEvent == null || _content == null || EventState is RecurringEventState.NonEligible or RecurringEventState.Finished)
            return [];
        var isNextRunAhead = EventState == RecurringEventState.BeforeTeaser;
        if (_savedEvent.IsFinishedCompletely && !isNextRunAhead)
            return [];
        long[] times = [ScheduledRun.StartMs, ScheduledRun.EndMs - 24 * DateUtils.MsPerHour, ScheduledRun.EndMs - 4 * DateUtils.MsPerHour];
        return times.Select(
            (time, index) =>
                new FeatureNotification(
                    GetEventText($"key_notif_title_{index}"),
                    GetEventText($"key_notif_desc_{index}"),
                    time + NotificationDelayHours * DateUtils.MsPerHour
                )
        );
    }
}
