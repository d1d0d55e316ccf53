namespace RibbonRoom;

/// <summary>Whether the game insists on a connection, and how often it says so.</summary>
public class OnlineLogicConfigModel
{
    public bool IsOnlineLogicActive;
    public string? OnlineLogicStatus;
    public float PopupShowIntervalSeconds;

    public void CopyValuesFrom(OnlineLogicConfigModel other)
    {
        OnlineLogicStatus = other.OnlineLogicStatus;
        PopupShowIntervalSeconds = other.PopupShowIntervalSeconds;
        IsOnlineLogicActive = "active".Equals(OnlineLogicStatus, StringComparison.OrdinalIgnoreCase);
    }
}
