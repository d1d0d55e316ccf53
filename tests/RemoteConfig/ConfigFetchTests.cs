/*
 * Tests how the game loads its remote config, by restarting a headless game against a local config
 * service. A test publishes values, restarts, and then reads the active values or the paths that
 * were requested. The cache, the settings and the player's save last from one restart to the next,
 * so the order of publishing and restarting matters. To simulate a broken or hanging service, a
 * test passes a function that answers the requests instead. Other tests cover balance groups,
 * rules and profiles, the choice of environment, and single GET requests.
 */
using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

public sealed class ConfigFetchTests : IDisposable
{
    private readonly RemoteConfigTestEnvironment _environment = new();

    /// <summary>
    /// This request fails at once. A function that returns null instead leaves the request open
    /// until its timeout, as in the test without service and cache.
    /// </summary>
    private static readonly Func<HttpRequest, HttpResponse?> RespondAsUnreachableServer = _ => new(0, Error: "No connection");

    /// <summary>Both values differ from the built-in one.</summary>
    private const int PublishedValueOfEnergyPerAd = 33,
        ChangedValueOfEnergyPerAd = 44;

    /// <summary>
    /// The value is read again at each use, because every restart can replace it.
    /// </summary>
    private static int ActiveValueOfEnergyPerAd => RemoteFeatures.EnergyPerRewardedAd.Value;

    public void Dispose() => _environment.Dispose();

    /// <summary>
    /// Drops the measured time, which only one test needs. Without a function the local service
    /// answers with the published values. The action runs before the config is activated, which is
    /// the moment to set attributes that the rules ask for.
    /// </summary>
    private void RestartAndLoadConfig(
        Func<HttpRequest, HttpResponse?>? getConfigServiceResponse = null,
        Action? beforeConfigActivation = null
    ) => _environment.RestartAndMeasureConfigLoadSeconds(getConfigServiceResponse, beforeConfigActivation);

    /// <summary>The service expects 1881 in a request for all values.</summary>
    internal const string RequestPathForAllConfigValues = "features/1881";

    [Fact]
    public void FeaturesAreFetchedOnceIfTheyDoNotChange()
    {
        _environment.PublishConfigValue(RemoteFeatures.EnergyPerRewardedAd.Key, PublishedValueOfEnergyPerAd);
        RestartAndLoadConfig();
        // The list holds only the requests of the latest start. The first start has no cache and
        // asks for everything, while the second only checks for changes and takes the value from
        // the cache.
        Assert.Equal(["check", RequestPathForAllConfigValues], LocalConfigService.RequestedPaths);

        RestartAndLoadConfig();
        Assert.Equal(["check"], LocalConfigService.RequestedPaths);
        Assert.Equal(PublishedValueOfEnergyPerAd, ActiveValueOfEnergyPerAd);
    }

    [Fact]
    public void OnlyChangedFeaturesAreFetched()
    {
        const int PublishedHatTrickId = 7;
        // The request below spells the whole key out, so this prefix has to be "qr_".
        var hatTrickKey = ConfigKeys.FeatureKeyPrefix + "hat_trick_config";
        _environment.PublishConfigValue(RemoteFeatures.EnergyPerRewardedAd.Key, PublishedValueOfEnergyPerAd);
        RestartAndLoadConfig();

        _environment.PublishConfigValue(hatTrickKey, new { MainConfig = new { ID = PublishedHatTrickId } });
        RestartAndLoadConfig();
        // The client appends the names of the changed features to the path, as a JSON list in
        // Base64. Only the feature published since the last start may be in it.
        var changedFeatures = Convert.ToBase64String("""["qr_hat_trick_config"]"""u8);
        Assert.Equal(["check", $"{RequestPathForAllConfigValues}/{changedFeatures}"], LocalConfigService.RequestedPaths);
        Assert.Equal(
            PublishedHatTrickId,
            RemoteConfigEngine
                .GetInstance()!
                .GetConfigValue<HatTrickConfig>(hatTrickKey, evaluateAgain: false, saveToDisk: true)!
                .MainConfig.ID
        );
        // This feature was not part of the second response. Its value has to survive in the cache,
        // so a partial response must be merged and must not replace the cache.
        Assert.Equal(PublishedValueOfEnergyPerAd, ActiveValueOfEnergyPerAd);
    }

