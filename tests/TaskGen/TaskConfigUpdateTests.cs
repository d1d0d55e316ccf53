using Newtonsoft.Json.Linq;
using Tests.EngineTests;
using Tests.TasksTests;
using static RibbonRoom.BoardTaskDifficultyType;
using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

public sealed class TaskConfigUpdateTests : GeneratedTaskTestBase
{
    private const string ConfigFile = "defaults/default_dynamic_board_task_config.json";

    /// <summary>JSON paths in the config. The tests play with the ratings of the second tier.</summary>
    private const string WholeConfig = "$",
        TierOfLevel9 = "BoardTaskLevelConfigList[?(@.Level == 9)].TierConfigs[1]",
        TierOfLevel10 = "BoardTaskLevelConfigList[?(@.Level == 10)].TierConfigs[1]";

    /// <summary>Cooldowns of <see cref="CreateTierWithThreeSlots"/>, in seconds.</summary>
    private const int EasyCooldown = 180,
        HardCooldown = 600;

    private readonly ContentCopy _content = new();

    public override void Dispose()
    {
        base.Dispose();
        _content.Dispose();
    }

    [Theory]
    [InlineData(19, true)]
    [InlineData(21, false)]
    public void RewardDuringALevelComesAtTwiceItsXpIfTheLevelTakesTwiceTheXp(int levelXp, bool isStillToCome)
    {
        StartAt(14);
        (State.LastLevelXPRequirement, Game.User.LevelXP, Game.User.ComingGifts) = (2 * Handler.GetLevelXpRequirement(), levelXp, null);
        var upcomingRewards = Game.User.GetUpcomingRegularRewards(new() { RegularRewards = [new() { RequiredXP = 10 }] });
        Assert.Equal(isStillToCome, upcomingRewards.Count == 1);
    }

    [Theory]
    [InlineData(WholeConfig, "GlobalResetTasksVersion", false)]
    [InlineData(WholeConfig, "GlobalResetTasksVersion", true)]
    [InlineData(TierOfLevel9, "ResetTasksVersion", false)]
    [InlineData(TierOfLevel9, "PurgeLevelVersion", false)]
    public void RaisedResetVersionReplacesTheTasksOnceAtTheNextStart(string path, string version, bool isNewControlVersion)
    {
        StartAt(9, SportsBag4);
        var before = SlotTasks.ConvertAll(task => task.TaskNo);
        (State.BackupTaskCount, State.BackupRefillDurationIndex) = (99, 2);
        if (isNewControlVersion)
            State.LastLevelXPRequirement = 0;
        PublishConfig(config => (config.SelectToken(path)![version], config["ControlVersion"]) = (1, isNewControlVersion ? 1 : 0));
        var replaced = SlotTasks.ConvertAll(task => task.TaskNo);
        Assert.Equal(4, replaced.Except(before).Count());
        // Only a new control version also resets the backup tasks.
        Assert.Equal(isNewControlVersion ? Handler.CurrentTierConfig!.BackupTaskCount : 99, State.BackupTaskCount);
        Assert.Equal(isNewControlVersion ? 0 : 2, State.BackupRefillDurationIndex);
        Assert.NotEqual(0, State.LastLevelXPRequirement);
        AssertEveryTaskHasACard();

        Reopen();
        Assert.Equal(replaced, SlotTasks.Select(task => task.TaskNo));
    }

    /// <summary>
    /// Intro tasks are the first to ask for new item sets. The items of a removed intro task may no longer be obtainable. Without any intro
    /// tasks, the new sets must be unlocked at once, or no task would ever ask for them.
    /// </summary>
    [Theory]
    [InlineData(1, "87", "86_2")]
    [InlineData(1, "86", "87_3")]
    [InlineData(1, "8", "")]
    [InlineData(0, "8", "86_2 87_3 86_4 87_2")]
    public void ResetRemovesIntroTasksThatTheConfigNoLongerHas(int resetVersion, string removedSetPrefix, string remainingGoals)
    {
        StartAt(7, SewingBox4, SewingMachine1);
        PublishConfig(config =>
        {
            config["GlobalResetTasksVersion"] = resetVersion;
            foreach (var task in config.SelectTokens("StaticLevelConfigs[*].StaticTasks[*]").ToList())
                if (task["Goals"]!.Any(goal => $"{goal["ItemSet"]}".StartsWith(removedSetPrefix)))
                    task.Remove();
        });
        var introTasks = State
            .ActiveTasks.FindAll(task => task.IsStaticTask)
            .Concat(State.PendingIntroBatches.SelectMany(batch => batch.Tasks!));
        Assert.Equal(
            remainingGoals,
            string.Join(' ', introTasks.SelectMany(task => task.Goals!).Select(goal => $"{goal.ItemSet}_{goal.ItemLevel}"))
        );
        Assert.Equal(remainingGoals == "" ? [ClothesSet, ShoeSet] : [], State.UnlockedItemSetIds);
        AssertEveryTaskHasACard();
    }

