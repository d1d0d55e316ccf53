namespace RibbonRoom;

/// <summary>
/// What a reminder says. Its time is local wall-clock time when <paramref name="IsLocalTime"/> is set. One that
/// <paramref name="IsDroppedWhenMissed"/> is no longer true later on.
/// </summary>
public readonly record struct Reminder(string Name, string Title, string Text, bool IsLocalTime = false, bool IsDroppedWhenMissed = false);

/// <summary>A reminder and when it is due. Without a channel it goes to the quiet one.</summary>
public readonly record struct ScheduledReminder(Reminder Reminder, DateTime DueTime, string ChannelID = "");

/// <summary>Travels with a notification, and comes back when the player opens the game by it.</summary>
public sealed class NotificationIntentData
{
    public string? Name;

    public override string ToString() => "Name: " + Name;
}
