/*
 * Checks what happens to a saved game when the task config or the player's skill rating tier
 * changes. Most tests start at a level, note the saved state, and pass a JSON edit to
 * `PublishConfig`, which writes the config and restarts the game. They then compare tasks,
 * cooldowns and XP requirement with the noted values. Which of these change depends on the version
 * numbers that the edit raises, so the tests vary them separately and together. The slot migration
 * and level loop tests need no running game and call the code directly on small hand-made states.
 */
using Newtonsoft.Json.Linq;
using Tests.TasksTests;
using static RibbonRoom.TaskDifficulty;
using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

public sealed class TaskConfigUpdateTests : GeneratedTaskTestBase
{
    private const string TaskConfigFile = "defaults/default_dynamic_board_task_config.json";

    /// <summary>
    /// The filters find a row by its level, but the tier by its position. Index 1 has to be the
    /// tier that the test player is in, or the edits would change a tier that the game does not
    /// read in these tests.
    /// </summary>
    private const string ConfigRootJsonPath = "$",
        JsonPathOfSkillRatingTierAtLevel9 = "BoardTaskLevelConfigList[?(@.Level == 9)].TierConfigs[1]",
        JsonPathOfSkillRatingTierAtLevel10 = "BoardTaskLevelConfigList[?(@.Level == 10)].TierConfigs[1]";

    /// <summary>
    /// The gap between the two cooldowns matters: `MsSinceStartOfCooldown` is 240 seconds, so a
    /// cooldown of that age is over in an easy slot and still has 360 seconds left in a hard one.
    /// </summary>
    private const int EasyTaskSlotCooldownSeconds = 180,
        HardTaskSlotCooldownSeconds = 600;

    /// <summary>
    /// The four slots at level 9 are two easy, one medium and one hard.
    /// </summary>
    private const int XpRequiredForReward = 10,
        TaskSlotCount = 4;

    /// <summary>Items that the first two intro tasks of level 7 ask for.</summary>
    private const string ClothesLevel2 = "86_2",
        ShoesLevel3 = "87_3";

    /// <summary>Items that the other intro tasks of level 7 ask for.</summary>
    private const string ClothesLevel4 = "86_4",
        ShoesLevel2 = "87_2";

    private readonly ContentFolderCopy _content = new();

    public override void Dispose()
    {
        // The base class cleans up while the content copy still exists.
        base.Dispose();
        _content.Dispose();
    }

    /// <summary>
    /// The config has halved the XP of the current level. Older saves lack the rewards that are still to come, so the game calculates them
    /// from the config.
    /// </summary>
    [Theory]
    [InlineData(2 * XpRequiredForReward - 1, true)]
    [InlineData(2 * XpRequiredForReward + 1, false)]
    public void RewardsDuringALevelNeedTwiceTheXpIfTheLevelNeedsTwiceTheConfiguredXp(int levelXp, bool isRewardUpcoming)
    {
        // The saved requirement is made twice the configured one, so a reward configured at 10 XP
        // is due at 20. With 19 XP it is still to come, and with 21 XP it has been passed.
        StartAtLevel(14);
        SavedTasks.LastLevelXPRequirement = 2 * Handler.GetLevelXpRequirement();
        Game.User.LevelXP = levelXp;
        // Null stands for an older save without stored rewards, which makes the game derive them
        // from the config passed below.
        Game.User.ComingGifts = null;
        var upcomingRewards = Game.User.GetUnearnedRewardsBeforeLevelUp(
            new() { RegularRewards = [new() { RequiredXP = XpRequiredForReward }] }
        );
        Assert.Equal(isRewardUpcoming, upcomingRewards.Count == 1);
    }

    /// <summary>
    /// The same reset can be requested for the whole config or for one tier. `ControlVersion` stays
    /// untouched here, and that is why the odd backup values 99 and 2 have to survive.
    /// </summary>
    [Theory]
    [InlineData(ConfigRootJsonPath, "GlobalResetTasksVersion")]
    [InlineData(JsonPathOfSkillRatingTierAtLevel9, "ResetTasksVersion")]
    [InlineData(JsonPathOfSkillRatingTierAtLevel9, "PurgeLevelVersion")]
    public void RaisingTheTaskResetVersionReplacesTheTasksOnceAndKeepsTheBackupTasks(string jsonPath, string versionName)
    {
        const int BackupTasks = 99,
            BackupRefills = 2;
        // The path `$` selects the root object itself, so one lambda can set a version at the root
        // or inside a tier.
        AssertTasksAreReplacedOnce(BackupTasks, BackupRefills, config => config.SelectToken(jsonPath)![versionName] = 1);
        Assert.Equal(BackupTasks, SavedTasks.BackupTaskCount);
        Assert.Equal(BackupRefills, SavedTasks.BackupRefillDurationIndex);
    }

