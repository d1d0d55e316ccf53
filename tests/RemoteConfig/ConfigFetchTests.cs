using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

public sealed class ConfigFetchTests : IDisposable
{
    private readonly RemoteConfigTestEnvironment _config = new();

    private static readonly Func<HttpRequest, HttpResponse?> UnreachableServer = _ => new(0, Error: "No connection");

    private static int RewardedEnergy => RemoteFeatures.EnergyPerRewardedAd.Value;

    public void Dispose() => _config.Dispose();

    [Fact]
    public void OnlyChangedFeaturesAreFetched()
    {
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, 33);
        _config.RestartAndGetSeconds();
        Assert.Equal(["check", "features/1881"], LocalConfigService.RequestedPaths);

        _config.RestartAndGetSeconds();
        Assert.Equal(["check"], LocalConfigService.RequestedPaths);
        Assert.Equal(33, RewardedEnergy);

        _config.PublishValue(ConfigKeys.FeatureKeyPrefix + "hat_trick_config", new { MainConfig = new { ID = 7 } });
        _config.RestartAndGetSeconds();
        var changedFeatures = Convert.ToBase64String("""["qr_hat_trick_config"]"""u8);
        Assert.Equal(["check", $"features/1881/{changedFeatures}"], LocalConfigService.RequestedPaths);
        Assert.Equal(7, ConfigClient.GetFeatureValue<HatTrickConfigItem>(ConfigKeys.FeatureKeyPrefix + "hat_trick_config")!.MainConfig.ID);
        Assert.Equal(33, RewardedEnergy);

