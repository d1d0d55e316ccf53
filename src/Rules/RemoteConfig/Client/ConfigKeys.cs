namespace RibbonRoom;

/// <summary>The prefix of all feature keys of this game. Other games use the same config service.</summary>
public static class ConfigKeys
{
    public static readonly string FeatureKeyPrefix = AppSettings.Get("VeskKeyPrefix") is { Length: > 0 } prefix ? prefix : "qr_";
}