    /// <summary>
    /// Raises the config version together with the reset version. The backup count then comes from
    /// the tier config and the refill index starts at 0 again, in contrast to the test above.
    /// </summary>
    [Fact]
    public void TaskResetWithANewConfigVersionAlsoResetsTheBackupTasks()
    {
        AssertTasksAreReplacedOnce(backupTaskCount: 99, backupRefillIndex: 2, config =>
            (config["GlobalResetTasksVersion"], config["ControlVersion"]) = (1, 1)
        );
        Assert.Equal(Handler.Tier!.Config.BackupTaskCount, SavedTasks.BackupTaskCount);
        Assert.Equal(0, SavedTasks.BackupRefillDurationIndex);
    }

    /// <summary>If the save already has an XP requirement, a new config version does not change it during the level.</summary>
    [Fact]
    public void NewTaskConfigVersionSetsTheXpRequirementIfTheSaveHasNone()
    {
        // Zero marks the requirement as missing. The restart has to fill it in although the config
        // version is new, which would otherwise leave a saved requirement alone until the next
        // level.
        StartAtLevel(9, SportsBagLevel4);
        SavedTasks.LastLevelXPRequirement = 0;
        PublishTaskResetAndRestart(controlVersion: 1);
        Assert.NotEqual(0, SavedTasks.LastLevelXPRequirement);
    }

    /// <summary>
    /// Restarts twice: the first start sees the raised version and must replace the tasks, the
    /// second sees the same version and must not. Callers check the backup values after this, so
    /// those have to hold through both starts.
    /// </summary>
    private void AssertTasksAreReplacedOnce(int backupTaskCount, int backupRefillIndex, Action<JObject> changeConfig)
    {
        StartAtLevel(9, SportsBagLevel4);
        var before = TaskNumbersInSlots;
        (SavedTasks.BackupTaskCount, SavedTasks.BackupRefillDurationIndex) = (backupTaskCount, backupRefillIndex);

        PublishConfig(changeConfig);
        var replaced = TaskNumbersInSlots;
        // Four new numbers are needed to reach the count. A single task kept from before would
        // lower it to three.
        Assert.Equal(TaskSlotCount, replaced.Except(before).Count());
        Assert.NotEqual(0, SavedTasks.LastLevelXPRequirement);
        AssertEveryTaskHasACard();

        // The config is unchanged now, so a reset that was not recorded as done would show up here
        // as different task numbers.
        RestartOnBoard();
        Assert.Equal(replaced, TasksInSlots.Select(task => task.TaskNo));
    }

    /// <summary>
    /// Lists the goals of open intro tasks first and then those of waiting batches, as set and
    /// level, such as `86_2`. The query is partly deferred, so a caller that compares across a
    /// restart has to copy the result first.
    /// </summary>
    private IEnumerable<string> GoalsOfIntroTasks =>
        SavedTasks
            .ActiveTasks.FindAll(task => task.IsStaticTask)
            .Concat(SavedTasks.PendingIntroBatches.SelectMany(batch => batch.Tasks!))
            .SelectMany(task => task.Goals!)
            .Select(goal => $"{goal.ItemSet}_{goal.ItemLevel}");

