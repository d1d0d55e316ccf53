namespace VevazAzovaz.RemoteConfig;

/// <summary>Whether the game insists on a connection, and how often it says so.</summary>
public class VeskOnlineLogicConfigModel
{
    public bool IsOnlineLogicActive;
    public string? OnlineLogicStatus;
    public float PopupShowIntervalSeconds;

    public void CopyValuesFrom(VeskOnlineLogicConfigModel other)
    {
        OnlineLogicStatus = other.OnlineLogicStatus;
        PopupShowIntervalSeconds = other.PopupShowIntervalSeconds;
        IsOnlineLogicActive = "active".Equals(OnlineLogicStatus, StringComparison.OrdinalIgnoreCase);
    }
}
