namespace RibbonRoom;

/// <summary>
/// Replaces the notification centre of a phone. A closed desktop game cannot show notifications, so they appear only while the window is
/// minimized, and no notification can start the game. The player can turn them off in the settings.
/// </summary>
public sealed class NotificationCentre
{
    public sealed record Channel(string Name, string Description, bool IsImportant);

    /// <summary>A scheduled notification. Its time is local.</summary>
    public sealed record Notification(int Id, string Title, string Text, DateTime DueTime, string ChannelID, string? ReminderNameJson)
    {
        /// <summary>True if the notification is wrong after its time, such as "The party ends in four hours".</summary>
        public bool IsDroppedWhenMissed { get; init; }
    }

    public Dictionary<string, Channel> ChannelsById { get; } = [];

    public SortedDictionary<int, Notification> ScheduledNotificationsById { get; } = [];

    public Notification? NotificationThatOpenedGame { get; init; }
}