    /// <summary>The items of a removed intro task may no longer be available.</summary>
    [Theory]
    // The third intro task asks for both, so it is always removed.
    [InlineData(ShoeSetId, ClothesLevel2)]
    [InlineData(ClothesSetId, ShoesLevel3)]
    public void TaskResetRemovesIntroTasksThatTheConfigNoLongerHas(int setIdWithoutIntroTasks, string remainingGoal)
    {
        // Without the shoe set, the task for `87_3` and the one for `86_4` and `87_2` disappear,
        // which leaves `86_2`. Without the clothes set, `87_3` is left.
        StartAtLevel(7, SewingBoxLevel4, SewingMachineLevel1);
        PublishConfigWithoutIntroTasks([setIdWithoutIntroTasks], resetVersion: 1);
        Assert.Equal([remainingGoal], GoalsOfIntroTasks);
        // While one intro task remains, neither set is listed as unlocked, not even the one that
        // has lost all its intro tasks.
        Assert.Empty(SavedTasks.UnlockedItemSetIds);
        AssertEveryTaskHasACard();
    }

    /// <summary>Intro tasks are the first to ask for new item sets.</summary>
    [Fact]
    public void NewItemSetsAreUnlockedAtOnceIfAResetRemovesAllTheirIntroTasks()
    {
        StartAtLevel(7, SewingBoxLevel4, SewingMachineLevel1);
        // Together the two sets cover all three intro tasks, so none is left to introduce them and
        // the reset itself has to unlock both.
        PublishConfigWithoutIntroTasks([ClothesSetId, ShoeSetId], resetVersion: 1);
        Assert.Empty(GoalsOfIntroTasks);
        Assert.Equal([ClothesSetId, ShoeSetId], SavedTasks.UnlockedItemSetIds);
        AssertEveryTaskHasACard();
    }

    [Fact]
    public void IntroTasksRemovedFromTheConfigStayUntilTheTasksAreReset()
    {
        StartAtLevel(7, SewingBoxLevel4, SewingMachineLevel1);
        // The copy fixes the goals as they are before the restart. The expected four goals belong
        // to three tasks, as the last two are asked for together.
        var goalsBefore = GoalsOfIntroTasks.ToList();
        Assert.Equal([ClothesLevel2, ShoesLevel3, ClothesLevel4, ShoesLevel2], goalsBefore);
        // The reset version is not raised, so the saved intro tasks outlive their removal from the
        // config and the sets stay locked.
        PublishConfigWithoutIntroTasks([ClothesSetId, ShoeSetId], resetVersion: 0);
        Assert.Equal(goalsBefore, GoalsOfIntroTasks);
        Assert.Empty(SavedTasks.UnlockedItemSetIds);
        AssertEveryTaskHasACard();
    }

    /// <summary>
    /// Drops a task as soon as one of its goals uses a listed set, even if its other goals do not.
    /// Callers choose with `resetVersion` whether the game also applies the removal to saved tasks:
    /// 1 triggers the reset, 0 does not.
    /// </summary>
    private void PublishConfigWithoutIntroTasks(int[] itemSetIds, int resetVersion) =>
        PublishConfig(config =>
        {
            config["GlobalResetTasksVersion"] = resetVersion;
            // The matches are copied to a list first, because removing a task changes the array
            // that the query is still walking through.
            foreach (var task in config.SelectTokens("StaticLevelConfigs[*].StaticTasks[*]").ToList())
                if (task["Goals"]!.Any(goal => itemSetIds.Contains((int)goal["ItemSet"]!)))
                    task.Remove();
        });

    /// <summary>
    /// A cooldown reset frees waiting slots but leaves open tasks alone, unlike a task reset. The
    /// cases show that this holds for the global version, with or without a new config version, and
    /// for the version of a single tier.
    /// </summary>
    [Theory]
    [InlineData(ConfigRootJsonPath, "GlobalResetCountdownVersion", 0)]
    [InlineData(ConfigRootJsonPath, "GlobalResetCountdownVersion", 1)]
    [InlineData(JsonPathOfSkillRatingTierAtLevel9, "ResetCountdownVersion", 0)]
    public void RaisingTheCooldownResetVersionEndsSlotCooldownsAndKeepsTheTasks(string jsonPath, string versionName, int controlVersion)
    {
        StartAtLevel(9, SportsBagLevel4);
        // Without a backup task, the slot starts a cooldown.
        SavedTasks.BackupTaskCount = 0;
        CompleteTask(TasksInSlots.Find(task => task.Difficulty == Hard)!);
        Assert.Single(SavedTasks.SlotCooldowns);
        var tasksBefore = TaskNumbersInSlots;
        // The slot needs a backup task after its cooldown.
        SavedTasks.BackupTaskCount = 2;

        PublishConfig(config => (config.SelectToken(jsonPath)![versionName], config["ControlVersion"]) = (1, controlVersion));

        Assert.Empty(SavedTasks.SlotCooldowns);
        const int TasksInOtherSlots = TaskSlotCount - 1;
        // Three old numbers among four tasks mean that exactly one task is new, the one in the
        // slot that was waiting.
        Assert.Equal(TasksInOtherSlots, TasksInSlots.Count(task => tasksBefore.Contains(task.TaskNo)));
        // The slot whose cooldown has ended has a new task too.
        Assert.Equal(TaskSlotCount, TasksInSlots.Count);
    }

