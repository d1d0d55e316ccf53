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
        KeyValueStoreWriter.SaveInt(UrlReplacementEnabledKey, 1);
        KeyValueStoreWriter.SaveString(DefaultUrlKey, defaultUrlStart);
        KeyValueStoreWriter.SaveString(ReplacementUrlKey, replacement);
    }

    /// <summary>Restores the default URL from the next start on.</summary>
    public static void RestoreDefaultUrl() => KeyValueStoreWriter.SaveInt(UrlReplacementEnabledKey, 0);

    private static string GetActiveUrl(string defaultUrl)
    {
        var replacedStart = KeyValueStore.GetString(DefaultUrlKey);
        var replacement = KeyValueStore.GetString(ReplacementUrlKey);
        var isReplaced =
            KeyValueStore.GetInt(UrlReplacementEnabledKey) != 0
            && replacement != ""
            && defaultUrl.StartsWith(replacedStart, StringComparison.OrdinalIgnoreCase);
        if (!isReplaced)
            return defaultUrl;
        var replacesWholeUrl = replacedStart == "";
        return replacesWholeUrl ? replacement : replacement + defaultUrl[replacedStart.Length..];
    }
}