    /// <summary>A newer version may know features that the previous one ignored.</summary>
    [Fact]
    public void AllFeaturesAreFetchedAfterAGameUpdate()
    {
        RestartAndLoadConfig();
        const string OlderVersion = "0.1.0";
        // The client stores the version that made the last fetch. Without this line the second
        // start would request only "check", because nothing was published in between.
        KeyValueStore.SetString(RemoteConfigEngine.AppVersionAtLastFetchStoreKey, OlderVersion);
        RestartAndLoadConfig();
        Assert.Equal(["check", RequestPathForAllConfigValues], LocalConfigService.RequestedPaths);
    }

    [Theory]
    [InlineData("")]
    [InlineData("not a cipher text")]
    public void AllFeaturesAreFetchedAgainWhenTheCacheIsLost(string damagedCacheText)
    {
        _environment.PublishConfigValue(RemoteFeatures.EnergyPerRewardedAd.Key, PublishedValueOfEnergyPerAd);
        RestartAndLoadConfig();
        const string CacheFile = "all_config_data.txt";
        // Nothing has changed on the service since the last start, so its check gives no reason to
        // fetch. The client has to notice by itself that the cache is unreadable, or the built-in
        // value would be used.
        PlayerDataFiles.WriteText(CacheFile, damagedCacheText);
        RestartAndLoadConfig();
        Assert.Equal(PublishedValueOfEnergyPerAd, ActiveValueOfEnergyPerAd);
    }

    [Fact]
    public void AFeatureThatIsMissingInAResponseIsFetchedAgain()
    {
        _environment.PublishConfigValue(RemoteFeatures.EnergyPerRewardedAd.Key, PublishedValueOfEnergyPerAd);
        RestartAndLoadConfig();
        // The newer value makes the check list the feature as changed, although the response that
        // follows lacks it.
        _environment.PublishConfigValue(RemoteFeatures.EnergyPerRewardedAd.Key, ChangedValueOfEnergyPerAd);
        AssertChangedValueIsFetchedAgainAfter(wrongResponse: new(200, """{ "features": {} }"""));
    }

    /// <summary>The web cache of the service may be outdated.</summary>
    [Fact]
    public void AFeatureThatIsOutdatedInAResponseIsFetchedAgain()
    {
        // The first start fills this variable, so that start has to come before the variable is
        // passed on as the wrong response. If it were still null, the request would hang and would
        // not return an old value.
        HttpResponse? responseWithOldValue = null;
        _environment.PublishConfigValue(RemoteFeatures.EnergyPerRewardedAd.Key, PublishedValueOfEnergyPerAd);
        RestartAndLoadConfig(SaveAndReturnResponse);
        _environment.PublishConfigValue(RemoteFeatures.EnergyPerRewardedAd.Key, ChangedValueOfEnergyPerAd);
        AssertChangedValueIsFetchedAgainAfter(wrongResponse: responseWithOldValue);

        HttpResponse? SaveAndReturnResponse(HttpRequest request)
        {
            var response = LocalConfigService.GetResponse(request);
            // Only the response with the features is kept. The check must stay truthful, or the
            // client would not know that a newer value exists.
            if (!request.Url.Contains("/check/"))
                responseWithOldValue = response;
            return response;
        }
    }

    /// <summary>Gives the wrong response at the next start, and the right one at the start after it.</summary>
    private void AssertChangedValueIsFetchedAgainAfter(HttpResponse? wrongResponse)
    {
        RestartAndLoadConfig(request => request.Url.Contains("/check/") ? LocalConfigService.GetResponse(request) : wrongResponse);
        // The wrong response has status 200, so the client can't recognise it by an error. It must
        // keep the old value and must not note the feature as up to date, or the next start would
        // not ask for it again.
        Assert.Equal(PublishedValueOfEnergyPerAd, ActiveValueOfEnergyPerAd);
        RestartAndLoadConfig();
        Assert.Equal(ChangedValueOfEnergyPerAd, ActiveValueOfEnergyPerAd);
        // The repeated fetching has to end as soon as the right value has arrived, so this start
        // only sends the check.
        RestartAndLoadConfig();
        Assert.Equal(["check"], LocalConfigService.RequestedPaths);
    }

    [Fact]
    public void AnUnplayableConfigIsRefusedAndThePreviousConfigStays()
    {
        const int ChangedXP = 77,
            ChangedLevel = 4;
        // The clone keeps the changes below out of the built-in values, which serve as the
        // fallback.
        var levels = (JObject)RemoteFeatures.LevelRewards.BuiltInJson.DeepClone();
        // The changed number marks the published table. If the game fell back to the built-in
        // levels after the refusal, the number would be lost and the last assertion would fail.
        levels["LevelData"]!["LevelItems"]![ChangedLevel]!["TotalXP"] = ChangedXP;
        _environment.PublishConfigValue(RemoteFeatures.LevelRewards.Key, levels);
        RestartAndLoadConfig();

        // The game cannot be played without the discovery boxes.
        levels.Remove(nameof(LevelRewardsConfig.DiscoveryBoxConfig));
        _environment.PublishConfigValue(RemoteFeatures.LevelRewards.Key, levels);
        RestartAndLoadConfig();
        Assert.Equal(ChangedXP, BalanceConfig.GetActiveBalanceValues().LevelRewardsConfig.LevelData.LevelItems[ChangedLevel].TotalXP);
    }

