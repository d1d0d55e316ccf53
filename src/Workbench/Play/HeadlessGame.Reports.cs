namespace Workbench;

public partial class HeadlessGame
{
    /// <summary>What the game reports; null while nobody listens, as in a player's game.</summary>
    public ReportJournal? Journal { get; private set; }

    /// <summary>From the next start on somebody listens.</summary>
    public ReportJournal KeepJournal()
    {
        Journal ??= new();
        Journal.Listen();
        return Journal;
    }

    /// <summary>Services outside the game; null while it has none, as when it ships.</summary>
    public FakeServices? Services { get; private set; }

    /// <summary>From the next start on the game has a backend, and services for configuration, reports and advertisements.</summary>
    public FakeServices OpenServices() => Services ??= new();

    /// <summary>What the player would be reminded of if the window were put away now, the soonest first.</summary>
    public IReadOnlyList<NotificationCentre.Notification> PlanReminders()
    {
        NotificationScheduler.ScheduleNotifications(immediate: false);
        return [.. NotificationManager.Instance.Centre.Scheduled.Values.OrderBy(reminder => reminder.FireTime)];
    }

    protected override void OnBoot()
    {
        Journal?.Listen();
        Services?.Listen();
    }
}
