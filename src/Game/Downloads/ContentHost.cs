namespace RibbonRoom;

/// <summary>Where packs come from: the build's own host, or one that a tester has put in its place.</summary>
public static class ContentHost
{
    private const string EnabledKey = "AddressableQaEnv_EnabledKey",
        DefaultUrlKey = "AddressableQaEnv_ProdUrlKey",
        ReplacementUrlKey = "AddressableQaEnv_QaUrlKey";

    public static string Url => GetActiveUrl(BuildConfig.Instance.AddressableCdnHost);

    /// <summary>From the next start on.</summary>
    /// <param name="defaultUrlStart">How the address begins that is to be replaced; empty for all of it.</param>
    /// <param name="replacement">What takes its place.</param>
    public static void ReplaceUrl(string defaultUrlStart, string replacement)
    {
        DataSaveWrapper.SaveInt(EnabledKey, 1);
        DataSaveWrapper.SaveString(DefaultUrlKey, defaultUrlStart);
        DataSaveWrapper.SaveString(ReplacementUrlKey, replacement);
    }

    /// <summary>From the next start on.</summary>
    public static void RestoreDefaultUrl() => DataSaveWrapper.SaveInt(EnabledKey, 0);

    private static string GetActiveUrl(string address)
    {
        var (usual, replacement) = (Store.GetString(DefaultUrlKey), Store.GetString(ReplacementUrlKey));
        if (Store.GetInt(EnabledKey) == 0 || replacement == "" || !address.StartsWith(usual, StringComparison.OrdinalIgnoreCase))
            return address;
        return usual == "" ? replacement : replacement + address[usual.Length..];
    }
}
