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
    /// experiments that an earlier one has started. A feature's config follows its <see cref="RemoteFeature.FeatureActivatedBeforeThis"/>.
    /// Configs without this value come last. The configs of recurring events are sorted by event id.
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

    /// <summary>
    /// Copies missing numbers and texts from the built-in config to a delivered one, so that a forgotten price doesn't make something free.
    /// Missing lists and booleans are not copied. If the config disables its feature, missing members are taken from the default profile,
    /// because players still get their rewards.
    /// </summary>
    public static JToken FillMissingConfigValues(string featureKey, JToken remoteValue)
    {
        if (remoteValue is not JObject config || !FeaturesByKey.Value.TryGetValue(featureKey, out var feature))
            return remoteValue;
        // If the config is marked as default, the built-in config is used instead, so there is nothing to fill.
        var isDefaultMarker = feature.BuiltInValue is IRemoteConfig && IsConfigMemberTrue(config, "IsDefault");
        if (isDefaultMarker)
            return DefaultConfigDefinitions[featureKey].DefaultValue!;

        var filled = (JObject)config.DeepClone();
        var mainConfig = filled["MainConfig"] as JObject ?? filled;
        var isDisabled = IsConfigMemberTrue(mainConfig, "Disable");
        if (isDisabled)
            AddMembersNeededForPendingRewards(featureKey, filled, mainConfig);
        FillMissingNumbersAndTexts(filled, feature.BuiltInJson);
        return filled;
    }

    /// <exception cref="JsonException">The value cannot be read or is incomplete. The last valid value then stays active.</exception>
    public static void ValidateRemoteValue(string featureKey, JToken? remoteValue)
    {
        if (FeaturesByKey.Value.GetValueOrDefault(featureKey)?.ReadValue(remoteValue) is IRemoteConfig { IsComplete: false })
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
            EventBusRaiser.SavePlayerData();
            if (logFeaturesForTesters && ConfigClient.IsTester())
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
            EventBusRaiser.SavePlayerData();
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

    /// <summary>Returns the player's position in every experiment namespace that a rule uses.</summary>
    public static Dictionary<string, double> GetPlayerPositionsInExperimentNamespaces()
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

    private static bool IsConfigMemberTrue(JObject config, string memberName) =>
        (bool?)config.GetValue(memberName, StringComparison.OrdinalIgnoreCase) == true;

    private static void AddMembersNeededForPendingRewards(string featureKey, JObject config, JObject mainConfig)
    {
        var defaultConfig = LocalConfigProfile.FindFeatureOverride(featureKey);
        if (defaultConfig is null)
            return;
        AddMissingMembers(config, defaultConfig);
        AddMissingMembers(mainConfig, defaultConfig["MainConfig"] ?? defaultConfig);
    }

    private static void AddMissingMembers(JObject config, JToken source)
    {
        foreach (var member in source.OfType<JProperty>())
            config.TryAdd(member.Name, member.Value);
    }

    private static void FillMissingNumbersAndTexts(JObject config, JToken builtIn)
    {
        foreach (var builtInMember in builtIn.OfType<JProperty>())
        {
            var deliveredMember = config.Property(builtInMember.Name, StringComparison.OrdinalIgnoreCase);
            if (deliveredMember?.Value is JObject part)
            {
                FillMissingNumbersAndTexts(part, builtInMember.Value);
                continue;
            }
            var isMissing = deliveredMember?.Value is null or { Type: JTokenType.Null };
            var isNumberOrText = builtInMember.Value.Type is JTokenType.Integer or JTokenType.Float or JTokenType.String;
            if (!isMissing || !isNumberOrText)
                continue;
            // The delivered name may differ from the built-in one in upper and lower case. It is kept, because a second member would be
            // added otherwise.
            var memberName = deliveredMember?.Name ?? builtInMember.Name;
            config[memberName] = builtInMember.Value;
        }
    }
}