    [Theory]
    [InlineData(WholeConfig, "GlobalResetCountdownVersion", false)]
    [InlineData(WholeConfig, "GlobalResetCountdownVersion", true)]
    [InlineData(TierOfLevel9, "ResetCountdownVersion", false)]
    public void RaisedCountdownVersionEndsSlotCooldownsAndKeepsTheTasks(string path, string version, bool isNewControlVersion)
    {
        StartAt(9, SportsBag4);
        State.BackupTaskCount = 0;
        Serve(SlotTasks.Find(task => task.Difficulty == Hard)!);
        Assert.Single(State.SlotCooldowns);
        var before = SlotTasks.ConvertAll(task => task.TaskNo);
        State.BackupTaskCount = 2;
        PublishConfig(config => (config.SelectToken(path)![version], config["ControlVersion"]) = (1, isNewControlVersion ? 1 : 0));
        Assert.Empty(State.SlotCooldowns);
        Assert.Equal(4, SlotTasks.Count);
        Assert.Equal(3, SlotTasks.Count(task => before.Contains(task.TaskNo)));
    }

    [Theory]
    [InlineData("GlobalResetTasksVersion", true)]
    [InlineData("GlobalResetCountdownVersion", true)]
    [InlineData("GlobalResetTasksVersion", false)]
    public void NewXpRequirementAppliesFromTheNextLevelOnIfTheControlVersionIsNew(string version, bool isNewControlVersion)
    {
        StartAt(9, SportsBag4);
        var (before, after) = (State.LastLevelXPRequirement, 4 * State.LastLevelXPRequirement);
        PublishConfig(config =>
        {
            foreach (var range in config.SelectTokens("LevelXpConfigs[*].XpRanges[*]"))
                range["XP"] = after;
            (config[version], config["ControlVersion"]) = (1, isNewControlVersion ? 1 : 0);
        });
        Assert.Equal(isNewControlVersion ? before : after, State.LastLevelXPRequirement);
        Game.User.LevelXP = State.LastLevelXPRequirement - 1;
        Serve(SlotTasks[0]);
        Assert.Equal(10, Game.User.Level);
        Assert.Equal(after, State.LastLevelXPRequirement);
    }

    [Fact]
    public void GlobalResetReplacesTheTasksOfANewTierOnlyAtTheStartAfterNext()
    {
        var before = PublishGlobalResetForNewTier(controlVersion: 0);
        for (var start = 0; start < 2; start++)
        {
            Reopen();
            Assert.Equal(0, SlotTasks.Count(task => before.Contains(task.TaskNo)));
        }
    }

    [Fact]
    public void GlobalResetWithANewControlVersionKeepsTheTasksOfANewTier()
    {
        var before = PublishGlobalResetForNewTier(controlVersion: 1);
        for (var start = 0; start < 2; start++)
        {
            Reopen();
            Assert.Equal(4, SlotTasks.Count(task => before.Contains(task.TaskNo)));
        }
    }

    /// <summary>Publishes the reset, which does not replace the tasks at the next start yet, and returns their numbers.</summary>
    private List<int> PublishGlobalResetForNewTier(int controlVersion)
    {
        StartAt(9, SportsBag4);
        var before = SlotTasks.ConvertAll(task => task.TaskNo);
        // No reset was ever applied to a new tier.
        State.AppliedResetTasksVersions.Clear();
        PublishConfig(config => (config["GlobalResetTasksVersion"], config["ControlVersion"]) = (1, controlVersion));
        Assert.Equal(before, SlotTasks.Select(task => task.TaskNo));
        return before;
    }

