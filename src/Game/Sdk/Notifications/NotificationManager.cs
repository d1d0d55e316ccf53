namespace RibbonRoom;

/// <summary>Hands the game's reminders to the notification centre, and reports one that the player clicked.</summary>
public sealed class NotificationManager(NotificationCentre centre)
{
    public const string LowPriorityChannelID = "brindlechannellow";
    public const string HighPriorityChannelID = "brindlechannelhigh";

    public const int ImmediateSeconds = 15;

    private const int FirstId = 100;
    private const int MissedSeconds = 60;

    private static NotificationManager? _instance;

    private readonly List<Action> _shown = [];

    public static NotificationManager Instance => _instance ??= new(new());

    public NotificationCentre Centre => centre;

    public void Initialize()
    {
        LogManager.Log("Notification manager initialized");
        centre.Channels[LowPriorityChannelID] = new("General Notifications", "Default notifications for the game", IsImportant: false);
        centre.Channels[HighPriorityChannelID] = new(
            "Informative Notifications",
            "Informative notifications for the game",
            IsImportant: true
        );
        if (centre.OpenedTheGame is { } opener)
            ReportClick(opener);
        ClearAllNotifications();
    }

    public void ClearAllNotifications()
    {
        centre.Scheduled.Clear();
        _shown.ForEach(takeBack => takeBack());
        _shown.Clear();
    }

    /// <summary>
    /// While the window is put away, the system shows what has come due. Of what the computer has slept through, only the newest that is
    /// still true.
    /// </summary>
    public void ShowDue()
    {
        var now = Device.LocalNow;
        var due = centre.Scheduled.Values.Where(reminder => reminder.FireTime <= now).ToList();
        var missed = due.Where(reminder => (now - reminder.FireTime).TotalSeconds > MissedSeconds).ToList();
        var newest = missed.Where(reminder => !reminder.IsOfItsHour).MaxBy(reminder => reminder.FireTime);
        due.ForEach(reminder => centre.Scheduled.Remove(reminder.Id));
        foreach (var reminder in due.Except(missed).Concat(newest is null ? [] : [newest]))
            if (Device.Notifier?.Invoke(reminder.Title, reminder.Text, () => ReportClick(reminder)) is { } takeBack)
                _shown.Add(takeBack);
    }

    /// <summary>Replaces all reminders. Those whose time has passed are dropped, unless a tester wants them all in a moment.</summary>
    public void SetNotifications(IReadOnlyDictionary<string, NotificationItemScheduled>? notifications, bool immediate)
    {
        ClearAllNotifications();
        var (id, now) = (FirstId, Device.LocalNow);
        foreach (var (item, at, channel) in notifications?.Values ?? [])
        {
            var fireTime =
                immediate ? now.AddSeconds(ImmediateSeconds)
                : item.PreventConvertToLocal ? at
                : DateUtils.ToLocal(at);
            if (fireTime <= now)
                continue;
            var data = JsonUtils.GetJsonString(new NotificationIntentData { Name = item.Name });
            var channelID = string.IsNullOrEmpty(channel) ? LowPriorityChannelID : channel;
            centre.Scheduled[id] = new(id, item.Title, item.Text, fireTime, channelID, data) { IsOfItsHour = item.IsOfItsHour };
            LogManager.Log($"Notification set Corvane: {item.Name} Date: {fireTime}");
            id++;
        }
    }

    private static void ReportClick(NotificationCentre.Notification opener)
    {
        LogManager.LogToAll(
            $"Notification received : {opener.Id}\n\n Notification received: \n .Title: {opener.Title}"
                + $"\n .Body: {opener.Text}\n .Channel: {opener.ChannelID}\n .Data: {opener.Data}"
        );
        if (JsonUtils.Deserialize<NotificationIntentData>(opener.Data) is not { } intent)
            return;
        LogManager.Log("Notification Intent Data: " + intent);
        EventBus<ReportEvent.NotificationClick>.Raise(new(intent));
    }
}
