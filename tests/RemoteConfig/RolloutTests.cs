using Newtonsoft.Json.Linq;

namespace Tests.RemoteConfigTests;

/// <summary>A player in the middle of the game meets another balance.</summary>
public sealed class RolloutTests : IDisposable
{
    private readonly PlayedGame _game = new();

    private BoardTaskEntity Tasks => _game.Master.BoardEntity.BoardTask;

    public void Dispose() => _game.Dispose();

    [Fact]
    public void UnderANewTaskTableThePlayerGoesOnWithTheTaskThatFitsTheExperience()
    {
        _game.Start();
        _game.User.LevelXP = _game.User.TotalXP = 3;
        var table = JObject.FromObject(Live.Balance.BalanceBoardTaskConfig);
        foreach (var task in table["BoardTaskData"]!["TaskList"]!)
            task["XP"] = 1;

        ReopenWith(Features.KeyBalanceBoardTaskConfig, new { ApplyRollout = true, CompressedString = JsonUtils.GzipCompress($"{table}") });

        Assert.Equal((3, 3), (Tasks.CompletedMaxTaskNoInRow, _game.User.TotalXP));
        Assert.Equal(4, Tasks.ActiveTasks.Min(task => task.TaskNo));
    }

    [Fact]
    public void LeavingGroupAEndsTheLessonsAndLeavesTasksToDo()
    {
        Settings.Overrides["ServiceProfile"] = "group-a";
        _game.Start();
        _game.User.CurrentEnergyPriceIndex = 2;

        ReopenWith(Features.KeyBalanceTest, new { Group = "B" });

        Assert.Equal((1, 0), (_game.User.BalanceTestEntity!.SavedGroup, _game.User.CurrentEnergyPriceIndex));
        Assert.True(_game.Master.BoardEntity.IsTutorialStepCompleted(100));
        Assert.Equal(nameof(NoticePopup), _game.PopupName);

        _game.PressKey(Key.Escape);
        _game.Step(1.5f);
        _game.Tap("PlayButton");
        _game.Step(3);
        Assert.NotEmpty(Tasks.ActiveTasks);
    }

    private void ReopenWith(string key, object value)
    {
        _game.Close();
        var features = new Dictionary<string, object> { [key] = new { Rules = new[] { new { Force = value } } } };
        Http.Serve(LocalConfigService.Address, _ => new(200, JsonConvert.SerializeObject(new { features })));
        _game.Start();
        _game.Step(2);
    }
}