    [Fact]
    public void ResetOfTheNextLevelReplacesAllTasksAndTheirCardsAtTheLevelUp()
    {
        StartAt(9, SportsBag4);
        PublishConfig(config => config.SelectToken(TierOfLevel10)!["ResetTasksVersion"] = 1);
        State.AppliedResetTasksVersions[$"10_{Handler.CurrentTierConfig!.MinTaskRating}"] = 0;
        var before = SlotTasks.ConvertAll(task => task.TaskNo);
        Game.User.LevelXP = State.LastLevelXPRequirement - 1;
        Serve(SlotTasks[0]);
        Assert.Equal(10, Game.User.Level);
        Assert.Equal(4, SlotTasks.Count);
        Assert.DoesNotContain(SlotTasks, task => before.Contains(task.TaskNo));
        AssertEveryTaskHasACard();
    }

    [Fact]
    public void PlayerBelowTheFirstConfiguredLevelGetsTheTasksOfThatLevel()
    {
        StartAt(9, SportsBag4);
        PublishConfig(config =>
        {
            foreach (var table in (string[])["BoardTaskLevelConfigList", "LevelXpConfigs"])
                config[table] = new JArray(config[table]!.Where(row => (int)row["Level"]! >= 12));
            config["GlobalResetTasksVersion"] = 1;
        });
        Assert.Equal(12, Handler.CurrentLevelConfig!.Level);
        // Zero stands for the XP of the ordinary level table.
        Assert.Equal(0, Handler.GetLevelXpRequirement());
        Assert.Equal(Handler.TotalSlotCount, SlotTasks.Count);
    }

    [Fact]
    public void SlotsWithAListOfGemValuesUseThemInTurn()
    {
        StartAt(9, SportsBag4);
        PublishConfig(config =>
        {
            var tier = config.SelectToken(TierOfLevel9)!;
            tier["ResetTasksVersion"] = 1;
            foreach (var slots in tier["TaskTypes"]!)
                (slots["IsRandom"], slots["CustomGemList"], slots["CustomGemTolerance"]) = (false, new JArray(12, 40), 0.3);
        });
        // Each difficulty has its own list, and only the easy tasks have two slots.
        Assert.Equal([Easy, Easy, Medium, Hard], SlotTasks.Select(task => task.Difficulty));
        int[] targets = [12, 40, 12, 12];
        Assert.All(SlotTasks.Zip(targets), pair => Assert.InRange(pair.First.GemValue / pair.Second, 1 - 0.3f, 1 + 0.3f));
    }

    [Fact]
    public void DoubledXpRequirementDoublesTheXpThatThePlayerHasInTheLevel()
    {
        StartAt(9, SportsBag4);
        var (requirement, total) = (State.LastLevelXPRequirement, Game.User.TotalXP);
        Game.User.LevelXP = 30;
        Game.Board.Save();
        PublishConfig(config =>
        {
            config.SelectToken("LevelXpConfigs[?(@.Level == 9)].XpRanges[1]")!["XP"] = 2 * requirement;
            (config["GlobalXpRolloutVersion"], config["GroupId"]) = (1, 3);
        });
        Assert.Equal(3, State.CurrentGroupId);
        Assert.Equal(2 * requirement, State.LastLevelXPRequirement);
        Assert.Equal(2 * 30, Game.User.LevelXP);
        Assert.Equal(total + 30, Game.User.TotalXP);
    }

    [Fact]
    public void TasksMoveToTheSlotsOfTheNearestGemValuesInANewTier()
    {
        var state = new BoardTaskEntity();
        state.ActiveTasks.AddRange(
            new[] { 40, 9, 5, 8 }.Select(gems => new BoardTaskItem { BoardTaskType = BoardTaskType.GemIndex, GemValue = gems })
        );
        TaskSlotMigration.MoveToNewSlots(state, CreateTierWithThreeSlots());

        // There are four tasks for three slots.
        Assert.Equal(
            ["orphan", "Hard", "Easy", "Easy"],
            state.ActiveTasks.Select(task => task.IsOrphanTask ? "orphan" : $"{task.Difficulty}")
        );
    }

