namespace RibbonRoom;

// The event's analytics reports, and its notifications while the game is closed.
public abstract partial class RecurringEventHandlerBase : ISystemNotificationHandler, IFeatureWithReportedProgress
{
    public string GetFeatureNameForAnalytics() => Content.CodeName;

    public void ReportGainedPoints(int points, string reason) =>
        EventBus<AnalyticsEvents.RecurringEventPointsReceived>.Raise(new(ID, points, reason));

    public virtual void ReportTaskStripIconShown() =>
        EventRaiser.ReportScreenElementShown(new(AnalyticsEvents.ScreenElement.TaskStripIconType, Content.CodeName));

    public virtual string GetProgressForAnalytics(int gainedPoints) =>
        EventProgressReport.DescribeProgress(Content.CodeName, gainedPoints, Progress, Progress.GetProgressAfterClaims());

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
