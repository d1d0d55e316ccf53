namespace RibbonRoom;

/// <summary>Whether the player is reminded to be online, and how often.</summary>
public class OnlineReminderConfig
{
    public bool IsOnlineLogicActive;
    public string? OnlineLogicStatus;
    public float PopupShowIntervalSeconds;

    public void CopyValuesFrom(OnlineReminderConfig other)
    {
        OnlineLogicStatus = other.OnlineLogicStatus;
        PopupShowIntervalSeconds = other.PopupShowIntervalSeconds;
        IsOnlineLogicActive = "active".Equals(OnlineLogicStatus, StringComparison.OrdinalIgnoreCase);
    }
}
