/*
 * Checks how a published config that lacks parts is combined with the built-in one: single values
 * are filled in, optional parts stay null, and a config that could not be played is replaced.
 * Tests publish JSON through the RemoteConfigTestEnvironment, restart so that the game loads it,
 * and then read the active values. The order matters, because a published value is looked at only
 * after the restart. PublishConfigAndRestart bundles these steps and returns a PublishedConfig,
 * which reads active and built-in values by JSON path.
 */
using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

public sealed class IncompleteConfigTests : IDisposable
{
    private readonly RemoteConfigTestEnvironment _remoteConfig = new();

    public void Dispose() => _remoteConfig.Dispose();

    /// <summary>
    /// The rows cover more than the plain case: a member name matches regardless of case, an
    /// explicit 0 counts as a value and is not filled in from the built-in config, and a member
    /// inside a nested list is reached too.
    /// </summary>
    [Theory]
    [InlineData("energy_refill_config", "{ InitialCost: 12 }", "InitialCost", "12")]
    [InlineData("energy_refill_config", "{ initialcost: 12 }", "InitialCost", "12")]
    [InlineData("energy_refill_config", "{ InitialCost: 12, Multiplier: 0 }", "Multiplier", "0")]
    [InlineData("orlans_safe_config", "{ OrlansSafeData: { MinMaxGems: [{ Min: 1, Max: 2 }] } }", "OrlansSafeData.MinMaxGems[0].Max", "2")]
    public void AValueInThePublishedConfigIsUsed(string feature, string publishedJson, string member, string expected) =>
        Assert.Equal(expected, PublishConfigAndRestart(feature, publishedJson).GetActiveValue(member));

    /// <summary>
    /// An explicit null is treated like an absent member, as the CostStepLimit row shows. The other
    /// rows leave out a number, a member of a nested object and a whole list.
    /// </summary>
    [Theory]
    [InlineData("energy_refill_config", "{ InitialCost: 12 }", "Multiplier")]
    [InlineData("energy_refill_config", "{ InitialCost: 12, CostStepLimit: null }", "CostStepLimit")]
    [InlineData("orlans_safe_config", "{ OrlansSafeData: { GemRewardConsecutive: [3] } }", "OrlansSafeData.NecessaryLevel")]
    [InlineData("starter_pack_config", "{ StarterPackDurationSecond: 60 }", "StarterPackIntervalListSecond")]
    public void AValueMissingInThePublishedConfigComesFromTheBuiltInConfig(string feature, string publishedJson, string member) =>
        AssertBuiltInConfigValueIsUsed(feature, publishedJson, member);

    /// <summary>Unlike other missing values, a switch is not taken from the built-in config.</summary>
    [Fact]
    public void AFeatureSwitchMissingInThePublishedConfigIsOff() =>
        Assert.Equal("False", PublishConfigAndRestart("shop_config", "{ OutOfEnergyPackLevel: 9 }").GetActiveValue("NewShopActive"));

    /// <summary>Only missing numbers and texts come from the built-in config.</summary>
    [Theory]
    [InlineData("special_task_config", "{ }", "SpecialTaskConfigs")]
    // Without this part, refilling energy costs the same as on the main board.
    [InlineData("fashion_show_config", "{ Events: [{ Index: 5 }] }", "Events[0].EnergyRefillConfig")]
    public void AnOptionalPartMissingInThePublishedConfigIsNull(string feature, string publishedJson, string member) =>
        Assert.Equal("null", PublishConfigAndRestart(feature, publishedJson).GetActiveValue(member));

    /// <summary>If filling in single values is not enough, the whole built-in config is used.</summary>
    [Theory]
    // An item in a list has no price.
    [InlineData("hot_sales_config", "{ CatalogueConfig: { CatalogueSetList: [{ Items: [{ SetIDLevel: '11_2' }] }] } }", "CatalogueConfig")]
    // The number of gems in a full safe is missing.
    [InlineData("orlans_safe_config", "{ OrlansSafeData: { MinMaxGems: [{ Min: 120 }] } }", "OrlansSafeData.MinMaxGems[0].Max")]
    // Without levels there would be no customers.
    [InlineData("dynamic_board_task_config", "{ Enabled: true, BoardTaskLevelConfigList: [] }", "BoardTaskLevelConfigList[0].Level")]
    // Two phases have the same id.
    [InlineData(
        "season_pass_config",
        "{ SeasonPasses: [{ JsonData: { Phases: [{ PhaseID: 1 }, { PhaseID: 1 }] } }] }",
        "SeasonPasses[0].JsonData.Phases[1].PhaseID"
    )]
    public void TheBuiltInConfigReplacesAnUnplayablePublishedConfig(string feature, string publishedJson, string member) =>
        AssertBuiltInConfigValueIsUsed(feature, publishedJson, member);