        // After an update of the game all features are fetched, because the new version may know more of them.
        Store.SetString(ConfigEngine.LastUpdateAppVersionKey, "0.1.0");
        _config.RestartAndGetSeconds();
        Assert.Equal(["check", "features/1881"], LocalConfigService.RequestedPaths);
    }

    [Theory]
    [InlineData("")]
    [InlineData("not a cipher text")]
    public void AllFeaturesAreFetchedAgainWhenTheCacheIsLost(string cache)
    {
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, 33);
        _config.RestartAndGetSeconds();
        DataFiles.WriteText("all_config_data.txt", cache);
        _config.RestartAndGetSeconds();
        Assert.Equal(33, RewardedEnergy);
    }

    /// <summary>
    /// The list of changes comes directly from the service, but the features come through a web cache, which may be outdated.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void FeaturesThatAreMissingOrOutdatedInAResponseAreFetchedAgain(bool isOutdated)
    {
        HttpResponse? wrongResponse = new(200, """{ "features": {} }""");
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, 33);
        _config.RestartAndGetSeconds(request =>
        {
            var answer = LocalConfigService.GetResponse(request);
            if (isOutdated && !request.Url.Contains("/check/"))
                wrongResponse = answer;
            return answer;
        });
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

    [Theory]
    [InlineData("???")]
    [InlineData(null)]
    public void AMalformedFeatureIsLoggedAndDoesNotAffectOthers(string? tasks)
    {
        // The second task has no number, so the player would wait for it for ever.
        tasks ??= JsonUtils.Compress("{ BoardTaskData: { TaskList: [{ TaskNo: 1 }, { XP: 4 }] } }");
        _config.PublishValue(RemoteFeatures.EnergyRefill.Key, new { InitialCost = "dear" });
        _config.PublishValue(RemoteFeatures.BoardTasks.Key, new { CompressedString = tasks });
        _config.PublishValue(RemoteFeatures.MetaTasks.Key, new { CompressedString = Convert.ToBase64String("not packed"u8) });
        _config.PublishRules(RemoteFeatures.MainSwitches.Key, """{ "Condition": { "$or": 5 }, "Force": {} }""");
        _config.PublishValue(RemoteFeatures.Boosters.Key, new { AxeSplitCount = 3 });
        _config.RestartAndGetSeconds();

        var balance = BalanceConfig.GetActiveBalanceValues();
        Assert.Equal(3, balance.BalanceBoosterConfig.AxeSplitCount);
        Assert.Empty(balance.BalanceBoosterConfig.Values);
        Assert.True(balance.BalanceEnergyRefillCost.InitialCost > 0);
        Assert.NotEmpty(balance.BalanceBoardTaskConfig.ItemValueList);
        foreach (
            var key in new[]
            {
                RemoteFeatures.EnergyRefill.Key,
                RemoteFeatures.BoardTasks.Key,
                RemoteFeatures.MetaTasks.Key,
                RemoteFeatures.MainSwitches.Key,
            }
        )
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

    [Theory]
    [InlineData("default", "group-a", 1, true)]
    [InlineData("group-a", "default", 0, false)]
    public void APlayerKeepsTheBalanceGroupOfTheFirstProfile(string first, string later, int group, bool variantDictionary)
    {
        foreach (var profile in new[] { first, later })
        {
            Settings.OverriddenValues["ServiceProfile"] = profile;
            _config.RestartAndGetSeconds();
            var sets = BalanceConfig.GetActiveBalanceValues().BalanceItemSetConfig;
            Assert.Equal((group, variantDictionary), (BalanceConfig.GetBalanceGroup(), sets.UseVariantItemDictionary));
            Assert.NotEmpty(sets.BalanceSetList);
            Assert.True(RemoteFeatures.EnergyMultiplier.Value.IsActive);
        }
    }

    /// <summary>
    /// If a profile's rules do not apply to the player, the value comes from the default profile (31). If the profile has no rules or a
    /// rule that gives 0, the built-in value counts.
    /// </summary>
    [Theory]
    [InlineData("{ Condition: { level: { $gte: 99 } }, Force: 32 }", 31)]
    [InlineData("{ Condition: { level: { $lt: 99 } }, Force: 32 }", 32)]
    [InlineData("{ Coverage: 0, HashAttribute: 'user_id', Variations: [32, 33] }", 31)]
    [InlineData("{ Condition: { level: { $gte: 99 } }, Force: 32 }, { Force: 33 }", 33)]
    [InlineData("{ Force: 0 }", null)]
    [InlineData("", null)]
    public void WithoutAMatchingRuleInAProfileTheDefaultProfileCounts(string rules, int? value)
    {
        Settings.OverriddenValues["ServiceProfile"] = "tried";
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, 31);
        _config.PublishRules(RemoteFeatures.EnergyPerRewardedAd.Key, rules, "tried");
        _config.RestartAndGetSeconds(beforeActivation: () => UserAttributes.SetAttribute("level", 3));
        Assert.Equal(value ?? (int)RemoteFeatures.EnergyPerRewardedAd.BuiltInValue, RewardedEnergy);
    }

    [Fact]
    public void ALaunchLinkChoosesTheEnvironmentAndItsKeysAreNotLogged()
    {
        Settings.OverriddenValues["LaunchAddress"] = "ribbonroom://open?env=qa";
        _config.PublishValue(RemoteFeatures.EnergyPerRewardedAd.Key, 33);
        _config.RestartAndGetSeconds(beforeActivation: () => ConfigLogger.SetLoggingEnabled(true));
        Assert.Equal((ConfigClient.ClientKeyQA, 33), (ConfigClient.ActiveClientKey, RewardedEnergy));

        _config.RestartAndGetSeconds(service: request => new(404, "Cannot GET " + request.Url));
        Assert.DoesNotContain(_config.Engine.LogMessages, line =>
            line.Contains(ConfigClient.ClientKeyQA) || line.Contains(ConfigClient.GetDecryptionKey())
        );
    }

    [Fact]
    public void AfterAChangeOfEnvironmentNoValuesOfTheOldOneAreLeft()
    {
        // Production has newer values than the test environment, which lacks the shop version.
        HttpResponse? Answer(HttpRequest request)
        {
            var isQa = request.Url.Contains(ConfigClient.ClientKeyQA);
            return new(
                200,
                request.Url.Contains("/check/")
                        ? $$"""{ "featureList": [{ "name": "{{RemoteFeatures.EnergyPerRewardedAd.Key}}", "lastUpdated": {{(isQa ? 1 : 5)}} }], "lastTimestamp": 5 }"""
                    : isQa ? $$"""{ "features": { "{{RemoteFeatures.EnergyPerRewardedAd.Key}}": { "Rules": [{ "Force": 44 }] } } }"""
                    : $$"""{ "features": { "{{RemoteFeatures.EnergyPerRewardedAd.Key}}": { "Rules": [{ "Force": 33 }] }, "{{RemoteFeatures.ShopVersion.Key}}": { "Rules": [{ "Force": 7 }] } } }"""
            );
        }
        _config.RestartAndGetSeconds(Answer);
        Assert.Equal((33, 7), (RewardedEnergy, RemoteFeatures.ShopVersion.Value));
        Settings.OverriddenValues["LaunchAddress"] = "ribbonroom://open?env=qa";
        _config.RestartAndGetSeconds(Answer);
        const int BuiltInShopVersion = 1;
        Assert.Equal((44, BuiltInShopVersion), (RewardedEnergy, RemoteFeatures.ShopVersion.Value));
    }

    [Fact]
    public void AfterAMoveOfTheServiceItsNewUrlIsUsed()
    {
        Settings.OverriddenValues["LaunchAddress"] = "ribbonroom://open?env=prod";
        _config.RestartAndGetSeconds();
        Settings.OverriddenValues["VeskDomainProxy"] = "https://moved.invalid";
        Settings.OverriddenValues["VeskDomainRaw"] = LocalConfigService.ServiceUrl;
        Assert.Equal(LocalConfigService.ServiceUrl, ConfigClient.ActiveServiceUrl);
        Settings.OverriddenValues["VeskDomainRaw"] = "";
        Assert.Equal(("https://moved.invalid", "https://moved.invalid"), (ConfigClient.ActiveServiceUrl, ConfigClient.DirectServiceUrl));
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
        Assert.Equal(new(IsSuccess: true, 200, "found", Error: null), SendGetRequest("/here"));
    }

    [Fact]
    public void AGetRequestForAMissingPageFailsWithoutABody()
    {
        StartWithServerPage("/here");
        var missing = SendGetRequest("/gone");
        Assert.Equal((false, 404, null), (missing.IsSuccess, missing.StatusCode, missing.Body));
    }

    [Fact]
    public void AGetRequestFailsOffline()
    {
        StartWithServerPage("/here");
        Device.IsOnline = false;
        Assert.Equal(new(IsSuccess: false, 550, Body: null, "VeskResponse Error: No internet connection"), SendGetRequest("/here"));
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
