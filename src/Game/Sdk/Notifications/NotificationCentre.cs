namespace RibbonRoom;

/// <summary>
/// Takes the place of a phone's notification centre. Nothing can wake a closed desktop game, so reminders come only while its window is put
/// away, and none has opened the game. The player's leave to show any is a switch in the settings.
/// </summary>
public sealed class NotificationCentre
{
    public sealed record Channel(string Name, string Description, bool IsImportant);

    /// <summary>A notification as the centre holds it; its time is local.</summary>
    public sealed record Notification(int Id, string Title, string Text, DateTime FireTime, string ChannelID, string? Data)
    {
        /// <summary>"The party ends in four hours".</summary>
        public bool IsDroppedWhenMissed { get; init; }
    }

    public Dictionary<string, Channel> ChannelsById { get; } = [];

    public SortedDictionary<int, Notification> ScheduledNotificationsById { get; } = [];

    public Notification? NotificationThatOpenedGame { get; init; }
}