    /// <summary>
    /// Here the energy price is present but has nothing except InitialCost, so the event is dropped
    /// and the list becomes empty. If the whole EnergyRefillConfig is absent, the event stays and
    /// the part is null, as the test of optional parts shows.
    /// </summary>
    [Fact]
    public void AnEventWithAnIncompleteEnergyPriceIsIgnored() =>
        Assert.Equal(
            "[]",
            PublishConfigAndRestart("fashion_show_config", "{ Events: [{ Index: 5, EnergyRefillConfig: { InitialCost: 10 } }] }")
                .GetActiveValue("Events")
        );

    /// <summary>
    /// The expected value is read from the built-in config, not written into the test, so changed
    /// built-in numbers do not break it. The path must exist in both configs, otherwise reading it
    /// throws.
    /// </summary>
    private void AssertBuiltInConfigValueIsUsed(string configName, string publishedJson, string jsonPath)
    {
        var config = PublishConfigAndRestart(configName, publishedJson);
        Assert.Equal(config.GetBuiltInValue(jsonPath), config.GetActiveValue(jsonPath));
    }

    /// <summary>
    /// The config name comes without the key prefix, which is added here for publishing and for the
    /// lookup. The JSON must be an object, and First throws if no feature has this key.
    /// </summary>
    private PublishedConfig PublishConfigAndRestart(string configName, string publishedJson)
    {
        _remoteConfig.PublishConfigValue(ConfigKeys.FeatureKeyPrefix + configName, JObject.Parse(publishedJson));
        _remoteConfig.RestartAndMeasureConfigLoadSeconds();
        return new(AllRemoteFeatures.List.First(config => config.Key == ConfigKeys.FeatureKeyPrefix + configName));
    }

    /// <summary>
    /// The features hold values of different types, so dynamic finds Value and ReadBuiltInValue at
    /// run time.
    /// </summary>
    private sealed class PublishedConfig(dynamic feature)
    {
        public string GetActiveValue(string jsonPath) => ReadValueAtPath(feature.Value, jsonPath);

        public string GetBuiltInValue(string jsonPath) => ReadValueAtPath(feature.ReadBuiltInValue(), jsonPath);

        /// <summary>
        /// Turns a value into the text used in the test data: quotes are trimmed, false becomes
        /// False and 12.0 becomes 12. A JSON null gives the text null, whereas a path that matches
        /// nothing throws.
        /// </summary>
        private static string ReadValueAtPath(object config, string jsonPath) =>
            JToken
                .FromObject(config)
                .SelectToken(jsonPath)!
                .ToString(Formatting.None)
                .Trim('"')
                .Replace("false", "False")
                .Replace(".0", "");
    }

    /// <summary>Without these parts some players could not go on playing.</summary>
    [Theory]
    [InlineData("dynamic_board_task_config", "BoardTaskLevelConfigList[9].TierConfigs")]
    [InlineData("dynamic_board_task_config", "BoardTaskLevelConfigList[9].TierConfigs[1].TaskTypes")]
    [InlineData("dynamic_board_task_config", "BoardTaskLevelConfigList[9].TierConfigs[1].TaskTypes[0].SlotCount")]
    [InlineData("dynamic_board_task_config", "ItemXp.Items[2].Key")]
    [InlineData("dynamic_board_task_config", "ItemCoin.Items[2].Value")]
    [InlineData("new_spawner_config", "ItemChains")]
    [InlineData("level_reward_config", "DiscoveryBoxConfig")]
    [InlineData("level_reward_config", "LevelData.LevelItems[0].LevelUpReward")]
    [InlineData("balance_calendar_config", "ChestConfigList[1].ChestData")]
    [InlineData("balance_calendar_config", "ChestConfigList[1].ChestData.ProbabilityTierList[7]")]
    public void AConfigWithoutARequiredPartIsRejectedAndLogged(string name, string missing)
    {
        var feature = AllRemoteFeatures.List.First(feature => feature.Key == ConfigKeys.FeatureKeyPrefix + name);
        _remoteConfig.PublishConfigValue(feature.Key, CopyBuiltInConfigWithoutMissingPart());
        _remoteConfig.RestartAndMeasureConfigLoadSeconds();

        // An absent token and a JSON null both format as empty text, so this fails for either. The
        // part was removed from the published config, so finding it here shows that the built-in
        // config is active.
        Assert.NotEmpty($"{JToken.FromObject(GetActiveConfig()).SelectToken(missing)}");
        // The fallback must not be silent: a warning with one of the two words has to be in the
        // log.
        Assert.Contains(_remoteConfig.Engine.LogMessages, message =>
            message.StartsWith("Warning") && Regex.IsMatch(message, "malformed|incomplete")
        );

        JToken CopyBuiltInConfigWithoutMissingPart()
        {
            // Removing one part from a copy of the built-in config makes that part the single
            // difference, so nothing else can cause the rejection. The clone leaves the built-in
            // JSON intact for the comparison afterwards.
            var config = feature.BuiltInJson.DeepClone();
            // A property's value cannot be removed without its property, so for
            // ItemXp.Items[2].Key the JProperty is removed. The parent of ProbabilityTierList[7]
            // is an array, so there the element itself is removed.
            var part = config.SelectToken(missing)!;
            (part.Parent as JProperty ?? part).Remove();
            return config;
        }

        // Balance configs are in the active balance values, all others in their feature.
        object GetActiveConfig() =>
            typeof(BalanceValues)
                .GetFields()
                .FirstOrDefault(part => part.FieldType == feature.BuiltInValue.GetType())
                ?.GetValue(BalanceConfig.GetActiveBalanceValues())
            ?? ((dynamic)feature).Value;
    }

