/*
 * Checks how published config rules reach a player: through event attributes, experiment
 * conditions, the dependencies between features, and the reports about experiments. Most tests
 * publish rules or values through the shared test environment, restart so that the config is
 * loaded and activated, and then examine active values, user attributes, log messages or recorded
 * bus events. Publishing has to come before the restart that should pick it up. State that a rule
 * needs during activation is set in the callback that runs just before it. The first test bypasses
 * this path and derives an attribute directly from a calendar.
 */
using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

public sealed class ConfigRuleTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so each case, including each
    /// InlineData row, gets its own environment and disposes it afterwards.
    /// </summary>
    private readonly RemoteConfigTestEnvironment _environment = new();

    public void Dispose() => _environment.Dispose();

    /// <summary>
    /// The callback is the place for attributes that conditions read, because rules are evaluated
    /// during activation. Setting them after this method returns would be too late for that load.
    /// </summary>
    private void RestartAndLoadConfig(Action? beforeConfigActivation = null) =>
        _environment.RestartAndMeasureConfigLoadSeconds(beforeConfigActivation: beforeConfigActivation);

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
                        // Days count from 0 and each part lasts 3 days, so the first race covers
                        // days 0, 1 and 2, the second days 3, 4 and 5, and day 6 has none.
                        Parts =
                        [
                            CreateRace(startDay: 0, ValueOfRaceAttributeDuringFirstRace),
                            CreateRace(startDay: 3, ValueOfRaceAttributeDuringSecondRace),
                        ],
                    },
                ],
            },
        };
        // Day 1 lies inside the first race and should give 10; day 4 lies inside the second and
        // should give 20.
        FeatureManager.SetUserAttributesFromEventSchedule(calendar, FeatureCalendar.StartOfWeekZeroMs + day * DateUtils.MsPerDay);
        // With the nullable cast, a missing attribute becomes null and fails the comparison
        // instead of throwing.
        Assert.Equal(expectedAttribute, (int?)UserAttributes.Current.GetAttribute("next_race"));

        static EventWeekPartConfig CreateRace(int startDay, int attribute) =>
            new()
            {
                StartDay = startDay,
                DurationDays = 3,
                Events =
                [
                    new()
                    {
                        // Both races share the ID and the attribute key, so only the attribute
                        // value reveals which run was chosen.
                        EventID = 3,
                        AttributeKey = "next_race",
                        AttributeValue = attribute,
                    },
                ],
            };
    }

    /// <summary>
    /// The two values must differ, or the test could not tell the runs apart. They must be
    /// constants because InlineData uses them.
    /// </summary>
    private const int ValueOfRaceAttributeDuringFirstRace = 10,
        ValueOfRaceAttributeDuringSecondRace = 20;

    [Fact]
    public void APlayerStaysInTheSameVariationOfAnExperimentAndIsReportedOnce()
    {
        const string ReportOfEnteredExperiment = "ABTest enter";
        int[] variations = [31, 32, 33, 34];
        PublishExperimentWhoseConditionThisPlayerMeets();
        var seenVariations = new HashSet<int>();
        for (var restart = 0; restart < 3; restart++)
        {
            // The condition of the experiment needs both attributes. Level 3 is the lowest that
            // satisfies "$gte": 3.
            RestartAndLoadConfig(beforeConfigActivation: () =>
                UserAttributes.Current.SetAttributes(new() { ["country"] = "DE", ["level"] = 3 })
            );
            // Three restarts with 1000 evaluations each give 3000 results. If the variation were
            // drawn anew each time, the set would almost surely hold more than one.
            for (var i = 0; i < 1000; i++)
                seenVariations.Add(RemoteFeatures.EnergyPerRewardedAd.FindActiveValue(evaluateAgain: true));
        }
        // The inner assertion returns the only value seen; the outer one rules out that it is
        // merely a value from outside the experiment.
        Assert.Contains(Assert.Single(seenVariations), variations);
        Assert.Single(_environment.Engine.LogMessages, message => message.Contains(ReportOfEnteredExperiment));

        // In this raw string, double braces insert C# values and single braces belong to the JSON.
        // The inserted platform and device ID tie the condition to the device running the test.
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
            // This evaluates the rule before activation, so the assertions below see the state in
            // which the rule has a result but nothing has used it.
            RemoteConfigEngine.GetInstance()!.EvaluateConfigDefinition(RemoteFeatures.ShopVersion.Key);
            Assert.Empty(UserAttributes.Current.GetAttribute(UserAttributes.ENTERED_EXPERIMENT_NAMES)!);
            Assert.DoesNotContain(_environment.Engine.LogMessages, message => message.Contains(ReportOfEnteredExperiment));
        });
        // Once loading has finished, the same rule has entered the player, which proves that the
        // empty list above was not due to a rule that never applies.
        Assert.Equal("shop", $"{Assert.Single(UserAttributes.Current.GetAttribute(UserAttributes.ENTERED_EXPERIMENT_NAMES)!)}");
    }

    /// <summary>
    /// Usually the energy config is activated before the shop config. The condition "custom_order", which every player meets, moves the
    /// energy config to the end.
    /// </summary>
    [Fact]
    public void ARuleCanDependOnAnExperimentOfAFeatureThatIsActivatedLater()
    {
        // The forced value needs "shop" among the entered names, so the rule can only match if the
        // shop config is activated first.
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
        // Both variations are empty objects, so the assigned one does not matter; only entering
        // "early" does.
        _environment.PublishConfigRules(
            "qr_" + earlierFeature,
            """{ "Key": "early", "HashAttribute": "user_id", "Variations": [{}, {}] }"""
        );
        _environment.PublishConfigRules(
            "qr_" + dependentFeature,
            """{ "Force": { "Found": true }, "Condition": { "tests_entered_names": { "$all": ["early"] } } }"""
        );
        RestartAndLoadConfig();
        // The lookup by key works for whichever feature the row names, without its typed config.
        var activeValue = RemoteConfigEngine.GetInstance()!.ActivatedValues["qr_" + dependentFeature].Value!;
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
        // The recorder is created after loading, so it counts only events caused by the calls
        // below.
        var namespaceReports = new RecordedBusEvents<AnalyticsEvents.PlayerAssignedToExperimentNamespace>();
        ConfigClient.ExperimentAssignmentHashReporter!.ReportChangedAssignmentHashes();
        // Nothing has changed since the first call.
        ConfigClient.ExperimentAssignmentHashReporter!.ReportChangedAssignmentHashes();
        Assert.Equal("store", Assert.Single(namespaceReports).PlayerPositionInNamespace.NamespaceName);

        // The experiment hashes "user_id", so a new ID changes the assignment hash and the next
        // call reports again, without a restart.
        UserAttributes.Current.SetAttribute(UserAttributes.USER_ID, "another");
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
        // Enrollments outlast this restart, which is why "shop" is still expected below although
        // its experiment is gone.
        RestartAndLoadConfig();
        var reports = new RecordedBusEvents<AnalyticsEvents.EnteredExperimentsReported>();
        ConfigClient.ReportEnteredExperiments();
        Assert.Equal(["ended", "shop", "install_version"], reports.Last().ExperimentValues.Select(parameter => parameter.ValueName));
    }

    /// <summary>Afterwards, the config contains only the experiment "shop".</summary>
    private void EnterShopExperimentAndEndedExperiment()
    {
        PublishShopExperimentInNamespace("store");
        // "ended" is saved before activation enters the player into "shop", which gives the order
        // that the reports are compared with.
        RestartAndLoadConfig(beforeConfigActivation: () => UserAttributes.Current.SaveExperimentEnrollment("ended", 1, value: null));
    }

    /// <summary>
    /// The range from 0 to 1 spans the namespace, so the tests do not depend on where a user ID
    /// falls in it.
    /// </summary>
    private void PublishShopExperimentInNamespace(string namespaceName) =>
        _environment.PublishConfigRules(
            RemoteFeatures.ShopVersion.Key,
            $$"""
            { "Key": "shop", "HashAttribute": "user_id", "Variations": [2, 3], "Namespace": ["{{namespaceName}}", 0, 1] }
            """
        );
}
