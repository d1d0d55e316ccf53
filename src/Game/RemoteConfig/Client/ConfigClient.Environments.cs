namespace RibbonRoom;

// The URL and the keys of the configuration service. All of them are settings. Testers can choose another environment, also with a link.
public static partial class ConfigClient
{
    public const string ClientKeyStoreKey = "vesksdk_client_key_partial";
    public const string ServiceUrlStoreKey = "vesksdk_api_url_partial";
    public const string MediaSourceStoreKey = "vesk_media_source";

    private const string StoreKeyPrefix = "vesksdk_",
        LastClientKeyStoreKey = "cached_client_key";

    public static string ClientKeyDev => Settings.Get("VeskClientKeyDev");
    public static string ClientKeyProd => Settings.Get("VeskClientKeyProd");
    public static string ClientKeyQA => Settings.Get("VeskClientKeyQa");

    /// <summary>The URL of the service's cache.</summary>
    public static string CachedServiceUrl => GetUrlSetting("VeskDomainProxy", LocalConfigService.ServiceUrl);

    /// <summary>The URL of the service itself, which returns changes immediately.</summary>
    public static string DirectServiceUrl => GetUrlSetting("VeskDomainRaw", CachedServiceUrl);

    public static string ActiveClientKey => Store.GetString(ClientKeyStoreKey, App.IsDeveloperMode ? ClientKeyDev : ClientKeyProd);

    /// <summary>The URL that is used. A saved URL is ignored if it is not in the settings, because the service may have moved.</summary>
    public static string ActiveServiceUrl
    {
        get
        {
            var savedUrl = Store.GetString(ServiceUrlStoreKey);
            if (savedUrl == DirectServiceUrl || savedUrl == CachedServiceUrl)
                return savedUrl;
            return App.IsDeveloperMode ? DirectServiceUrl : CachedServiceUrl;
        }
    }

    public static string GetDecryptionKey() => GetDecryptionKey(ActiveClientKey);

    public static string GetDecryptionKey(string clientKey) =>
        Settings.Get(
            clientKey == ClientKeyDev ? "VeskDecryptKeyDev"
            : clientKey == ClientKeyQA ? "VeskDecryptKeyQa"
            : "VeskDecryptKeyProd"
        );

    public static void SaveInt(string key, int value) => DataSaveWrapper.SaveInt(StoreKeyPrefix + key, value);

    public static void SaveString(string key, string value) => DataSaveWrapper.SaveString(StoreKeyPrefix + key, value);

    public static int GetSavedInt(string key) => Store.GetInt(StoreKeyPrefix + key);

    public static string GetSavedString(string key) => Store.GetString(StoreKeyPrefix + key);

    private static void DeleteFeaturesOfOtherEnvironment()
    {
        var lastClientKey = GetSavedString(LastClientKeyStoreKey);
        if (lastClientKey == ActiveClientKey)
            return;
        if (lastClientKey != "")
            ConfigEngine.DeleteFetchedFeatures();
        SaveString(LastClientKeyStoreKey, ActiveClientKey);
    }

    private static string GetUrlSetting(string name, string defaultUrl) =>
        Settings.Get(name) is { Length: > 0 } address ? address : defaultUrl;
}
