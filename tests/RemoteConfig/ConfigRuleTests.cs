using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

public sealed class ConfigRuleTests : IDisposable
{
    private readonly RemoteConfigTestEnvironment _environment = new();

    public void Dispose() => _environment.Dispose();

    private void RestartAndLoadConfig(Action? beforeConfigActivation = null) =>
        _environment.RestartAndMeasureConfigLoadSeconds(beforeConfigActivation: beforeConfigActivation);

    private const int DefaultConfigValue = 20;

    /// <summary>The id of this player is 123.</summary>
    [Theory]
    [InlineData("{Force: 7}", 7)]
    [InlineData("{Force: 7, Condition: {id: '9'}}, {Force: 8}", 8)]
    public void TheFirstRuleThatAppliesToThePlayerGivesTheValue(string rules, int expectedValue) =>
        Assert.Equal(expectedValue, GetConfigValueFromRules(rules));

    [Fact]
    public void ARuleThatGivesZeroIsIgnored() => Assert.Equal(DefaultConfigValue, GetConfigValueFromRules("{Force: 0}"));

    /// <summary>The player's hash is 0.78. A rule covers hashes up to its coverage.</summary>
    [Theory]
    [InlineData("{Force: 7, Coverage: 0.5}", DefaultConfigValue)]
    [InlineData("{Force: 7, Coverage: 0.78}", 7)]
    [InlineData("{Variations: [5, 6], Coverage: 0.5}", DefaultConfigValue)]
    public void ARuleAppliesOnlyToThePlayersThatItCovers(string rule, int expectedValue) =>
        Assert.Equal(expectedValue, GetConfigValueFromRules(rule));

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

    [Theory]
    [InlineData(2)]
    [InlineData(-1)]
    public void AnUnknownVariationInTheUrlOfTheServiceIsIgnored(int variation)
    {
        const int ValueByHashOfPlayer = 6;
        Assert.Equal(ValueByHashOfPlayer, GetConfigValueFromRules("{Variations: [5, 6]}", $"?my_feature={variation}"));
    }