    [Fact]
    public void UsingTheBuiltInValueCountsAsAFallbackOnlyIfTheServiceListsTheFeature()
    {
        _environment.PublishConfigValue(RemoteFeatures.EnergyPerRewardedAd.Key, PublishedValueOfEnergyPerAd);
        // The service lists the feature, but does not deliver it.
        RestartAndLoadConfig(request =>
            request.Url.Contains("/check/") ? LocalConfigService.GetResponse(request) : new(200, """{ "features": {} }""")
        );
        // The service has announced a value that never arrived, and there is no cache from an
        // earlier start. Using the built-in value is therefore a real fallback.
        Assert.True(RemoteFeatures.EnergyPerRewardedAd.IsUsingBuiltInFallback);

        // The service no longer lists the feature.
        RestartAndLoadConfig(request =>
        {
            // The function runs for every request, so the key is gone before the first check is
            // answered. A feature that the service doesn't list is expected to use its built-in
            // value, and this is not a fallback.
            LocalConfigService.Profile.ConfigDefinitionsByKey.Remove(RemoteFeatures.EnergyPerRewardedAd.Key);
            return LocalConfigService.GetResponse(request);
        });
        Assert.False(RemoteFeatures.EnergyPerRewardedAd.IsUsingBuiltInFallback);
    }

    [Fact]
    public void TheConfigIsLoadedWithinSecondsWithoutServiceAndCache()
    {
        // The limit leaves room for two timeouts in a row, which take 4 seconds, but not for
        // three.
        const int RequestTimeoutMs = 2000,
            MaxLoadSeconds = 5;
        // This start saves the cache.
        RestartAndLoadConfig();
        // The text is no valid cache, so the client has neither stored values nor a service that
        // answers.
        PlayerDataFiles.WriteText("all_config_data.txt", "damaged");
        AppSettings.SettingOverridesByName["VeskTimeout"] = $"{RequestTimeoutMs}";
        Assert.InRange(
            _environment.RestartAndMeasureConfigLoadSeconds(getConfigServiceResponse: LeaveRequestUnanswered),
            0,
            MaxLoadSeconds
        );
        // With nothing else left, the board must come from the built-in values, and the game can
        // start.
        Assert.NotEmpty(BalanceConfig.GetActiveBalanceValues().InitialBoardConfig.InitialPositionData);

        static HttpResponse? LeaveRequestUnanswered(HttpRequest request) => null;
    }

    /// <summary>
    /// The rows cover an error status, an empty body, JSON of the wrong shape, values of the wrong
    /// type, a number too large for 64 bits, encrypted texts that can't be read, and rules that are
    /// not a list. None of them may stop the start or damage the cache.
    /// </summary>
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
    public void AnInvalidResponseLeavesTheCachedValues(int httpStatus, string body)
    {
        _environment.PublishConfigValue(RemoteFeatures.EnergyPerRewardedAd.Key, PublishedValueOfEnergyPerAd);
        RestartAndLoadConfig();
        // The same body answers each request, whatever its path, so the check gets the invalid
        // text as well.
        RestartAndLoadConfig(getConfigServiceResponse: _ => new(httpStatus, body));
        Assert.Equal(PublishedValueOfEnergyPerAd, ActiveValueOfEnergyPerAd);
    }

    [Fact]
    public void EveryFeatureIsReadFromTheServiceTheCacheOrTheBuiltInValues()
    {
        // There is neither a cache nor a service at this first start, so each feature must give
        // its built-in value.
        RestartAndLoadConfig(RespondAsUnreachableServer);
        foreach (var feature in AllRemoteFeatures.List)
            AssertActiveConfigValue(feature.Key, feature.BuiltInValue, JToken.FromObject(feature.BuiltInValue));

        // Every feature is changed, so a value that still came from the built-in config would be
        // noticed. The list is created once, and the same copies are published and later compared.
        var publishedFeatures = AllRemoteFeatures
            .List.Select(feature => (feature.Key, feature.BuiltInValue, Value: CopyConfigWithChangedValues(feature.BuiltInValue)))
            .ToList();
        publishedFeatures.ForEach(feature => _environment.PublishConfigValue(feature.Key, feature.Value));
        RestartAndLoadConfig();
        AssertPublishedValuesAreUsed();

        // Without the service, the values come from the cache.
        RestartAndLoadConfig(RespondAsUnreachableServer);
        AssertPublishedValuesAreUsed();

        void AssertPublishedValuesAreUsed() =>
            publishedFeatures.ForEach(feature => AssertActiveConfigValue(feature.Key, feature.BuiltInValue, feature.Value));
    }

