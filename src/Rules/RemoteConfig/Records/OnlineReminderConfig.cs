/*
 * Keeps reminder settings that CopyValuesFrom overwrites in place.
 */
namespace RibbonRoom;

public class OnlineReminderConfig
{
    public bool IsOnlineLogicActive;
    public string? OnlineLogicStatus;
    public float PopupShowIntervalSeconds;

    public void CopyValuesFrom(OnlineReminderConfig other)
    {
        OnlineLogicStatus = other.OnlineLogicStatus;
        PopupShowIntervalSeconds = other.PopupShowIntervalSeconds;
        // Recomputed from the copied status, not taken from the other object: null gives false,
        // "ACTIVE" gives true.
        IsOnlineLogicActive = "active".Equals(OnlineLogicStatus, StringComparison.OrdinalIgnoreCase);
    }
}