    /// <summary>
    /// With a new config version, the level in progress keeps its requirement, whichever reset
    /// accompanies it. If level 9 needed 100 XP and the config now says 400, the player still
    /// finishes level 9 at 100 and needs 400 in level 10.
    /// </summary>
    [Theory]
    [InlineData("GlobalResetTasksVersion")]
    [InlineData("GlobalResetCountdownVersion")]
    public void NewXpRequirementAppliesFromTheNextLevelOnIfTheTaskConfigVersionIsNew(string raisedVersionName)
    {
        StartAtLevel(9, SportsBagLevel4);
        var (before, after) = (SavedTasks.LastLevelXPRequirement, 4 * SavedTasks.LastLevelXPRequirement);
        PublishLevelXpRequirement(after, raisedVersionName, controlVersion: 1);
        Assert.Equal(before, SavedTasks.LastLevelXPRequirement);
        CompletePlayerLevel9();
        Assert.Equal(after, SavedTasks.LastLevelXPRequirement);
    }

    /// <summary>
    /// The counterpart of the test above: without a new config version, the task reset takes over
    /// the new requirement during the level. Level 9 is then completed against the raised value.
    /// </summary>
    [Fact]
    public void NewXpRequirementAppliesAtOnceAfterATaskResetWithoutANewConfigVersion()
    {
        StartAtLevel(9, SportsBagLevel4);
        var after = 4 * SavedTasks.LastLevelXPRequirement;
        PublishLevelXpRequirement(after, "GlobalResetTasksVersion", controlVersion: 0);
        Assert.Equal(after, SavedTasks.LastLevelXPRequirement);
        CompletePlayerLevel9();
        Assert.Equal(after, SavedTasks.LastLevelXPRequirement);
    }

    /// <summary>
    /// Sets the same XP in all ranges of all levels. The callers can therefore expect one value
    /// both in level 9 and after the step to level 10.
    /// </summary>
    private void PublishLevelXpRequirement(int xp, string versionToRaise, int controlVersion) =>
        PublishConfig(config =>
        {
            foreach (var range in config.SelectTokens("LevelXpConfigs[*].XpRanges[*]"))
                range["XP"] = xp;
            (config[versionToRaise], config["ControlVersion"]) = (1, controlVersion);
        });

    /// <summary>
    /// Puts the player one XP short of the saved requirement, so a task that gives any XP completes
    /// the level. The saved value is used, not the configured one, because the two differ in some
    /// callers. The final check guards against a jump of more than one level.
    /// </summary>
    private void CompletePlayerLevel9()
    {
        Game.User.LevelXP = SavedTasks.LastLevelXPRequirement - 1;
        CompleteTask(TasksInSlots[0]);
        Assert.Equal(10, Game.User.Level);
    }

    /// <summary>The first start in a new tier skips all resets.</summary>
    [Fact]
    public void ATaskResetWaitsUntilTheSecondGameStartIfOnlyTheSkillRatingTierIsNew()
    {
        // Three starts follow. The first one meets an unknown tier and skips the reset, the second
        // applies it, and the third proves that it is not repeated.
        var tasksBefore = StartInNewSkillRatingTierAndGetTaskNumbers();
        PublishTaskResetAndRestart(controlVersion: 0);
        Assert.Equal(tasksBefore, TaskNumbersInSlots);

        // The tier is known since the previous start, but the raised version has not been applied
        // yet, so the reset is still due.
        RestartOnBoard();
        var newTasks = TaskNumbersInSlots;
        Assert.Empty(newTasks.Intersect(tasksBefore));

        RestartOnBoard();
        Assert.Equal(newTasks, TaskNumbersInSlots);
    }

