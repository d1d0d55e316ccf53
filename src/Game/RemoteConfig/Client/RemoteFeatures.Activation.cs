using Newtonsoft.Json.Linq;

namespace RibbonRoom;

// Making the fetched features the ones in force.
public static partial class RemoteFeatures
{
    private static readonly Lazy<Dictionary<string, Feature>> LazyDefaultFeatures = new(() =>
        All.ToDictionary(record => record.Key, record => new Feature { DefaultValue = JToken.FromObject(record.BuiltInValue) })
    );

    private static readonly Lazy<Dictionary<string, RemoteFeature>> FeaturesByKey = new(() => All.ToDictionary(record => record.Key));

    /// <summary>
    /// Also those that only one feature reads. They are activated in this order, and a rule may ask for a test that an earlier record has
    /// entered. So the order stays as it is: a feature's own record names the one that it comes <see cref="RemoteFeature.PrecedingFeature"/>, several
    /// events follow each other by their numbers, and whatever names none comes last.
    /// </summary>
    public static IEnumerable<RemoteFeature> All
    {
        get
        {
            var configsByPredecessor = FeatureList
                .AllFeatures.OrderBy(feature => (feature as RecurringEventFeature)?.EventID)
                .SelectMany(feature => feature.RemoteConfigs)
                .ToLookup(config => config.PrecedingFeature);
            List<RemoteFeature> ordered = [];
            foreach (var config in SharedFeatures)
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

    /// <summary>The local defaults in the form the engine takes.</summary>
    public static IReadOnlyDictionary<string, Feature> DefaultFeatures => LazyDefaultFeatures.Value;

    /// <summary>
    /// A number or text that a delivered record leaves out is the built-in one's: a forgotten price is no gift. Lists and switches are
    /// as delivered. Only a record that switches its feature off may leave out all else: who is in the middle is still paid.
    /// </summary>
    public static JToken FillMissingValues(string key, JToken delivered)
    {
        if (delivered is not JObject config || !FeaturesByKey.Value.TryGetValue(key, out var feature))
            return delivered;
        // A config that is marked as default only stands for the built-in one, so there is no need to fill it.
        var isDefaultMarker = feature.BuiltInValue is IRemoteConfig && IsTrue(config, "IsDefault");
        if (isDefaultMarker)
            return DefaultFeatures[key].DefaultValue!;

        var filled = (JObject)config.DeepClone();
        var main = filled["MainConfig"] as JObject ?? filled;
        if (IsTrue(main, "Disable"))
            AddMembersOfDefaultProfile(key, filled, main);
        FillMissingNumbersAndTexts(filled, feature.BuiltInJson);
        return filled;
    }

    /// <exception cref="JsonException">It can't be read, or nobody could play by it: the last one stays in force.</exception>
    public static void ValidateValue(string key, JToken? delivered)
    {
        if (FeaturesByKey.Value.GetValueOrDefault(key)?.ReadValue(delivered) is IRemoteConfig { IsComplete: false })
            throw new JsonException("it is incomplete");
    }

    public static IEnumerable<FeatureRule> AllRules =>
        ConfigEngine.GetInstance()?.Features.Values.SelectMany(feature => feature.Rules) ?? [];

    public static void ActivateFeatures(bool print)
    {
        try
        {
            var engine = ConfigEngine.GetInstance() ?? throw new InvalidOperationException("Vesk not initialized");
            engine.ActivateFeatures(printFeatures: false);
            EventBusRaiser.SaveBoard();
            if (print && ConfigClient.IsTester())
                PrintAttributesAndFeatures();
        }
        catch (Exception failure)
        {
            LogManager.LogFailure("ActivateFeatures exception", failure);
        }
    }

    /// <summary>Builds the balance and fits the player's progress to it. However that ends, the features then count as activated.</summary>
    public static async Task UpdateBalanceAndPlayerProgress()
    {
        try
        {
            var balance = await BalanceHandler.UpdateActiveBalance();
            UpdatePlayerProgress(balance);
            EventBusRaiser.SaveBoard();
        }
        catch (Exception failure)
        {
            LogManager.LogFailure("Exception in rollout", failure);
        }
        ConfigClient.AreFeaturesActivated = true;
    }

    public static void UpdatePlayerProgress(BalanceConfig balanceConfig)
    {
        if (CurrentGame.Player is not { } player)
            return;
        var advanceToEndOfTask = BoardTasks.Value.ApplyRollout;
        new PlayerProgressUpdater(player, balanceConfig.BalanceValues).UpdatePlayerProgress(advanceToEndOfTask);
    }

    /// <summary>The player's place on the hash line of every namespace that a rule uses.</summary>
    public static Dictionary<string, double> GetNamespacePositions()
    {
        var userId = UserAttributes.GetAttribute(UserAttributes.USER_ID);
        if (userId is null)
            return [];
        var namespaces = AllRules.Select(rule => rule.Namespace).OfType<Namespace>().DistinctBy(usedNamespace => usedNamespace.Id);
        return namespaces.ToDictionary(
            usedNamespace => usedNamespace.Id,
            usedNamespace => TargetingUtilities.GetNamespacePosition($"{userId}", usedNamespace)
        );
    }

    private static bool IsTrue(JObject config, string memberName) =>
        (bool?)config.GetValue(memberName, StringComparison.OrdinalIgnoreCase) == true;

    private static void AddMembersOfDefaultProfile(string key, JObject config, JObject main)
    {
        var defaultConfig = ConfigProfile.FindForcedValue(key);
        if (defaultConfig is null)
            return;
        AddMissingMembers(config, defaultConfig);
        AddMissingMembers(main, defaultConfig["MainConfig"] ?? defaultConfig);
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
            var value = config.GetValue(builtInMember.Name, StringComparison.OrdinalIgnoreCase);
            if (value is JObject part)
            {
                FillMissingNumbersAndTexts(part, builtInMember.Value);
                continue;
            }
            var isMissing = value is null or { Type: JTokenType.Null };
            var isNumberOrText = builtInMember.Value.Type is JTokenType.Integer or JTokenType.Float or JTokenType.String;
            if (!isMissing || !isNumberOrText)
                continue;
            // A member that is null may be spelled in another case than the built-in one. It keeps its own spelling.
            var nullMember = (JProperty?)value?.Parent;
            config[nullMember?.Name ?? builtInMember.Name] = builtInMember.Value;
        }
    }
}
