using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

public sealed class ConfigRuleTests : IDisposable
{
    private readonly RemoteConfigTestEnvironment _config = new();

    public void Dispose() => _config.Dispose();

    /// <summary>
    /// The hash of a player's id decides which rules and variations the player gets. For the id 123 it is 0.78 for this feature and 0.369
    /// for the namespace ns1. The feature's default value is 20.
    /// </summary>
    [Theory]
    [InlineData("{Force: 7}", 7)]
    [InlineData("{Force: 0}", 20)]
    [InlineData("{Force: 7, Coverage: 0.5}", 20)]
    [InlineData("{Force: 7, Coverage: 0.78}", 7)]
    [InlineData("{Force: 7, Coverage: 0.99, HashAttribute: 'absent'}", 20)]
    [InlineData("{Force: 7, Condition: {id: '9'}}, {Force: 8}", 8)]
    [InlineData("{Variations: [5]}", 20)]
    [InlineData("{Variations: [5, 6]}", 6)]
    [InlineData("{Variations: [5, 6], Weights: [0.8, 0.2]}", 5)]
    [InlineData("{Variations: [5, 6], Coverage: 0.5}", 20)]
    [InlineData("{Variations: [5, 6], HashAttribute: 'absent'}", 20)]
    [InlineData("{Variations: [5, 6], Namespace: ['ns1', 0, 0.5]}", 6)]
    [InlineData("{Variations: [5, 6], Namespace: ['ns1', 0.5, 1]}", 20)]
    [InlineData("{Variations: [5, 6], Namespace: ['ns1', 0, 0.3]}", 20)]
    [InlineData("{Variations: [5, 6], Namespace: ['ns1', 0.369, 1]}", 6)]
    [InlineData("{Variations: [5, 6], Namespace: ['ns1', 0, 0.369]}", 20)]
    public void TheFirstRuleThatAppliesToThePlayerGivesTheValue(string rules, int value) => Assert.Equal(value, GetFeatureValue(rules));

    /// <summary>
    /// Developers can try out a variation by adding its number to the service's URL. There are only two variations, so other numbers change
    /// nothing.
    /// </summary>
    [Theory]
    [InlineData(0, 5)]
    [InlineData(1, 6)]
    [InlineData(2, 6)]
    [InlineData(-1, 6)]
    public void TheUrlOfTheServiceCanChooseAVariation(int variation, int value) =>
        Assert.Equal(value, GetFeatureValue("{Variations: [5, 6]}", $"?my_feature={variation}"));

    private static int GetFeatureValue(string rules, string query = "")
    {
        var engine = ConfigEngine.Init(
            "https://none.invalid",
            "key" + query,
            "user",
            new() { DefaultFeatures = CreateFeatureTable("my_feature", "{DefaultValue: 20}") },
            ignoresServerTimestamp: true,
            1
        );
        engine.Features["my_feature"] = CreateFeatureTable("my_feature", $"{{DefaultValue: 99, Rules: [{rules}]}}")["my_feature"];
        UserAttributes.SetAttribute("id", "123");
        engine.ActivateFeatures(printFeatures: false);
        return ConfigEngine.GetFeatureValue<int>("my_feature", evaluateAgain: false, saveToDisk: false);
    }

    [Theory]
    [InlineData("", "6")]
    [InlineData("Force: 0", "5")]
    [InlineData("Active: false", "none")]
    [InlineData("Condition: {id: '123'}", "6")]
    [InlineData("Condition: {id: '9'}", "none")]
    [InlineData("Coverage: 0.5", "none")]
    [InlineData("Namespace: ['ns1', 0.5, 1]", "none")]
    public void AnExperimentReportsItsVariationOnceAndOnlyToCurrentSubscribers(string terms, string value)
    {
        var engine = ConfigEngine.Init(
            "https://none.invalid",
            "key",
            "user",
            new() { DefaultFeatures = CreateFeatureTable("other", "{}") },
            ignoresServerTimestamp: true,
            1
        );
        UserAttributes.SetAttribute("id", "123");
        List<string> reports = [];
        var end = engine.SubscribeToAssignments((_, result) => reports.Add(result.IsInExperiment ? $"{result.Value}" : "none"));
        var experiment = JsonUtils.Deserialize<Experiment>($"{{Key: 'my_feature', Variations: [5, 6], {terms}}}")!;
        engine.RunExperimentAndNotify(experiment);
        engine.RunExperimentAndNotify(experiment);
        Assert.Equal([value], reports);
        end();
        experiment.Key = "another";
        engine.RunExperimentAndNotify(experiment);
        engine.SubscribeToAssignments((_, _) => reports.Add("after the settings changed"));
        engine.SetOptions(new());
        engine.RunExperimentAndNotify(experiment);
        Assert.Single(reports);
    }

