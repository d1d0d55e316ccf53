namespace RibbonRoom;

/// <summary>The prefix of this game's feature keys, because other games may use the same service.</summary>
public static class ConfigKeys
{
    public static readonly string FeatureKeyPrefix = AppSettings.Get("VeskKeyPrefix") is { Length: > 0 } prefix ? prefix : "qr_";
}
