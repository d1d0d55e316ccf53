namespace RibbonRoom;

/// <summary>A feature that reminds the player of itself while the game is closed.</summary>
public interface INotificationHandler
{
    bool IsNotificationAvailable();

    int GetNotificationCount();

    string GetTitle(int index);

    string GetDesc(int index);

    /// <summary>In UTC Unix seconds.</summary>
    long GetDateScheduledSeconds(int index);

    /// <summary>The name of its reminders, and the beginning of their keys.</summary>
    string GetTag();

    /// <summary>The time is taken as it stands, not as UTC.</summary>
    bool IsUseUTC();
}