    [Fact]
    public void ThePublishedShopConfigOverridesOnlyThePackageValuesThatItContains()
    {
        // Entries are matched by ID and merged member by member. Package 1 gets the price 299 but
        // keeps its product ID and 80 gems; package 10 gets 7 gems but keeps its price, energy and
        // boosters.
        const int GemPackageId = 1,
            PublishedPrice = 299,
            StarterPackId = 10,
            PublishedGems = 7;
        _remoteConfig.PublishConfigValue(
            "qr_shop_config",
            JObject.Parse(
                $$"""
                {
                    GemPackageList: [{ ID: {{GemPackageId}}, PriceCent: {{PublishedPrice}} }],
                    TieredPackageList: [{ ID: {{StarterPackId}}, GemAmount: {{PublishedGems}} }]
                }
                """
            )
        );
        _remoteConfig.RestartAndMeasureConfigLoadSeconds();
        // The catalogue must be loaded after the restart, because it is built from the config that
        // is active at that time.
        var catalogue = IAPPackagesConfig.Load();

        const int BuiltInGemsInGemPackage = 80;
        var gemPackage = catalogue.Packages[0];
        Assert.Equal(PublishedPrice, gemPackage.GetPriceInCents());
        Assert.Equal("gems_1", gemPackage.GetProductId());
        Assert.Equal(BuiltInGemsInGemPackage, gemPackage.Contents.Gems);

        const int BuiltInStarterPackPrice = 199,
            BuiltInStarterPackEnergy = 300,
            BuiltInStarterPackBoosters = 3;
        var starterPack = catalogue.FindStarterPack()!;
        Assert.Equal(PublishedGems, starterPack.Contents.Gems);
        Assert.Equal(BuiltInStarterPackPrice, starterPack.GetPriceInCents());
        Assert.Equal(BuiltInStarterPackEnergy, starterPack.Contents.Energy);
        // Assert.Single also fails if the merge duplicates or loses the booster entry.
        Assert.Equal(BuiltInStarterPackBoosters, Assert.Single(starterPack.Contents.Boosters).Amount);
    }

    [Fact]
    public void NullInTheDailyChallengePlanMeansNoChallenge()
    {
        // Challenges take place only on Monday and Wednesday of the first week.
        const string Plan =
            "{ DayConfigDictionary: { 1: [{ ConceptID: 5 }, null, { ConceptID: 7 }], 2: null }, WeekConfigDictionary: { 1: null } }";
        _remoteConfig.PublishConfigValue("qr_daily_challenge", JObject.Parse(Plan));
        _remoteConfig.RestartAndMeasureConfigLoadSeconds();
        var config = DailyChallengeFeature.RemoteConfig.Value;
        // The offsets below count from this Monday. Day 0 takes list entry 0 and gives 5, day 1
        // hits the null entry, day 2 gives 7, day 3 lies beyond the three entries, and day 7 falls
        // in the next week, whose plan is null.
        var monday = DateTimeOffset.Parse("2025-01-13T12:00:00Z").ToUnixTimeMilliseconds();

        Assert.Equal(5, GetChallengeId(daysAfterMonday: 0));
        Assert.Null(GetChallengeId(daysAfterMonday: 1));
        Assert.Equal(7, GetChallengeId(daysAfterMonday: 2));
        Assert.Null(GetChallengeId(daysAfterMonday: 3));
        Assert.Null(GetChallengeId(daysAfterMonday: 7));
        Assert.Null(config.GetWeekConfig(monday));
        // Reading all days of the plan must not throw.
        _ = new DailyChallengeManager(config);

        int? GetChallengeId(int daysAfterMonday) => config.GetDayConfig(monday + daysAfterMonday * DateUtils.MsPerDay)?.ConceptID;
    }
}
