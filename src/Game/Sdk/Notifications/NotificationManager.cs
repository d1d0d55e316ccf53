namespace RibbonRoom;

/// <summary>Hands the game's reminders to the notification centre, and reports one that the player clicked.</summary>
public sealed class NotificationManager(NotificationCentre centre)
{
    public const string LowPriorityChannelID = "brindlechannellow";
    public const string HighPriorityChannelID = "brindlechannelhigh";

    public const int TestDelaySeconds = 15;

    private const int FirstNotificationId = 100;
    private const int MaxNotificationDelaySeconds = 60;

    private static NotificationManager? _instance;

    private readonly List<Action> _shownNotificationRemovers = [];

    public static NotificationManager Instance => _instance ??= new(new());

    public NotificationCentre Centre => centre;

    public void Initialize()
    {
        LogManager.Log("Notification manager initialized");
        centre.ChannelsById[LowPriorityChannelID] = new("General Notifications", "Default notifications for the game", IsImportant: false);
        centre.ChannelsById[HighPriorityChannelID] = new(
            "Informative Notifications",
            "Informative notifications for the game",
            IsImportant: true
        );
        if (centre.NotificationThatOpenedGame is { } opener)
            ReportClick(opener);
        ClearAllNotifications();
    }

    public void ClearAllNotifications()
    {
        centre.ScheduledNotificationsById.Clear();
        _shownNotificationRemovers.ForEach(takeBack => takeBack());
        _shownNotificationRemovers.Clear();
    }

    /// <summary>
    /// While the window is put away, the system shows what has come due. Of what the computer has slept through, only the newest that is
    /// still true.
    /// </summary>
    public void ShowDueNotifications()
    {
        var now = Device.LocalNow;
        var due = centre.ScheduledNotificationsById.Values.Where(reminder => reminder.FireTime <= now).ToList();
        var missed = due.Where(reminder => (now - reminder.FireTime).TotalSeconds > MaxNotificationDelaySeconds).ToList();
        var newest = missed.Where(reminder => !reminder.IsDroppedWhenMissed).MaxBy(reminder => reminder.FireTime);
        due.ForEach(reminder => centre.ScheduledNotificationsById.Remove(reminder.Id));
        foreach (var reminder in due.Except(missed).Concat(newest is null ? [] : [newest]))
            if (Device.ShowNotification?.Invoke(reminder.Title, reminder.Text, () => ReportClick(reminder)) is { } takeBack)
                _shownNotificationRemovers.Add(takeBack);
    }

    /// <summary>Replaces all reminders. Those whose time has passed are dropped, unless a tester wants them all in a moment.</summary>
    public void SetNotifications(IReadOnlyDictionary<string, ScheduledReminder>? notifications, bool usesTestDelay)
    {
        ClearAllNotifications();
        var (id, now) = (FirstNotificationId, Device.LocalNow);
        foreach (var (item, at, channel) in notifications?.Values ?? [])
        {
            var fireTime =
                usesTestDelay ? now.AddSeconds(TestDelaySeconds)
                : item.IsLocalTime ? at
                : DateUtils.ToLocal(at);
            if (fireTime <= now)
                continue;
            var data = JsonUtils.TrySerialize(new NotificationIntentData { Name = item.Name });
            var channelID = string.IsNullOrEmpty(channel) ? LowPriorityChannelID : channel;
            centre.ScheduledNotificationsById[id] = new(id, item.Title, item.Text, fireTime, channelID, data)
            {
                IsDroppedWhenMissed = item.IsDroppedWhenMissed,
            };
            LogManager.Log($"Notification set Corvane: {item.Name} Date: {fireTime}");
            id++;
        }
    }

    private static void ReportClick(NotificationCentre.Notification notification)
    {
        LogManager.LogAlways(
            $"Notification received : {notification.Id}\n\n Notification received: \n .Title: {notification.Title}"
                + $"\n .Body: {notification.Text}\n .Channel: {notification.ChannelID}\n .Data: {notification.Data}"
        );
        if (JsonUtils.Deserialize<NotificationIntentData>(notification.Data) is not { } intent)
            return;
        LogManager.Log("Notification Intent Data: " + intent);
        EventBus<ReportEvents.NotificationClicked>.Raise(new(intent));
    }
}
