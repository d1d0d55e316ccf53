namespace RibbonRoom;

// Which service is asked, and with which keys. All of them are settings; a link or a tester may choose another environment.
public static partial class ConfigClient
{
    public const string PrefsKeyClientKey = "vesksdk_client_key_partial";
    public const string PrefsKeyApiUrl = "vesksdk_api_url_partial";
    public const string PrefsConfigMediaSource = "vesk_media_source";

    private const string ConfigPrefsPrefix = "vesksdk_",
        CachedClientKey = "cached_client_key";

    public static string ClientKeyDev => Settings.Get("VeskClientKeyDev");
    public static string ClientKeyProd => Settings.Get("VeskClientKeyProd");
    public static string ClientKeyQA => Settings.Get("VeskClientKeyQa");

    /// <summary>The service behind its cache.</summary>
    public static string DomainProxy => AddressSetting("VeskDomainProxy", LocalConfigService.Address);

    /// <summary>The service itself, where a change shows at once.</summary>
    public static string DomainRaw => AddressSetting("VeskDomainRaw", DomainProxy);

    public static string ActiveClientKey => Store.GetString(PrefsKeyClientKey, App.IsDeveloper ? ClientKeyDev : ClientKeyProd);

    /// <summary>A saved choice holds only while it is an address of this installation: the service may have moved since.</summary>
    public static string ActiveDomain =>
        Store.GetString(PrefsKeyApiUrl) is var saved && (saved == DomainRaw || saved == DomainProxy) ? saved
        : App.IsDeveloper ? DomainRaw
        : DomainProxy;

    public static string GetDecryptionKey() => GetDecryptionKey(ActiveClientKey);

    public static string GetDecryptionKey(string clientKey) =>
        Settings.Get(
            clientKey == ClientKeyDev ? "VeskDecryptKeyDev"
            : clientKey == ClientKeyQA ? "VeskDecryptKeyQa"
            : "VeskDecryptKeyProd"
        );

    public static void SetConfigPrefInt(string key, int value) => DataSaveWrapper.SaveInt(ConfigPrefsPrefix + key, value);

    public static void SetConfigPrefString(string key, string value) => DataSaveWrapper.SaveString(ConfigPrefsPrefix + key, value);

    public static int GetConfigPrefInt(string key) => Store.GetInt(ConfigPrefsPrefix + key);

    public static string GetConfigPrefString(string key) => Store.GetString(ConfigPrefsPrefix + key);

    private static void ForgetOtherEnvironment()
    {
        var known = GetConfigPrefString(CachedClientKey);
        if (known == ActiveClientKey)
            return;
        if (known != "")
            ConfigEngine.ForgetFetchedFeatures();
        SetConfigPrefString(CachedClientKey, ActiveClientKey);
    }

    private static string AddressSetting(string name, string otherwise) =>
        Settings.Get(name) is { Length: > 0 } address ? address : otherwise;
}
