using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

public sealed class ConfigFetchTests : IDisposable
{
    private readonly RemoteConfigBench _config = new();

    private static readonly Func<HttpRequest, HttpResponse?> Unreachable = _ => new(0, Error: "No connection");

    private static int RewardedEnergy => RemoteFeatures.RewardedEnergy.Value;

    public void Dispose() => _config.Dispose();

    [Fact]
    public void OnlyChangedFeaturesAreFetched()
    {
        _config.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        _config.Start();
        Assert.Equal(["check", "features/1881"], LocalConfigService.RequestedPaths);

        _config.Start();
        Assert.Equal(["check"], LocalConfigService.RequestedPaths);
        Assert.Equal(33, RewardedEnergy);

        _config.Publish(ConfigKeys.Prefix + "hat_trick_config", new { MainConfig = new { ID = 7 } });
        _config.Start();
        var changedFeatures = Convert.ToBase64String("""["qr_hat_trick_config"]"""u8);
        Assert.Equal(["check", $"features/1881/{changedFeatures}"], LocalConfigService.RequestedPaths);
        Assert.Equal(7, ConfigClient.GetFeatureValue<HatTrickConfigItem>(ConfigKeys.Prefix + "hat_trick_config")!.MainConfig.ID);
        Assert.Equal(33, RewardedEnergy);

        // After an update of the game all features are fetched, because the new version may know more of them.
        Store.SetString(ConfigEngine.LastUpdateAppVersionKey, "0.1.0");
        _config.Start();
        Assert.Equal(["check", "features/1881"], LocalConfigService.RequestedPaths);
    }

    [Theory]
    [InlineData("")]
    [InlineData("not a cipher text")]
    public void AllFeaturesAreFetchedAgainWhenTheCacheIsLost(string cache)
    {
        _config.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        _config.Start();
        DataFiles.WriteText("all_config_data.txt", cache);
        _config.Start();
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
        _config.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        _config.Start(request =>
        {
            var answer = LocalConfigService.GetResponse(request);
            if (isOutdated && !request.Url.Contains("/check/"))
                wrongResponse = answer;
            return answer;
        });
        _config.Publish(RemoteFeatures.RewardedEnergy.Key, 44);
        _config.Start(request => request.Url.Contains("/check/") ? LocalConfigService.GetResponse(request) : wrongResponse);
        Assert.Equal(33, RewardedEnergy);
        _config.Start();
        Assert.Equal(44, RewardedEnergy);
        _config.Start();
        Assert.Equal(["check"], LocalConfigService.RequestedPaths);
    }

    [Fact]
    public void AnUnplayableConfigIsRefusedAndTheLastOneStays()
    {
        const int ChangedXP = 77;
        var levels = (JObject)RemoteFeatures.Levels.BuiltInJson.DeepClone();
        levels["LevelData"]!["LevelItems"]![4]!["TotalXP"] = ChangedXP;
        _config.Publish(RemoteFeatures.Levels.Key, levels);
        _config.Start();

        // The game cannot be played without the discovery boxes, so this config is refused and the previous one stays.
        levels.Remove(nameof(BalanceLevelRewardConfigModel.DiscoveryBoxConfig));
        _config.Publish(RemoteFeatures.Levels.Key, levels);
        _config.Start();
        Assert.Equal(ChangedXP, BalanceConfig.GetActiveBalanceValues().BalanceLevelRewardConfig.LevelData.LevelItems[4].TotalXP);
    }

    [Fact]
    public void AFeatureThatWasRemovedBeforeItArrivedIsNoLongerExpected()
    {
        _config.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        _config.Start(request =>
            request.Url.Contains("/check/") ? LocalConfigService.GetResponse(request) : new(200, """{ "features": {} }""")
        );
        Assert.True(RemoteFeatures.RewardedEnergy.IsUsingFallback);
        _config.Start(request =>
        {
            LocalConfigService.Profile.Features.Remove(RemoteFeatures.RewardedEnergy.Key);
            return LocalConfigService.GetResponse(request);
        });
        Assert.False(RemoteFeatures.RewardedEnergy.IsUsingFallback);
    }

    [Fact]
    public void WithoutServiceAndCacheTheConfigIsLoadedWithinSeconds()
    {
        _config.Start();
        DataFiles.WriteText("all_config_data.txt", "damaged");
        Settings.Overrides["VeskTimeout"] = "2000";
        Assert.InRange(_config.Start(service: _ => null), 0, 5);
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
        _config.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        _config.Start();
        _config.Start(service: _ => new(status, body));
        Assert.Equal(33, RewardedEnergy);
    }

