namespace RibbonRoom;

/// <summary>
/// The texts of a reminder. <paramref name="IsLocalTime"/> means that its due time is in local time. <paramref name="IsDroppedWhenMissed"/>
/// means that the reminder is not shown later if it was missed.
/// </summary>
public readonly record struct Reminder(string Name, string Title, string Text, bool IsLocalTime = false, bool IsDroppedWhenMissed = false);

/// <summary>A reminder with its due time. Without a channel id, the channel with low priority is used.</summary>
public readonly record struct ScheduledReminder(Reminder Reminder, DateTime DueTime, string ChannelID = "");

/// <summary>Data that is attached to a notification and returned when the player clicks it.</summary>
public sealed class ReminderNameData
{
    public string? Name;

    public override string ToString() => "Name: " + Name;
}
