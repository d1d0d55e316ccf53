using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

public sealed class FetchTests : IDisposable
{
    private readonly ConfigBench _game = new();

    private static readonly Func<HttpRequest, HttpResponse?> Unreachable = _ => new(0, Error: "No connection");

    private static int RewardedEnergy => RemoteFeatures.RewardedEnergy.Value;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void OnlyWhatChangedIsFetched()
    {
        _game.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        _game.Start();
        Assert.Equal(["check", "features/1881"], LocalConfigService.RequestedPaths);

        _game.Start();
        Assert.Equal(["check"], LocalConfigService.RequestedPaths);
        Assert.Equal(33, RewardedEnergy);

        _game.Publish(ConfigKeys.Prefix + "hat_trick_config", new { MainConfig = new { ID = 7 } });
        _game.Start();
        Assert.Equal(["check", "features/1881/WyJxcl9oYXRfdHJpY2tfY29uZmlnIl0="], LocalConfigService.RequestedPaths);
        Assert.Equal(7, ConfigClient.GetFeatureValue<HatTrickConfigItem>(ConfigKeys.Prefix + "hat_trick_config")!.MainConfig.ID);
        Assert.Equal(33, RewardedEnergy);

        // The game knows more than the version of before.
        Store.SetString(ConfigEngine.LastUpdateAppVersionKey, "0.1.0");
        _game.Start();
        Assert.Equal(["check", "features/1881"], LocalConfigService.RequestedPaths);
    }

    [Theory]
    [InlineData("")]
    [InlineData("not a cipher text")]
    public void ALostCacheIsFetchedAgainThoughNothingChanged(string cache)
    {
        _game.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        _game.Start();
        DataFiles.WriteText("all_config_data.txt", cache);
        _game.Start();
        Assert.Equal(33, RewardedEnergy);
    }

    /// <summary>The list of changes comes from the service itself, the records through a cache on the way.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void WhatAnAnswerLacksIsAskedForAgain(bool isOld)
    {
        HttpResponse? incomplete = new(200, """{ "features": {} }""");
        _game.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        _game.Start(request =>
        {
            var answer = LocalConfigService.GetResponse(request);
            if (isOld && !request.Url.Contains("/check/"))
                incomplete = answer;
            return answer;
        });
        _game.Publish(RemoteFeatures.RewardedEnergy.Key, 44);
        _game.Start(request => request.Url.Contains("/check/") ? LocalConfigService.GetResponse(request) : incomplete);
        Assert.Equal(33, RewardedEnergy);
        _game.Start();
        Assert.Equal(44, RewardedEnergy);
        _game.Start();
        Assert.Equal(["check"], LocalConfigService.RequestedPaths);
    }

    [Fact]
    public void ARecordByWhichNobodyCouldPlayLeavesTheLastOneInForce()
    {
        var levels = (JObject)RemoteFeatures.Levels.BuiltInJson.DeepClone();
        levels["LevelData"]!["LevelItems"]![4]!["TotalXP"] = 77;
        _game.Publish(RemoteFeatures.Levels.Key, levels);
        _game.Start();
        levels.Remove(nameof(BalanceLevelRewardConfigModel.DiscoveryBoxConfig));
        _game.Publish(RemoteFeatures.Levels.Key, levels);
        _game.Start();
        Assert.Equal(77, BalanceConfig.GetActiveBalanceValues().BalanceLevelRewardConfig.LevelData.LevelItems[4].TotalXP);
    }

    [Fact]
    public void WhatNeverCameAndIsWithdrawnIsNoLongerAwaited()
    {
        _game.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        _game.Start(request =>
            request.Url.Contains("/check/") ? LocalConfigService.GetResponse(request) : new(200, """{ "features": {} }""")
        );
        Assert.True(RemoteFeatures.RewardedEnergy.IsUsingFallback);
        _game.Start(request =>
        {
            LocalConfigService.Profile.Features.Remove(RemoteFeatures.RewardedEnergy.Key);
            return LocalConfigService.GetResponse(request);
        });
        Assert.False(RemoteFeatures.RewardedEnergy.IsUsingFallback);
    }

