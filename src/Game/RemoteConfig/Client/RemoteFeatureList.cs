using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>The remote configs of the whole game: those in <see cref="RemoteFeatures"/>, and those of single features.</summary>
public static class RemoteFeatureList
{
    private static readonly Lazy<Dictionary<string, RemoteConfigDefinition>> LazyDefaultConfigDefinitions = new(() =>
        AllFeatures.ToDictionary(
            feature => feature.Key,
            feature => new RemoteConfigDefinition { DefaultValue = JToken.FromObject(feature.BuiltInValue) }
        )
    );

    private static readonly Lazy<Dictionary<string, RemoteFeature>> LazyFeaturesByKey = new(() =>
        AllFeatures.ToDictionary(feature => feature.Key)
    );

    /// <summary>
    /// All remote configs in the order in which they are activated. The order must not change, because the rules of a config may depend on
    /// experiments that an earlier one has started. A config with a <see cref="RemoteFeature.FeatureActivatedBeforeThis"/> comes directly
    /// after that config. Configs of single features without this value come last. The configs of recurring events are sorted by event id.
    /// </summary>
    public static IEnumerable<RemoteFeature> AllFeatures
    {
        get
        {
            var configsByPredecessor = FeatureList
                .AllFeatures.OrderBy(feature => (feature as RecurringEventFeature)?.EventID)
                .SelectMany(feature => feature.RemoteConfigs)
                .ToLookup(config => config.FeatureActivatedBeforeThis);
            List<RemoteFeature> ordered = [];
            foreach (var config in RemoteFeatures.GameWideFeatures)
                AddWithFollowers(config);
            foreach (var config in configsByPredecessor[null])
                AddWithFollowers(config);
            return ordered;

            void AddWithFollowers(RemoteFeature config)
            {
                ordered.Add(config);
                foreach (var follower in configsByPredecessor[config])
                    AddWithFollowers(follower);
            }
        }
    }

    /// <summary>The built-in configs in the format of the config engine.</summary>
    public static IReadOnlyDictionary<string, RemoteConfigDefinition> DefaultConfigDefinitions => LazyDefaultConfigDefinitions.Value;

    public static RemoteFeature? FindFeature(string key) => LazyFeaturesByKey.Value.GetValueOrDefault(key);
}
