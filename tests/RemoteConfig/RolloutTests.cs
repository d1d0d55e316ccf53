/*
 * Each test brings a player into some state, starts the same HeadlessGame again through
 * RestartWithConfig, which serves one changed feature from a local config service, and then checks
 * what became of the player's progress. The edited tables are made from CurrentGame.Balance, so a
 * test has to start the game before it can build them.
 */
using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

/// <summary>The balance config changes while a player is in the middle of the game.</summary>
public sealed class RolloutTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    /// <summary>
    /// Looked up on each use, so that no test holds on to an entity from before the restart.
    /// </summary>
    private BoardTaskEntity Tasks => _game.Master.BoardEntity.BoardTask;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void AfterAChangeOfTheTaskTableThePlayerContinuesWithTheTaskThatSuitsTheExperience()
    {
        _game.Start();
        _game.User.LevelXP = _game.User.TotalXP = 3;
        // FromObject builds a separate JSON tree, so these edits reach the player only through the
        // published config.
        var table = JObject.FromObject(CurrentGame.Balance.BalanceBoardTaskConfig);
        foreach (var task in table["BoardTaskData"]!["TaskList"]!)
            task["XP"] = 1;

        RestartWithConfig(RemoteFeatures.BoardTasks.Key, new { ApplyRollout = true, CompressedString = JsonUtils.Compress($"{table}") });

        // Three points of experience are now worth three tasks.
        Assert.Equal((3, 3), (Tasks.CompletedMaxTaskNoInRow, _game.User.TotalXP));
        // Tasks 1 to 3 are paid for, so the lowest open number is 4.
        Assert.Equal(4, Tasks.ActiveTasks.Min(task => task.TaskNo));
    }

    [Fact]
    public void APlayerWhoLeavesBalanceGroupAGetsANoticeSkipsItsTutorialsAndStillHasTasks()
    {
        Settings.OverriddenValues["ServiceProfile"] = "group-a";
        _game.Start();
        _game.User.CurrentEnergyPriceIndex = 2;

        RestartWithConfig(RemoteFeatures.BalanceGroup.Key, new { Group = "B" });

        // The config names the group by a letter, the save by a number.
        const int GroupB = 1;
        Assert.Equal(GroupB, _game.User.BalanceTestEntity!.SavedGroup);
        Assert.Equal(0, _game.User.CurrentEnergyPriceIndex);
        Assert.True(_game.Master.BoardEntity.IsTutorialStepCompleted((int)TutorialStepId.InsertToken));
        Assert.Equal(nameof(NoticePopup), _game.PopupName);

        _game.PressKey(Key.Escape);
        _game.RunFor(1.5f);
        _game.Tap("PlayButton");
        _game.RunFor(3);
        Assert.NotEmpty(Tasks.ActiveTasks);
    }

    [Theory]
    [InlineData(8, 6)]
    [InlineData(10, 12)]
    public void ACharacterWhoseMakeoverIsCompleteInTheOldOrNewTableIsFollowedByTheNext(int tasksDone, int tasksInNewTable)
    {
        _game.Start();
        _game.SkipMakeoverTo(2, tasksDone);
        var table = JObject.FromObject(CurrentGame.Balance.BalanceMetaTaskConfig);
        var tasks = (JArray)table["MainMetaTaskData"]!["MetaTasks"]!;
        // ToList completes the query before the first removal, because the array must not change
        // while it is enumerated.
        foreach (var task in tasks.Where(task => (int)task["TaskNo"]! > tasksInNewTable).ToList())
            task.Remove();
        // Fills level 2 up to the wanted size. If ten tasks are left and 12 are wanted, it adds 11
        // and 12; if the count already reaches the target, it adds nothing.
        for (int number = tasks.Count(task => (int)task["Level"]! == 2) + 1; number <= tasksInNewTable; number++)
            tasks.Add(
                JObject.FromObject(
                    new MetaTask
                    {
                        Level = 2,
                        TaskNo = number,
                        Precondition = number,
                    }
                )
            );

        RestartWithConfig(RemoteFeatures.MetaTasks.Key, new { CompressedString = JsonUtils.Compress($"{table}") });
        _game.PressKey(Key.Escape);
        _game.RunFor(3);
        _game.Tap("TaskButton");
        _game.RunFor(2);
        _game.Tap("UnlockButton");
        _game.RunFor(2);

        Assert.Equal(3, _game.Master.BoardEntity.Meta.MetaLevel);
        Assert.False(_game.Master.BoardEntity.Meta.WaitingNewCharacter);
    }

    private void RestartWithConfig(string key, object value)
    {
        // The service is replaced while the game is closed, so that the next start fetches the new
        // value. Every request gets the same answer.
        _game.Close();
        var features = new Dictionary<string, object> { [key] = new { Rules = new[] { new { Force = value } } } };
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ => new(200, JsonConvert.SerializeObject(new { features })));
        _game.Start();
        _game.RunFor(2);
    }
}
