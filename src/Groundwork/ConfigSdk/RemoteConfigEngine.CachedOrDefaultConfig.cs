/*
 * Fills the definitions in two layers: the defaults from the options first, then the cached ones,
 * which win for the same key.
 */
namespace ConfigSdk;

public sealed partial class RemoteConfigEngine
{
    private async Task LoadDefaultAndCachedConfigDefinitions()
    {
        AddOrReplaceConfigDefinitions(SdkOptions.DefaultConfigDefinitions);
        try
        {
            var cachedFeatures = await _cache.LoadConfigDefinitions();
            if (cachedFeatures is not { Count: > 0 })
                return;
            AddOrReplaceConfigDefinitions(cachedFeatures);
            LoadSavedConfigUpdateTimes();
            _hasFetchedOrCachedConfigDefinitions = true;
        }
        catch (Exception failure)
        {
            ConfigLogger.LogAndReportError(ConfigError.GetCachedFeatures, "GetCachedFeatures exception ", failure);
        }
        finally
        {
            // Also set after a failure or with an empty cache, because a fetch waits for the cache
            // to be loaded before it applies its response.
            _isConfigCacheLoaded = true;
        }
    }

    private void AddOrReplaceConfigDefinitions(IReadOnlyDictionary<string, RemoteConfigDefinition> definitions)
    {
        foreach (var (key, feature) in definitions)
            ConfigDefinitionsByKey[key] = feature;
    }
}