    [Fact]
    public void AFetchStillCallsItsCallbackAfterTheConfigEngineIsDestroyed()
    {
        RestartAndLoadConfig();
        // The reference is kept because the test goes on using the engine after Destroy.
        var engine = RemoteConfigEngine.GetInstance()!;
        var callbacks = 0;
        // The callbacks show the order. The first fetch is still waiting when the engine is
        // destroyed, and the second fails at once, which makes the count 1. The first must still
        // finish and make it 2, or code that waits for its callback would never go on.
        Fetch();
        RemoteConfigEngine.Destroy();
        Fetch();
        // The second fetch fails at once, while the first one still waits.
        Assert.Equal(1, callbacks);
        _environment.Engine.RunUntil(() => callbacks == 2);

        void Fetch() => engine.FetchConfigDefinitions(_ => callbacks++, encodedConfigKeys: null, "", isResponseEncrypted: false);
    }

    [Fact]
    public void TheLocalConfigServiceWorksOffline()
    {
        // Loading from the local service must not depend on the device's connection, whereas a
        // single GET request is refused offline, as AGetRequestFailsOffline shows.
        Device.IsOnline = false;
        _environment.PublishConfigValue(RemoteFeatures.EnergyPerRewardedAd.Key, PublishedValueOfEnergyPerAd);
        RestartAndLoadConfig();
        Assert.Equal(PublishedValueOfEnergyPerAd, ActiveValueOfEnergyPerAd);
    }

    /// <summary>
    /// The question marks are not even Base64. The makeover tasks in the shared helper cover the
    /// other case, where valid Base64 holds bytes that are not compressed data.
    /// </summary>
    [Fact]
    public void ATaskListThatCannotBeDecompressedIsLoggedAndDoesNotAffectOtherConfigs() =>
        AssertMalformedConfigsAreLoggedAndValidOneIsUsed(malformedTaskList: "???");

    /// <summary>The player would wait for ever for a task without a number.</summary>
    [Fact]
    public void ATaskListWithATaskWithoutANumberIsLoggedAndDoesNotAffectOtherConfigs() =>
        AssertMalformedConfigsAreLoggedAndValidOneIsUsed(
            malformedTaskList: JsonUtils.Compress("{ BoardTaskData: { TaskList: [{ TaskNo: 1 }, { XP: 4 }] } }")
        );

    /// <summary>
    /// Publishes four features that each fail in a different way, and one valid feature beside
    /// them. One start then has to use the valid value, replace the others with built-in values and
    /// log a warning for each of the four.
    /// </summary>
    private void AssertMalformedConfigsAreLoggedAndValidOneIsUsed(string malformedTaskList)
    {
        const int PublishedAxeSplitCount = 3;
        _environment.PublishConfigValue(RemoteFeatures.EnergyRefillPrices.Key, new { InitialCost = "dear" });
        _environment.PublishConfigValue(RemoteFeatures.BoardTasks.Key, new { CompressedString = malformedTaskList });
        _environment.PublishConfigValue(
            RemoteFeatures.MakeoverTasks.Key,
            new { CompressedString = Convert.ToBase64String("not packed"u8) }
        );
        // The mistake is in the condition and not in the value, so the whole rule is published:
        // "$or" needs a list and gets a number.
        _environment.PublishConfigRules(RemoteFeatures.MainSwitches.Key, """{ "Condition": { "$or": 5 }, "Force": {} }""");
        _environment.PublishConfigValue(RemoteFeatures.Boosters.Key, new { AxeSplitCount = PublishedAxeSplitCount });
        RestartAndLoadConfig();

        var balance = BalanceConfig.GetActiveBalanceValues();
        Assert.Equal(PublishedAxeSplitCount, balance.BoostersConfig.AxeSplitCount);
        // The published object has no Values, which must then be an empty collection and not null.
        Assert.Empty(balance.BoostersConfig.Values);
        // The built-in values replace those of the malformed features.
        Assert.True(balance.EnergyRefillPriceConfig.InitialCost > 0);
        Assert.NotEmpty(balance.BoardTasksConfig.ItemValueList);
        string[] malformedFeatures =
        [
            RemoteFeatures.EnergyRefillPrices.Key,
            RemoteFeatures.BoardTasks.Key,
            RemoteFeatures.MakeoverTasks.Key,
            RemoteFeatures.MainSwitches.Key,
        ];
        // Each warning must contain the feature's key, so that the log shows which config has to
        // be corrected.
        foreach (var key in malformedFeatures)
            Assert.Contains(_environment.Engine.LogMessages, message => message.StartsWith("Warning") && message.Contains(key));
    }

