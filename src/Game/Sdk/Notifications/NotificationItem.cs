namespace RibbonRoom;

/// <summary>
/// What a reminder says. Its time is local wall-clock time when <paramref name="PreventConvertToLocal"/> is set. One that
/// <paramref name="IsOfItsHour"/> is no longer true later on.
/// </summary>
public readonly record struct NotificationItem(
    string Name,
    string Title,
    string Text,
    bool PreventConvertToLocal = false,
    bool IsOfItsHour = false
);

/// <summary>A reminder and when it is due. Without a channel it goes to the quiet one.</summary>
public readonly record struct NotificationItemScheduled(NotificationItem NotificationItem, DateTime ScheduleAt, string ChannelID = "");

/// <summary>Travels with a notification, and comes back when the player opens the game by it.</summary>
public sealed class NotificationIntentData
{
    public string? Name;

    public override string ToString() => "Name: " + Name;
}
