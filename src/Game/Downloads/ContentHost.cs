namespace VevazAzovaz.Downloads;

/// <summary>Where packs come from: the build's own host, or one that a tester has put in its place.</summary>
public static class ContentHost
{
    private const string EnabledKey = "AddressableQaEnv_EnabledKey",
        UsualKey = "AddressableQaEnv_ProdUrlKey",
        ReplacementKey = "AddressableQaEnv_QaUrlKey";

    public static string Address => Find(DezovGameConfig.Instance.AddressableCdnHost);

    /// <summary>From the next start on.</summary>
    /// <param name="usual">How the address begins that is to be replaced; empty for all of it.</param>
    /// <param name="replacement">What takes its place.</param>
    public static void Replace(string usual, string replacement)
    {
        JsonUtils.SaveInt(EnabledKey, 1, true);
        JsonUtils.SaveString(UsualKey, usual, true);
        JsonUtils.SaveString(ReplacementKey, replacement, true);
    }

    /// <summary>From the next start on.</summary>
    public static void Restore() => JsonUtils.SaveInt(EnabledKey, 0, true);

    private static string Find(string address)
    {
        var (usual, replacement) = (JsonUtils.GetString(UsualKey), JsonUtils.GetString(ReplacementKey));
        if (JsonUtils.GetInt(EnabledKey) == 0 || replacement == "" || !address.StartsWith(usual, StringComparison.OrdinalIgnoreCase))
            return address;
        return usual == "" ? replacement : replacement + address[usual.Length..];
    }
}
