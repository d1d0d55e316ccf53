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

    private static string GetActiveUrl(string defaultUrl)
    {
        var replacedStart = Store.GetString(DefaultUrlKey);
        var replacement = Store.GetString(ReplacementUrlKey);
        var isReplaced =
            Store.GetInt(EnabledKey) != 0 && replacement != "" && defaultUrl.StartsWith(replacedStart, StringComparison.OrdinalIgnoreCase);
        if (!isReplaced)
            return defaultUrl;
        return replacedStart == "" ? replacement : replacement + defaultUrl[replacedStart.Length..];
    }
}
