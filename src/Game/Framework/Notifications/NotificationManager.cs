/*
 * Keeps the notification centre's schedule in step with the reminders it is given. Initialize
 * registers the two channels, reports the notification that opened the game and then empties the
 * schedule, so reminders exist only after a later call of SetNotifications. The name stored as
 * JSON with each reminder is what ReportClick reads back to raise the click event.
 */
namespace Tavrel;

/// <summary>Hands the game's reminders to the notification centre, and reports one that opened the game.</summary>
public sealed class NotificationManager(NotificationCentre centre)
{
    public const string LowPriorityChannelID = "brindlechannellow";
    public const string HighPriorityChannelID = "brindlechannelhigh";

    private const int FirstId = 100;
    private const int ImmediateSeconds = 15;

    private static NotificationManager? _instance;

    public static NotificationManager Instance => _instance ??= new(new());

    public NotificationCentre Centre => centre;

    public void Initialize()
    {
        LogManager.Log("Notification manager initialized");
        centre.Channels[LowPriorityChannelID] = new("General Notifications", "Default notifications for the game", false);
        centre.Channels[HighPriorityChannelID] = new("Informative Notifications", "Informative notifications for the game", true);
        if (centre.OpenedTheGame is { } opener)
            ReportClick(opener);
        ClearAllNotifications();
    }

    public void ClearAllNotifications() => centre.Scheduled.Clear();

    /// <summary>Replaces all reminders. Those whose time has passed are dropped, unless a tester wants them all in a moment.</summary>
    public void SetNotifications(IReadOnlyDictionary<string, NotificationItemScheduled>? notifications, bool immediate)
    {
        ClearAllNotifications();
        var (id, now) = (FirstId, Device.LocalNow);
        foreach (var (item, at, channel) in notifications?.Values ?? [])
        {
            // An immediate reminder is always 15 seconds ahead, so the check below drops none of
            // them. Otherwise the time is taken as it stands or converted to local time, to be
            // comparable with the local clock.
            var fireTime =
                immediate ? now.AddSeconds(ImmediateSeconds)
                : item.PreventConvertToLocal ? at
                : DateUtils.ToLocal(at);
            if (fireTime <= now)
                continue;
            var data = JsonUtils.GetJsonString(new NotificationIntentData { Name = item.Name });
            var channelID = string.IsNullOrEmpty(channel) ? LowPriorityChannelID : channel;
            centre.Scheduled[id] = new(id, item.Title, item.Text, fireTime, channelID, data);
            LogManager.Log($"Notification set Corvane: {item.Name} Date: {fireTime}");
            // Advances only for reminders that are scheduled, so the IDs have no gaps: if the
            // second of three has passed, the others get 100 and 101.
            id++;
        }
    }

    private static void ReportClick(NotificationCentre.Notification opener)
    {
        LogManager.LogAll(
            $"Notification received : {opener.Id}\n\n Notification received: \n .Title: {opener.Title}"
                + $"\n .Body: {opener.Text}\n .Channel: {opener.ChannelID}\n .Data: {opener.Data}"
        );
        // Data that yields no intent has been logged by now, but raises no event.
        if (JsonUtils.Deserialize<NotificationIntentData>(opener.Data) is not { } intent)
            return;
        LogManager.Log("Notification Intent Data: " + intent);
        EventBus<FirebaseEvent.NotificationClick>.Raise(new(intent));
    }
}
