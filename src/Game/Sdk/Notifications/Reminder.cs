namespace RibbonRoom;

/// <summary>
/// The texts of a reminder. <paramref name="UsesLocalTime"/> means that its due time is in local time. <paramref name="IsDroppedIfLate"/>
/// means that the reminder is not shown later if it was missed.
/// </summary>
public readonly record struct Reminder(string Name, string Title, string Text, bool UsesLocalTime = false, bool IsDroppedIfLate = false);

/// <summary>A reminder with its due time. Without a channel id, the channel with low priority is used.</summary>
public readonly record struct ScheduledReminder(Reminder Reminder, DateTime DueTime, string ChannelID = "");

/// <summary>Data that is attached to a notification and returned when the player clicks it.</summary>
public sealed class ReminderNameData
{
    public string? Name;

    public override string ToString() => "Name: " + Name;
}