    /// <summary>The first start in a new tier skips all resets. With a new config version, the global reset then counts as done.</summary>
    [Fact]
    public void ATaskResetIsSkippedIfTheSkillRatingTierAndTheConfigVersionAreNew()
    {
        var tasksBefore = StartInNewSkillRatingTierAndGetTaskNumbers();
        PublishTaskResetAndRestart(controlVersion: 1);
        Assert.Equal(tasksBefore, TaskNumbersInSlots);

        // In the test above, the delayed reset came with the second start. The loop covers that
        // start and one more, to show that the reset is dropped and not just postponed further.
        for (var restart = 0; restart < 2; restart++)
        {
            RestartOnBoard();
            Assert.Equal(tasksBefore, TaskNumbersInSlots);
        }
    }

    /// <summary>
    /// Builds a new list on each call, so a value taken before a restart or level-up stays as it
    /// was and can be compared afterwards.
    /// </summary>
    private List<int> TaskNumbersInSlots => TasksInSlots.ConvertAll(task => task.TaskNo);

    /// <summary>
    /// Returns the task numbers before any config change. The next start has to be the one that
    /// publishes the config, since a start in between would already make the tier known.
    /// </summary>
    private List<int> StartInNewSkillRatingTierAndGetTaskNumbers()
    {
        StartAtLevel(9, SportsBagLevel4);
        // Makes the tier new to the player.
        SavedTasks.AppliedResetTasksVersions.Clear();
        return TaskNumbersInSlots;
    }

    /// <summary>
    /// The restart happens inside `PublishConfig` and counts as the first start with the new
    /// versions. Callers add further restarts themselves.
    /// </summary>
    private void PublishTaskResetAndRestart(int controlVersion) =>
        PublishConfig(config => (config["GlobalResetTasksVersion"], config["ControlVersion"]) = (1, controlVersion));

    [Fact]
    public void ATaskResetConfiguredForTheNextLevelReplacesAllTasksAtTheLevelUp()
    {
        StartAtLevel(9, SportsBagLevel4);
        // The player is still in level 9, so this restart leaves the reset pending. The record set
        // below must follow it: version 0 is noted as applied for level 10, and the configured 1
        // is higher. Its key combines the level with the rating of the current tier, so it fits
        // only if the level 10 tier has the same minimum rating.
        PublishConfig(config => config.SelectToken(JsonPathOfSkillRatingTierAtLevel10)!["ResetTasksVersion"] = 1);
        // Resets apply only to a tier that the player already knows.
        SavedTasks.AppliedResetTasksVersions[$"10_{Handler.Tier!.Config.MinTaskRating}"] = 0;
        var before = TaskNumbersInSlots;
        CompletePlayerLevel9();
        Assert.Equal(TaskSlotCount, TasksInSlots.Count);
        // One task leaves its slot because it was completed. The other three would stay without
        // the reset, so finding none of the old numbers proves that it ran.
        Assert.DoesNotContain(TasksInSlots, task => before.Contains(task.TaskNo));
        AssertEveryTaskHasACard();
    }

    /// <summary>
    /// Cuts both level tables down to level 12 and above while the player is in level 9. The task
    /// lookup then falls forward to the first row that exists, but the XP lookup does not.
    /// </summary>
    [Fact]
    public void PlayerBelowTheFirstConfiguredLevelGetsTheTasksButNotTheXpRequirementOfThatLevel()
    {
        const int FirstConfiguredLevel = 12;
        StartAtLevel(9, SportsBagLevel4);
        PublishConfig(config =>
        {
            foreach (var table in (string[])["BoardTaskLevelConfigList", "LevelXpConfigs"])
                config[table] = new JArray(config[table]!.Where(row => (int)row["Level"]! >= FirstConfiguredLevel));
            // The reset makes the game refill the slots from the level 12 tier; otherwise the
            // tasks saved under the level 9 config would stay.
            config["GlobalResetTasksVersion"] = 1;
        });
        Assert.Equal(FirstConfiguredLevel, Handler.Tier!.LevelConfig.Level.Number);
        // Zero means that the level table defines the XP.
        Assert.Equal(0, Handler.GetLevelXpRequirement());
        Assert.Equal(Handler.Tier!.Config.TotalSlotCount, TasksInSlots.Count);
    }

