using System.IO.Compression;
using System.Security.Cryptography;
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>
/// Takes the place of the config service if no URL is configured. It runs inside the game and returns responses in the same format.
/// </summary>
public static class LocalConfigService
{
    public const string ServiceUrl = "https://config.invalid";

    private const string ConfigProfileStoreKey = "service_profile";

    private static readonly PerGame<List<string>> PathsOfRequests = new(static () => []);

    private static readonly PerGame<LocalConfigProfile?> LoadedProfile = new(static () => null);

    /// <summary>The paths of all requests to the service since the start of the game, without the client key.</summary>
    public static List<string> RequestedPaths => PathsOfRequests.Value;

    /// <summary>
    /// The profile that determines the player's configs. It never changes after the first start, because a new balance group could remove
    /// tutorials and tasks.
    /// </summary>
    public static LocalConfigProfile Profile
    {
        get
        {
            if (!KeyValueStore.HasKey(ConfigProfileStoreKey))
                KeyValueStore.SetString(ConfigProfileStoreKey, AppSettings.Get("ServiceProfile", LocalConfigProfile.DefaultProfileName));
            return LoadedProfile.Value ??= new(KeyValueStore.GetString(ConfigProfileStoreKey));
        }
    }

    public static void Start() => Http.AddLocalServer(ServiceUrl, GetResponse, worksOffline: true);

    /// <summary>
    /// Returns the payload of an encrypted response: the initialization vector, a dot, and the encrypted features, which are compressed
    /// with gzip.
    /// </summary>
    public static string EncryptConfigDefinitions(Dictionary<string, JToken> features, string encryptionKey)
    {
        using var packed = new MemoryStream();
        using (var writer = new StreamWriter(new GZipStream(packed, CompressionLevel.Fastest)))
            writer.Write(JsonConvert.SerializeObject(features));
        var iv = RandomNumberGenerator.GetBytes(16);
        var cipher = AesEncryption.Encrypt(Convert.ToBase64String(packed.ToArray()), Convert.FromBase64String(encryptionKey), iv);
        return $"{Convert.ToBase64String(iv)}.{Convert.ToBase64String(cipher)}";
    }

    internal static HttpResponse GetResponse(HttpRequest request)
    {
        // Splits the URL into at most six parts. The last part is encoded in Base64 and can contain slashes.
        var content = request.Url[ServiceUrl.Length..].Split('/', count: 6) switch
        {
            ["", "api", "check", "features", _] => CreateFeatureUpdateTimesResponse(),
            ["", "api", "features", var clientKey, var timestamp] => CreateFeaturesResponse(clientKey, timestamp, featureNames: null),
            ["", "api", "features", var clientKey, var timestamp, var names] => CreateFeaturesResponse(clientKey, timestamp, names),
            _ => null,
        };
        return content is null ? new(404, Error: "Not Found") : new(200, JsonConvert.SerializeObject(content));
    }

    private static long LatestConfigChangeTimeMs =>
        Profile.ConfigDefinitionsByKey.Values.Select(feature => feature.ChangedAt).DefaultIfEmpty().Max();

    private static object CreateFeatureUpdateTimesResponse()
    {
        RequestedPaths.Add("check");
        return new ConfigUpdateTimes
        {
            featureList =
            [
                .. Profile.ConfigDefinitionsByKey.Select(f => new ConfigKeyWithUpdateTime
                {
                    name = f.Key,
                    lastUpdated = f.Value.ChangedAt,
                }),
            ],
            lastTimestamp = LatestConfigChangeTimeMs,
            appVersion = App.Version,
        };
    }

    private static JObject CreateFeaturesResponse(string clientKey, string timestamp, string? featureNames)
    {
        RequestedPaths.Add(featureNames is null ? $"features/{timestamp}" : $"features/{timestamp}/{featureNames}");
        var requestedNames = featureNames is null
            ? null
            : JsonConvert.DeserializeObject<List<string>>(ConfigUtils.Base64Decode(featureNames));
        var features = Profile
            .ConfigDefinitionsByKey.Where(feature => requestedNames is null || requestedNames.Contains(feature.Key))
            .ToDictionary(feature => feature.Key, feature => feature.Value.Record);
        return new()
        {
            ["hasUpdate"] = true,
            ["encryptedFeatures"] = EncryptConfigDefinitions(features, ConfigClient.GetDecryptionKey(clientKey)),
            ["lastUpdatedTimestamp"] = LatestConfigChangeTimeMs,
        };
    }
}
