/*
 * Starts a headless game whose config service is a local server under
 * LocalConfigService.ServiceUrl, and checks how the game copes with the answer. Answers have the
 * form { features: { key: { Rules: [{ Force: config }] } } }, so a test builds or damages a config
 * and wraps it like this. The server must be registered before the Start or Restart that is to
 * read it. The tests share the helpers below, which prepare a damaged config, a race config
 * without one part, or a sewing machine that has already taken items.
 */
using Newtonsoft.Json.Linq;
using static Tests.ItemCodes;

namespace Tests.RemoteConfigTests;

/// <summary>The game with a config service that sends damaged configs or none.</summary>
public sealed class DamagedConfigTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so each case has its own game.
    /// </summary>
    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("empty")]
    [InlineData("null in lists")]
    [InlineData("text")]
    public void ANewPlayerCanPlayEvenIfTheConfigsOfAllFeaturesAreDamaged(string damage)
    {
        const string ErrorWhenConfigsAreApplied = "Exception in rollout";
        PublishDamagedConfigsOfAllFeatures();
        _game.Start();
        _game.RunFor(2);

        // An exception that the game catches and logs would not fail the test by itself, so the
        // log is searched as well.
        Assert.DoesNotContain(_game.LogMessages, message => message.Contains(ErrorWhenConfigsAreApplied));
        Assert.Contains(_game.Board.Items, item => item.IsSpawner());
        Assert.NotEmpty(_game.GameRoot.PlayerSave.BoardTask.ActiveTasks);
        Assert.NotEmpty(CurrentGame.MainBoardData.MakeoverData.GetActiveTasks(_game.GameRoot.PlayerSave.Meta));

        void PublishDamagedConfigsOfAllFeatures()
        {
            // One rule per feature forces the damaged config. The constructor throws if two
            // features have the same key.
            var features = new JObject(
                AllRemoteFeatures.List.Select(feature => new JProperty(
                    feature.Key,
                    new JObject { ["Rules"] = new JArray(new JObject { ["Force"] = CreateDamagedConfig(feature.BuiltInValue, damage) }) }
                ))
            );
            // JSON.NET copies a token that already has a parent, so the same features can be
            // wrapped again for each request.
            Http.AddLocalServer(LocalConfigService.ServiceUrl, _ => new(200, new JObject { ["features"] = features }.ToString()));
        }
    }

    /// <summary>Measures processor time, because other programs may be busy.</summary>
    [Theory]
    [InlineData(int.MaxValue)]
    [InlineData(1_000_000)]
    [InlineData(int.MinValue)]
    public void ACalendarWithAbsurdNumbersDoesNotSlowDownTheGameStart(int number)
    {
        // The limit covers Start and Restart together, and the processor time of all threads in
        // this process counts.
        const int MaxSecondsForTwoStarts = 15;
        PublishCalendarThatConsistsOfNumber();
        var before = Environment.CpuUsage.TotalTime;
        _game.Start();
        // Proves that the number reached the game. If the config had been rejected, the time limit
        // would be met without testing anything.
        Assert.Equal(number, RemoteFeatures.FeatureCalendar.Value.WeeklyRotation!.CycleWeeks);
        _game.Restart();
        Assert.InRange((Environment.CpuUsage.TotalTime - before).TotalSeconds, 0, MaxSecondsForTwoStarts);

        void PublishCalendarThatConsistsOfNumber()
        {
            // Replaces only integers, so texts, booleans and fractions keep their values. With
            // 1000000, a CycleWeeks of 4 would become 1000000, but a WeekIndex of 2 would become
            // 0.
            var calendar = JObject.Parse(Assets.ReadText(BuiltInConfigFiles.GetPath("default_feature_calendar_config")));
            // A week with an absurd index would never take place.
            foreach (var value in calendar.Descendants().OfType<JValue>().Where(value => value.Type == JTokenType.Integer).ToList())
                value.Value = value.Path.EndsWith("WeekIndex") ? 0 : number;
            var feature = new JObject { ["Rules"] = new JArray(new JObject { ["Force"] = calendar }) };
            var answer = new JObject { ["features"] = new JObject { [RemoteFeatures.FeatureCalendar.Key] = feature } };
            Http.AddLocalServer(LocalConfigService.ServiceUrl, _ => new(200, answer.ToString()));
        }
    }

    [Fact]
    public void APlayerStaysInTheBalanceTestGroupIfTheConfigServiceFailsAndTheCacheIsLost()
    {
        const int GroupA = 0;
        AppSettings.SettingOverridesByName["ServiceProfile"] = "group-a";
        _game.Start();
        _game.Close();

        // The file is deleted between the sessions, so the second start finds no cached config
        // and, because of the status 503, no published one.
        PlayerDataFiles.Delete("all_config_data.txt");
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ => new(503));
        _game.Start();

        Assert.Equal(GroupA, _game.User.BalanceTestEntity!.SavedGroup);
        // A player who left the group would skip the tutorials of the group.
        Assert.False(_game.GameRoot.PlayerSave.IsTutorialStepCompleted((int)TutorialStepId.AskSewingMachineLast));
    }

    /// <summary>The machine has already taken nine items, but the published list contains only one.</summary>
    [Theory]
    [InlineData("")]
    // The list would continue at its ninth item, which does not exist.
    [InlineData("'TaskLoopStartIndex': 9,")]
    // The ID of the machine must be 85, without a level.
    [InlineData("'SetIdLevel': '85_1',")]
    public void TheSewingMachineAsksForTheLastItemInTheConfigIfItsListIsTooShort(string wrongMember)
    {
        const string PublishedItem = "82_3";
        // A wrong member ends with a comma, so it can stand before the list. The empty text adds
        // no member.
        Assert.Equal(
            PublishedItem,
            GetItemWantedBySewingMachine(wrongMember + "'ProgressiveItemGoals': [{ 'Index': 1, 'SetID': 82, 'Level': 3 }]")
        );
    }

    [Theory]
    [InlineData("")]
    [InlineData("{ 'Index': 1, 'SetID': 999, 'Level': 1 }")]
    public void TheSewingMachineWantsItsBuiltInItemIfThePublishedItemsDoNotExist(string publishedItems)
    {
        const string BuiltInItem = KnitwearLevel2;
        Assert.Equal(BuiltInItem, GetItemWantedBySewingMachine($"'TaskLoopStartIndex': 1, 'ProgressiveItemGoals': [{publishedItems}]"));
    }

    /// <summary>Returns the item that a sewing machine wants after it has taken nine items.</summary>
    private string GetItemWantedBySewingMachine(string configMembers)
    {
        // JObject.Parse keeps the last of two members with the same name, so a SetIdLevel of
        // '85_1' in configMembers replaces the '85' written before it.
        var feature = new JObject
        {
            ["Rules"] = new JArray(new JObject { ["Force"] = JObject.Parse($"{{ 'SetIdLevel': '85', {configMembers} }}") }),
        };
        var answer = new JObject { ["features"] = new JObject { [RemoteFeatures.SewingMachine.Key] = feature } };
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ => new(200, answer.ToString()));
        _game.StartAtLevel(9);
        _game.Board.Tutorial.MarkStepCompleted(TutorialStepId.UseSewingMachine);
        _game.PutItem(SewingMachineLevel2, 3, 5).Entity.CurrentTaskIndex = 9;
        // The restart makes the game continue with the saved task index. The item must then be
        // looked up again by its cell, because the one from PutItem belongs to the closed session.
        _game.Restart();

        var wantedItem = _game.FindItem(3, 5)!.ItemRuntimeData.ItemWantedByThisMachine!;
        return $"{new ItemInfo(wantedItem.SetID, wantedItem.Level)}";
    }

    [Theory]
    [InlineData("BotConfig")]
    // A race needs four opponents.
    [InlineData("BotConfig.VeskRaceBotConfigItem[3]")]
    // The speed of an opponent.
    [InlineData("BotConfig.VeskRaceBotConfigItem[2].Randomizer.Range")]
    // The chests for the second and the third place.
    [InlineData("MainConfig.Rewards[1].SupRewards")]
    public void ARaceDoesNotTakePlaceIfItsConfigLacksAnEssentialPart(string missingPart)
    {
        StartWithIncompleteRaceConfig(missingPart);

        Assert.False(IsRaceTakingPlace);
        // A race could be missing for other reasons, so the log must also say that this config is
        // the cause.
        Assert.Contains(_game.LogMessages, message => message.Contains(RaceConfigKey + " is not played"));
    }

    [Fact]
    public void ARaceTakesPlaceIfItsConfigLacksOnlyADetailOfAnOpponent()
    {
        // The counterpart of the test above: the check must not refuse a config for each missing
        // member.
        StartWithIncompleteRaceConfig("BotConfig.VeskRaceBotConfigItem[0].Randomizer.BecomeZeroPossibility");

        Assert.True(IsRaceTakingPlace);
        Assert.DoesNotContain(_game.LogMessages, message => message.Contains(RaceConfigKey + " is not played"));
    }

    private const string RaceConfigKey = "qr_pool_race_config";

    private bool IsRaceTakingPlace => _game.GameRoot.FeatureManager.FindRecurringEvent<PoolRaceHandler>(FeatureIDs.PoolRace) != null;

    private void StartWithIncompleteRaceConfig(string missingPart)
    {
        HeadlessGame.EnableGameFeatures("PoolRace");
        var feature = JObject.Parse(Assets.ReadText($"service/default/{RaceConfigKey}.json"));
        // JSON.NET cannot remove the value of a member on its own, so the whole member is removed,
        // as for Randomizer.Range. An array element such as VeskRaceBotConfigItem[3] has the array
        // as its parent and is removed itself. A path that does not exist fails the test with an
        // exception.
        var part = feature.SelectToken("Rules[0].Force." + missingPart)!;
        (part.Parent is JProperty member ? member : part).Remove();
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ =>
            new(200, new JObject { ["features"] = new JObject { [RaceConfigKey] = feature } }.ToString())
        );
        _game.Start();
    }

    private static JToken CreateDamagedConfig(object builtInConfig, string kindOfDamage)
    {
        // The empty object is compressed here, so that unpacking succeeds and the content is what
        // is missing.
        if (kindOfDamage == "empty" && builtInConfig is BalanceConfig.CompressedConfig)
            return new JObject { ["CompressedString"] = JsonUtils.Compress("{}") };
        // Text damage replaces compressed configs too, because the branch above handles only the
        // empty kind.
        if (kindOfDamage != "null in lists")
            return kindOfDamage == "empty" ? new JObject() : "nonsense";
        // A config that names a built-in file is read from that file. Other values are converted
        // to JSON directly.
        var record = builtInConfig is IRemoteConfig marker
            ? JToken.Parse(Assets.ReadText(BuiltInConfigFiles.GetPath(marker.BuiltInConfigName)))
            : JToken.FromObject(builtInConfig);
        // [{...}] becomes [null, {...}], while empty lists and lists of plain values stay as they
        // are. The lists are collected first, because inserting during the enumeration would make
        // it throw. A config that is not an object is returned unchanged.
        foreach (var list in (record as JObject)?.Descendants().OfType<JArray>().ToList() ?? [])
            if (list.First is JObject)
                list.Insert(0, JValue.CreateNull());
        return record;
    }
}