    [Fact]
    public void EveryFeatureIsReadFromTheServiceTheCacheOrTheBuiltInValues()
    {
        // Without service and cache the built-in values count.
        _config.Start(Unreachable);
        foreach (var feature in RemoteFeatures.All)
            AssertFeatureValue(feature.Key, feature.BuiltInValue, JToken.FromObject(feature.BuiltInValue));

        var published = RemoteFeatures
            .All.Select(feature => (feature.Key, Local: feature.BuiltInValue, Json: ChangeValues(feature.BuiltInValue)))
            .ToList();
        foreach (var (key, _, json) in published)
            _config.Publish(key, json);

        // First the values come from the service, and then from the cache.
        foreach (var service in new[] { null, Unreachable })
        {
            _config.Start(service);
            foreach (var (key, local, json) in published)
                AssertFeatureValue(key, local, json);
        }
    }

    [Fact]
    public void FetchingFromADestroyedEngineStillCallsBack()
    {
        _config.Start();
        var (engine, answers) = (ConfigEngine.GetInstance()!, 0);
        engine.FetchFeatures(_ => answers++, featureSuffix: null, "", useEncryptedFeatures: false);
        ConfigEngine.Destroy();
        engine.FetchFeatures(_ => answers++, featureSuffix: null, "", useEncryptedFeatures: false);
        Assert.Equal(1, answers);
        _config.Bench.RunUntil(() => answers == 2);
    }

    [Fact]
    public void TheLocalConfigServiceWorksOffline()
    {
        Device.IsOnline = false;
        _config.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        _config.Start();
        Assert.Equal(33, RewardedEnergy);
    }

    [Theory]
    [InlineData("???")]
    [InlineData(null)]
    public void AMalformedFeatureIsLoggedAndDoesNotAffectOthers(string? tasks)
    {
        // The second task has no number, so the player would wait for it for ever.
        tasks ??= JsonUtils.Compress("{ BoardTaskData: { TaskList: [{ TaskNo: 1 }, { XP: 4 }] } }");
        _config.Publish(RemoteFeatures.EnergyRefill.Key, new { InitialCost = "dear" });
        _config.Publish(RemoteFeatures.BoardTasks.Key, new { CompressedString = tasks });
        _config.Publish(RemoteFeatures.MetaTasks.Key, new { CompressedString = Convert.ToBase64String("not packed"u8) });
        _config.PublishRules(RemoteFeatures.MainSwitches.Key, """{ "Condition": { "$or": 5 }, "Force": {} }""");
        _config.Publish(RemoteFeatures.Boosters.Key, new { AxeSplitCount = 3 });
        _config.Start();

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
            Assert.Contains(_config.Bench.LogMessages, message => message.StartsWith("Warning") && message.Contains(key));
    }

    [Fact]
    public void ACompressedConfigIsExpanded()
    {
        var table = JsonUtils.Compress("{ CoinMax: 77, BoardTaskData: { TaskList: [{ TaskNo: 1 }] } }");
        _config.Publish(RemoteFeatures.BoardTasks.Key, new { CompressedString = table });
        _config.Start();
        Assert.Equal(77, BalanceConfig.GetActiveBalanceValues().BalanceBoardTaskConfig.CoinMax);
    }

    [Fact]
    public void AConfigWithIsDefaultRestoresTheBuiltInOne()
    {
        const int PublishedCost = 9999;
        _config.Publish(RemoteFeatures.EnergyRefill.Key, new { InitialCost = PublishedCost });
        _config.Start();
        Assert.Equal(PublishedCost, BalanceConfig.GetActiveBalanceValues().BalanceEnergyRefillCost.InitialCost);

        _config.Publish(RemoteFeatures.EnergyRefill.Key, new { IsDefault = true });
        _config.Start();
        Assert.InRange(BalanceConfig.GetActiveBalanceValues().BalanceEnergyRefillCost.InitialCost, 1, PublishedCost - 1);
    }

