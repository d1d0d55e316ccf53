namespace RibbonRoom;

/// <summary>
/// Replaces the notification centre of a phone. Notifications appear only while the game's window is minimized, because a closed desktop
/// game cannot show any. So no notification can start the game. The player can turn them off in the settings.
/// </summary>
public sealed class NotificationCentre
{
    public sealed record Channel(string Name, string Description, bool IsImportant);

    /// <summary>A scheduled notification. Its time is local.</summary>
    public sealed record Notification(int Id, string Title, string Text, DateTime DueTime, string ChannelID, string? ReminderNameJson)
    {
        /// <summary>
        /// True if the notification must not be shown late, because its text would then be wrong, as in "The party ends in four hours".
        /// </summary>
        public bool IsDroppedWhenMissed { get; init; }
    }

    public Dictionary<string, Channel> ChannelsById { get; } = [];

    public SortedDictionary<int, Notification> ScheduledNotificationsById { get; } = [];

    public Notification? NotificationThatOpenedGame { get; init; }
}