    [Fact]
    public void CooldownMovesToTheNearestSlotOfANewTierAndIsDroppedIfItIsOverThere()
    {
        // 240 seconds are longer than the cooldown of easy slots and shorter than that of hard ones.
        long start = DateUtils.GetCurrentMilliseconds() - 240_000;
        var state = new BoardTaskEntity
        {
            SlotCooldowns =
            [
                new()
                {
                    StartTime = start,
                    GemMin = 35,
                    GemMax = 60,
                },
                new()
                {
                    StartTime = start,
                    GemMin = 2,
                    GemMax = 4,
                },
            ],
        };
        TaskSlotMigration.MoveToNewSlots(state, CreateTierWithThreeSlots());

        Assert.Equal(
            [(Hard, start + HardCooldown * 1000)],
            state.SlotCooldowns.Select(cooldown => (cooldown.Difficulty, cooldown.EndTime))
        );
    }

    [Fact]
    public void CooldownWithoutAStartTimeStartsAgainInANewTier()
    {
        // Early versions saved only the end of a cooldown.
        long now = DateUtils.GetCurrentMilliseconds();
        var state = new BoardTaskEntity { SlotCooldowns = [new() { EndTime = now }, new() { EndTime = now + 1, GemMin = 1 }] };

        TaskSlotMigration.MoveToNewSlots(state, CreateTierWithThreeSlots());

        Assert.Equal([(Easy, now + EasyCooldown * 1000)], state.SlotCooldowns.Select(cooldown => (cooldown.Difficulty, cooldown.EndTime)));
    }

    [Theory]
    [InlineData(29, 29)]
    [InlineData(30, 20)]
    [InlineData(41, 21)]
    public void LevelsAfterTheLoopRepeatIt(int level, int configLevel) =>
        Assert.Equal(configLevel, new DynamicBoardTaskConfig { LevelLoopStart = 20, LevelLoopEnd = 29 }.GetLoopedLevel(level));

    [Fact]
    public void TaskGenerationCanBeSwitchedOffAndOnWithoutLeavingThePlayerWithoutTasks()
    {
        StartAt(9, SportsBag4);
        PublishConfig(config => config["Enabled"] = false);
        Assert.Empty(SlotTasks);
        Assert.All(State.GetActiveTasksInStripPlaces(), task => Assert.InRange(task.LevelCondition, 8, 9));

        PublishConfig(config => config["Enabled"] = true);
        for (int served = 0; served < 30 && !State.DynamicTaskEnabled; served++)
            Serve(State.GetActiveTasksInStripPlaces().MinBy(task => task.TaskNo)!);
        Game.RunFrames(10, 0.1f);

        Assert.Equal(Handler.TotalSlotCount, SlotTasks.Count);
        AssertEveryTaskHasACard();
    }

    [Theory]
    [InlineData(3)]
    [InlineData(9)]
    public void FirstBalanceGroupCorrectsTheXpAndFillsTheTaskStrip(int level)
    {
        Game.StartAtBeginningOfLevel(level);
        Game.User.BalanceTestEntity = new() { SavedGroup = -1 };
        Game.User.TotalXP = 100_000;
        Game.Board.Save();
        Reopen();
        Game.RunFrames(30, 0.1f);

        Assert.False(Game.Master.IsRolloutXpFixPending);
        Assert.Equal(Game.Board.LevelData.GetTotalXPRangeOfLevel(level)[1] - 1, Game.User.TotalXP);
        Assert.InRange(State.GetActiveTasksInStripPlaces().Count, 3, 5);
        AssertEveryTaskHasACard();
        Serve(State.GetActiveTasksInStripPlaces()[0]);
    }

    /// <summary>Returns a tier with two easy slots for tasks worth 10 gems or none, and a hard one for 30 to 50 gems.</summary>
    private static TaskTierConfig CreateTierWithThreeSlots() =>
        new()
        {
            TaskTypes =
            [
                new()
                {
                    DifficultyType = Easy,
                    SlotCount = 2,
                    // The range is not used, as there is a list of values.
                    GemMin = 900,
                    GemMax = 999,
                    IsRandom = false,
                    CustomGemList = [10, 0],
                    CooldownSecond = EasyCooldown,
                },
                new()
                {
                    DifficultyType = Hard,
                    SlotCount = 1,
                    GemMin = 30,
                    GemMax = 50,
                    CooldownSecond = HardCooldown,
                },
            ],
        };

    private void PublishConfig(Action<JObject> change)
    {
        var config = JObject.Parse(Assets.ReadText(ConfigFile));
        change(config);
        _content.Write(ConfigFile, config.ToString());
        Reopen();
    }
}
