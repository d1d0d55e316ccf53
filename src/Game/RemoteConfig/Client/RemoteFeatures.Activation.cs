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
            var own = FeatureList
                .AllFeatures.OrderBy(feature => (feature as RecurringEventFeature)?.EventID)
                .SelectMany(feature => feature.RemoteConfigs)
                .ToLookup(record => record.PrecedingFeature);
            return SharedFeatures.SelectMany(WithFollowers).Concat(own[null].SelectMany(WithFollowers));

            IEnumerable<RemoteFeature> WithFollowers(RemoteFeature record) => [record, .. own[record].SelectMany(WithFollowers)];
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
        if (delivered is not JObject record || !FeaturesByKey.Value.TryGetValue(key, out var feature))
            return delivered;
        // What only stands for the built-in record need not be filled up with all of that.
        if (feature.BuiltInValue is IRemoteConfig && (bool?)record.GetValue("IsDefault", StringComparison.OrdinalIgnoreCase) == true)
            return DefaultFeatures[key].DefaultValue!;
        var whole = (JObject)record.DeepClone();
        var main = whole["MainConfig"] as JObject ?? whole;
        if (
            (bool?)main.GetValue("Disable", StringComparison.OrdinalIgnoreCase) == true
            && ConfigProfile.FindForcedValue(key) is { } shipped
        )
        {
            AddMissingMembers(whole, shipped);
            AddMissingMembers(main, shipped["MainConfig"] ?? shipped);
        }
        FillMissingValues(whole, feature.BuiltInJson);
        return whole;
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
            (ConfigEngine.GetInstance() ?? throw new InvalidOperationException("Vesk not initialized")).ActivateFeatures(
                printFeatures: false
            );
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
            UpdatePlayerProgress(await BalanceHandler.UpdateActiveBalance());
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
        var asked = BoardTasks.Value.ApplyRollout;
        new PlayerProgressUpdater(player, balanceConfig.BalanceValues).UpdatePlayerProgress(asked);
    }

    /// <summary>The player's place on the hash line of every namespace that a rule uses.</summary>
    public static Dictionary<string, double> GetNamespacePositions() =>
        UserAttributes.GetAttribute(UserAttributes.USER_ID) is not { } user
            ? []
            : AllRules
                .Select(rule => rule.Namespace)
                .OfType<Namespace>()
                .DistinctBy(slice => slice.Id)
                .ToDictionary(slice => slice.Id, slice => TargetingUtilities.GetNamespacePosition($"{user}", slice));

    private static void AddMissingMembers(JObject record, JToken builtIn)
    {
        foreach (var member in builtIn.OfType<JProperty>())
            record.TryAdd(member.Name, member.Value);
    }

    private static void FillMissingValues(JObject record, JToken builtIn)
    {
        foreach (var member in builtIn.OfType<JProperty>())
        {
            var own = record.GetValue(member.Name, StringComparison.OrdinalIgnoreCase);
            if (own is JObject part)
                FillMissingValues(part, member.Value);
            else if (
                own is null or { Type: JTokenType.Null }
                && member.Value.Type is JTokenType.Integer or JTokenType.Float or JTokenType.String
            )
                record[((JProperty?)own?.Parent)?.Name ?? member.Name] = member.Value;
        }
    }
}
