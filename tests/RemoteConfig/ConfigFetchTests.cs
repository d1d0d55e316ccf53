using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

public sealed class ConfigFetchTests : IDisposable
{
    private readonly RemoteConfigTestEnvironment _config = new();

    private static readonly Func<HttpRequest, HttpResponse?> UnreachableServer = _ => new(0, Error: "No connection");

    private static int RewardedEnergy => RemoteFeatures.EnergyPerRewardedAd.Value;

    public void Dispose() => _config.Dispose();

    /// <summary>Requests without a list of features ask for all that have changed since the oldest timestamp, which is 1881.</summary>
    private const string PathForAllFeatures = "features/1881";

    [Fact]
    public void FeaturesAreFetchedOnceIfTheyDoNotChange()
    {
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, 33);
        _config.RestartAndGetSeconds();
        Assert.Equal(["check", PathForAllFeatures], LocalConfigService.RequestedPaths);

        _config.RestartAndGetSeconds();
        Assert.Equal(["check"], LocalConfigService.RequestedPaths);
        Assert.Equal(33, RewardedEnergy);
    }

    [Fact]
    public void OnlyChangedFeaturesAreFetched()
    {
        var hatTrickKey = ConfigKeys.FeatureKeyPrefix + "hat_trick_config";
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, 33);
        _config.RestartAndGetSeconds();

        _config.PublishValue(hatTrickKey, new { MainConfig = new { ID = 7 } });
        _config.RestartAndGetSeconds();
        var changedFeatures = Convert.ToBase64String("""["qr_hat_trick_config"]"""u8);
        Assert.Equal(["check", $"{PathForAllFeatures}/{changedFeatures}"], LocalConfigService.RequestedPaths);
        Assert.Equal(7, ConfigClient.GetFeatureValue<HatTrickConfigItem>(hatTrickKey)!.MainConfig.ID);
        Assert.Equal(33, RewardedEnergy);
    }

    /// <summary>The new version of the game may know more features.</summary>
    [Fact]
    public void AfterAnUpdateOfTheGameAllFeaturesAreFetched()
    {
        _config.RestartAndGetSeconds();
        Store.SetString(ConfigEngine.LastUpdateAppVersionKey, "0.1.0");
        _config.RestartAndGetSeconds();
        Assert.Equal(["check", PathForAllFeatures], LocalConfigService.RequestedPaths);
    }

    [Theory]
    [InlineData("")]
    [InlineData("not a cipher text")]
    public void AllFeaturesAreFetchedAgainWhenTheCacheIsLost(string cache)
    {
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, 33);
        _config.RestartAndGetSeconds();
        const string CacheFile = "all_config_data.txt";
        DataFiles.WriteText(CacheFile, cache);
        _config.RestartAndGetSeconds();
        Assert.Equal(33, RewardedEnergy);
    }

    [Fact]
    public void AFeatureThatIsMissingInAResponseIsFetchedAgain()
    {
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, 33);
        _config.RestartAndGetSeconds();
        AssertFeatureIsFetchedAgainAfter(new(200, """{ "features": {} }"""));
    }

    /// <summary>
    /// The list of changes comes directly from the service, but the features come through a web cache, which may be outdated.
    /// </summary>
    [Fact]
    public void AFeatureThatIsOutdatedInAResponseIsFetchedAgain()
    {
        HttpResponse? responseWithOldValue = null;
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, 33);
        _config.RestartAndGetSeconds(request =>
        {
            var response = LocalConfigService.GetResponse(request);
            if (!request.Url.Contains("/check/"))
                responseWithOldValue = response;
            return response;
        });
        AssertFeatureIsFetchedAgainAfter(responseWithOldValue);
    }

    /// <summary>Publishes a new value instead of 33, and lets the service give the wrong response once.</summary>
    private void AssertFeatureIsFetchedAgainAfter(HttpResponse? wrongResponse)
    {
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, 44);
        _config.RestartAndGetSeconds(request => request.Url.Contains("/check/") ? LocalConfigService.GetResponse(request) : wrongResponse);
        Assert.Equal(33, RewardedEnergy);
        _config.RestartAndGetSeconds();
        Assert.Equal(44, RewardedEnergy);
        _config.RestartAndGetSeconds();
        Assert.Equal(["check"], LocalConfigService.RequestedPaths);
    }

    [Fact]
    public void AnUnplayableConfigIsRefusedAndTheLastOneStays()
    {
        const int ChangedXP = 77;
        var levels = (JObject)RemoteFeatures.Levels.BuiltInJson.DeepClone();
        levels["LevelData"]!["LevelItems"]![4]!["TotalXP"] = ChangedXP;
        _config.PublishValue(RemoteFeatures.Levels.Key, levels);
        _config.RestartAndGetSeconds();

        // The game cannot be played without the discovery boxes, so this config is refused and the previous one stays.
        levels.Remove(nameof(BalanceLevelRewardConfigModel.DiscoveryBoxConfig));
        _config.PublishValue(RemoteFeatures.Levels.Key, levels);
        _config.RestartAndGetSeconds();
        Assert.Equal(ChangedXP, BalanceConfig.GetActiveBalanceValues().BalanceLevelRewardConfig.LevelData.LevelItems[4].TotalXP);
    }

    [Fact]
    public void AFeatureThatWasRemovedBeforeItArrivedIsNoLongerExpected()
    {
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, 33);
        // The service announces the feature, but does not deliver it.
        _config.RestartAndGetSeconds(request =>
            request.Url.Contains("/check/") ? LocalConfigService.GetResponse(request) : new(200, """{ "features": {} }""")
        );
        Assert.True(RemoteFeatures.EnergyPerRewardedAd.IsUsingBuiltInFallback);
        _config.RestartAndGetSeconds(request =>
        {
            LocalConfigService.Profile.Features.Remove(RemoteFeatures.EnergyPerRewardedAd.Key);
            return LocalConfigService.GetResponse(request);
        });
        Assert.False(RemoteFeatures.EnergyPerRewardedAd.IsUsingBuiltInFallback);
    }

    [Fact]
    public void WithoutServiceAndCacheTheConfigIsLoadedWithinSeconds()
    {
        _config.RestartAndGetSeconds();
        DataFiles.WriteText("all_config_data.txt", "damaged");
        Settings.OverriddenValues["VeskTimeout"] = "2000";
        Assert.InRange(_config.RestartAndGetSeconds(service: _ => null), 0, 5);
        Assert.NotEmpty(BalanceConfig.GetActiveBalanceValues().BalanceInitialBoardConfig.InitialPositionData);
    }

    [Theory]
    [InlineData(500, "oops")]
    [InlineData(200, "")]
    [InlineData(200, "[1, 2]")]
    [InlineData(200, "7")]
    [InlineData(200, """{ "featureList": [null, { "name": "x" }], "lastTimestamp": 1 }""")]
    [InlineData(200, """{ "lastTimestamp": 99999999999999999999999 }""")]
    [InlineData(200, """{ "hasUpdate": "perhaps" }""")]
    [InlineData(200, """{ "encryptedFeatures": "no dot" }""")]
    [InlineData(200, """{ "encryptedFeatures": "AAAAAAAAAAAAAAAAAAAAAA==.AAAAAAAAAAAAAAAAAAAAAA==" }""")]
    [InlineData(200, """{ "features": { "qr_rewarded_energy": { "Rules": 5 } } }""")]
    public void AnInvalidResponseLeavesTheCachedValues(int status, string body)
    {
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, 33);
        _config.RestartAndGetSeconds();
        _config.RestartAndGetSeconds(service: _ => new(status, body));
        Assert.Equal(33, RewardedEnergy);
    }

    [Fact]
    public void EveryFeatureIsReadFromTheServiceTheCacheOrTheBuiltInValues()
    {
        // Without service and cache the built-in values count.
        _config.RestartAndGetSeconds(UnreachableServer);
        foreach (var feature in RemoteFeatures.AllFeatures)
            AssertFeatureValue(feature.Key, feature.BuiltInValue, JToken.FromObject(feature.BuiltInValue));

        var published = RemoteFeatures
            .AllFeatures.Select(feature =>
                (feature.Key, Local: feature.BuiltInValue, Json: CreateCopyWithChangedValues(feature.BuiltInValue))
            )
            .ToList();
        foreach (var (key, _, json) in published)
            _config.PublishValue(key, json);

        // First the values come from the service, and then from the cache.
        foreach (var service in new[] { null, UnreachableServer })
        {
            _config.RestartAndGetSeconds(service);
            foreach (var (key, local, json) in published)
                AssertFeatureValue(key, local, json);
        }
    }

    [Fact]
    public void FetchingFromADestroyedEngineStillCallsBack()
    {
        _config.RestartAndGetSeconds();
        var (engine, answers) = (ConfigEngine.GetInstance()!, 0);
        engine.FetchFeatures(_ => answers++, featureSuffix: null, "", useEncryptedFeatures: false);
        ConfigEngine.Destroy();
        engine.FetchFeatures(_ => answers++, featureSuffix: null, "", useEncryptedFeatures: false);
        Assert.Equal(1, answers);
        _config.Engine.RunUntil(() => answers == 2);
    }

    [Fact]
    public void TheLocalConfigServiceWorksOffline()
    {
        Device.IsOnline = false;
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, 33);
        _config.RestartAndGetSeconds();
        Assert.Equal(33, RewardedEnergy);
    }

    [Fact]
    public void AFeatureWithoutReadableDataIsLoggedAndDoesNotAffectOthers() => AssertMalformedFeaturesAreLogged(compressedTasks: "???");

    /// <summary>The player would wait for a task without a number for ever.</summary>
    [Fact]
    public void ATaskListWithATaskWithoutANumberIsLoggedAndDoesNotAffectOthers() =>
        AssertMalformedFeaturesAreLogged(
            compressedTasks: JsonUtils.Compress("{ BoardTaskData: { TaskList: [{ TaskNo: 1 }, { XP: 4 }] } }")
        );

    private void AssertMalformedFeaturesAreLogged(string compressedTasks)
    {
        _config.PublishValue(RemoteFeatures.EnergyRefill.Key, new { InitialCost = "dear" });
        _config.PublishValue(RemoteFeatures.BoardTasks.Key, new { CompressedString = compressedTasks });
        _config.PublishValue(RemoteFeatures.MetaTasks.Key, new { CompressedString = Convert.ToBase64String("not packed"u8) });
        _config.PublishRules(RemoteFeatures.MainSwitches.Key, """{ "Condition": { "$or": 5 }, "Force": {} }""");
        _config.PublishValue(RemoteFeatures.Boosters.Key, new { AxeSplitCount = 3 });
        _config.RestartAndGetSeconds();

        var balance = BalanceConfig.GetActiveBalanceValues();
        Assert.Equal(3, balance.BalanceBoosterConfig.AxeSplitCount);
        Assert.Empty(balance.BalanceBoosterConfig.Values);
        // The built-in values replace those of the malformed features.
        Assert.True(balance.BalanceEnergyRefillCost.InitialCost > 0);
        Assert.NotEmpty(balance.BalanceBoardTaskConfig.ItemValueList);
        string[] malformedFeatures =
        [
            RemoteFeatures.EnergyRefill.Key,
            RemoteFeatures.BoardTasks.Key,
            RemoteFeatures.MetaTasks.Key,
            RemoteFeatures.MainSwitches.Key,
        ];
        foreach (var key in malformedFeatures)
            Assert.Contains(_config.Engine.LogMessages, message => message.StartsWith("Warning") && message.Contains(key));
    }

    [Fact]
    public void ACompressedConfigIsExpanded()
    {
        var table = JsonUtils.Compress("{ CoinMax: 77, BoardTaskData: { TaskList: [{ TaskNo: 1 }] } }");
        _config.PublishValue(RemoteFeatures.BoardTasks.Key, new { CompressedString = table });
        _config.RestartAndGetSeconds();
        Assert.Equal(77, BalanceConfig.GetActiveBalanceValues().BalanceBoardTaskConfig.CoinMax);
    }

    [Fact]
    public void AConfigWithIsDefaultRestoresTheBuiltInOne()
    {
        const int PublishedCost = 9999;
        _config.PublishValue(RemoteFeatures.EnergyRefill.Key, new { InitialCost = PublishedCost });
        _config.RestartAndGetSeconds();
        Assert.Equal(PublishedCost, BalanceConfig.GetActiveBalanceValues().BalanceEnergyRefillCost.InitialCost);

        _config.PublishValue(RemoteFeatures.EnergyRefill.Key, new { IsDefault = true });
        _config.RestartAndGetSeconds();
        Assert.InRange(BalanceConfig.GetActiveBalanceValues().BalanceEnergyRefillCost.InitialCost, 1, PublishedCost - 1);
    }

    [Fact]
    public void APlayerWhoBeganWithTheDefaultProfileStaysInBalanceGroupB() =>
        AssertBalanceGroupStays(firstProfile: "default", laterProfile: "group-a", groupNumber: 1, usesVariantItems: true);

    [Fact]
    public void APlayerWhoBeganWithTheProfileOfBalanceGroupAStaysInIt() =>
        AssertBalanceGroupStays(firstProfile: "group-a", laterProfile: "default", groupNumber: 0, usesVariantItems: false);

    private void AssertBalanceGroupStays(string firstProfile, string laterProfile, int groupNumber, bool usesVariantItems)
    {
        foreach (var profile in new[] { firstProfile, laterProfile })
        {
            Settings.OverriddenValues["ServiceProfile"] = profile;
            _config.RestartAndGetSeconds();
            Assert.Equal(groupNumber, BalanceConfig.GetBalanceGroup());
            var itemSets = BalanceConfig.GetActiveBalanceValues().BalanceItemSetConfig;
            Assert.Equal(usesVariantItems, itemSets.UseVariantItemDictionary);
            Assert.NotEmpty(itemSets.BalanceSetList);
            Assert.True(RemoteFeatures.EnergyMultiplier.Value.IsActive);
        }
    }

    private const int ValueOfDefaultProfile = 31;

    [Theory]
    [InlineData("{ Condition: { level: { $lt: 99 } }, Force: 32 }", 32)]
    [InlineData("{ Condition: { level: { $gte: 99 } }, Force: 32 }, { Force: 33 }", 33)]
    public void TheFirstRuleOfAProfileThatAppliesToThePlayerGivesTheValue(string rules, int value) =>
        Assert.Equal(value, GetRewardedEnergyOfPlayerWithLevel3(rules));

    [Theory]
    [InlineData("{ Condition: { level: { $gte: 99 } }, Force: 32 }")]
    [InlineData("{ Coverage: 0, HashAttribute: 'user_id', Variations: [32, 33] }")]
    public void IfNoRuleOfAProfileAppliesToThePlayerTheDefaultProfileGivesTheValue(string rules) =>
        Assert.Equal(ValueOfDefaultProfile, GetRewardedEnergyOfPlayerWithLevel3(rules));

    [Theory]
    [InlineData("{ Force: 0 }")]
    [InlineData("")]
    public void IfTheRulesOfAProfileAreEmptyOrGiveZeroTheBuiltInValueCounts(string rules)
    {
        var rewardedEnergy = GetRewardedEnergyOfPlayerWithLevel3(rules);
        Assert.Equal((int)RemoteFeatures.EnergyPerRewardedAd.BuiltInValue, rewardedEnergy);
    }

    private int GetRewardedEnergyOfPlayerWithLevel3(string rulesOfProfile)
    {
        Settings.OverriddenValues["ServiceProfile"] = "tried";
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, ValueOfDefaultProfile);
        _config.PublishRules(RemoteFeatures.EnergyPerRewardedAd.Key, rulesOfProfile, "tried");
        _config.RestartAndGetSeconds(beforeActivation: () => UserAttributes.SetAttribute("level", 3));
        return RewardedEnergy;
    }

    [Fact]
    public void ALaunchLinkChoosesTheEnvironment()
    {
        Settings.OverriddenValues["LaunchAddress"] = "ribbonroom://open?env=qa";
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, 33);
        _config.RestartAndGetSeconds();
        Assert.Equal(ConfigClient.ClientKeyQA, ConfigClient.ActiveClientKey);
        Assert.Equal(33, RewardedEnergy);
    }

    [Fact]
    public void TheKeysOfAnEnvironmentAreNotLogged()
    {
        Settings.OverriddenValues["LaunchAddress"] = "ribbonroom://open?env=qa";
        _config.RestartAndGetSeconds(beforeActivation: () => ConfigLogger.SetLoggingEnabled(true));
        _config.RestartAndGetSeconds(service: request => new(404, "Cannot GET " + request.Url));
        Assert.DoesNotContain(_config.Engine.LogMessages, line => line.Contains(ConfigClient.ClientKeyQA));
        Assert.DoesNotContain(_config.Engine.LogMessages, line => line.Contains(ConfigClient.GetDecryptionKey()));
    }

    [Fact]
    public void AfterAChangeOfEnvironmentNoValuesOfTheOldOneAreLeft()
    {
        const int BuiltInShopVersion = 1;
        _config.RestartAndGetSeconds(GetResponse);
        Assert.Equal(33, RewardedEnergy);
        Assert.Equal(7, RemoteFeatures.ShopVersion.Value);

        Settings.OverriddenValues["LaunchAddress"] = "ribbonroom://open?env=qa";
        _config.RestartAndGetSeconds(GetResponse);
        Assert.Equal(44, RewardedEnergy);
        Assert.Equal(BuiltInShopVersion, RemoteFeatures.ShopVersion.Value);

        // Production has newer values than the test environment, which lacks the shop version.
        static HttpResponse? GetResponse(HttpRequest request)
        {
            var (energyKey, shopKey) = (RemoteFeatures.EnergyPerRewardedAd.Key, RemoteFeatures.ShopVersion.Key);
            var isTestEnvironment = request.Url.Contains(ConfigClient.ClientKeyQA);
            if (request.Url.Contains("/check/"))
            {
                var lastUpdated = isTestEnvironment ? 1 : 5;
                return new(
                    200,
                    $$"""{ "featureList": [{ "name": "{{energyKey}}", "lastUpdated": {{lastUpdated}} }], "lastTimestamp": 5 }"""
                );
            }
            if (isTestEnvironment)
                return new(200, $$"""{ "features": { "{{energyKey}}": { "Rules": [{ "Force": 44 }] } } }""");
            return new(
                200,
                $$"""{ "features": { "{{energyKey}}": { "Rules": [{ "Force": 33 }] }, "{{shopKey}}": { "Rules": [{ "Force": 7 }] } } }"""
            );
        }
    }

    [Fact]
    public void AfterAMoveOfTheServiceItsNewUrlIsUsed()
    {
        Settings.OverriddenValues["LaunchAddress"] = "ribbonroom://open?env=prod";
        _config.RestartAndGetSeconds();
        const string NewUrl = "https://moved.invalid";
        Settings.OverriddenValues["VeskDomainProxy"] = NewUrl;
        // The saved URL is still in the settings, so it stays in use.
        Settings.OverriddenValues["VeskDomainRaw"] = LocalConfigService.ServiceUrl;
        Assert.Equal(LocalConfigService.ServiceUrl, ConfigClient.ActiveServiceUrl);
        Settings.OverriddenValues["VeskDomainRaw"] = "";
        Assert.Equal(NewUrl, ConfigClient.ActiveServiceUrl);
        Assert.Equal(NewUrl, ConfigClient.DirectServiceUrl);
    }

    [Fact]
    public void SwitchingExperimentsOffKeepsTheDefaultValuesOfTheFeatures()
    {
        _config.PublishRules(
            RemoteFeatures.EnergyPerRewardedAd.Key,
            """{ "Key": "energy", "HashAttribute": "user_id", "Variations": [31, 32] }"""
        );
        _config.RestartAndGetSeconds();
        var engine = ConfigEngine.GetInstance()!;
        Assert.Single(engine.GetAssignments());

        engine.SetOptions(new() { AreExperimentsEnabled = false });
        Assert.Empty(engine.GetAssignments());
        Assert.Equal(ConfigUtils.FeatureSourceDefaultValue, engine.EvaluateFeature(RemoteFeatures.EnergyPerRewardedAd.Key).Result.Source);
    }

    [Fact]
    public void AGetRequestReturnsTheServersResponse()
    {
        StartWithServerPage("/here");
        Assert.Equal(new(IsSuccess: true, StatusCode: 200, Body: "found", Error: null), SendGetRequest("/here"));
    }

    [Fact]
    public void AGetRequestForAMissingPageFailsWithoutABody()
    {
        StartWithServerPage("/here");
        var missing = SendGetRequest("/gone");
        Assert.False(missing.IsSuccess);
        Assert.Equal(404, missing.StatusCode);
        Assert.Null(missing.Body);
    }

    [Fact]
    public void AGetRequestFailsOffline()
    {
        StartWithServerPage("/here");
        Device.IsOnline = false;
        var response = SendGetRequest("/here");
        Assert.False(response.IsSuccess);
        Assert.Equal(550, response.StatusCode);
        Assert.Null(response.Body);
        Assert.Equal("VeskResponse Error: No internet connection", response.Error);
    }

    private void StartWithServerPage(string path) =>
        _config.RestartAndGetSeconds(service: request => new(request.Url.EndsWith(path) ? 200 : 404, "found"));

    private ConfigRestClient.ConfigResponse SendGetRequest(string path)
    {
        var answer = ConfigRestClient.SendGetRequest(LocalConfigService.ServiceUrl + path);
        _config.Engine.RunUntil(() => answer.IsCompleted);
        return answer.Result;
    }

    private static void AssertFeatureValue(string key, object local, JToken expected)
    {
        var read = typeof(ConfigEngine)
            .GetMethod(nameof(ConfigEngine.GetFeatureValue))!
            .MakeGenericMethod(local.GetType())
            .Invoke(null, [key, false, false]);
        // The built-in value replaces null.
        var (answer, published) = (JToken.FromObject(read!), expected.DeepClone());
        foreach (var missingValue in published.SelectTokens("$..*").Where(value => value.Type == JTokenType.Null).ToList())
            answer.SelectToken(missingValue.Path)!.Replace(missingValue.DeepClone());
        Assert.Equal($"{key} {published}", $"{key} {answer}");
    }

    /// <summary>Returns a copy with all whole numbers increased and all switches inverted.</summary>
    private static JToken CreateCopyWithChangedValues(object local)
    {
        var json = new JArray(JToken.FromObject(local));
        foreach (var value in json.Descendants().OfType<JValue>())
            value.Value = value.Value switch
            {
                long and < int.MaxValue and var n => n + 2,
                bool flag => !flag,
                var other => other,
            };
        return json[0];
    }
}
