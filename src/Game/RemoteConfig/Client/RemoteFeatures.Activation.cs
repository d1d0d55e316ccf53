using Newtonsoft.Json.Linq;

namespace RibbonRoom;

// Activates the fetched configs, which means that the game starts to use them.
public static partial class RemoteFeatures
{
    private static readonly Lazy<Dictionary<string, RemoteConfigDefinition>> LazyDefaultConfigDefinitions = new(() =>
        AllFeatures.ToDictionary(
            feature => feature.Key,
            feature => new RemoteConfigDefinition { DefaultValue = JToken.FromObject(feature.BuiltInValue) }
        )
    );

    private static readonly Lazy<Dictionary<string, RemoteFeature>> FeaturesByKey = new(() =>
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
            foreach (var config in GameWideFeatures)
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

    /// <exception cref="JsonException">The value cannot be read or is incomplete. The last valid value then stays active.</exception>
    public static void ValidateRemoteValue(string featureKey, JToken? remoteValue)
    {
        if (FeaturesByKey.Value.GetValueOrDefault(featureKey)?.ReadValue(remoteValue) is IRemoteConfig { HasAllRequiredValues: false })
            throw new JsonException("it is incomplete");
    }

    public static IEnumerable<RemoteConfigRule> AllFeatureRules =>
        RemoteConfigEngine.GetInstance()?.ConfigDefinitionsByKey.Values.SelectMany(feature => feature.Rules) ?? [];

    public static void ActivateFeatures(bool logFeaturesForTesters)
    {
        try
        {
            var engine = RemoteConfigEngine.GetInstance() ?? throw new InvalidOperationException("Vesk not initialized");
            engine.ActivateConfigDefinitions(logsConfigValues: false);
            EventRaiser.RequestPlayerDataSave();
            if (logFeaturesForTesters && Installation.IsTester())
                LogAttributesAndFeatures();
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction("ActivateFeatures exception", failure);
        }
    }

    /// <summary>
    /// Updates the balance values and adapts the player's progress to them. Even if this fails, the configs count as activated.
    /// </summary>
    public static async Task UpdateBalanceConfigAndPlayerProgress()
    {
        try
        {
            var balance = await BalanceLoader.UpdateActiveBalanceConfig();
            AdaptPlayerProgressToBalanceConfig(balance);
            EventRaiser.RequestPlayerDataSave();
        }
        catch (Exception failure)
        {
            LogManager.LogFailedAction("Exception in rollout", failure);
        }
        ConfigClient.IsRemoteConfigActivated = true;
    }

    public static void AdaptPlayerProgressToBalanceConfig(BalanceConfig balanceConfig)
    {
        if (CurrentGame.Player is not { } player)
            return;
        var advanceToEndOfTask = BoardTasks.Value.ApplyRollout;
        new PlayerProgressMigration(player, balanceConfig.BalanceValues).AdaptToChangedLevelAndTaskTables(advanceToEndOfTask);
    }

    /// <summary>Returns the player's assignment hash, from 0 to 1, in every experiment namespace that a rule uses.</summary>
    public static Dictionary<string, double> GetAssignmentHashesByExperimentNamespace()
    {
        var userId = UserAttributes.GetAttribute(UserAttributes.USER_ID);
        if (userId is null)
            return [];
        var namespaces = AllFeatureRules
            .Select(rule => rule.Namespace)
            .OfType<ExperimentNamespace>()
            .DistinctBy(usedNamespace => usedNamespace.Id);
        return namespaces.ToDictionary(
            usedNamespace => usedNamespace.Id,
            usedNamespace => ConfigRuleEvaluator.GetUserHashFractionInNamespace($"{userId}", usedNamespace)
        );
    }
}
