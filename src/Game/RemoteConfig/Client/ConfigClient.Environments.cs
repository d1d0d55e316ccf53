namespace RibbonRoom;

// The URL and the keys of the config service, which come from the app settings. Testers can switch to another environment.
public static partial class ConfigClient
{
    public const string ClientKeyStoreKey = "vesksdk_client_key_partial";
    public const string ServiceUrlStoreKey = "vesksdk_api_url_partial";
    public const string MediaSourceOverrideStoreKey = "vesk_media_source";

    private const string SavedValueKeyPrefix = "vesksdk_",
        PreviousClientKeyStoreKey = "cached_client_key";

    public static string DevClientKey => AppSettings.Get("VeskClientKeyDev");
    public static string ProdClientKey => AppSettings.Get("VeskClientKeyProd");
    public static string QAClientKey => AppSettings.Get("VeskClientKeyQa");

    /// <summary>The URL of the cache in front of the config service. Changes of a config arrive there with a delay.</summary>
    public static string ServiceCacheUrl => GetServiceUrlSetting("VeskDomainProxy", LocalConfigService.ServiceUrl);

    /// <summary>The URL of the config service itself, which returns changes of a config immediately.</summary>
    public static string ServiceUrlBypassingCache => GetServiceUrlSetting("VeskDomainRaw", ServiceCacheUrl);

    public static string ActiveClientKey => KeyValueStore.GetString(ClientKeyStoreKey, App.IsDeveloperMode ? DevClientKey : ProdClientKey);

    /// <summary>The URL that the game uses at the moment. A saved URL is only used if the settings still contain it.</summary>
    public static string ActiveServiceUrl
    {
        get
        {
            var savedUrl = KeyValueStore.GetString(ServiceUrlStoreKey);
            if (savedUrl == ServiceUrlBypassingCache || savedUrl == ServiceCacheUrl)
                return savedUrl;
            return App.IsDeveloperMode ? ServiceUrlBypassingCache : ServiceCacheUrl;
        }
    }

    public static string GetDecryptionKey() => GetDecryptionKey(ActiveClientKey);

    public static string GetDecryptionKey(string clientKey) =>
        AppSettings.Get(
            clientKey == DevClientKey ? "VeskDecryptKeyDev"
            : clientKey == QAClientKey ? "VeskDecryptKeyQa"
            : "VeskDecryptKeyProd"
        );

    public static void SaveInt(string key, int value) => KeyValueStoreWriter.SaveInt(SavedValueKeyPrefix + key, value);

    public static void SaveString(string key, string value) => KeyValueStoreWriter.SaveString(SavedValueKeyPrefix + key, value);

    public static int GetSavedInt(string key) => KeyValueStore.GetInt(SavedValueKeyPrefix + key);

    public static string GetSavedString(string key) => KeyValueStore.GetString(SavedValueKeyPrefix + key);

    private static void DeleteConfigDefinitionsOfPreviousEnvironment()
    {
        var lastClientKey = GetSavedString(PreviousClientKeyStoreKey);
        if (lastClientKey == ActiveClientKey)
            return;
        if (lastClientKey != "")
            RemoteConfigEngine.DeleteFetchedConfigDefinitions();
        SaveString(PreviousClientKeyStoreKey, ActiveClientKey);
    }

    private static string GetServiceUrlSetting(string settingName, string defaultUrl) =>
        AppSettings.Get(settingName) is { Length: > 0 } address ? address : defaultUrl;
}
