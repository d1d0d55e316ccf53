namespace Workbench;

public partial class HeadlessGame
{
    /// <summary>The reports of the game; null if they are not recorded.</summary>
    public AnalyticsReportJournal? AnalyticsReportJournal { get; private set; }

    /// <summary>Records the game's reports from the next start on.</summary>
    public AnalyticsReportJournal StartAnalyticsReportJournal()
    {
        AnalyticsReportJournal ??= new();
        AnalyticsReportJournal.ConnectToGame();
        return AnalyticsReportJournal;
    }

    /// <summary>Null if the game has no online services, like the published game.</summary>
    public FakeOnlineServices? OnlineServices { get; private set; }

    /// <summary>Simulates the online services from the next start on.</summary>
    public FakeOnlineServices StartFakeOnlineServices() => OnlineServices ??= new();

    /// <summary>Returns the notifications that the player would get if the window were minimized now, in order of time.</summary>
    public IReadOnlyList<NotificationCenter.Notification> ScheduleAndGetNotifications()
    {
        ReminderPlanner.ScheduleReminders(usesTestDelay: false);
        return
        [
            .. PlatformServices.Current.NotificationManager.Center.ScheduledNotificationsById.Values.OrderBy(reminder => reminder.DueTime),
        ];
    }

    protected override void OnGameStarting()
    {
        AnalyticsReportJournal?.ConnectToGame();
        OnlineServices?.ConnectToGame();
    }
}
