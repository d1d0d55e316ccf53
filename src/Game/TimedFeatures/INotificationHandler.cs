namespace RibbonRoom;

/// <summary>A feature that reminds the player of itself while the game is closed.</summary>
public interface INotificationHandler
{
    bool IsNotificationAvailable();

    int GetNotificationCount();

    string GetTitle(int index);

    string GetDescription(int index);

    /// <summary>In UTC Unix seconds.</summary>
    long GetScheduledUnixSeconds(int index);

    /// <summary>The name of its reminders, and the beginning of their keys.</summary>
    string GetNotificationTag();

    /// <summary>The time is taken as it stands, not as UTC.</summary>
    bool UsesLocalTime();
}
