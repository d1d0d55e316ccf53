namespace RibbonRoom;

/// <summary>Stores the scheduled notifications. They appear only while the game is running and its window is minimized.</summary>
public sealed class NotificationCentre
{
    public sealed record Channel(string Name, string Description, bool IsImportant);

    /// <summary>A scheduled notification. Its due time is in local time.</summary>
    public sealed record Notification(int Id, string Title, string Text, DateTime DueTime, string ChannelID, string? ReminderNameJson)
    {
        /// <summary>
        /// True if the notification must not be shown late, because its text would then be wrong, as in "The party ends in four hours".
        /// </summary>
        public bool IsDroppedIfLate { get; init; }
    }

    public Dictionary<string, Channel> ChannelsById { get; } = [];

    public SortedDictionary<int, Notification> ScheduledNotificationsById { get; } = [];

    public Notification? NotificationThatOpenedGame { get; init; }
}
