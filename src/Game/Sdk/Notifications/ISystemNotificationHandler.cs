namespace RibbonRoom;

/// <summary>A feature that schedules system notifications for the time when the player is not using the game.</summary>
public interface ISystemNotificationHandler
{
    bool HasNotificationToSchedule();

    int GetNotificationCount();

    string GetNotificationTitle(int notificationIndex);

    string GetNotificationDescription(int notificationIndex);

    /// <summary>Returns the time of the notification as UTC Unix seconds.</summary>
    long GetNotificationTimeInUnixSeconds(int notificationIndex);

    /// <summary>Returns the name of the feature's notifications, which is also the prefix of their keys.</summary>
    string GetNotificationKeyPrefix();

    /// <summary>Returns true if the scheduled time is a local time instead of UTC.</summary>
    bool UsesLocalTimeForNotifications();
}
