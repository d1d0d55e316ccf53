namespace VevazAzovaz.RemoteConfig;

// Which service is asked, and with which keys. All of them are settings; a link or a tester may choose another environment.
public static partial class VeskClient
{
    public const string PrefsKeyClientKey = "vesksdk_client_key_partial";
    public const string PrefsKeyApiUrl = "vesksdk_api_url_partial";
    public const string PrefsVeskMediaSource = "vesk_media_source";

    private const string VeskPrefsPrefix = "vesksdk_",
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

    public static void SetVeskPrefInt(string key, int value) => DataSaveWrapper.SaveInt(VeskPrefsPrefix + key, value);

    public static void SetVeskPrefString(string key, string value) => DataSaveWrapper.SaveString(VeskPrefsPrefix + key, value);

    public static int GetVeskPrefInt(string key) => Store.GetInt(VeskPrefsPrefix + key);

    public static string GetVeskPrefString(string key) => Store.GetString(VeskPrefsPrefix + key);

    private static void ForgetOtherEnvironment()
    {
        var known = GetVeskPrefString(CachedClientKey);
        if (known == ActiveClientKey)
            return;
        if (known != "")
            Vesk.ForgetFetchedFeatures();
        SetVeskPrefString(CachedClientKey, ActiveClientKey);
    }

    private static string AddressSetting(string name, string otherwise) =>
        Settings.Get(name) is { Length: > 0 } address ? address : otherwise;
}