    [Fact]
    public void TasksOfOneDifficultyGetTheConfiguredGemPricesInOrder()
    {
        const int FirstValue = 12,
            SecondValue = 40;
        // Allows 8.4 to 15.6 gems for a target of 12, and 28 to 52 for a target of 40. The ranges
        // do not overlap, so a passing test also proves the order of the prices.
        const float Tolerance = 0.3f;
        StartAtLevel(9, SportsBagLevel4);
        PublishConfig(config =>
        {
            var tier = config.SelectToken(JsonPathOfSkillRatingTierAtLevel9)!;
            // Without a reset the open tasks would keep the prices they were created with.
            tier["ResetTasksVersion"] = 1;
            foreach (var slots in tier["TaskTypes"]!)
                (slots["IsRandom"], slots["CustomGemList"], slots["CustomGemTolerance"]) = (
                    false,
                    new JArray(FirstValue, SecondValue),
                    Tolerance
                );
        });
        // Only the easy tasks have two slots.
        Assert.Equal([Easy, Easy, Medium, Hard], TasksInSlots.Select(task => task.Difficulty));
        // The list starts anew for each difficulty: the second easy slot gets 40, while the single
        // medium and hard slots both get the first value, 12.
        int[] targets = [FirstValue, SecondValue, FirstValue, FirstValue];
        Assert.All(TasksInSlots.Zip(targets), pair => Assert.InRange(pair.First.GemValue / pair.Second, 1 - Tolerance, 1 + Tolerance));
    }

    [Fact]
    public void DoubledXpRequirementDoublesTheXpThatThePlayerHasInTheLevel()
    {
        const int LevelXp = 30,
            NewGroup = 3;
        StartAtLevel(9, SportsBagLevel4);
        var (requirementBefore, totalXpBefore) = (SavedTasks.LastLevelXPRequirement, Game.User.TotalXP);
        Game.User.LevelXP = LevelXp;
        // The XP has to be in the save before the restart loads it again.
        Game.Board.SavePlayerData();
        // The rollout version applies the new requirement during the level, even if the config group changes.
        PublishConfig(config =>
        {
            // Index 1 is the range that applies to this player, as the assertion on the saved
            // requirement below confirms.
            config.SelectToken("LevelXpConfigs[?(@.Level == 9)].XpRanges[1]")!["XP"] = 2 * requirementBefore;
            (config["GlobalXpRolloutVersion"], config["GroupId"]) = (1, NewGroup);
        });
        Assert.Equal(NewGroup, SavedTasks.CurrentGroupId);
        Assert.Equal(2 * requirementBefore, SavedTasks.LastLevelXPRequirement);
        Assert.Equal(2 * LevelXp, Game.User.LevelXP);
        // The total grows by the 30 XP added to the level and is not doubled itself, so XP earned
        // in earlier levels keeps its value.
        const int AddedXp = 2 * LevelXp - LevelXp;
        Assert.Equal(totalXpBefore + AddedXp, Game.User.TotalXP);
    }

    [Fact]
    public void AfterASkillRatingChangeTasksMoveToTheSlotsWithTheMostSimilarGemPrices()
    {
        var state = new SavedTasksEntity();
        // The prices are unsorted on purpose, so the result cannot come from the order of the
        // list. The tasks for 5 and 8 gems fill the easy slots, 9 has to take the hard slot, and
        // 40 is left without one although its price suits that slot best.
        state.ActiveTasks.AddRange(
            new[] { 40, 9, 5, 8 }.Select(gems => new CustomerTask { BoardTaskType = BoardTaskType.GemIndex, GemValue = gems })
        );
        TaskSlotMigration.MoveTasksAndCooldownsToNewSlots(state, CreateTierWithTwoEasySlotsAndOneHardSlot());

        // The cheapest tasks move first, so both easy slots are taken before the task for 9 gems moves.
        Assert.Equal(
            ["5 gems: Easy", "8 gems: Easy", "9 gems: Hard", "40 gems: no slot"],
            state
                .ActiveTasks.OrderBy(task => task.GemValue)
                .Select(task => $"{task.GemValue} gems: {(task.IsOrphanTask ? "no slot" : task.Difficulty)}")
        );
    }