    [Fact]
    public void ACompressedConfigIsDecompressed()
    {
        // The text holds the whole config and not just the task list, so CoinMax is read from it
        // as well. The task has a number because a list with an unnumbered task is refused.
        var table = JsonUtils.Compress("{ CoinMax: 77, BoardTaskData: { TaskList: [{ TaskNo: 1 }] } }");
        _environment.PublishConfigValue(RemoteFeatures.BoardTasks.Key, new { CompressedString = table });
        RestartAndLoadConfig();
        Assert.Equal(77, BalanceConfig.GetActiveBalanceValues().BoardTasksConfig.CoinMax);
    }

    [Fact]
    public void AConfigMarkedAsDefaultRestoresTheBuiltInConfig()
    {
        const int PublishedCost = 9999;
        _environment.PublishConfigValue(RemoteFeatures.EnergyRefillPrices.Key, new { InitialCost = PublishedCost });
        RestartAndLoadConfig();
        Assert.Equal(PublishedCost, BalanceConfig.GetActiveBalanceValues().EnergyRefillPriceConfig.InitialCost);

        // The cache still holds the cost of 9999 from the start before. The mark must replace it
        // with the built-in value, although the new object states no cost itself.
        _environment.PublishConfigValue(RemoteFeatures.EnergyRefillPrices.Key, new { IsDefault = true });
        RestartAndLoadConfig();
        // The expected cost is read from the built-in JSON, so the test still works when the
        // content changes.
        var builtInCost = (int)RemoteFeatures.EnergyRefillPrices.BuiltInJson["InitialCost"]!;
        Assert.Equal(builtInCost, BalanceConfig.GetActiveBalanceValues().EnergyRefillPriceConfig.InitialCost);
        // The published cost differs from the built-in one.
        Assert.InRange(builtInCost, 1, PublishedCost - 1);
    }

    private const int BalanceTestGroupA = 0,
        BalanceTestGroupB = 1;

    /// <summary>The default profile belongs to group B.</summary>
    [Fact]
    public void APlayerWhoBeganWithTheDefaultProfileStaysInBalanceTestGroupB() =>
        AssertPlayerStaysInBalanceTestGroup(BalanceTestGroupB, profileAtFirstStart: "default", profileAtSecondStart: "group-a");

    /// <summary>
    /// This is the opposite direction. The default profile alone would put the player into group B,
    /// so the saved group has to win over the profile.
    /// </summary>
    [Fact]
    public void APlayerWhoBeganWithTheProfileOfBalanceTestGroupAStaysInThisGroup() =>
        AssertPlayerStaysInBalanceTestGroup(BalanceTestGroupA, profileAtFirstStart: "group-a", profileAtSecondStart: "default");

    /// <summary>
    /// The first pass starts a new player, whose profile decides the group. The second pass
    /// restarts the same player with the other profile, and the group and everything that depends
    /// on it must stay.
    /// </summary>
    private void AssertPlayerStaysInBalanceTestGroup(int groupNumber, string profileAtFirstStart, string profileAtSecondStart)
    {
        // Only group B gets the variants of items.
        var usesVariantItems = groupNumber == BalanceTestGroupB;
        foreach (var profile in new[] { profileAtFirstStart, profileAtSecondStart })
        {
            // The profile is read during the start, so it has to be set before the restart.
            AppSettings.SettingOverridesByName["ServiceProfile"] = profile;
            RestartAndLoadConfig();
            Assert.Equal(groupNumber, BalanceConfig.GetBalanceTestGroupNumber());
            var itemSets = BalanceConfig.GetActiveBalanceValues().ItemSetsConfigOfMainBoard;
            Assert.Equal(usesVariantItems, itemSets.UseVariantItemDictionary);
            Assert.NotEmpty(itemSets.BalanceSetList);
            Assert.True(RemoteFeatures.EnergyMultiplier.Value.IsActive);
        }
    }

    /// <summary>
    /// The rules in the tests below give 32 or 33, so each result shows where the value came from.
    /// </summary>
    private const int EnergyPerAdInDefaultProfile = 31;

