/*
 * Checks how a remote config value is chosen from JSON rules and how experiment assignments reach
 * subscribers. The tests of values and experiments start an engine through
 * StartConfigEngineForPlayer123, which sets the attribute id to 123, so results that depend on a
 * hash are fixed. Tests of rules hand their text to GetConfigValueFromRules, which replaces the
 * definition of my_feature, activates the definitions and then reads the value. Tests of
 * experiments subscribe before they assign the player, and compare the collected reports.
 */
using Newtonsoft.Json.Linq;

namespace Tests.EngineTests;

public sealed class RemoteConfigEngineTests : EngineTestBase
{
    /// <summary>
    /// Must equal the DefaultValue written in the definitions that the engine receives at its
    /// start. The definition with the rules has the default 99, so a result of 20 shows that the
    /// value came from the starting definitions.
    /// </summary>
    private const int DefaultConfigValue = 20;

    /// <summary>The id of this player is 123.</summary>
    [Theory]
    [InlineData("{Force: 7}", 7)]
    [InlineData("{Force: 7, Condition: {id: '9'}}, {Force: 8}", 8)]
    public void TheFirstRuleThatAppliesToThePlayerGivesTheValue(string rules, int expectedValue) =>
        Assert.Equal(expectedValue, GetConfigValueFromRules(rules));

    /// <summary>
    /// The rule has no condition and would apply to the player, yet the result is 20, not 0 or 99.
    /// </summary>
    [Fact]
    public void ARuleThatGivesZeroIsIgnored() => Assert.Equal(DefaultConfigValue, GetConfigValueFromRules("{Force: 0}"));

    /// <summary>The player's hash is 0.78. A rule covers hashes up to its coverage.</summary>
    [Theory]
    [InlineData("{Force: 7, Coverage: 0.5}", DefaultConfigValue)]
    [InlineData("{Force: 7, Coverage: 0.78}", 7)]
    [InlineData("{Variations: [5, 6], Coverage: 0.5}", DefaultConfigValue)]
    public void ARuleAppliesOnlyToThePlayersThatItCovers(string rule, int expectedValue) =>
        Assert.Equal(expectedValue, GetConfigValueFromRules(rule));

    /// <summary>
    /// If the id were hashed instead of the absent attribute, 0.78 would be below the coverage of
    /// 0.99 and give 7, and the second rule would give 6.
    /// </summary>
    [Theory]
    [InlineData("{Force: 7, Coverage: 0.99, HashAttribute: 'absent'}")]
    [InlineData("{Variations: [5, 6], HashAttribute: 'absent'}")]
    public void ARuleThatHashesAnAttributeDoesNotApplyToAPlayerWithoutThatAttribute(string rule) =>
        Assert.Equal(DefaultConfigValue, GetConfigValueFromRules(rule));

    /// <summary>The player's hash is 0.78. Without weights, the second variation begins at 0.5.</summary>
    [Theory]
    [InlineData("{Variations: [5, 6]}", 6)]
    [InlineData("{Variations: [5, 6], Weights: [0.8, 0.2]}", 5)]
    public void TheHashOfAPlayerChoosesTheVariation(string rule, int expectedValue) =>
        Assert.Equal(expectedValue, GetConfigValueFromRules(rule));

    /// <summary>
    /// A lone variation would have to contain the hash 0.78, so a result of 5 would mean that the
    /// rule was used.
    /// </summary>
    [Fact]
    public void ARuleWithASingleVariationIsIgnored() => Assert.Equal(DefaultConfigValue, GetConfigValueFromRules("{Variations: [5]}"));

    /// <summary>In the namespace ns1, the player's hash is 0.369. A range excludes its end.</summary>
    [Theory]
    [InlineData("['ns1', 0, 0.5]", 6)]
    [InlineData("['ns1', 0.369, 1]", 6)]
    [InlineData("['ns1', 0, 0.369]", DefaultConfigValue)]
    [InlineData("['ns1', 0, 0.3]", DefaultConfigValue)]
    [InlineData("['ns1', 0.5, 1]", DefaultConfigValue)]
    public void ARuleAppliesOnlyToPlayersWhoseHashedIdIsInTheRangeOfTheRule(string namespaceRange, int expectedValue) =>
        Assert.Equal(expectedValue, GetConfigValueFromRules($"{{Variations: [5, 6], Namespace: {namespaceRange}}}"));