    [Fact]
    public void AfterASkillRatingChangeACooldownContinuesInTheSlotWithTheMostSimilarGemPrices()
    {
        // The cooldown began 240 seconds ago. Its price range of 35 to 60 is closest to the hard
        // slot.
        long start = DateUtils.GetCurrentUnixMilliseconds() - MsSinceStartOfCooldown;
        var state = new SavedTasksEntity { SlotCooldowns = [CreateCooldown(start, minGemValue: 35, maxGemValue: 60)] };
        TaskSlotMigration.MoveTasksAndCooldownsToNewSlots(state, CreateTierWithTwoEasySlotsAndOneHardSlot());

        // The hard slot is for 30 to 50 gems.
        var cooldown = Assert.Single(state.SlotCooldowns);
        Assert.Equal(Hard, cooldown.Difficulty);
        // The end is counted from the original start with the 600 seconds of the new slot, so the
        // time already waited is not lost.
        Assert.Equal(start + HardTaskSlotCooldownSeconds * 1000, cooldown.EndTime);
    }

    [Fact]
    public void CooldownEndsIfItHasLastedLongerThanTheCooldownOfItsNewSlot()
    {
        // The range of 2 to 4 gems points to an easy slot. Its 180 seconds, counted from the start
        // 240 seconds ago, ended a minute ago.
        long start = DateUtils.GetCurrentUnixMilliseconds() - MsSinceStartOfCooldown;
        var state = new SavedTasksEntity { SlotCooldowns = [CreateCooldown(start, minGemValue: 2, maxGemValue: 4)] };
        TaskSlotMigration.MoveTasksAndCooldownsToNewSlots(state, CreateTierWithTwoEasySlotsAndOneHardSlot());
        // The cooldown would move to an easy slot, whose shorter cooldown is already over.
        Assert.Empty(state.SlotCooldowns);
    }

    /// <summary>Longer than the cooldown of easy slots, but shorter than that of hard slots.</summary>
    private const int MsSinceStartOfCooldown = (EasyTaskSlotCooldownSeconds + 60) * 1000;

    /// <summary>
    /// Leaves the difficulty and the end time unset, so the values that the tests find there must
    /// come from the migration.
    /// </summary>
    private static TaskSlotCooldown CreateCooldown(long startMs, int minGemValue, int maxGemValue) =>
        new()
        {
            StartTime = startMs,
            GemMin = minGemValue,
            GemMax = maxGemValue,
        };

    [Fact]
    public void AfterASkillRatingChangeAnUnfinishedCooldownWithoutAStartTimeStartsAgain()
    {
        // Early versions saved the end of a cooldown, but not its start.
        long now = DateUtils.GetCurrentUnixMilliseconds();
        // An end time equal to the current time already counts as over, so this cooldown is
        // dropped.
        var endedCooldown = new TaskSlotCooldown { EndTime = now };
        // One millisecond is left, yet the expected result is a full 180 seconds from now: with no
        // start time, the time already waited is unknown. The low price leads to an easy slot.
        var runningCooldown = new TaskSlotCooldown { EndTime = now + 1, GemMin = 1 };
        var state = new SavedTasksEntity { SlotCooldowns = [endedCooldown, runningCooldown] };

        TaskSlotMigration.MoveTasksAndCooldownsToNewSlots(state, CreateTierWithTwoEasySlotsAndOneHardSlot());

        Assert.Equal(
            [(Easy, now + EasyTaskSlotCooldownSeconds * 1000)],
            state.SlotCooldowns.Select(cooldown => (cooldown.Difficulty, cooldown.EndTime))
        );
    }

    /// <summary>
    /// Levels 20 to 29 form a loop of ten. Level 29 is its last level and maps to itself, 30
    /// returns to 20, and 41 is 21 levels past the start, which is two full rounds and one more, so
    /// it maps to 21.
    /// </summary>
    [Theory]
    [InlineData(29, 29)]
    [InlineData(30, 20)]
    [InlineData(41, 21)]
    public void LevelsBeyondTheConfigRepeatItsLastLevels(int level, int configLevel) =>
        Assert.Equal(
            configLevel,
            new GeneratedTaskConfig { LevelLoopStart = 20, LevelLoopEnd = 29 }
                .GetConfigLevel(level)
                .Number
        );

