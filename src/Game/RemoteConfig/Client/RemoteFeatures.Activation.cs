using Newtonsoft.Json.Linq;

namespace RibbonRoom;

// Making the fetched features the ones in force.
public static partial class RemoteFeatures
{
    private static readonly Lazy<Dictionary<string, Feature>> Table = new(() =>
        All.ToDictionary(record => record.Key, record => new Feature { DefaultValue = JToken.FromObject(record.LocalValue) })
    );

    private static readonly Lazy<Dictionary<string, RemoteFeature>> ByKey = new(() => All.ToDictionary(record => record.Key));

    /// <summary>
    /// Also those that only one feature reads. They are activated in this order, and a rule may ask for a test that an earlier record has
    /// entered. So the order stays as it is: a feature's own record names the one that it comes <see cref="RemoteFeature.After"/>, several
    /// events follow each other by their numbers, and whatever names none comes last.
    /// </summary>
    public static IEnumerable<RemoteFeature> All
    {
        get
        {
            var own = FeatureList
                .All.OrderBy(feature => (feature as RecurringEventFeature)?.EventID)
                .SelectMany(feature => feature.Configuration)
                .ToLookup(record => record.After);
            return Shared.SelectMany(WithFollowers).Concat(own[null].SelectMany(WithFollowers));

            IEnumerable<RemoteFeature> WithFollowers(RemoteFeature record) => [record, .. own[record].SelectMany(WithFollowers)];
        }
    }

    /// <summary>The local defaults in the form the engine takes.</summary>
    public static IReadOnlyDictionary<string, Feature> StaticFeatures => Table.Value;

    /// <summary>
    /// A number or text that a delivered record leaves out is the built-in one's: a forgotten price is no gift. Lists and switches are
    /// as delivered. Only a record that switches its feature off may leave out all else: who is in the middle is still paid.
    /// </summary>
    public static JToken Complete(string key, JToken delivered)
    {
        if (delivered is not JObject record || !ByKey.Value.TryGetValue(key, out var feature))
            return delivered;
        // What only stands for the built-in record need not be filled up with all of that.
        if (feature.LocalValue is IRemoteRecord && (bool?)record.GetValue("IsDefault", StringComparison.OrdinalIgnoreCase) == true)
            return StaticFeatures[key].DefaultValue!;
        var whole = (JObject)record.DeepClone();
        var main = whole["MainConfig"] as JObject ?? whole;
        if ((bool?)main.GetValue("Disable", StringComparison.OrdinalIgnoreCase) == true && ConfigPack.FindForced(key) is { } shipped)
        {
            AddMissing(whole, shipped);
            AddMissing(main, shipped["MainConfig"] ?? shipped);
        }
        Complete(whole, feature.BuiltInJson);
        return whole;
    }

    /// <exception cref="JsonException">It can't be read, or nobody could play by it: the last one stays in force.</exception>
    public static void Read(string key, JToken? delivered)
    {
        if (ByKey.Value.GetValueOrDefault(key)?.Read(delivered) is IRemoteRecord { IsPlayable: false })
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
    public static async Task ProcessGenericRollout()
    {
        try
        {
            ApplyGenericRolloutIfRequired(await BalanceHandler.CalculateBalanceConfigFeatures());
            EventBusRaiser.SaveBoard();
        }
        catch (Exception failure)
        {
            LogManager.LogFailure("Exception in rollout", failure);
        }
        ConfigClient.FeaturesActivated = true;
    }

    public static void ApplyGenericRolloutIfRequired(BalanceConfig balanceConfig)
    {
        if (CurrentGame.Player is not { } player)
            return;
        var asked = BoardTasks.Value.ApplyRollout;
        new ProgressRollout(player, balanceConfig.BalanceValues).Apply(asked);
    }

    /// <summary>The player's place on the hash line of every namespace that a rule uses.</summary>
    public static Dictionary<string, double> GetNamespaceValues() =>
        UserAttributes.GetAttribute(UserAttributes.USER_ID) is not { } user
            ? []
            : AllRules
                .Select(rule => rule.Namespace)
                .OfType<Namespace>()
                .DistinctBy(slice => slice.Id)
                .ToDictionary(slice => slice.Id, slice => Utilities.GetNamespaceValue($"{user}", slice));

    private static void AddMissing(JObject record, JToken shipped)
    {
        foreach (var member in shipped.OfType<JProperty>())
            record.TryAdd(member.Name, member.Value);
    }

    private static void Complete(JObject record, JToken builtIn)
    {
        foreach (var member in builtIn.OfType<JProperty>())
        {
            var own = record.GetValue(member.Name, StringComparison.OrdinalIgnoreCase);
            if (own is JObject part)
                Complete(part, member.Value);
            else if (
                own is null or { Type: JTokenType.Null }
                && member.Value.Type is JTokenType.Integer or JTokenType.Float or JTokenType.String
            )
                record[((JProperty?)own?.Parent)?.Name ?? member.Name] = member.Value;
        }
    }
}
