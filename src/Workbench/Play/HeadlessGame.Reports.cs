namespace Workbench;

public partial class HeadlessGame
{
    /// <summary>The reports of the game; null if they are not recorded.</summary>
    public ReportJournal? Journal { get; private set; }

    /// <summary>Records the game's reports from the next start on.</summary>
    public ReportJournal StartReportJournal()
    {
        Journal ??= new();
        Journal.ConnectToGame();
        return Journal;
    }

    /// <summary>Simulated online services; null if the game has none, like the published game.</summary>
    public FakeOnlineServices? OnlineServices { get; private set; }

    /// <summary>Simulates a backend and services for configuration, reports and attribution from the next start on.</summary>
    public FakeOnlineServices StartFakeOnlineServices() => OnlineServices ??= new();

    /// <summary>Returns the notifications that the player would get if the window were minimized now, in order of time.</summary>
    public IReadOnlyList<NotificationCentre.Notification> ScheduleAndGetNotifications()
    {
        NotificationScheduler.ScheduleNotifications(usesTestDelay: false);
        return [.. NotificationManager.Instance.Centre.ScheduledNotificationsById.Values.OrderBy(reminder => reminder.DueTime)];
    }

    protected override void OnProcessStarted()
    {
        Journal?.ConnectToGame();
        OnlineServices?.ConnectToGame();
    }
}
