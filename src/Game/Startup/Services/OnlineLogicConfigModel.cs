namespace RibbonRoom;

/// <summary>Whether the player is reminded to be online, and how often.</summary>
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