    [Fact]
    public void AHangingServiceAndADamagedCacheCostOnlySeconds()
    {
        _game.Start();
        DataFiles.WriteText("all_config_data.txt", "damaged");
        Settings.Overrides["VeskTimeout"] = "2000";
        Assert.InRange(_game.Start(service: _ => null), 0, 5);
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
    public void ABadAnswerLeavesTheCachedValues(int status, string body)
    {
        _game.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        _game.Start();
        _game.Start(service: _ => new(status, body));
        Assert.Equal(33, RewardedEnergy);
    }

    [Fact]
    public void EveryFeatureComesFromThePackTheCacheOrTheDefaults()
    {
        _game.Start(Unreachable);
        foreach (var feature in RemoteFeatures.All)
            AssertReads(feature.Key, feature.BuiltInValue, JToken.FromObject(feature.BuiltInValue));

        var published = RemoteFeatures
            .All.Select(feature => (feature.Key, Local: feature.BuiltInValue, Json: Changed(feature.BuiltInValue)))
            .ToList();
        foreach (var (key, _, json) in published)
            _game.Publish(key, json);
        foreach (var service in new[] { null, Unreachable })
        {
            _game.Start(service);
            foreach (var (key, local, json) in published)
                AssertReads(key, local, json);
        }
    }

    [Fact]
    public void WhoAskedAnEngineThatHasGoneIsAnsweredToo()
    {
        _game.Start();
        var (engine, answers) = (ConfigEngine.GetInstance()!, 0);
        engine.FetchFeatures(_ => answers++, featureSuffix: null, "", useEncryptedFeatures: false);
        ConfigEngine.Destroy();
        engine.FetchFeatures(_ => answers++, featureSuffix: null, "", useEncryptedFeatures: false);
        Assert.Equal(1, answers);
        _game.Bench.RunUntil(() => answers == 2);
    }

    [Fact]
    public void ThePackIsPartOfTheGameAndNeedsNoNetwork()
    {
        Device.IsOnline = false;
        _game.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        _game.Start();
        Assert.Equal(33, RewardedEnergy);
    }

    [Theory]
    [InlineData("???")]
    [InlineData(null)]
    public void AMalformedFeatureIsNamedAndLeavesTheOthersAlone(string? tasks)
    {
        // A task without a number never comes, and who waits for her waits for ever.
        tasks ??= JsonUtils.Compress("{ BoardTaskData: { TaskList: [{ TaskNo: 1 }, { XP: 4 }] } }");
        _game.Publish(RemoteFeatures.EnergyRefill.Key, new { InitialCost = "dear" });
        _game.Publish(RemoteFeatures.BoardTasks.Key, new { CompressedString = tasks });
        _game.Publish(RemoteFeatures.MetaTasks.Key, new { CompressedString = Convert.ToBase64String("not packed"u8) });
        _game.PublishRules(RemoteFeatures.MainSwitches.Key, """{ "Condition": { "$or": 5 }, "Force": {} }""");
        _game.Publish(RemoteFeatures.Boosters.Key, new { AxeSplitCount = 3 });
        _game.Start();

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
            Assert.Contains(_game.Bench.LogMessages, message => message.StartsWith("Warning") && message.Contains(key));
    }

    [Fact]
    public void ADeliveredTableIsExpandedAndAMarkerMeansTheBuiltInRecord()
    {
        var table = JsonUtils.Compress("{ CoinMax: 77, BoardTaskData: { TaskList: [{ TaskNo: 1 }] } }");
        _game.Publish(RemoteFeatures.BoardTasks.Key, new { CompressedString = table });
        _game.Publish(RemoteFeatures.EnergyRefill.Key, new { InitialCost = 9999 });
        _game.Start();
        Assert.Equal(77, BalanceConfig.GetActiveBalanceValues().BalanceBoardTaskConfig.CoinMax);
        Assert.Equal(9999, BalanceConfig.GetActiveBalanceValues().BalanceEnergyRefillCost.InitialCost);

        _game.Publish(RemoteFeatures.EnergyRefill.Key, new { IsDefault = true });
        _game.Start();
        Assert.InRange(BalanceConfig.GetActiveBalanceValues().BalanceEnergyRefillCost.InitialCost, 1, 9998);
    }

    [Theory]
    [InlineData("default", "group-a", 1, true)]
    [InlineData("group-a", "default", 0, false)]
    public void APlayerKeepsTheFirstProfileWithItsDictionary(string first, string later, int group, bool variantDictionary)
    {
        foreach (var profile in new[] { first, later })
        {
            Settings.Overrides["ServiceProfile"] = profile;
            _game.Start();
            var sets = BalanceConfig.GetActiveBalanceValues().BalanceItemSetConfig;
            Assert.Equal((group, variantDictionary), (BalanceConfig.GetBalanceGroup(), sets.UseVariantItemDictionary));
            Assert.NotEmpty(sets.BalanceSetList);
            Assert.True(RemoteFeatures.EnergyMultiplier.Value.IsActive);
        }
    }

    /// <summary>Without any rule of its own, or with one that gives nothing, a profile does without what the default one has.</summary>
    [Theory]
    [InlineData("{ Condition: { level: { $gte: 99 } }, Force: 32 }", 31)]
    [InlineData("{ Condition: { level: { $lt: 99 } }, Force: 32 }", 32)]
    [InlineData("{ Coverage: 0, HashAttribute: 'user_id', Variations: [32, 33] }", 31)]
    [InlineData("{ Condition: { level: { $gte: 99 } }, Force: 32 }, { Force: 33 }", 33)]
    [InlineData("{ Force: 0 }", null)]
    [InlineData("", null)]
    public void WhomNoRuleOfAProfileFitsPlaysAsUsual(string rules, int? value)
    {
        Settings.Overrides["ServiceProfile"] = "tried";
        _game.Publish(RemoteFeatures.RewardedEnergy.Key, 31);
        _game.PublishRules(RemoteFeatures.RewardedEnergy.Key, rules, "tried");
        _game.Start(beforeActivation: () => UserAttributes.SetAttribute("level", 3));
        Assert.Equal(value ?? (int)RemoteFeatures.RewardedEnergy.BuiltInValue, RewardedEnergy);
    }

    [Fact]
    public void ALinkChoosesTheEnvironmentAndNoKeyIsLogged()
    {
        Settings.Overrides["LaunchAddress"] = "ribbonroom://open?env=qa";
        _game.Publish(RemoteFeatures.RewardedEnergy.Key, 33);
        _game.Start(beforeActivation: () => ConfigLogger.SetLoggingEnabled(true));
        Assert.Equal((ConfigClient.ClientKeyQA, 33), (ConfigClient.ActiveClientKey, RewardedEnergy));

        _game.Start(service: request => new(404, "Cannot GET " + request.Url));
        Assert.DoesNotContain(_game.Bench.LogMessages, line =>
            line.Contains(ConfigClient.ClientKeyQA) || line.Contains(ConfigClient.GetDecryptionKey())
        );
    }

    [Fact]
    public void AnotherEnvironmentBeginsWithTheLocalDefaultsAndItsOwnValues()
    {
        // Production changes it later than the other environment, and that one lacks a feature.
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
        _game.Start(Answer);
        Assert.Equal((33, 7), (RewardedEnergy, RemoteFeatures.ShopVersion.Value));
        Settings.Overrides["LaunchAddress"] = "ribbonroom://open?env=qa";
        _game.Start(Answer);
        Assert.Equal((44, 1), (RewardedEnergy, RemoteFeatures.ShopVersion.Value));
    }

    [Fact]
    public void AChoiceOfAddressDoesNotOutliveAMoveOfTheService()
    {
        Settings.Overrides["LaunchAddress"] = "ribbonroom://open?env=prod";
        _game.Start();
        Settings.Overrides["VeskDomainProxy"] = "https://moved.invalid";
        Settings.Overrides["VeskDomainRaw"] = LocalConfigService.Url;
        Assert.Equal(LocalConfigService.Url, ConfigClient.ActiveServiceUrl);
        Settings.Overrides["VeskDomainRaw"] = "";
        Assert.Equal(("https://moved.invalid", "https://moved.invalid"), (ConfigClient.ActiveServiceUrl, ConfigClient.DirectServiceUrl));
    }

    [Fact]
    public void AnotherContextEndsTheExperimentsAndKeepsTheFeatures()
    {
        _game.PublishRules(
            RemoteFeatures.RewardedEnergy.Key,
            """{ "Key": "energy", "HashAttribute": "user_id", "Variations": [31, 32] }"""
        );
        _game.Start();
        var engine = ConfigEngine.GetInstance()!;
        Assert.Single(engine.GetAssignments());

        engine.SetOptions(new() { AreExperimentsEnabled = false });
        Assert.Empty(engine.GetAssignments());
        Assert.Equal(ConfigUtils.FeatureSourceDefaultValue, engine.EvaluateFeature(RemoteFeatures.RewardedEnergy.Key).Result.Source);
    }

    [Fact]
    public void AnyAddressCanBeAskedAndOfflineNothingIsSent()
    {
        _game.Start(service: request => new(request.Url.EndsWith("/here") ? 200 : 404, "found"));
        Assert.Equal(new(IsSuccess: true, 200, "found", Error: null), Ask("/here"));
        Assert.Equal((false, 404, null), Ask("/gone") is var gone ? (gone.IsSuccess, gone.StatusCode, gone.Body) : default);
        Device.IsOnline = false;
        Assert.Equal(new(IsSuccess: false, 550, Body: null, "VeskResponse Error: No internet connection"), Ask("/here"));

        ConfigRestClient.ConfigResponse Ask(string path)
        {
            var answer = ConfigRestClient.SendGet(LocalConfigService.Url + path);
            _game.Bench.RunUntil(() => answer.IsCompleted);
            return answer.Result;
        }
    }

    private static void AssertReads(string key, object local, JToken expected)
    {
        var read = typeof(ConfigEngine)
            .GetMethod(nameof(ConfigEngine.GetFeatureValue))!
            .MakeGenericMethod(local.GetType())
            .Invoke(null, [key, false, false]);
        // Where a text is null the built-in record speaks.
        var (answer, published) = (JToken.FromObject(read!), expected.DeepClone());
        foreach (var silent in published.SelectTokens("$..*").Where(value => value.Type == JTokenType.Null).ToList())
            answer.SelectToken(silent.Path)!.Replace(silent.DeepClone());
        Assert.Equal($"{key} {published}", $"{key} {answer}");
    }

    /// <summary>The default with its whole numbers raised and its switches turned.</summary>
    private static JToken Changed(object local)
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