    private static int GetConfigValueFromRules(string rules, string urlQuery = "")
    {
        var engine = RemoteConfigEngine.InitializeEngine(
            "https://none.invalid",
            "key" + urlQuery,
            "user",
            new() { DefaultConfigDefinitions = CreateConfigDefinitionsByKey("my_feature", "{DefaultValue: 20}") },
            ignoresServerTimestamp: true,
            1
        );
        engine.ConfigDefinitionsByKey["my_feature"] = CreateConfigDefinitionsByKey("my_feature", $"{{DefaultValue: 99, Rules: [{rules}]}}")[
            "my_feature"
        ];
        UserAttributes.SetAttribute("id", "123");
        engine.ActivateConfigDefinitions(logsConfigValues: false);
        return RemoteConfigEngine.GetConfigValue<int>("my_feature", evaluateAgain: false, saveToDisk: false);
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

    private static Experiment CreateExperiment(string experimentFields = "") =>
        JsonUtils.Deserialize<Experiment>($"{{Key: 'my_feature', Variations: [5, 6], {experimentFields}}}")!;

    private static RemoteConfigEngine StartConfigEngineForPlayer123()
    {
        var engine = RemoteConfigEngine.InitializeEngine(
            "https://none.invalid",
            "key",
            "user",
            new() { DefaultConfigDefinitions = CreateConfigDefinitionsByKey("other", "{}") },
            ignoresServerTimestamp: true,
            1
        );
        UserAttributes.SetAttribute("id", "123");
        return engine;
    }

    /// <summary>The event takes place on days 0 to 2 and again on days 3 to 5.</summary>
    [Theory]
    [InlineData(1, ValueOfRaceAttributeDuringFirstRace)]
    [InlineData(4, ValueOfRaceAttributeDuringSecondRace)]
    public void RulesCanUseTheAttributeOfTheCurrentEventRun(int day, int expectedAttribute)
    {
        RemoteConfigEngine.InitializeEngine("https://none.invalid", "key", "user", new(), ignoresServerTimestamp: true, 1);
        var calendar = new FeatureCalendarConfig
        {
            WeeklyRotation = new()
            {
                CycleWeeks = 1,
                Weeks =
                [
                    new()
                    {
                        Parts =
                        [
                            CreateRace(startDay: 0, ValueOfRaceAttributeDuringFirstRace),
                            CreateRace(startDay: 3, ValueOfRaceAttributeDuringSecondRace),
                        ],
                    },
                ],
            },
        };
        FeatureManager.SetUserAttributesFromEventSchedule(calendar, FeatureCalendar.StartOfWeekZeroMs + day * DateUtils.MsPerDay);
        Assert.Equal(expectedAttribute, (int?)UserAttributes.GetAttribute("next_race"));

        static EventWeekPartConfig CreateRace(int startDay, int attribute) =>
            new()
            {
                StartDay = startDay,
                DurationDays = 3,
                Events =
                [
                    new()
                    {
                        EventID = 3,
                        AttributeKey = "next_race",
                        AttributeValue = attribute,
                    },
                ],
            };
    }

    private const int ValueOfRaceAttributeDuringFirstRace = 10,
        ValueOfRaceAttributeDuringSecondRace = 20;

    [Fact]
    public void TheInstallCountryStaysWhenTheCountryChanges()
    {
        RemoteConfigEngine.InitializeEngine("https://none.invalid", "key", "user", new(), ignoresServerTimestamp: true, 1);
        // An unknown country is ignored.
        UserAttributes.SetCountry(null);
        UserAttributes.SetCountry("TR");
        UserAttributes.SetCountry("DE");
        UserAttributes.SetCountry("");
        Assert.Equal("TR", $"{UserAttributes.GetAttribute(UserAttributes.INSTALL_COUNTRY)}");
        Assert.Equal("DE", $"{UserAttributes.GetAttribute(UserAttributes.COUNTRY)}");
    }

    [Fact]
    public void EnteringAnotherVariationOfAnExperimentCountsAsAnUpdateOnce()
    {
        RemoteConfigEngine.InitializeEngine("https://none.invalid", "key", "user", new(), ignoresServerTimestamp: true, 1);
        // Another experiment must not affect the results below.
        EnterVariation("shapes", 2);
        Assert.Equal(ExperimentEnrollmentStatus.NEW_ENTER, EnterVariation("colors", 1));
        Assert.Equal(ExperimentEnrollmentStatus.ALREADY_ENTERED, EnterVariation("colors", 1));
        Assert.Equal(ExperimentEnrollmentStatus.UPDATE, EnterVariation("colors", 2));
        Assert.Equal(ExperimentEnrollmentStatus.ALREADY_ENTERED, EnterVariation("colors", 2));
    }

    [Fact]
    public void OnlyTheLastVariationOfEachExperimentIsSaved()
    {
        RemoteConfigEngine.InitializeEngine("https://none.invalid", "key", "user", new(), ignoresServerTimestamp: true, 1);
        EnterVariation("shapes", 2);
        EnterVariation("colors", 1);
        EnterVariation("colors", 2);
        Assert.Equal(
            ["shapes_2", "colors_2"],
            UserAttributes.GetAttribute(UserAttributes.ENTERED_EXPERIMENT_VARIATIONS)!.Select(value => $"{value}")
        );
    }

    private static ExperimentEnrollmentStatus EnterVariation(string experiment, int variation) =>
        UserAttributes.SaveExperimentEnrollment(experiment, variation, value: null).Status;

    [Fact]
    public void APlayerStaysInTheSameVariationOfAnExperimentAndIsReportedOnce()
    {
        const string ReportOfEnteredExperiment = "ABTest enter";
        int[] variations = [31, 32, 33, 34];
        PublishExperimentWhoseConditionThisPlayerMeets();
        var seenVariations = new HashSet<int>();
        for (var restart = 0; restart < 3; restart++)
        {
            RestartAndLoadConfig(beforeConfigActivation: () => UserAttributes.SetAttributes(new() { ["country"] = "DE", ["level"] = 3 }));
            for (var i = 0; i < 1000; i++)
                seenVariations.Add(RemoteFeatures.EnergyPerRewardedAd.FindActiveValue(evaluateAgain: true));
        }
        Assert.Contains(Assert.Single(seenVariations), variations);
        Assert.Single(_environment.Engine.LogMessages, message => message.Contains(ReportOfEnteredExperiment));

        void PublishExperimentWhoseConditionThisPlayerMeets() =>
            _environment.PublishConfigRules(
                RemoteFeatures.EnergyPerRewardedAd.Key,
                $$"""
                { "Key": "energy", "HashAttribute": "user_id", "Variations": [{{string.Join(", ", variations)}}],
                  "Condition": { "country": "DE", "level": { "$gte": 3 }, "app_version": { "$gte": 400 },
                    "platform": "{{Device.PlatformForConfigRules.ToLowerInvariant()}}", "user_id": "{{Device.Id}}" } }
                """
            );
    }

    [Fact]
    public void EvaluatingARuleWithoutUsingItsValueDoesNotLetThePlayerEnterTheExperiment()
    {
        const string ReportOfEnteredExperiment = "ABTest enter";
        _environment.PublishConfigRules(
            RemoteFeatures.ShopVersion.Key,
            """{ "Key": "shop", "HashAttribute": "user_id", "Variations": [2, 3] }"""
        );
        RestartAndLoadConfig(beforeConfigActivation: () =>
        {
            RemoteConfigEngine.GetInstance()!.EvaluateConfigDefinition(RemoteFeatures.ShopVersion.Key);
            Assert.Empty(UserAttributes.GetAttribute(UserAttributes.ENTERED_EXPERIMENT_NAMES)!);
            Assert.DoesNotContain(_environment.Engine.LogMessages, message => message.Contains(ReportOfEnteredExperiment));
        });
        Assert.Equal("shop", $"{Assert.Single(UserAttributes.GetAttribute(UserAttributes.ENTERED_EXPERIMENT_NAMES)!)}");
    }

    /// <summary>
    /// Usually the energy config is activated before the shop config. The condition "custom_order", which every player meets, moves the
    /// energy config to the end.
    /// </summary>
    [Fact]
    public void ARuleCanDependOnAnExperimentOfAFeatureThatIsActivatedLater()
    {
        _environment.PublishConfigRules(
            RemoteFeatures.EnergyPerRewardedAd.Key,
            """
            { "Force": 1, "Condition": { "custom_order": { "$ne": 5 }, "tests_entered_names": { "$all": ["shop"] } } }
            """
        );
        _environment.PublishConfigRules(
            RemoteFeatures.ShopVersion.Key,
            """{ "Key": "shop", "HashAttribute": "user_id", "Variations": [2, 3] }"""
        );
        RestartAndLoadConfig();
        Assert.Equal(1, RemoteFeatures.EnergyPerRewardedAd.Value);
    }

    /// <summary>
    /// The rule of the dependent feature applies only to players in the experiment of the earlier feature. Features are activated in the
    /// order of <see cref="AllRemoteFeatures.List"/>.
    /// </summary>
    [Theory]
    [InlineData("air_race_config", "energy_multiplier")]
    [InlineData("season_pass_config", "shop_config")]
    [InlineData("hot_sales_config", "card_collection")]
    public void ARuleCanDependOnAnExperimentOfAFeatureThatIsActivatedEarlier(string earlierFeature, string dependentFeature)
    {
        _environment.PublishConfigRules(
            "qr_" + earlierFeature,
            """{ "Key": "early", "HashAttribute": "user_id", "Variations": [{}, {}] }"""
        );
        _environment.PublishConfigRules(
            "qr_" + dependentFeature,
            """{ "Force": { "Found": true }, "Condition": { "tests_entered_names": { "$all": ["early"] } } }"""
        );
        RestartAndLoadConfig();
        var activeValue = RemoteConfigEngine.ActivatedConfigDefinitions["qr_" + dependentFeature].DefaultValue!;
        Assert.Equal("""{"Found":true}""", activeValue.ToString(Formatting.None));
    }

    [Fact]
    public void OnlyDevicesInTheListOfTestersAreTesters()
    {
        _environment.PublishConfigValue(RemoteFeatures.Testers.Key, new { Testers = new[] { new { TesterID = "ad-1" } } });
        RestartAndLoadConfig();
        ConfigClient.SetAdvertisingId("ad-1");
        Assert.True(Installation.IsTester());
        // The comparison of advertising IDs is case-sensitive.
        ConfigClient.SetAdvertisingId("AD-1");
        Assert.False(Installation.IsTester());
    }

    [Fact]
    public void EachPlayerInAnExperimentNamespaceIsReportedOnce()
    {
        PublishShopExperimentInNamespace("store");
        RestartAndLoadConfig();
        var namespaceReports = new RecordedBusEvents<AnalyticsEvents.PlayerAssignedToExperimentNamespace>();
        ConfigClient.ExperimentAssignmentHashReporter!.ReportChangedAssignmentHashes();
        // Nothing has changed since the first call.
        ConfigClient.ExperimentAssignmentHashReporter!.ReportChangedAssignmentHashes();
        Assert.Equal("store", Assert.Single(namespaceReports).PlayerPositionInNamespace.NamespaceName);

        UserAttributes.SetAttribute(UserAttributes.USER_ID, "another");
        ConfigClient.ExperimentAssignmentHashReporter!.ReportChangedAssignmentHashes();
        Assert.Equal(2, namespaceReports.Count);
    }

    [Fact]
    public void AnEnteredExperimentIsNotReportedAfterItHasEnded()
    {
        EnterShopExperimentAndEndedExperiment();
        var reports = new RecordedBusEvents<AnalyticsEvents.EnteredExperimentsReported>();
        ConfigClient.ReportEnteredExperiments();
        // The report always contains the version that the player installed first.
        Assert.Equal(["shop", "install_version"], Assert.Single(reports).ExperimentValues.Select(parameter => parameter.ValueName));
    }

    /// <summary>Without experiments in the config, the game cannot know which of the entered ones have ended.</summary>
    [Fact]
    public void AllEnteredExperimentsAreReportedIfTheConfigHasNoExperiments()
    {
        EnterShopExperimentAndEndedExperiment();
        // This rule replaces the only experiment in the config.
        _environment.PublishConfigRules(RemoteFeatures.ShopVersion.Key, """{ "Force": 2 }""");
        RestartAndLoadConfig();
        var reports = new RecordedBusEvents<AnalyticsEvents.EnteredExperimentsReported>();
        ConfigClient.ReportEnteredExperiments();
        Assert.Equal(["ended", "shop", "install_version"], reports.Last().ExperimentValues.Select(parameter => parameter.ValueName));
    }

    /// <summary>Afterwards, the config contains only the experiment "shop".</summary>
    private void EnterShopExperimentAndEndedExperiment()
    {
        PublishShopExperimentInNamespace("store");
        RestartAndLoadConfig(beforeConfigActivation: () => UserAttributes.SaveExperimentEnrollment("ended", 1, value: null));
    }

    private void PublishShopExperimentInNamespace(string namespaceName) =>
        _environment.PublishConfigRules(
            RemoteFeatures.ShopVersion.Key,
            $$"""
            { "Key": "shop", "HashAttribute": "user_id", "Variations": [2, 3], "Namespace": ["{{namespaceName}}", 0, 1] }
            """
        );

    private static Dictionary<string, RemoteConfigDefinition> CreateConfigDefinitionsByKey(string key, string definitionJson) =>
        new() { [key] = JObject.Parse(definitionJson).ToObject<RemoteConfigDefinition>()! };
}
