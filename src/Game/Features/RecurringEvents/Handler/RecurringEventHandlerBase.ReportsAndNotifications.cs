using System.Globalization;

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

    public bool HasNotificationToSchedule()
    {
        if (_savedEvent == null || _content == null)
            return false;
        if (EventState is RecurringEventState.NonEligible or RecurringEventState.Finished)
            return false;
        var isNextRunAhead = EventState == RecurringEventState.BeforeTeaser;
        return isNextRunAhead || !_savedEvent.IsFinishedCompletely;
    }

    public int GetNotificationCount() => 3;

    public string GetNotificationTitleKey(int notificationIndex) =>
        string.Create(CultureInfo.InvariantCulture, $"key_notif_title_{notificationIndex}");

    public string GetNotificationDescriptionKey(int notificationIndex) =>
        string.Create(CultureInfo.InvariantCulture, $"key_notif_desc_{notificationIndex}");

    public string GetNotificationTitle(int notificationIndex) => GetEventText(GetNotificationTitleKey(notificationIndex));

    public string GetNotificationDescription(int notificationIndex) => GetEventText(GetNotificationDescriptionKey(notificationIndex));

    public string GetNotificationKeyPrefix() => Content.CodeName;

    public bool UsesLocalTimeForNotifications() => false;

    /// <summary>
    /// Returns the time of a notification: at the start of the event run, a day before its end, or a few hours before its end.
    /// </summary>
    public long GetNotificationTimeInUnixSeconds(int notificationIndex)
    {
        var scheduledMs = notificationIndex switch
        {
            0 => ScheduledRun.StartMs,
            1 => ScheduledRun.EndMs - 24 * DateUtils.MsPerHour,
            _ => ScheduledRun.EndMs - 4 * DateUtils.MsPerHour,
        };
        return (scheduledMs + NotificationDelayHours * DateUtils.MsPerHour) / 1000;
    }

    /// <summary>By how many hours all notifications of the event are delayed.</summary>
    protected virtual int NotificationDelayHours => 0;
}
