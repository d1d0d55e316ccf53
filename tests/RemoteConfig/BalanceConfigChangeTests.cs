/*
 * Checks how a saved game reacts when the config service delivers a different balance at the next
 * start. A test plays a first session with the old balance, puts the player into a known state,
 * and calls RestartWithConfig, which closes the game, serves one forced feature from a local
 * server and starts again. The assertions then read the save of the second session, so they depend
 * on progress being kept across the restart.
 */
using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

public sealed class BalanceConfigChangeTests : IDisposable
{
    private readonly HeadlessGame _game = new();

    private SavedTasksEntity SavedTasks => _game.GameRoot.PlayerSave.BoardTask;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void ANewTaskTableContinuesAtTheTaskThatMatchesThePlayersXp()
    {
        // With one XP per task, 3 XP pay for tasks 1 to 3, so task 4 has to be the first active
        // one.
        const int Experience = 3;
        _game.Start();
        _game.User.LevelXP = _game.User.TotalXP = Experience;
        // The table is copied to JSON from the running game's balance, so the game must be started
        // first, and only the XP values differ from the old table.
        var table = JObject.FromObject(CurrentGame.Balance.BoardTasksConfig);
        foreach (var task in table["BoardTaskData"]!["TaskList"]!)
            task["XP"] = 1;

        RestartWithConfig(RemoteFeatures.BoardTasks.Key, new { ApplyRollout = true, CompressedString = JsonUtils.Compress($"{table}") });

        Assert.Equal(Experience, _game.User.TotalXP);
        // Each task now gives one point of experience.
        const int TasksWorthExperience = Experience;
        Assert.Equal(TasksWorthExperience, SavedTasks.CompletedMaxTaskNoInRow);
        Assert.Equal(TasksWorthExperience + 1, SavedTasks.ActiveTasks.Min(task => task.TaskNo));
    }

    [Fact]
    public void APlayerWhoLeavesBalanceTestGroupASeesANoticeAndContinuesInGroupB()
    {
        const int GroupB = 1;
        // The profile must be set before the first start, because that start has to put the player
        // into group A for the later B to be a change.
        AppSettings.SettingOverridesByName["ServiceProfile"] = "group-a";
        _game.Start();
        // A value other than 0 makes the reset after the group change visible.
        _game.User.CurrentEnergyPriceIndex = 2;

        RestartWithConfig(RemoteFeatures.BalanceTestGroup.Key, new { Group = "B" });

        Assert.Equal(GroupB, _game.User.BalanceTestEntity!.SavedGroup);
        Assert.Equal(nameof(NoticePopup), _game.PopupName);
        // The tutorials of group A are skipped.
        Assert.Equal(0, _game.User.CurrentEnergyPriceIndex);
        Assert.True(_game.GameRoot.PlayerSave.IsTutorialStepCompleted((int)TutorialStepId.InsertToken));

        CloseNoticeAndOpenBoard();
        Assert.NotEmpty(SavedTasks.ActiveTasks);

        void CloseNoticeAndOpenBoard()
        {
            _game.PressKey(Key.Escape);
            _game.RunFor(1.5f);
            _game.Tap("PlayButton");
            _game.RunFor(3);
        }
    }

    [Fact]
    public void TheNextCharacterCanBeUnlockedIfTheNewTaskTableHasFewerMakeoverTasks()
    {
        // The player has finished 8 tasks, more than the 6 that remain, so the makeover must count
        // as complete.
        ChangeMakeoverTaskCountDuringSecondMakeover(completedTaskCount: 8, newTaskCount: 6);
        AssertThirdCharacterCanBeUnlocked();
    }

    [Fact]
    public void ACompleteMakeoverStaysCompleteIfTheNewTaskTableHasMoreTasks()
    {
        // All ten old tasks are done, and the added tasks 11 and 12 must not reopen the makeover.
        ChangeMakeoverTaskCountDuringSecondMakeover(completedTaskCount: 10, newTaskCount: 12);
        AssertThirdCharacterCanBeUnlocked();
    }

    /// <summary>In the old table, this makeover has ten tasks.</summary>
    private void ChangeMakeoverTaskCountDuringSecondMakeover(int completedTaskCount, int newTaskCount)
    {
        _game.Start();
        _game.SetMakeoverProgress(2, completedTaskCount);
        var table = JObject.FromObject(CurrentGame.Balance.MakeoverTasksConfig);
        var tasks = (JArray)table["MainMetaTaskData"]!["MetaTasks"]!;
        // ToList takes a snapshot, because Remove changes the array that is being enumerated. The
        // limit applies to the task numbers of every level, not just level 2.
        foreach (var task in tasks.Where(task => (int)task["TaskNo"]! > newTaskCount).ToList())
            task.Remove();
        // Numbering continues after the remaining level 2 tasks: ten tasks and a target of 12 add
        // 11 and 12, while a target of 6 adds nothing.
        for (int number = tasks.Count(task => (int)task["Level"]! == 2) + 1; number <= newTaskCount; number++)
            tasks.Add(
                JObject.FromObject(
                    new MakeoverTask
                    {
                        Level = 2,
                        TaskNo = number,
                        Precondition = number,
                    }
                )
            );
        RestartWithConfig(RemoteFeatures.MakeoverTasks.Key, new { CompressedString = JsonUtils.Compress($"{table}") });
    }

    private void AssertThirdCharacterCanBeUnlocked()
    {
        _game.PressKey(Key.Escape);
        _game.RunFor(3);
        _game.Tap("TaskButton");
        _game.RunFor(2);
        _game.Tap("UnlockButton");
        _game.RunFor(2);

        Assert.Equal(3, _game.GameRoot.PlayerSave.Meta.MetaLevel);
        Assert.False(_game.GameRoot.PlayerSave.Meta.WaitingNewCharacter);
    }

    /// <summary>
    /// Wraps the value in a single rule that forces it, and answers requests to the config service
    /// with only this feature. The server must be registered between Close and Start so that the
    /// new session loads the value.
    /// </summary>
    private void RestartWithConfig(string key, object value)
    {
        _game.Close();
        var features = new Dictionary<string, object> { [key] = new { Rules = new[] { new { Force = value } } } };
        Http.AddLocalServer(LocalConfigService.ServiceUrl, _ => new(200, JsonConvert.SerializeObject(new { features })));
        _game.Start();
        _game.RunFor(2);
    }
}