    /// <summary>
    /// The player is at level 3. In the first row 3 is below 99, so the first rule gives 32. In the
    /// second row the first rule needs at least level 99 and is passed over, and the next rule has
    /// no condition and gives 33.
    /// </summary>
    [Theory]
    [InlineData("{ Condition: { level: { $lt: 99 } }, Force: 32 }", 32)]
    [InlineData("{ Condition: { level: { $gte: 99 } }, Force: 32 }, { Force: 33 }", 33)]
    public void TheFirstRuleOfAProfileThatAppliesToThePlayerGivesTheValue(string rules, int expectedValue) =>
        Assert.Equal(expectedValue, GetEnergyPerAdAtPlayerLevel3(rules));

    /// <summary>
    /// A level of 3 fails the condition in the first row, and a coverage of 0 lets no player into
    /// the experiment in the second. The search then goes on in the default profile, which gives
    /// 31.
    /// </summary>
    [Theory]
    [InlineData("{ Condition: { level: { $gte: 99 } }, Force: 32 }")]
    [InlineData("{ Coverage: 0, HashAttribute: 'user_id', Variations: [32, 33] }")]
    public void TheDefaultProfileGivesTheValueIfNoRuleOfTheProfileAppliesToThePlayer(string rules) =>
        Assert.Equal(EnergyPerAdInDefaultProfile, GetEnergyPerAdAtPlayerLevel3(rules));

    /// <summary>
    /// Unlike rules that don't apply to the player, an empty list or a value of 0 does not lead on
    /// to the default profile. The result is the built-in value and not 31.
    /// </summary>
    [Theory]
    [InlineData("{ Force: 0 }")]
    [InlineData("")]
    public void TheBuiltInValueIsUsedIfTheRulesOfAProfileAreEmptyOrGiveZero(string rules)
    {
        var rewardedEnergy = GetEnergyPerAdAtPlayerLevel3(rules);
        Assert.Equal((int)RemoteFeatures.EnergyPerRewardedAd.BuiltInValue, rewardedEnergy);
    }

    /// <summary>
    /// Publishes one value for the default profile and rules for the profile "tried", which the
    /// game is set to use. The text can hold several rules separated by commas, or none, because it
    /// becomes the content of a list.
    /// </summary>
    private int GetEnergyPerAdAtPlayerLevel3(string profileRulesJson)
    {
        AppSettings.SettingOverridesByName["ServiceProfile"] = "tried";
        _environment.PublishConfigValue(RemoteFeatures.EnergyPerRewardedAd.Key, EnergyPerAdInDefaultProfile);
        _environment.PublishConfigRules(RemoteFeatures.EnergyPerRewardedAd.Key, profileRulesJson, "tried");
        // The rules are evaluated when the config is activated, so the level must be set before
        // that moment.
        RestartAndLoadConfig(beforeConfigActivation: () => UserAttributes.Current.SetAttribute("level", 3));
        return ActiveValueOfEnergyPerAd;
    }

    [Fact]
    public void ALaunchLinkChoosesTheEnvironment()
    {
        AppSettings.SettingOverridesByName["LaunchAddress"] = "ribbonroom://open?env=qa";
        _environment.PublishConfigValue(RemoteFeatures.EnergyPerRewardedAd.Key, PublishedValueOfEnergyPerAd);
        RestartAndLoadConfig();
        // The address selects the client key, and the client uses this key for its requests. The
        // local service delivers the published value under this key too.
        Assert.Equal(ConfigClient.QAClientKey, ConfigClient.ActiveClientKey);
        Assert.Equal(PublishedValueOfEnergyPerAd, ActiveValueOfEnergyPerAd);
    }

    [Fact]
    public void TheKeysOfAnEnvironmentAreNotLogged()
    {
        AppSettings.SettingOverridesByName["LaunchAddress"] = "ribbonroom://open?env=qa";
        // With logging switched on, the client writes the messages in which a key could appear.
        RestartAndLoadConfig(beforeConfigActivation: () => ConfigLogger.SetLoggingEnabled(true));
        // The service's error message contains the URL with the key.
        RestartAndLoadConfig(getConfigServiceResponse: request => new(404, "Cannot GET " + request.Url));
        // An error message that was logged unchanged would show the key, because the response
        // above repeats the whole URL.
        Assert.DoesNotContain(_environment.Engine.LogMessages, line => line.Contains(ConfigClient.QAClientKey));
        Assert.DoesNotContain(_environment.Engine.LogMessages, line => line.Contains(ConfigClient.GetDecryptionKey()));
    }