    /// <summary>Developers can select a variation in the service's URL.</summary>
    [Theory]
    [InlineData(0, 5)]
    [InlineData(1, 6)]
    public void TheUrlOfTheServiceCanChooseAVariation(int variation, int expectedValue) =>
        Assert.Equal(expectedValue, GetConfigValueFromRules("{Variations: [5, 6]}", $"?my_feature={variation}"));

    /// <summary>
    /// With two variations, the valid indexes are 0 and 1, so 2 is the first index past the end and
    /// -1 the last one before the start.
    /// </summary>
    [Theory]
    [InlineData(2)]
    [InlineData(-1)]
    public void AnUnknownVariationInTheUrlOfTheServiceIsIgnored(int variation)
    {
        const int ValueByHashOfPlayer = 6;
        Assert.Equal(ValueByHashOfPlayer, GetConfigValueFromRules("{Variations: [5, 6]}", $"?my_feature={variation}"));
    }

    /// <summary>
    /// The rules are JSON objects separated by commas, without the brackets of the list, which are
    /// added here.
    /// </summary>
    private static int GetConfigValueFromRules(string rules, string urlQuery = "")
    {
        var engine = StartConfigEngineForPlayer123("{DefaultValue: 20}", urlQuery);
        engine.ConfigDefinitionsByKey["my_feature"] = CreateConfigDefinitionsByKey("my_feature", $"{{DefaultValue: 99, Rules: [{rules}]}}")[
            "my_feature"
        ];
        // The new definition must be in place before the activation, because the read below does
        // not ask for another evaluation.
        engine.ActivateConfigDefinitions(logsConfigValues: false);
        return engine.GetConfigValue<int>("my_feature", evaluateAgain: false, saveToDisk: false);
    }

    /// <summary>
    /// The hash of the player's id selects the variation 6. "ForcedVariationIndex: 0" selects the first variation, 5, instead.
    /// </summary>
    [Theory]
    [InlineData("", "6")]
    [InlineData("ForcedVariationIndex: 0", "5")]
    [InlineData("Condition: {id: '123'}", "6")]
    public void AnExperimentReportsThePlayersVariationOnce(string experimentFields, string expectedVariation) =>
        Assert.Equal([expectedVariation], RunExperimentTwiceAndGetReports(experimentFields));

    /// <summary>The player's id is 123, and the hash 0.78, or 0.369 in the namespace ns1.</summary>
    [Theory]
    [InlineData("Active: false")]
    [InlineData("Condition: {id: '9'}")]
    [InlineData("Coverage: 0.5")]
    [InlineData("Namespace: ['ns1', 0.5, 1]")]
    public void APlayerOutsideAnExperimentIsReportedOnce(string experimentFields) =>
        Assert.Equal(["not in experiment"], RunExperimentTwiceAndGetReports(experimentFields));

    /// <summary>
    /// The same experiment gives one report to an active subscriber, so an empty list is due to the
    /// ended subscription.
    /// </summary>
    [Fact]
    public void ExperimentsAreNotReportedToASubscriberThatHasUnsubscribed()
    {
        var engine = StartConfigEngineForPlayer123();
        List<string> reports = [];
        var endSubscription = engine.SubscribeToExperimentAssignments((_, _) => reports.Add("ended subscription"));
        endSubscription();
        engine.AssignUserToVariationAndNotify(CreateExperiment());
        Assert.Empty(reports);
    }

    [Fact]
    public void ChangingTheExperimentOptionsRemovesExistingSubscribers()
    {
        var engine = StartConfigEngineForPlayer123();
        List<string> reports = [];
        engine.SubscribeToExperimentAssignments((_, _) => reports.Add("subscription before the change"));
        engine.SetExperimentOptions(new());
        engine.AssignUserToVariationAndNotify(CreateExperiment());
        Assert.Empty(reports);
    }

