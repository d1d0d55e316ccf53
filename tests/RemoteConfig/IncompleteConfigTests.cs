using System.Text.RegularExpressions;
using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

/// <summary>Published configs that leave out some members.</summary>
public sealed class IncompleteConfigTests : IDisposable
{
    private readonly RemoteConfigTestEnvironment _service = new();

    public void Dispose() => _service.Dispose();

    [Theory]
    [InlineData("energy_refill_config", "{ InitialCost: 12 }", "InitialCost", "12")]
    [InlineData("energy_refill_config", "{ initialcost: 12 }", "InitialCost", "12")]
    [InlineData("energy_refill_config", "{ InitialCost: 12, CostStepLimit: null }", "CostStepLimit", null)]
    [InlineData("energy_refill_config", "{ InitialCost: 12 }", "Multiplier", null)]
    [InlineData("energy_refill_config", "{ InitialCost: 12, Multiplier: 0 }", "Multiplier", "0")]
    [InlineData("orlans_safe_config", "{ OrlansSafeData: { GemRewardConsecutive: [3] } }", "OrlansSafeData.NecessaryLevel", null)]
    [InlineData("orlans_safe_config", "{ OrlansSafeData: { MinMaxGems: [{ Min: 1, Max: 2 }] } }", "OrlansSafeData.MinMaxGems[0].Max", "2")]
    [InlineData("special_task_config", "{ }", "SpecialTaskConfigs", "null")]
    [InlineData("shop_config", "{ OutOfEnergyPackLevel: 9 }", "NewShopActive", "False")]
    [InlineData("starter_pack_config", "{ StarterPackDurationSecond: 60 }", "StarterPackIntervalListSecond", null)]
    // A price in a list has no built-in value to replace it, so the whole config is refused.
    [InlineData(
        "hot_sales_config",
        "{ CatalogueConfig: { CatalogueSetList: [{ Items: [{ SetIDLevel: '11_2' }] }] } }",
        "CatalogueConfig",
        null
    )]
    [InlineData("orlans_safe_config", "{ OrlansSafeData: { MinMaxGems: [{ Min: 120 }] } }", "OrlansSafeData.MinMaxGems[0].Max", null)]
    [InlineData("fashion_show_config", "{ Events: [{ Index: 5, EnergyRefillConfig: { InitialCost: 10 } }] }", "Events", "[]")]
    // Without this config, the energy of an event costs the same as the player's own.
    [InlineData("fashion_show_config", "{ Events: [{ Index: 5 }] }", "Events[0].EnergyRefillConfig", "null")]
    // Without these levels there are no customers, so the config is refused.
    [InlineData("dynamic_board_task_config", "{ Enabled: true, BoardTaskLevelConfigList: [] }", "BoardTaskLevelConfigList[0].Level", null)]
    // Two steps with the same id make the season pass unplayable, so the config is refused.
    [InlineData(
        "season_pass_config",
        "{ SeasonPasses: [{ JsonData: { Phases: [{ PhaseID: 1 }, { PhaseID: 1 }] } }] }",
        "SeasonPasses[0].JsonData.Phases[1].PhaseID",
        null
    )]
    public void MissingNumbersAndTextsAreTakenFromTheBuiltInConfig(string feature, string delivered, string member, string? expected)
    {
        _service.PublishValue(ConfigKeys.FeatureKeyPrefix + feature, JObject.Parse(delivered));
        _service.RestartAndGetSeconds();
        dynamic declared = RemoteFeatures.AllFeatures.First(record => record.Key == ConfigKeys.FeatureKeyPrefix + feature);

        Assert.Equal(expected ?? Member(declared.ReadBuiltIn()), Member(declared.Value));

        string Member(object record) =>
            JToken.FromObject(record).SelectToken(member)!.ToString(Formatting.None).Trim('"').Replace("false", "False").Replace(".0", "");
    }

    /// <summary>Without these members some players could not go on playing.</summary>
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
    public void AConfigWithoutAnIndispensablePartIsRefusedAndLogged(string name, string missing)
    {
        var feature = RemoteFeatures.AllFeatures.First(record => record.Key == ConfigKeys.FeatureKeyPrefix + name);
        var record = feature.BuiltInJson.DeepClone();
        var place = record.SelectToken(missing)!;
        (place.Parent as JProperty ?? place).Remove();
        _service.PublishValue(feature.Key, record);
        _service.RestartAndGetSeconds();

        var activeConfig = typeof(BalanceValues)
            .GetFields()
            .FirstOrDefault(part => part.FieldType == feature.BuiltInValue.GetType())
            ?.GetValue(BalanceConfig.GetActiveBalanceValues())
            ?? ((dynamic)feature).Value;
        Assert.NotEmpty($"{JToken.FromObject(activeConfig).SelectToken(missing)}");
        Assert.Contains(_service.Engine.LogMessages, message =>
            message.StartsWith("Warning") && Regex.IsMatch(message, "malformed|incomplete")
        );
    }

    [Fact]
    public void ThePublishedShopConfigOverridesOnlyTheValuesOfAPackageThatItContains()
    {
        var entry = JObject.Parse("{ GemPackageList: [{ ID: 1, PriceCent: 299 }], TieredPackageList: [{ ID: 10, GemAmount: 7 }] }");
        _service.PublishValue("qr_shop_config", entry);
        _service.RestartAndGetSeconds();
        var catalogue = IAPPackagesConfig.Load();
        ShopBasePackage gems = catalogue.Packages[0],
            starter = catalogue.FindStarterPack()!;

        // Only the price of the gems and the gems in the starter pack come from the published config.
        Assert.Equal((299, "gems_1", 80), (gems.GetPriceInCents(), gems.GetProductId(), gems.Contents.Gems));
        Assert.Equal((199, 7, 300), (starter.GetPriceInCents(), starter.Contents.Gems, starter.Contents.Energy));
        Assert.Equal(3, Assert.Single(starter.Contents.Boosters).Amount);
    }

    [Fact]
    public void NullInThePlanOfTheDailyChallengeIsADayOrWeekWithoutAChallenge()
    {
        const string plans =
            "{ DayConfigDictionary: { 1: [{ ConceptID: 5 }, null, { ConceptID: 7 }], 2: null }, WeekConfigDictionary: { 1: null } }";
        _service.PublishValue("qr_daily_challenge", JObject.Parse(plans));
        _service.RestartAndGetSeconds();
        var config = DailyChallengeFeature.Config.Value;
        var monday = DateTimeOffset.Parse("2025-01-13T12:00:00Z").ToUnixTimeMilliseconds();

        int? GetChallengeId(int day) => config.GetDayConfig(monday + day * FeatureCalendarResolver.MsPerDay)?.ConceptID;
        Assert.Equal([5, null, 7, null, null], new[] { 0, 1, 2, 3, 7 }.Select(GetChallengeId));
        _ = new DailyChallengeManager(config);
        Assert.Null(config.GetWeekConfig(monday));
    }
}