    [Fact]
    public void NoValuesOfProductionAreLeftAfterAChangeToTheTestEnvironment()
    {
        const int ProductionEnergy = 33,
            ProductionShopVersion = 7,
            TestEnergy = 44,
            BuiltInShopVersion = 1;
        // The first start fills the cache with the values of production. The second start uses the
        // same response function but sends the key of the test environment, which makes the
        // function choose the other values.
        RestartAndLoadConfig(GetResponse);
        Assert.Equal(ProductionEnergy, ActiveValueOfEnergyPerAd);
        Assert.Equal(ProductionShopVersion, RemoteFeatures.ShopVersion.Value);

        const string LinkToTestEnvironment = "ribbonroom://open?env=qa";
        AppSettings.SettingOverridesByName["LaunchAddress"] = LinkToTestEnvironment;
        RestartAndLoadConfig(GetResponse);
        // The test environment's value has the time 1 and the cached one has 5. A client that only
        // compared times would keep 33, so the change of environment must make the old cache
        // invalid.
        Assert.Equal(TestEnergy, ActiveValueOfEnergyPerAd);
        // The test environment does not list this feature at all. Its value must return to the
        // built-in 1 and must not stay at production's 7.
        Assert.Equal(BuiltInShopVersion, RemoteFeatures.ShopVersion.Value);

        // The test environment has an older energy value than production, and no shop version.
        static HttpResponse? GetResponse(HttpRequest request)
        {
            var (energyKey, shopKey) = (RemoteFeatures.EnergyPerRewardedAd.Key, RemoteFeatures.ShopVersion.Key);
            // The key in the URL is the only thing that tells the two environments apart, since
            // both use the same service address.
            var isTestEnvironment = request.Url.Contains(ConfigClient.QAClientKey);
            if (request.Url.Contains("/check/"))
            {
                var lastUpdated = isTestEnvironment ? 1 : 5;
                return new(
                    200,
                    $$"""{ "featureList": [{ "name": "{{energyKey}}", "lastUpdated": {{lastUpdated}} }], "lastTimestamp": 5 }"""
                );
            }
            // The space after the opening quotes separates them from the quote that belongs to the
            // JSON text.
            var energyFeature =
                $$""" "{{energyKey}}": { "Rules": [{ "Force": {{(isTestEnvironment ? TestEnergy : ProductionEnergy)}} }] } """;
            var shopFeature = $$""" "{{shopKey}}": { "Rules": [{ "Force": {{ProductionShopVersion}} }] } """;
            // The comma is added together with the shop feature, so the JSON stays valid without
            // it.
            return new(200, $$"""{ "features": { {{energyFeature}} {{(isTestEnvironment ? "" : "," + shopFeature)}} } }""");
        }
    }

    [Fact]
    public void TheNewUrlIsUsedAfterTheConfigServiceHasMoved()
    {
        const string OldUrl = LocalConfigService.ServiceUrl,
            NewUrl = "https://moved.invalid",
            LinkThatSavesTheServiceUrl = "ribbonroom://open?env=prod";
        // The start with this link saves the service URL, and the steps below show when the saved
        // URL is given up.
        AppSettings.SettingOverridesByName["LaunchAddress"] = LinkThatSavesTheServiceUrl;
        RestartAndLoadConfig();

        // The saved URL stays in use while one of the two settings still contains it.
        AppSettings.SettingOverridesByName["VeskDomainProxy"] = NewUrl;
        AppSettings.SettingOverridesByName["VeskDomainRaw"] = OldUrl;
        // The settings are compared at each access, so no restart is needed. The second setting
        // still contains the saved URL, which therefore wins over the new one.
        Assert.Equal(OldUrl, ConfigClient.ActiveServiceUrl);

        AppSettings.SettingOverridesByName["VeskDomainRaw"] = "";
        // Now neither setting contains the saved URL, so it is out of date and the new one is
        // used. The address that bypasses the cache follows as well, although its own setting is
        // empty.
        Assert.Equal(NewUrl, ConfigClient.ActiveServiceUrl);
        Assert.Equal(NewUrl, ConfigClient.ServiceUrlBypassingCache);
    }

    [Fact]
    public void AFeatureWithAnExperimentHasItsDefaultValueWhenExperimentsAreSwitchedOff()
    {
        // A rule with variations instead of a forced value is an experiment. It has no coverage or
        // condition, so the player takes part and gets one assignment.
        _environment.PublishConfigRules(
            RemoteFeatures.EnergyPerRewardedAd.Key,
            """{ "Key": "energy", "HashAttribute": "user_id", "Variations": [31, 32] }"""
        );
        RestartAndLoadConfig();
        var engine = RemoteConfigEngine.GetInstance()!;
        Assert.Single(engine.GetExperimentAssignments());

        // The option works at once and without a restart. The assignment disappears, and
        // evaluating the feature gives neither of the two variations but reports the default value
        // as its source.
        engine.SetExperimentOptions(new() { AreExperimentsEnabled = false });
        Assert.Empty(engine.GetExperimentAssignments());
        Assert.Equal(
            ConfigUtils.DefaultValueSourceName,
            engine.EvaluateConfigDefinition(RemoteFeatures.EnergyPerRewardedAd.Key).Result.Source
        );
    }