    [Fact]
    public void TwoConfigEnginesHaveTheirOwnAttributesAndValues()
    {
        // Both engines exist before either is activated. If they shared their attributes, the
        // later country DE would replace TR, and the first engine would give 20 instead of 7.
        var (first, second) = (StartEngineForCountry("TR"), StartEngineForCountry("DE"));
        first.ActivateConfigDefinitions(logsConfigValues: false);
        second.ActivateConfigDefinitions(logsConfigValues: false);
        Assert.Equal((7, DefaultConfigValue), (GetValue(first), GetValue(second)));

        static RemoteConfigEngine StartEngineForCountry(string country)
        {
            var engine = StartConfigEngineForPlayer123("{DefaultValue: 20, Rules: [{Force: 7, Condition: {country: 'TR'}}]}");
            // The country must be set before the activation, since the condition of the rule is
            // checked against it.
            engine.UserAttributes.SetCountry(country);
            return engine;
        }

        static int GetValue(RemoteConfigEngine engine) => engine.GetConfigValue<int>("my_feature", evaluateAgain: false, saveToDisk: false);
    }

    /// <summary>A later version of the game may no longer know a cached feature.</summary>
    [Fact]
    public void TheCacheKeepsOnlyKnownFeaturesAndNeedsNoConfigEngine()
    {
        var cache = new ConfigDefinitionCache(["known", "cached earlier"]);
        // This feature is missing from the fetched JSON and gets into the cache only through the
        // merge below. The merge throws on duplicate keys, so the two sets must not overlap.
        var earlier = CreateConfigDefinitionsByKey("cached earlier", "{DefaultValue: 1}");
        Engine.RunUntilCompleted(
            cache.MergeAndSaveFetchedDefinitions("{known: {DefaultValue: 2}, unknown: {DefaultValue: 3}}", fetched =>
                earlier.Concat(fetched).ToDictionary()
            )
        );
        KeyValueStore.SetString(ConfigDefinitionCache.CacheFileFlagStoreKey, "1");
        Assert.Equal(["known", "cached earlier"], Engine.RunUntilCompleted(cache.LoadConfigDefinitions())!.Keys);
    }

    /// <summary>
    /// Assigns the same experiment twice, so a report for each assignment would give two entries
    /// where the tests expect one.
    /// </summary>
    private static List<string> RunExperimentTwiceAndGetReports(string experimentFields)
    {
        var engine = StartConfigEngineForPlayer123();
        List<string> reports = [];
        engine.SubscribeToExperimentAssignments(
            (_, result) => reports.Add(result.IsInExperiment ? $"{result.Value}" : "not in experiment")
        );
        var experiment = CreateExperiment(experimentFields);
        engine.AssignUserToVariationAndNotify(experiment);
        engine.AssignUserToVariationAndNotify(experiment);
        return reports;
    }

    /// <summary>
    /// Without extra fields, the text ends with a comma before the closing brace. The names have no
    /// quotes either, so this needs a JSON reader as tolerant as Json.NET.
    /// </summary>
    private static Experiment CreateExperiment(string experimentFields = "") =>
        JsonUtils.Deserialize<Experiment>($"{{Key: 'my_feature', Variations: [5, 6], {experimentFields}}}")!;

    private static RemoteConfigEngine StartConfigEngineForPlayer123(string definitionJson = "{}", string urlQuery = "")
    {
        // The domain "invalid" is reserved and never resolves, so the tests can only use local
        // definitions. The query is appended to the key, which is how a variation gets into the
        // URL.
        var engine = RemoteConfigEngine.InitializeEngine(
            "https://none.invalid",
            "key" + urlQuery,
            "user",
            new() { DefaultConfigDefinitions = CreateConfigDefinitionsByKey("my_feature", definitionJson) },
            ignoresServerTimestamp: true,
            1
        );
        engine.UserAttributes.SetAttribute("id", "123");
        return engine;
    }

    private static Dictionary<string, RemoteConfigDefinition> CreateConfigDefinitionsByKey(string key, string definitionJson) =>
        new() { [key] = JObject.Parse(definitionJson).ToObject<RemoteConfigDefinition>()! };
}
