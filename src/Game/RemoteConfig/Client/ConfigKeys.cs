namespace RibbonRoom;

/// <summary>The prefix that sets this game's feature keys apart from others on the same service.</summary>
public static class ConfigKeys
{
    public static readonly string Prefix = Settings.Get("VeskKeyPrefix") is { Length: > 0 } prefix ? prefix : "qr_";
}