    [Fact]
    public void SwitchingTaskGenerationOffAndOnNeverLeavesThePlayerWithoutTasks()
    {
        StartAtLevel(9, SportsBagLevel4);
        PublishConfig(config => config["Enabled"] = false);
        Assert.Empty(TasksInSlots);
        // The player gets designed tasks of a similar level instead.
        Assert.All(SavedTasks.GetTasksCountedTowardsLimit(), task => Assert.InRange(task.LevelCondition, 8, 9));

        PublishConfig(config => config["Enabled"] = true);
        // Generated tasks return after the next level-up, when no designed task is open.
        const int MaxDesignedTasks = 30;
        // Completes the designed task with the lowest number until generation is active again. The
        // limit ends the loop if that never happens, and the slot count below then fails.
        for (int completed = 0; completed < MaxDesignedTasks && !SavedTasks.DynamicTaskEnabled; completed++)
            CompleteTask(SavedTasks.GetTasksCountedTowardsLimit().MinBy(task => task.TaskNo)!);
        Game.RunFrames(10, 0.1f);

        Assert.Equal(Handler.Tier!.Config.TotalSlotCount, TasksInSlots.Count);
        AssertEveryTaskHasACard();
    }

    [Theory]
    [InlineData(3)]
    [InlineData(9)]
    public void PlayerAssignedToABalanceTestGroupForTheFirstTimeLosesSurplusXpAndHasEnoughTasks(int level)
    {
        Game.StartAtBeginningOfLevel(level);
        // The player had no balance test group before, and has far too much XP.
        const int NoGroup = -1;
        Game.User.BalanceTestEntity = new() { SavedGroup = NoGroup };
        Game.User.TotalXP = 100_000;
        // Group and XP are changed in memory and must be saved, because the correction is expected
        // after the restart.
        Game.Board.SavePlayerData();
        RestartOnBoard();
        Game.RunFrames(30, 0.1f);

        Assert.False(CurrentGame.IsXpCorrectionPending);
        // The player keeps as much XP as possible without reaching the next level.
        var totalXpOfNextLevel = Game.Board.Session.LevelTable.GetTotalXPAtLevelStartAndEnd(level)[1];
        // The second element is the total at which the next level begins, so one XP less is the
        // most that keeps the player in this level.
        Assert.Equal(totalXpOfNextLevel - 1, Game.User.TotalXP);
        Assert.InRange(SavedTasks.GetTasksCountedTowardsLimit().Count, 3, 5);
        AssertEveryTaskHasACard();
        // A task must still be completable with the XP sitting right below the level limit.
        CompleteTask(SavedTasks.GetTasksCountedTowardsLimit()[0]);
    }

    /// <summary>Hard tasks are worth 30 to 50 gems, and easy ones up to 10.</summary>
    private static TaskTierConfig CreateTierWithTwoEasySlotsAndOneHardSlot() =>
        new()
        {
            TaskTypes =
            [
                new()
                {
                    // The two listed values serve one slot each. If the migration looked at the
                    // range of 900 to 999 instead, a task for 5 gems would be nearer to the hard
                    // slot at 30, and the tests would fail.
                    DifficultyType = Easy,
                    SlotCount = 2,
                    // The list of values replaces this range.
                    GemMin = 900,
                    GemMax = 999,
                    IsRandom = false,
                    CustomGemList = [10, 0],
                    CooldownSecond = EasyTaskSlotCooldownSeconds,
                },
                new()
                {
                    DifficultyType = Hard,
                    SlotCount = 1,
                    GemMin = 30,
                    GemMax = 50,
                    CooldownSecond = HardTaskSlotCooldownSeconds,
                },
            ],
        };

    /// <summary>
    /// Applies the edit to the parsed config in place, writes it to the content copy under the same
    /// relative path and restarts, so callers can check the effect right away. Values to compare
    /// with have to be read before the call. The restart matters to tests that count starts, as it
    /// is always one of them.
    /// </summary>
    private void PublishConfig(Action<JObject> changeConfig)
    {
        var config = JObject.Parse(Assets.ReadText(TaskConfigFile));
        changeConfig(config);
        _content.WriteFile(TaskConfigFile, config.ToString());
        RestartOnBoard();
    }
}
