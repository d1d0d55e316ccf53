namespace RibbonRoom;

/// <summary>The URL of the content packs, which testers can replace.</summary>
public static class ContentPackUrl
{
    private const string UrlReplacementEnabledKey = "AddressableQaEnv_EnabledKey",
        DefaultUrlKey = "AddressableQaEnv_ProdUrlKey",
        ReplacementUrlKey = "AddressableQaEnv_QaUrlKey";

    public static string Url => GetActiveUrl(BuildConfig.Instance.AddressableCdnHost);

    /// <summary>Replaces the URL from the next start on.</summary>
    /// <param name="defaultUrlStart">
    /// The start of the default URL, which is replaced by <paramref name="replacement"/>. If it is empty, the whole URL is replaced.
    /// </param>
    public static void ReplaceDefaultUrl(string defaultUrlStart, string replacement)
    {
        StoreWriter.SaveInt(UrlReplacementEnabledKey, 1);
        StoreWriter.SaveString(DefaultUrlKey, defaultUrlStart);
        StoreWriter.SaveString(ReplacementUrlKey, replacement);
    }

    /// <summary>Restores the default URL from the next start on.</summary>
    public static void RestoreDefaultUrl() => StoreWriter.SaveInt(UrlReplacementEnabledKey, 0);

    private static string GetActiveUrl(string defaultUrl)
    {
        var replacedStart = Store.GetString(DefaultUrlKey);
        var replacement = Store.GetString(ReplacementUrlKey);
        var isReplaced =
            Store.GetInt(UrlReplacementEnabledKey) != 0
            && replacement != ""
            && defaultUrl.StartsWith(replacedStart, StringComparison.OrdinalIgnoreCase);
        if (!isReplaced)
            return defaultUrl;
        var replacesWholeUrl = replacedStart == "";
        return replacesWholeUrl ? replacement : replacement + defaultUrl[replacedStart.Length..];
    }
}
