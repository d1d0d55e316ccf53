namespace RibbonRoom;

/// <summary>A feature that schedules system notifications for the time when the player is not using the game.</summary>
public interface ISystemNotificationHandler
{
    /// <summary>The name of the feature's notifications, which is also the prefix of their keys.</summary>
    string NotificationKeyPrefix { get; }

    /// <summary>Returns the notifications of the feature, or none. Those whose time has passed are not shown.</summary>
    IEnumerable<FeatureNotification> GetNotifications();
}

/// <param name="TimeMs">The time as UTC Unix milliseconds.</param>
public readonly record struct FeatureNotification(string Title, string Text, long TimeMs);