    [Theory]
    [InlineData("default", "group-a", 1, true)]
    [InlineData("group-a", "default", 0, false)]
    public void APlayerKeepsTheBalanceGroupOfTheFirstProfile(string first, string later, int group, bool variantDictionary)
    {
        foreach (var profile in new[] { first, later })
        {
            Settings.Overrides["ServiceProfile"] = profile;
            _config.Start();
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
        Settings.Overrides["ServiceProfile"] = "tried";
        _config.Publish(RemoteFeatures.RewardedEnergy.Key, 31);
        _config.PublishRules(RemoteFeatures.RewardedEnergy.Key, rules, "tried");
        _config.Start(beforeActivation: () => UserAttributes.SetAttribute("level", 3));
        Assert.Equal(value ?? (int)RemoteFeatures.RewardedEnergy.BuiltInValue, RewardedEnergy);
    }

    [Fact]
    public void ALaunchLinkChoosesTheEnvironmentAndItsKeysAreNotLogged()
    {
        Settings.Overrides["LaunchAddress"] = "ribbonroom://open?env=qa";
        _config.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        _config.Start(beforeActivation: () => ConfigLogger.SetLoggingEnabled(true));
        Assert.Equal((ConfigClient.ClientKeyQA, 33), (ConfigClient.ActiveClientKey, RewardedEnergy));

        _config.Start(service: request => new(404, "Cannot GET " + request.Url));
        Assert.DoesNotContain(_config.Bench.LogMessages, line =>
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
                        ? $$"""{ "featureList": [{ "name": "{{RemoteFeatures.RewardedEnergy.Key}}", "lastUpdated": {{(isQa ? 1 : 5)}} }], "lastTimestamp": 5 }"""
                    : isQa ? $$"""{ "features": { "{{RemoteFeatures.RewardedEnergy.Key}}": { "Rules": [{ "Force": 44 }] } } }"""
                    : $$"""{ "features": { "{{RemoteFeatures.RewardedEnergy.Key}}": { "Rules": [{ "Force": 33 }] }, "{{RemoteFeatures.ShopVersion.Key}}": { "Rules": [{ "Force": 7 }] } } }"""
            );
        }
        _config.Start(Answer);
        Assert.Equal((33, 7), (RewardedEnergy, RemoteFeatures.ShopVersion.Value));
        Settings.Overrides["LaunchAddress"] = "ribbonroom://open?env=qa";
        _config.Start(Answer);
        const int BuiltInShopVersion = 1;
        Assert.Equal((44, BuiltInShopVersion), (RewardedEnergy, RemoteFeatures.ShopVersion.Value));
    }

    [Fact]
    public void AfterAMoveOfTheServiceItsNewUrlIsUsed()
    {
        Settings.Overrides["LaunchAddress"] = "ribbonroom://open?env=prod";
        _config.Start();
        Settings.Overrides["VeskDomainProxy"] = "https://moved.invalid";
        Settings.Overrides["VeskDomainRaw"] = LocalConfigService.Url;
        Assert.Equal(LocalConfigService.Url, ConfigClient.ActiveServiceUrl);
        Settings.Overrides["VeskDomainRaw"] = "";
        Assert.Equal(("https://moved.invalid", "https://moved.invalid"), (ConfigClient.ActiveServiceUrl, ConfigClient.DirectServiceUrl));
    }

    [Fact]
    public void SwitchingExperimentsOffKeepsTheDefaultValuesOfTheFeatures()
    {
        _config.PublishRules(
            RemoteFeatures.RewardedEnergy.Key,
            """{ "Key": "energy", "HashAttribute": "user_id", "Variations": [31, 32] }"""
        );
        _config.Start();
        var engine = ConfigEngine.GetInstance()!;
        Assert.Single(engine.GetAssignments());

        engine.SetOptions(new() { AreExperimentsEnabled = false });
        Assert.Empty(engine.GetAssignments());
        Assert.Equal(ConfigUtils.FeatureSourceDefaultValue, engine.EvaluateFeature(RemoteFeatures.RewardedEnergy.Key).Result.Source);
    }

    [Fact]
    public void AGetRequestReturnsTheServersResponse()
    {
        StartWithPage("/here");
        Assert.Equal(new(IsSuccess: true, 200, "found", Error: null), SendGet("/here"));
    }

    [Fact]
    public void AGetRequestForAMissingPageFailsWithoutABody()
    {
        StartWithPage("/here");
        var missing = SendGet("/gone");
        Assert.Equal((false, 404, null), (missing.IsSuccess, missing.StatusCode, missing.Body));
    }

    [Fact]
    public void AGetRequestFailsOffline()
    {
        StartWithPage("/here");
        Device.IsOnline = false;
        Assert.Equal(new(IsSuccess: false, 550, Body: null, "VeskResponse Error: No internet connection"), SendGet("/here"));
    }

    private void StartWithPage(string path) => _config.Start(service: request => new(request.Url.EndsWith(path) ? 200 : 404, "found"));

    private ConfigRestClient.ConfigResponse SendGet(string path)
    {
        var answer = ConfigRestClient.SendGet(LocalConfigService.Url + path);
        _config.Bench.RunUntil(() => answer.IsCompleted);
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
    private static JToken ChangeValues(object local)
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
