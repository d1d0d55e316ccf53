namespace Workbench;

public partial class HeadlessGame
{
    /// <summary>What the game reports; null while nobody listens, as in a player's game.</summary>
    public ReportJournal? Journal { get; private set; }

    /// <summary>From the next start on somebody listens.</summary>
    public ReportJournal StartReportJournal()
    {
        Journal ??= new();
        Journal.ConnectToGame();
        return Journal;
    }

    /// <summary>Services outside the game; null while it has none, as when it ships.</summary>
    public FakeServices? Services { get; private set; }

    /// <summary>From the next start on the game has a backend, and services for configuration, reports and advertisements.</summary>
    public FakeServices StartFakeServices() => Services ??= new();

    /// <summary>What the player would be reminded of if the window were put away now, the soonest first.</summary>
    public IReadOnlyList<NotificationCentre.Notification> ScheduleReminders()
    {
        NotificationScheduler.ScheduleNotifications(usesTestDelay: false);
        return [.. NotificationManager.Instance.Centre.ScheduledNotificationsById.Values.OrderBy(reminder => reminder.FireTime)];
    }

    protected override void OnProcessStarted()
    {
        Journal?.ConnectToGame();
        Services?.ConnectToGame();
    }
}
