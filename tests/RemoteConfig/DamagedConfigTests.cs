using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

/// <summary>The whole game with a config service that sends damaged configs or none.</summary>
public sealed class DamagedConfigTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    public void Dispose() => _game.Dispose();

    [Theory]
    [InlineData("empty")]
    [InlineData("null in lists")]
    [InlineData("text")]
    public void ANewPlayerCanPlayEvenIfTheConfigsOfAllFeaturesAreDamaged(string damage)
    {
        var features = new JObject(
            RemoteFeatures.AllFeatures.Select(feature => new JProperty(
                feature.Key,
                new JObject { ["Rules"] = new JArray(new JObject { ["Force"] = CreateDamagedConfig(feature.BuiltInValue, damage) }) }
            ))
        );
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ => new(200, new JObject { ["features"] = features }.ToString()));
        _game.Start();
        _game.RunFor(2);

        Assert.DoesNotContain(_game.LogMessages, message => message.Contains("Exception in rollout"));
        Assert.Contains(_game.Board.Items, item => item.IsSpawner());
        Assert.NotEmpty(_game.Master.BoardEntity.BoardTask.ActiveTasks);
        Assert.NotEmpty(_game.Master.MainBoardData.MetaData.GetActiveTasks(_game.Master.BoardEntity.Meta));
    }

    [Theory]
    [InlineData(int.MaxValue)]
    [InlineData(1_000_000)]
    [InlineData(int.MinValue)]
    public void ACalendarWithAbsurdNumbersDoesNotSlowDownTheStart(int number)
    {
        var calendar = JObject.Parse(Assets.ReadText(BuiltInConfigFiles.GetPath("default_feature_calendar_config")));
        foreach (var value in calendar.Descendants().OfType<JValue>().Where(value => value.Type == JTokenType.Integer).ToList())
            value.Value = value.Path.EndsWith("WeekIndex") ? 0 : number;
        var feature = new JObject { ["Rules"] = new JArray(new JObject { ["Force"] = calendar }) };
        var answer = new JObject { ["features"] = new JObject { [RemoteFeatures.FeatureCalendar.Key] = feature } };
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ => new(200, answer.ToString()));

        // The test measures processor time, because other programs may keep the computer busy. The second start reads the calendar from the
        // cache.
        var before = Environment.CpuUsage.TotalTime;
        _game.Start();
        Assert.Equal(number, RemoteFeatures.FeatureCalendar.Value.WeeklyRotation!.CycleWeeks);
        _game.Restart();
        Assert.InRange((Environment.CpuUsage.TotalTime - before).TotalSeconds, 0, 15);
    }

    [Fact]
    public void APlayerKeepsTheBalanceGroupAndItsTutorialWithoutServiceAndCache()
    {
        Settings.OverriddenValues["ServiceProfile"] = "group-a";
        _game.Start();
        _game.Close();
        DataFiles.Delete("all_config_data.txt");
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ => new(503));
        _game.Start();
        const int GroupA = 0;
        Assert.Equal(GroupA, _game.User.BalanceTestEntity!.SavedGroup);
        Assert.False(_game.Master.BoardEntity.IsTutorialStepCompleted((int)TutorialStepId.AskSewingMachineLast));
    }

    [Theory]
    [InlineData("'ProgressiveItemGoals': [{ 'Index': 1, 'SetID': 82, 'Level': 3 }]", "82_3")]
    [InlineData("'TaskLoopStartIndex': 9, 'ProgressiveItemGoals': [{ 'Index': 1, 'SetID': 82, 'Level': 3 }]", "82_3")]
    [InlineData("'SetIdLevel': '85_1', 'ProgressiveItemGoals': [{ 'Index': 1, 'SetID': 82, 'Level': 3 }]", "82_3")]
    [InlineData("'TaskLoopStartIndex': 1, 'ProgressiveItemGoals': []", "81_2")]
    [InlineData("'TaskLoopStartIndex': 1, 'ProgressiveItemGoals': [{ 'Index': 1, 'SetID': 999, 'Level': 1 }]", "81_2")]
    public void ASewingMachineAlwaysWantsAnItemEvenIfItsConfigIsIncomplete(string record, string wantedItem)
    {
        var feature = new JObject
        {
            ["Rules"] = new JArray(new JObject { ["Force"] = JObject.Parse($"{{ 'SetIdLevel': '85', {record} }}") }),
        };
        var answer = new JObject { ["features"] = new JObject { [RemoteFeatures.SewingMachine.Key] = feature } };
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ => new(200, answer.ToString()));
        _game.StartAtLevel(9);
        _game.Board.MarkTutorialStepCompleted(TutorialStepId.UseSewingMachine);
        _game.PutItem("85_2", 3, 5).Entity.CurrentTaskIndex = 9;
        _game.Restart();

        var machine = _game.FindItem(3, 5)!;
        Assert.Equal(wantedItem, $"{new ItemInfo(machine.ItemRuntimeData.CurrentGoal!.SetID, machine.ItemRuntimeData.CurrentGoal.Level)}");
    }

    [Theory]
    [InlineData("BotConfig.VeskRaceBotConfigItem[0].Randomizer.BecomeZeroPossibility", true)]
    [InlineData("BotConfig", false)]
    [InlineData("BotConfig.VeskRaceBotConfigItem[3]", false)]
    [InlineData("BotConfig.VeskRaceBotConfigItem[2].Randomizer.Range", false)]
    [InlineData("MainConfig.Rewards[1].SupRewards", false)]
    public void ARaceDoesNotTakePlaceIfItsConfigLacksOpponentsOrChests(string missingPart, bool takesPlace)
    {
        const string Key = "qr_pool_race_config";
        HeadlessEngine.EnableFeatures("PoolRace");
        var feature = JObject.Parse(Assets.ReadText($"service/default/{Key}.json"));
        var part = feature.SelectToken("Rules[0].Force." + missingPart)!;
        (part.Parent is JProperty member ? member : part).Remove();
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ =>
            new(200, new JObject { ["features"] = new JObject { [Key] = feature } }.ToString())
        );
        _game.Start();

        Assert.Equal(
            takesPlace,
            _game.Master.MasterFeatureHandler.GetHandlerEvenIfUninitialized<PoolRaceHandler>(FeatureIDs.PoolRace) != null
        );
        Assert.Equal(!takesPlace, _game.LogMessages.Exists(message => message.Contains(Key + " is not played")));
    }

    private static JToken CreateDamagedConfig(object local, string damage)
    {
        if (damage == "empty" && local is BalanceConfig.CompressedConfig)
            return new JObject { ["CompressedString"] = JsonUtils.Compress("{}") };
        if (damage != "null in lists")
            return damage == "empty" ? new JObject() : "nonsense";
        var record = local is IRemoteConfig marker
            ? JToken.Parse(Assets.ReadText(BuiltInConfigFiles.GetPath(marker.BuiltInConfigName)))
            : JToken.FromObject(local);
        foreach (var list in (record as JObject)?.Descendants().OfType<JArray>().ToList() ?? [])
            if (list.First is JObject)
                list.Insert(0, JValue.CreateNull());
        return record;
    }
}