    /// <summary>The event takes place twice in a week. The event run that has not ended yet counts.</summary>
    [Theory]
    [InlineData(1, 10)]
    [InlineData(4, 20)]
    public void TheCalendarSetsAttributesForTheNextEventThatRulesCanUse(int day, int attribute)
    {
        ConfigEngine.Init("https://none.invalid", "key", "user", new(), ignoresServerTimestamp: true, 1);
        var calendar = new FeatureCalendarConfig
        {
            WeeklyRotation = new() { CycleWeeks = 1, Weeks = [new() { Parts = [Part(0, 10), Part(3, 20)] }] },
        };
        MasterFeatureHandler.SetCalendarAttributes(
            calendar,
            FeatureCalendarResolver.StartOfWeekCountMs + day * FeatureCalendarResolver.MsPerDay
        );
        Assert.Equal(attribute, (int?)UserAttributes.GetAttribute("next_race"));

        static WeekPart Part(int startDay, int attribute) =>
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

    [Fact]
    public void TheInstallCountryStaysWhenTheCountryChanges()
    {
        ConfigEngine.Init("https://none.invalid", "key", "user", new(), ignoresServerTimestamp: true, 1);
        foreach (var country in new[] { null, "TR", "DE", "" })
            UserAttributes.SetCountry(country);
        Assert.Equal("TR", $"{UserAttributes.GetAttribute(UserAttributes.INSTALL_COUNTRY)}");
        Assert.Equal("DE", $"{UserAttributes.GetAttribute(UserAttributes.COUNTRY)}");
    }

    [Fact]
    public void EnteringAnotherVariationOfAnExperimentCountsOnceAsAnUpdate()
    {
        ConfigEngine.Init("https://none.invalid", "key", "user", new(), ignoresServerTimestamp: true, 1);
        UserAttributes.SaveExperimentEntry("older", 2, value: null);
        Assert.Equal(
            [
                ConfigUtils.ExperimentEntryStatus.NEW_ENTER,
                ConfigUtils.ExperimentEntryStatus.ALREADY_ENTERED,
                ConfigUtils.ExperimentEntryStatus.UPDATE,
                ConfigUtils.ExperimentEntryStatus.ALREADY_ENTERED,
            ],
            new[] { 1, 1, 2, 2 }.Select(variation => UserAttributes.SaveExperimentEntry("colours", variation, value: null).EntryStatus)
        );
        Assert.Equal(
            ["older_2", "colours_2"],
            UserAttributes.GetAttribute(UserAttributes.TEST_ENTERED_VALUES)!.Select(value => $"{value}")
        );
    }

    [Fact]
    public void APlayerStaysInOneVariationAndIsReportedOnce()
    {
        _config.PublishRules(
            RemoteFeatures.EnergyPerRewardedAd.Key,
            $$"""
            { "Key": "energy", "HashAttribute": "user_id", "Variations": [31, 32, 33, 34],
              "Condition": { "country": "DE", "level": { "$gte": 3 }, "app_version": { "$gte": 400 },
                "platform": "{{Device.Platform.ToLowerInvariant()}}", "user_id": "{{Device.Id}}" } }
            """
        );
        var seen = new HashSet<int>();
        for (var run = 0; run < 3; run++)
        {
            _config.RestartAndGetSeconds(beforeActivation: () => UserAttributes.SetAttributes(new() { ["country"] = "DE", ["level"] = 3 }));
            for (var i = 0; i < 1000; i++)
                seen.Add(ConfigClient.GetFeatureValue<int>(RemoteFeatures.EnergyPerRewardedAd.Key, evaluateAgain: true));
        }
        Assert.InRange(Assert.Single(seen), 31, 34);
        Assert.Single(_config.Engine.LogMessages, message => message.Contains("ABTest enter"));
    }

    [Fact]
    public void ARuleCanDependOnAnExperimentOfALaterFeature()
    {
        _config.PublishRules(
            RemoteFeatures.EnergyPerRewardedAd.Key,
            """
            { "Force": 1, "Condition": { "custom_order": { "$ne": 5 }, "tests_entered_names": { "$all": ["shop"] } } }
            """
        );
        _config.PublishRules(RemoteFeatures.ShopVersion.Key, """{ "Key": "shop", "HashAttribute": "user_id", "Variations": [2, 3] }""");
        _config.RestartAndGetSeconds();
        Assert.Equal(1, RemoteFeatures.EnergyPerRewardedAd.Value);
    }

    [Theory]
    [InlineData("air_race_config", "energy_multiplier")]
    [InlineData("season_pass_config", "shop_config")]
    [InlineData("hot_sales_config", "card_collection")]
    public void ARuleCanDependOnAnExperimentOfAnEarlierFeature(string earlierFeature, string dependentFeature)
    {
        _config.PublishRules("qr_" + earlierFeature, """{ "Key": "early", "HashAttribute": "user_id", "Variations": [{}, {}] }""");
        _config.PublishRules(
            "qr_" + dependentFeature,
            """{ "Force": { "Found": true }, "Condition": { "tests_entered_names": { "$all": ["early"] } } }"""
        );
        _config.RestartAndGetSeconds();
        Assert.Equal(
            """{"Found":true}""",
            ConfigEngine.ActivatedFeatures["qr_" + dependentFeature].DefaultValue!.ToString(Formatting.None)
        );
    }

    [Fact]
    public void OnlyDevicesInTheListOfTestersAreTesters()
    {
        _config.PublishValue(RemoteFeatures.Testers.Key, new { Testers = new[] { new { TesterID = "ad-1" } } });
        _config.RestartAndGetSeconds();
        ConfigClient.SetAdvertisingId("ad-1");
        Assert.True(ConfigClient.IsTester());
        ConfigClient.SetAdvertisingId("AD-1");
        Assert.False(ConfigClient.IsTester());
    }

    [Fact]
    public void EnteredNamespacesAndRunningExperimentsAreReportedOnce()
    {
        _config.PublishRules(
            RemoteFeatures.ShopVersion.Key,
            """
            { "Key": "shop", "HashAttribute": "user_id", "Variations": [2, 3], "Namespace": ["store", 0, 1] }
            """
        );
        _config.RestartAndGetSeconds(beforeActivation: () => UserAttributes.SaveExperimentEntry("ended", 1, value: null));
        var (places, tests) = (
            new RecordedEvents<ReportEvents.ConfigNamespaceEntered>(),
            new RecordedEvents<ReportEvents.PredefinedAttributesChanged>()
        );
        for (var i = 0; i < 2; i++)
            ConfigClient.ExperimentNamespaceReporter!.ReportChangedPositions();
        ConfigClient.ReportEnteredExperiments();

        Assert.Equal("store", Assert.Single(places).Item.NamespaceName);
        Assert.Equal(["shop", "install_version"], Assert.Single(tests).EventParams.Select(parameter => parameter.Key));

        UserAttributes.SetAttribute(UserAttributes.USER_ID, "another");
        ConfigClient.ExperimentNamespaceReporter!.ReportChangedPositions();
        Assert.Equal(2, places.Count);

        // Without any experiment in the config, old ones are reported as well. The built-in config has none, so they may still be running.
        _config.PublishRules(RemoteFeatures.ShopVersion.Key, """{ "Force": 2 }""");
        _config.RestartAndGetSeconds();
        ConfigClient.ReportEnteredExperiments();
        Assert.Equal(["ended", "shop", "install_version"], tests.Last().EventParams.Select(parameter => parameter.Key));
    }

    private static Dictionary<string, Feature> CreateFeatureTable(string key, string feature) =>
        new() { [key] = JObject.Parse(feature).ToObject<Feature>()! };
}