    [Fact]
    public void AGetRequestReturnsTheServersResponse()
    {
        StartServerWithOnlyOnePage("/here");
        // The responses are compared by value, so this one line checks the status, the body and
        // the missing error together.
        Assert.Equal(new(IsSuccess: true, StatusCode: 200, Body: "found", Error: null), SendGetRequest("/here"));
    }

    [Fact]
    public void AGetRequestForAMissingPageFailsWithoutABody()
    {
        StartServerWithOnlyOnePage("/here");
        // The server sends the text "found" with the status 404 as well, so the missing body shows
        // that the client drops the text of a failed request.
        var missing = SendGetRequest("/missing");
        Assert.False(missing.IsSuccess);
        Assert.Equal(404, missing.StatusCode);
        Assert.Null(missing.Body);
    }

    [Fact]
    public void AGetRequestFailsOffline()
    {
        StartServerWithOnlyOnePage("/here");
        // The server only answers with 200 or 404, so this status comes from the client itself.
        const int OfflineStatusCode = 550;
        // The device goes offline only now, after the start has finished.
        Device.IsOnline = false;
        var response = SendGetRequest("/here");
        Assert.False(response.IsSuccess);
        Assert.Equal(OfflineStatusCode, response.StatusCode);
        Assert.Null(response.Body);
        Assert.Equal("VeskResponse Error: No internet connection", response.Error);
    }

    /// <summary>
    /// The function also answers the requests that the config sends during the start. Their paths
    /// don't end with the page's path, so they get 404, and the start has to finish without the
    /// service.
    /// </summary>
    private void StartServerWithOnlyOnePage(string path) =>
        RestartAndLoadConfig(getConfigServiceResponse: request => new(request.Url.EndsWith(path) ? 200 : 404, "found"));

    private ConfigServerRequests.ConfigServerResponse SendGetRequest(string path)
    {
        var answer = ConfigServerRequests.SendGetRequest(LocalConfigService.ServiceUrl + path, timeoutSeconds: 10);
        // The request only moves on while the engine runs its frames. Reading Result before it is
        // completed would block the thread that has to run them.
        _environment.Engine.RunUntil(() => answer.IsCompleted);
        return answer.Result;
    }

    /// <summary>
    /// Reads the active value of a feature and compares it as JSON with the expected one. The type
    /// is known only at run time, from the built-in value, so the generic method is called by
    /// reflection.
    /// </summary>
    private static void AssertActiveConfigValue(string key, object builtInValue, JToken expected)
    {
        var read = typeof(RemoteConfigEngine)
            .GetMethod(nameof(RemoteConfigEngine.GetConfigValue))!
            .MakeGenericMethod(builtInValue.GetType())
            .Invoke(RemoteConfigEngine.GetInstance(), [key, false, false]);
        // The built-in value replaces null.
        var (answer, published) = (JToken.FromObject(read!), expected.DeepClone());
        // A published null is not an error, because the game fills the gap. If { A: null, B: 3 }
        // is published and { A: 5, B: 3 } is active, A is set to null in the answer before the
        // comparison. A path that is missing in the answer makes the test fail here.
        foreach (var missingValue in published.SelectTokens("$..*").Where(value => value.Type == JTokenType.Null).ToList())
            answer.SelectToken(missingValue.Path)!.Replace(missingValue.DeepClone());
        // Both texts begin with the key, so a failure names the feature. The comparison is one of
        // formatted text, so the order of the members counts too.
        Assert.Equal($"{key} {published}", $"{key} {answer}");
    }

    /// <summary>Increases all whole numbers and inverts all switches.</summary>
    private static JToken CopyConfigWithChangedValues(object builtInValue)
    {
        // A feature can be a single number or switch, which has no descendants of its own. Inside
        // an array it is found like any nested value, and it is taken out again at the end.
        var json = new JArray(JToken.FromObject(builtInValue));
        // Changes the values in place, so 30 becomes 32 and true becomes false. Whole numbers from
        // int.MaxValue upwards stay the same, as do fractions, texts and nulls. The structure of
        // the JSON is not touched, so it can be changed while the loop runs through it.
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
