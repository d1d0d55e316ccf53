namespace RibbonRoom;

/// <summary>Where packs come from: the build's own host, or one that a tester has put in its place.</summary>
public static class ContentHost
{
    private const string EnabledKey = "AddressableQaEnv_EnabledKey",
        UsualKey = "AddressableQaEnv_ProdUrlKey",
        ReplacementKey = "AddressableQaEnv_QaUrlKey";

    public static string Address => Find(BuildConfig.Instance.AddressableCdnHost);

    /// <summary>From the next start on.</summary>
    /// <param name="usual">How the address begins that is to be replaced; empty for all of it.</param>
    /// <param name="replacement">What takes its place.</param>
    public static void Replace(string usual, string replacement)
    {
        DataSaveWrapper.SaveInt(EnabledKey, 1);
        DataSaveWrapper.SaveString(UsualKey, usual);
        DataSaveWrapper.SaveString(ReplacementKey, replacement);
    }

    /// <summary>From the next start on.</summary>
    public static void Restore() => DataSaveWrapper.SaveInt(EnabledKey, 0);

    private static string Find(string address)
    {
        var (usual, replacement) = (Store.GetString(UsualKey), Store.GetString(ReplacementKey));
        if (Store.GetInt(EnabledKey) == 0 || replacement == "" || !address.StartsWith(usual, StringComparison.OrdinalIgnoreCase))
            return address;
        return usual == "" ? replacement : replacement + address[usual.Length..];
    }
}
