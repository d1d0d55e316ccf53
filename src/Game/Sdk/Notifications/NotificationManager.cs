/*
 * Keeps a schedule of reminders in a NotificationCenter and shows each one through the device's
 * sender once its time has come. Initialize registers the two channels, reports the click that
 * opened the game, if any, and empties the schedule. ReplaceScheduledNotifications then fills it,
 * and ShowDueNotifications takes out what is due. The name of a reminder travels with its
 * notification as JSON, so that a click can raise an analytics event with it.
 */
namespace RibbonRoom;

/// <summary>Schedules the game's reminders and reports clicks on them.</summary>
public sealed class NotificationManager(NotificationCenter center)
{
    public const string LowPriorityChannelID = "brindlechannellow";
    public const string HighPriorityChannelID = "brindlechannelhigh";

    public const int DelaySecondsForTesters = 15;

    private const int FirstNotificationId = 100;
    /// <summary>
    /// Exactly 60 seconds late is still on time; 61 seconds late is missed.
    /// </summary>
    private const int SecondsUntilNotificationCountsAsMissed = 60;

    /// <summary>
    /// One callback for each notification shown since the last clearing. A click does not take its
    /// callback out, so it may run for a notification that was already clicked.
    /// </summary>
    private readonly List<Action> _shownNotificationRemovers = [];

    public NotificationCenter Center => center;

    public void Initialize()
    {
        LogManager.Log("Notification manager initialized");
        center.ChannelsById[LowPriorityChannelID] = new("General Notifications", "Default notifications for the game", IsImportant: false);
        center.ChannelsById[HighPriorityChannelID] = new(
            "Informative Notifications",
            "Informative notifications for the game",
            IsImportant: true
        );
        // This click does not come through the callback that ShowNotification passes on, so it is
        // reported here.
        if (center.NotificationThatOpenedGame is { } opener)
            ReportNotificationClick(opener);
        ClearAllNotifications();
    }

    public void ClearAllNotifications()
    {
        center.ScheduledNotificationsById.Clear();
        _shownNotificationRemovers.ForEach(remove => remove());
        _shownNotificationRemovers.Clear();
    }

    /// <summary>
    /// Shows the notifications that are due, if the window is minimized. If several were missed, only the newest valid one is shown.
    /// </summary>
    public void ShowDueNotifications()
    {
        var now = Device.LocalNow;
        // The list is a copy because the loop below removes entries from the dictionary that the
        // query reads, and because the result is needed again afterwards.
        var due = center.ScheduledNotificationsById.Values.Where(notification => notification.DueTime <= now).ToList();
        foreach (var notification in due)
            center.ScheduledNotificationsById.Remove(notification.Id);

        var missed = due.Where(notification => (now - notification.DueTime).TotalSeconds > SecondsUntilNotificationCountsAsMissed).ToList();
        // Those that are on time are all shown, even several at once. Only the missed ones are
        // reduced to one.
        foreach (var notification in due.Except(missed))
            ShowNotification(notification);
        // MaxBy returns null when no missed notification may be shown late.
        var newestMissed = missed.Where(notification => !notification.IsDroppedIfLate).MaxBy(notification => notification.DueTime);
        if (newestMissed != null)
            ShowNotification(newestMissed);
    }

    private void ShowNotification(NotificationCenter.Notification notification)
    {
        // Without a sender nothing appears, yet the notification has already left the schedule and
        // is not tried again.
        var remove = Device.SystemNotificationSender?.Invoke(notification.Title, notification.Text, () =>
            ReportNotificationClick(notification)
        );
        if (remove != null)
            _shownNotificationRemovers.Add(remove);
    }

    /// <summary>Replaces all scheduled notifications. Notifications whose time has passed are not scheduled.</summary>
    public void ReplaceScheduledNotifications(IReadOnlyDictionary<string, ScheduledReminder>? reminders, bool usesTestDelay)
    {
        // This comes before the null check on the reminders, so null or an empty dictionary
        // cancels everything. It also frees the ids, which start at 100 again each time.
        ClearAllNotifications();
        int id = FirstNotificationId;
        var now = Device.LocalNow;
        foreach (var (reminder, dueTime, channel) in reminders?.Values ?? [])
        {
            var localDueTime = reminder.UsesLocalTime ? dueTime : DateUtils.ToLocalTime(dueTime);
            // With the test delay all reminders are due together in 15 seconds, even those whose
            // own time has passed, because the check below sees only the new time.
            var scheduledTime = usesTestDelay ? now.AddSeconds(DelaySecondsForTesters) : localDueTime;
            if (scheduledTime <= now)
                continue;
            var data = JsonUtils.TrySerialize(new ReminderNameData { Name = reminder.Name });
            // A reminder without a channel has an empty string here, or null if the struct was
            // default-initialized.
            var channelID = string.IsNullOrEmpty(channel) ? LowPriorityChannelID : channel;
            center.ScheduledNotificationsById[id] = new(id, reminder.Title, reminder.Text, scheduledTime, channelID, data)
            {
                IsDroppedIfLate = reminder.IsDroppedIfLate,
            };
            LogManager.Log($"Notification set Corvane: {reminder.Name} Date: {scheduledTime}");
            id++;
        }
    }

    private static void ReportNotificationClick(NotificationCenter.Notification notification)
    {
        LogManager.LogAlways(
            $"Notification received : {notification.Id}\n\n Notification received: \n .Title: {notification.Title}"
                + $"\n .Body: {notification.Text}\n .Channel: {notification.ChannelID}\n .Data: {notification.JsonWithReminderName}"
        );
        // Without readable data the click is only logged, and no event is raised.
        if (JsonUtils.Deserialize<ReminderNameData>(notification.JsonWithReminderName) is not { } intent)
            return;
        LogManager.Log("Notification Intent Data: " + intent);
        EventBus<AnalyticsEvents.NotificationClicked>.Raise(new(intent));
    }
}

/// <summary>Stores the scheduled notifications. They appear only while the game is running and its window is minimized.</summary>
public sealed class NotificationCenter
{
    public sealed record Channel(string Name, string Description, bool IsImportant);

    /// <summary>A scheduled notification. Its due time is in local time.</summary>
    public sealed record Notification(int Id, string Title, string Text, DateTime DueTime, string ChannelID, string? JsonWithReminderName)
    {
        /// <summary>
        /// True if the notification must not be shown late, because its text would then be wrong, as in "The party ends in four hours".
        /// </summary>
        public bool IsDroppedIfLate { get; init; }
    }

    public Dictionary<string, Channel> ChannelsById { get; } = [];

    /// <summary>
    /// Sorted by id, which follows the order in which the reminders were given, not their due
    /// times.
    /// </summary>
    public SortedDictionary<int, Notification> ScheduledNotificationsById { get; } = [];

    public Notification? NotificationThatOpenedGame { get; init; }
}
