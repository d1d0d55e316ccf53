/*
 * Follows the slots for customer tasks through a running game. When a task in a slot is completed,
 * a backup task replaces it or, if none is left, a cooldown starts; after the last cooldown,
 * backup tasks refill one by one. The tests complete tasks and then check SavedTasks, which holds
 * the open tasks, the cooldowns and the refill countdown; some move the clock or restart the game
 * in between. StartAtLevel comes first, and BackupTaskCount must be set before a task is
 * completed, because it decides what happens to the slot. Other tests cover tasks outside the
 * slots, season points and the support chest.
 */
using System.Text.RegularExpressions;
using Tests.TasksTests;
using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

public sealed class TaskSlotTests : GeneratedTaskTestBase
{
    /// <summary>
    /// The units differ: saved end times are in milliseconds, while ShiftClock takes seconds.
    /// </summary>
    private const int MsPerMinute = 60_000,
        SecondsLongerThanAnyCooldown = 600;

    /// <summary>
    /// Searches again at each use. Once the easy task is completed, this returns its replacement,
    /// or throws if there is none, so tests that need the same task twice store it.
    /// </summary>
    private CustomerTask EasyTask => TasksInSlots.First(task => task.Difficulty == TaskDifficulty.Easy);

    [Fact]
    public void CompletedTaskIsReplacedByABackupTask()
    {
        StartAtLevel(9, SportsBagLevel4);
        SavedTasks.BackupTaskCount = 1;
        CompleteTask(EasyTask);
        AssertTaskAndCooldownCounts(tasks: 4, cooldowns: 0);
        Assert.Equal(0, SavedTasks.BackupTaskCount);
    }

    [Fact]
    public void EachCompletedTaskExceptTheLastStartsACooldownIfNoBackupTaskReplacesIt()
    {
        StartAtLevel(9, SportsBagLevel4);
        SavedTasks.BackupTaskCount = 0;
        // Has to exist before the tasks are completed, or it would miss the starts of the
        // cooldowns.
        var reports = new RecordedBusEvents<AnalyticsEvents.TaskSlotCountdownStartedOrEnded>();
        CompleteFourTasks();
        // The player's last task is replaced at once.
        AssertTaskAndCooldownCounts(tasks: 1, cooldowns: 3);
        // Four completions give three reports, because the replacement of the last task starts no
        // cooldown.
        Assert.Equal(["task_claim", "task_claim", "task_claim"], reports.Select(report => report.StartReason));
    }

    [Fact]
    public void AfterTheCooldownsTheSlotsGetTasksAndNewBackupTasksAreAdded()
    {
        StartAtLevel(9, SportsBagLevel4);
        SavedTasks.BackupTaskCount = 0;
        CompleteFourTasks();
        var reports = new RecordedBusEvents<AnalyticsEvents.TaskSlotCountdownStartedOrEnded>();
        // The 600 seconds end the longest cooldown and leave 300 for refilling. Two backup tasks
        // use the first 60 of them, and the other 240 give four more.
        Game.ShiftClock(SecondsLongerThanAnyCooldown);
        Game.WaitForIdleTaskStrip();
        AssertTaskAndCooldownCounts(tasks: 4, cooldowns: 0);
        Assert.Equal(3, reports.Count(report => report.EndReason == "timer"));
        // The last cooldown ended five minutes ago. Backup tasks came after 20 and 40 seconds, and then once a minute.
        Assert.Equal(2 + 4, SavedTasks.BackupTaskCount);
        AssertEveryTaskHasACard();
    }

    /// <summary>The customer who leaves must not matter for those who stay.</summary>
    [Fact]
    public void CustomersWithAnOpenTaskDifferAndStayTheSameAfterARestart()
    {
        const int RoundCount = 6;
        StartAtLevel(9, SportsBagLevel4);
        for (int round = 0; round < RoundCount; round++)
        {
            // One backup task per round fills the slot at once, so a new customer joins those who
            // stay and four can be compared again.
            SavedTasks.BackupTaskCount = 1;
            CompleteTask(EasyTask);
            var figures = GetFiguresByTaskNumber();
            Assert.Distinct(figures.Values);
            RestartOnBoard();
            Assert.Equal(figures, GetFiguresByTaskNumber());
        }

        // Sorted by task number, so the order of the cards after the restart does not matter.
        SortedDictionary<int, string> GetFiguresByTaskNumber() =>
            new(Game.TaskCards.ToDictionary(card => card.CustomerTask.TaskNo, card => card.Customer.CharacterFigure.Art!));
    }

    /// <summary>
    /// Needs four tasks in slots and no backup task. Otherwise a replacement could be the hardest
    /// task and be completed instead of one of the first four.
    /// </summary>
    private void CompleteFourTasks()
    {
        // The slot of the hardest task has the longest cooldown.
        for (int completed = 0; completed < 4; completed++)
            CompleteTask(TasksInSlots.MaxBy(task => task.Difficulty)!);
    }

    [Fact]
    public void NextBackupTaskIsAddedWithinAMinuteEvenIfTheClockIsSetBack()
    {
        StartAtLevel(9, SportsBagLevel4);
        StartCountdownToNextBackupTask();
        Assert.InRange(SavedTasks.BackupRefillEndTime - DateUtils.GetCurrentUnixMilliseconds(), 1, MsPerMinute);

        // Without a correction, the saved end would now be more than an hour away and the second
        // check would fail.
        Game.ShiftClock(-3600);
        Game.RunFor(0.5f);
        Assert.InRange(SavedTasks.BackupRefillEndTime - DateUtils.GetCurrentUnixMilliseconds(), 1, MsPerMinute);
    }

    [Fact]
    public void NoMoreBackupTasksAreAddedWhenThereAreEnough()
    {
        const int MoreThanEnough = 99;
        StartAtLevel(9, SportsBagLevel4);
        StartCountdownToNextBackupTask();
        // Shows that a countdown was running. Otherwise the zero at the end, which means that
        // there is none, would prove nothing.
        Assert.NotEqual(0, SavedTasks.BackupRefillEndTime);
        SavedTasks.BackupTaskCount = MoreThanEnough;
        Game.RunFor(0.5f);
        Assert.Equal(0, SavedTasks.BackupRefillEndTime);
    }

    [Fact]
    public void DebugReportShowsHowManySecondsOfEachBackupTaskCountdownHavePassed()
    {
        StartAtLevel(9, SportsBagLevel4);
        StartCountdownToNextBackupTask();
        // The second backup task takes 40 seconds, and 25 of them are left.
        SavedTasks.BackupTaskCount = 1;
        // The index counts from zero, so 1 stands for the second countdown. 40 - 25 = 15 seconds
        // have passed, which gives 15/40 in the report.
        SavedTasks.BackupRefillDurationIndex = 1;
        SavedTasks.BackupRefillEndTime = DateUtils.GetCurrentUnixMilliseconds() + 25_000;

        // Drops the markup in angle brackets, so that only the visible text is compared.
        string report = Regex.Replace(new TaskDebugReport(Game.Board.PlayerSave, Handler).CreateReportText(), "<[^>]*>", "");
        Assert.Contains("REFILLING\n    BackupTask 1 = Done 20/20\n    BackupTask 2 = 15/40\n    BackupTask 3 = Waiting 0/60\n", report);
    }

    /// <summary>
    /// Backup tasks are due 20, 60 and 120 seconds after the cooldown and then once a minute. So
    /// 125 seconds give three, as the fourth is due at 180. After an hour 61 would be due, but the
    /// maximum holds.
    /// </summary>
    [Theory]
    // The first three backup tasks take 20, 40 and 60 seconds. The maximum is 12.
    [InlineData(19, 0)]
    [InlineData(21, 1)]
    [InlineData(125, 3)]
    [InlineData(3600, 12)]
    public void BackupTasksAreAddedAfterTheLastCooldownEvenWhileTheGameIsClosed(int secondsAfterCooldown, int backupTasks)
    {
        StartAtLevel(9, SportsBagLevel4);
        SavedTasks.BackupTaskCount = 0;
        CompleteTask(EasyTask);

        // An hour is longer than any cooldown, so the end time can be set by hand below to any
        // moment in the past.
        Game.Restart(3600);
        SetEndOfLastCooldown();
        // The fourth task shows that the game has checked the cooldowns, so the backup tasks can
        // be counted.
        Game.RunUntil(() => TasksInSlots.Count == 4, 2);

        Assert.Equal(backupTasks, SavedTasks.BackupTaskCount);

        // The game checks the cooldowns only 2.5 seconds after its start.
        void SetEndOfLastCooldown()
        {
            Game.RunFor(1);
            const int MsUntilCooldownsAreChecked = 1500;
            // Makes sure that the game has not checked the cooldowns yet, because a changed end
            // time would then come too late.
            Assert.Equal(3, TasksInSlots.Count);
            var lastCooldown = Assert.Single(SavedTasks.SlotCooldowns);
            // Counts back from the moment of the check, not from now. For 21 seconds the end lies
            // 19.5 seconds in the past here, and 21 when the check runs.
            lastCooldown.EndTime = DateUtils.GetCurrentUnixMilliseconds() + MsUntilCooldownsAreChecked - secondsAfterCooldown * 1000;
            // Backup tasks must not refill from the end of this earlier cooldown.
            var earlierCooldown = new TaskSlotCooldown
            {
                Difficulty = TaskDifficulty.Hard,
                EndTime = lastCooldown.EndTime - 10 * MsPerMinute,
            };
            SavedTasks.SlotCooldowns.Insert(0, earlierCooldown);
        }
    }

    [Fact]
    public void CooldownIsNotExtendedByAClockSetBack()
    {
        StartAtLevel(9, SportsBagLevel4);
        SavedTasks.BackupTaskCount = 0;
        CompleteTask(EasyTask);
        RestartOnBoard(-10 * 3600);

        // The limit is one full cooldown. Without a correction, the saved end would be more than
        // ten hours away.
        int cooldownSeconds = Handler.Tier!.Config.FindSlotConfig(TaskDifficulty.Easy)!.CooldownSecond;
        var msLeft = Assert.Single(SavedTasks.SlotCooldowns).EndTime - DateUtils.GetCurrentUnixMilliseconds();
        Assert.InRange(msLeft, 1, cooldownSeconds * 1000);
    }

    [Fact]
    public void NextBackupTaskIsNotDelayedIfTheClockIsSetBackWhileTheGameIsClosed()
    {
        StartAtLevel(9, SportsBagLevel4);
        StartCountdownToNextBackupTask();
        // The save looks as if the clock had been set back by ten hours.
        const int TenHoursInMs = 600 * MsPerMinute;
        SavedTasks.BackupRefillEndTime = DateUtils.GetCurrentUnixMilliseconds() + TenHoursInMs;
        RestartOnBoard();
        // The game needs some time after its start to correct the countdown, so the test waits for
        // it instead of checking at once.
        Game.RunUntil(IsBackupRefillDueWithinAMinute, 6);

        // Zero means that no countdown runs, so a value that is merely small enough must not pass.
        bool IsBackupRefillDueWithinAMinute() =>
            SavedTasks.BackupRefillEndTime is > 0 and var end && end <= DateUtils.GetCurrentUnixMilliseconds() + MsPerMinute;
    }

    [Fact]
    public void AfterACrashDuringALevelUpTheNewLevelHasAllItsTasksAndItsXpRequirement()
    {
        StartAtLevel(11, SportsBagLevel4);
        // One point is missing, so the next task completes the level.
        Game.User.LevelXP = SavedTasks.LastLevelXPRequirement - 1;
        // Completes the task step by step and runs for just one second, because the crash has to
        // come in the middle of the level-up.
        var card = Game.TaskCards.Single(card => card.CustomerTask == EasyTask);
        Game.PutTaskItemsOnBoard(card);
        Game.TapDoneButton(card);
        Game.RunFor(1);
        // The game crashes before it has generated the tasks of the new level.
        Assert.True(SavedTasks.PendingLevelUpTaskGeneration);
        Game.SaveThenCrashAndWaitForTaskStrip();
        // 30 frames of 0.1 seconds give the game three seconds to generate the missing tasks.
        Game.RunFrames(30, 0.1f);

        Assert.Equal(12, Game.User.Level);
        Assert.Equal(4, TasksInSlots.Count);
        Assert.False(SavedTasks.PendingLevelUpTaskGeneration);
        const int RatingOfNewPlayer = 1000;
        Assert.Equal(
            Handler.TaskGenerationConfig.GetXpNeededToCompleteLevel(new(12), RatingOfNewPlayer),
            SavedTasks.LastLevelXPRequirement
        );
        AssertEveryTaskHasACard();
    }

    /// <summary>Intro tasks present new item sets: clothes and shoes at level 7.</summary>
    [Fact]
    public void OtherTasksAskForNewItemSetsOnlyAfterTheLastIntroTask()
    {
        StartAtLevel(7, SewingBoxLevel4, SewingMachineLevel1);
        var introConfig = Handler.TaskGenerationConfig.StaticLevelConfigs!.Single(entry => entry.Level.Number == 7);
        // The intro tasks must come one at a time and in the order of the config: completing one
        // makes the next appear.
        foreach (var expectedIntroTask in introConfig.StaticTasks!)
        {
            Assert.DoesNotContain(TasksInSlots.SelectMany(task => task.SplitIntoSingleItemGoals()), goal =>
                goal.ItemSet is ClothesSetId or ShoeSetId
            );
            // The new sets are unlocked together after the last intro task, so the list must stay
            // empty in each round.
            Assert.Empty(SavedTasks.UnlockedItemSetIds);
            var shownIntroTask = SavedTasks.ActiveTasks.Single(task => task.IsStaticTask);
            Assert.Equal(expectedIntroTask.TaskNo, shownIntroTask.TaskNo);
            CompleteTask(shownIntroTask);
        }
        // Intro tasks do not count for the rating of the level.
        Assert.Equal(0, SavedTasks.CurrentLevelTaskCount);

        // The finished intro tasks must not come back from the save.
        RestartOnBoard();
        AssertIntroTasksAreGoneAndNewItemSetsUnlocked();
    }

    [Fact]
    public void IntroTasksForArchivedItemsAreRemovedAtTheStart()
    {
        var shownIntroTask = StartWithPendingIntroTasksForArchivedItems();
        // Here the shown task asks for an archived item too, and not only those that wait behind
        // it.
        shownIntroTask.SetGoals([ArchivedMakeupGoal]);
        Game.Board.SavePlayerData();
        RestartOnBoard();
        AssertIntroTasksAreGoneAndNewItemSetsUnlocked();
    }

    [Fact]
    public void PendingIntroTasksForArchivedItemsAreRemovedWhenTheShownOneIsCompleted()
    {
        var shownIntroTask = StartWithPendingIntroTasksForArchivedItems();
        // The shown task keeps its own goals and can be completed. Those behind it ask for
        // archived items, so the game must drop them and unlock the new sets without them.
        CompleteTask(shownIntroTask);
        Game.RunFor(1);
        AssertIntroTasksAreGoneAndNewItemSetsUnlocked();
    }

    [Fact]
    public void CustomerWhoPaysOnlyWithAnItemLeavesAfterReceivingTheWantedItems()
    {
        StartAtLevel(9, SportsBagLevel4);
        var task = EasyTask;
        (task.CoinReward, task.ExtraItems) = (0, [new() { SetIDLevel = MakeupLevel2 }]);
        var card = Game.TaskCards.Single(card => card.CustomerTask == task);
        Game.PutTaskItemsOnBoard(card);
        Game.TapDoneButton(card);
        Game.RunFor(4);
        // Compared by reference, because a new customer may have come by now. Only this card must
        // be gone.
        Assert.DoesNotContain(Game.TaskCards, other => ReferenceEquals(other, card));
    }

    /// <summary>
    /// Makes a new goal at each use, so tasks do not share one object. The id of an archived set is
    /// the usual id plus an offset.
    /// </summary>
    private static TaskGoal ArchivedMakeupGoal => new(ItemChainManager.ItemSetIdOffsetOfArchivedItems + MakeupSetId, 2, 1);

    /// <summary>Returns the intro task that is shown.</summary>
    private CustomerTask StartWithPendingIntroTasksForArchivedItems()
    {
        StartAtLevel(7, SewingBoxLevel4, SewingMachineLevel1);
        var pendingTasks = Assert.Single(SavedTasks.PendingIntroBatches).Tasks!;
        // With no waiting tasks the next line would change nothing, and the tests that use this
        // method would prove nothing.
        Assert.NotEmpty(pendingTasks);
        pendingTasks.ForEach(task => task.SetGoals([ArchivedMakeupGoal]));
        return SavedTasks.ActiveTasks.Single(task => task.IsStaticTask);
    }

    private void AssertIntroTasksAreGoneAndNewItemSetsUnlocked()
    {
        Assert.Equal([ClothesSetId, ShoeSetId], SavedTasks.UnlockedItemSetIds);
        Assert.DoesNotContain(SavedTasks.ActiveTasks, task => task.IsStaticTask);
        AssertEveryTaskHasACard();
    }

    [Fact]
    public void IntroTasksOfTwoLevelsCanBeOpenAtOnce()
    {
        StartAtLevel(9, SportsBagLevel4);
        foreach (var level in (int[])[8, 9])
            SavedTasks.PendingIntroBatches.Add(
                new() { Level = level, Tasks = [new() { TaskNo = level, Goals = [new(MakeupSetId, 3, 1)] }] }
            );
        Game.RunFor(0.5f);
        // The test sets the level only on the batches, so the game must pass it on to each task
        // that it opens, and keep the order of the batches.
        Assert.Equal([8, 9], SavedTasks.ActiveTasks.FindAll(task => task.IsStaticTask).Select(task => task.IntroBatchLevel));
    }

    [Fact]
    public void ACustomerWhoTakesSurplusItemsComesWhenThePlayerHasManyItemsOfTheHighestLevel()
    {
        const int NeededSurplusItems = 3;
        StartWithoutTasksForMakeup();
        Handler.TaskGenerationConfig.BoardSweepTriggerSurplus = NeededSurplusItems;
        // This is one of the three needed items, so no customer may come yet. The helper below
        // adds the other two.
        Game.PutItem(MakeupLevel9, 0, 5);
        Game.RunFor(1);
        Assert.Null(TaskThatTakesSurplusItems);

        // Items in the inventory and the rewards area count too.
        AddMakeupLevel9ToInventoryAndRewardsArea();
        Game.RunFor(1);
        Assert.NotNull(TaskThatTakesSurplusItems);
        Assert.Equal(MakeupLevel9, PlayerLevelLog.DescribeGoals(TaskThatTakesSurplusItems));
        // The customer pays the configured coin value of a single Makeup9. The item code is both
        // the text of the goal above and the key here.
        Assert.Equal(Handler.TaskGenerationConfig.ItemCoin!.Dict[MakeupLevel9], TaskThatTakesSurplusItems.CoinReward);
        AssertEveryTaskHasACard();
    }

    [Fact]
    public void TheConfigCanDisableCustomersWhoTakeSurplusItems()
    {
        // Zero turns these customers off; it does not mean that no surplus is needed. The same
        // three items as in the test before must bring nobody.
        const int Never = 0;
        StartWithoutTasksForMakeup();
        Handler.TaskGenerationConfig.BoardSweepTriggerSurplus = Never;
        Game.PutItem(MakeupLevel9, 0, 5);
        AddMakeupLevel9ToInventoryAndRewardsArea();
        Game.RunFor(1);
        Assert.Null(TaskThatTakesSurplusItems);
    }

    [Fact]
    public void ACustomerWhoTakesSurplusItemsNeverOccupiesATaskSlot()
    {
        StartWithoutTasksForMakeup();
        Game.PutItem(MakeupLevel9, 0, 5);
        AddMakeupLevel9ToInventoryAndRewardsArea();
        Game.RunFor(1);
        // Gives the surplus task the difficulty of the slot that is about to become empty, so a
        // count by difficulty alone would take it for the task of that slot.
        TaskThatTakesSurplusItems!.Difficulty = TaskDifficulty.Easy;

        SavedTasks.BackupTaskCount = 1;
        CompleteTask(EasyTask);
        // If the task for surplus items had an easy slot, the completed task would not be replaced.
        Assert.Equal(4, TasksInSlots.Count);
    }

    /// <summary>
    /// Null if there is no such customer. Two at once would make this throw, so each use also
    /// checks that there is at most one.
    /// </summary>
    private CustomerTask? TaskThatTakesSurplusItems => SavedTasks.ActiveTasks.SingleOrDefault(task => task.IsSweeperTask);

    /// <summary>Items that a task asks for are not surplus.</summary>
    private void StartWithoutTasksForMakeup()
    {
        StartAtLevel(9, SportsBagLevel4);
        SavedTasks.ActiveTasks.ForEach(task => task.SetGoals([new(HairSetId, 3, 1)]));
    }

    /// <summary>
    /// Adds one item to each of the two places. With the one that the tests put on the board, this
    /// makes three.
    /// </summary>
    private void AddMakeupLevel9ToInventoryAndRewardsArea()
    {
        Game.GameRoot.PlayerSave.Inventory.AddToInventory(ItemEntityFactory.Create(new(MakeupSetId, 9), "DP"));
        Game.User.AddWonItem(MakeupSetId, 9, "gift");
    }

    [Fact]
    public void ABackupTaskFillsTheSlotOfACompletedTask() =>
        CompleteTaskAndAssertEffects("in a slot", backupTasksBefore: 2, backupTasksLeft: 1, cooldowns: 0, countsForSkillRating: true);

    [Fact]
    public void CompletedTaskInASlotStartsACooldownIfNoBackupTaskCanReplaceIt() =>
        CompleteTaskAndAssertEffects("in a slot", backupTasksBefore: 0, backupTasksLeft: 0, cooldowns: 1, countsForSkillRating: true);

    /// <summary>Intro tasks and tasks for surplus items do not count.</summary>
    [Theory]
    [InlineData("without a slot", 2, true)]
    [InlineData("without a slot", 0, true)]
    [InlineData("timed", 0, true)]
    [InlineData("surplus", 2, false)]
    [InlineData("intro", 2, false)]
    public void CompletedTaskWithoutASlotNeitherUsesABackupTaskNorStartsACooldown(
        string taskKind,
        int backupTasks,
        bool countsForSkillRating
    ) => CompleteTaskAndAssertEffects(taskKind, backupTasks, backupTasksLeft: backupTasks, cooldowns: 0, countsForSkillRating);

    /// <summary>
    /// Marks an easy task as the given kind and passes it straight to the handler, without a
    /// customer, so the effects can be checked at once. The countdown starts with values other than
    /// zero, so that its reset can be seen.
    /// </summary>
    private void CompleteTaskAndAssertEffects(
        string taskKind,
        int backupTasksBefore,
        int backupTasksLeft,
        int cooldowns,
        bool countsForSkillRating
    )
    {
        StartAtLevel(9, SportsBagLevel4);
        (SavedTasks.BackupTaskCount, SavedTasks.BackupRefillEndTime, SavedTasks.BackupRefillDurationIndex) = (
            backupTasksBefore,
            long.MaxValue,
            2
        );
        // Begins as true, so a false afterwards shows that the handler has reset it.
        SavedTasks.HasHadCooldownSinceLastReset = true;
        var countedBefore = SavedTasks.CurrentLevelTaskCount;
        // Stored, because EasyTask would look for another task once this one is removed.
        var completed = EasyTask;
        completed.IsOrphanTask = taskKind == "without a slot";
        completed.IsSweeperTask = taskKind == "surplus";
        completed.IsStaticTask = taskKind == "intro";
        // A task without a slot has the same type as one in a slot; only IsOrphanTask tells them
        // apart. Intro tasks get the default type.
        completed.BoardTaskType = taskKind switch
        {
            "in a slot" or "without a slot" => BoardTaskType.GemIndex,
            "timed" => BoardTaskType.TimeLimited,
            "surplus" => BoardTaskType.Sweeper,
            _ => BoardTaskType.Default,
        };
        // Done by hand, because no customer is served here who would take the task off the list.
        SavedTasks.ActiveTasks.Remove(completed);

        Handler.OnTaskCompleted(completed);

        Assert.Equal(backupTasksLeft, SavedTasks.BackupTaskCount);
        Assert.Equal(cooldowns, SavedTasks.SlotCooldowns.Count);
        Assert.Equal(cooldowns > 0, SavedTasks.HasHadCooldownSinceLastReset);
        Assert.Equal(countedBefore + (countsForSkillRating ? 1 : 0), SavedTasks.CurrentLevelTaskCount);
        // Backup tasks refill only after a cooldown.
        Game.RunFor(0.2f);
        // The end was long.MaxValue and the index 2, so the zeros show that the old countdown is
        // gone and the next begins with the first duration.
        Assert.Equal(0, SavedTasks.BackupRefillEndTime);
        Assert.Equal(0, SavedTasks.BackupRefillDurationIndex);
    }

    /// <summary>Level 7 also has an intro task, which needs no slot.</summary>
    [Theory]
    [InlineData(7)]
    [InlineData(9)]
    public void EverySlotHasATaskOrACooldownWhateverHappens(int level)
    {
        StartAtLevel(level, SportsBagLevel4, SewingBoxLevel4, SewingMachineLevel1);
        Assert.Equal(level == 7, SavedTasks.ActiveTasks.Exists(task => task.IsStaticTask));
        SavedTasks.BackupTaskCount = 0;
        // Stops at one task, because the last one is replaced at once and the count would not
        // reach zero.
        while (TasksInSlots.Count > 1)
            CheckSlotsAfter(ServeEasiest);
        for (int served = 0; served < 3; served++)
            CheckSlotsAfter(ServeEasiest);
        // The 150 seconds in the background must be enough for all cooldowns to end, as the next
        // line expects four tasks.
        CheckSlotsAfter(() => Game.MinimizeWindowFor(150));
        Assert.Equal(4, TasksInSlots.Count);

        CheckSlotsAfter(ServeEasiest);
        // A clock that goes back, with or without a restart, must neither lose a cooldown nor
        // leave a slot with both a cooldown and a task.
        CheckSlotsAfter(() => Game.ShiftClock(-3600));
        CheckSlotsAfter(() => RestartOnBoard(20));
        CheckSlotsAfter(() => RestartOnBoard(-3600));
        // A slot has lost its cooldown, and there is no backup task for it.
        SavedTasks.BackupTaskCount = 0;
        SavedTasks.SlotCooldowns.Clear();
        CheckSlotsAfter(() => Game.RunFor(1));
        // The next task completes the level.
        (Game.User.LevelXP, SavedTasks.BackupTaskCount) = (SavedTasks.LastLevelXPRequirement - 1, 0);
        CheckSlotsAfter(() => CompleteTask(TasksInSlots[0]));
        Assert.Equal(level + 1, Game.User.Level);
        AssertEveryTaskHasACard();

        void ServeEasiest()
        {
            // Keeps the served tasks from completing the level, which is tested only at the end.
            Game.User.LevelXP = 0;
            CompleteTask(TasksInSlots.MinBy(task => task.Difficulty)!);
        }

        void CheckSlotsAfter(Action action)
        {
            action();
            Game.RunFor(0.2f);
            // Each difficulty is counted on its own, so a task too many in one cannot hide a gap
            // in another. With two slots, for example, one task and one cooldown pass, but two
            // tasks and one cooldown do not.
            Assert.All(Handler.Tier!.Config.TaskTypes!, model =>
                Assert.Equal(
                    model.SlotCount,
                    TasksInSlots.Count(task => task.Difficulty == model.DifficultyType)
                        + SavedTasks.SlotCooldowns.Count(cooldown => cooldown.Difficulty == model.DifficultyType)
                )
            );
        }
    }

    [Fact]
    public void EmptySlotIsFilledFromTheBackupTasksEvenIfNoTaskFitsItsGemRange()
    {
        const int BackupTasksBefore = 5;
        StartAtLevel(9, SportsBagLevel4);
        SavedTasks.BackupTaskCount = BackupTasksBefore;
        Handler.Tier!.Config.TaskTypes!.ForEach(model => (model.GemMin, model.GemMax) = (90_000, 99_000));

        // Empties the slot without completing its task, so no cooldown starts and the game has to
        // notice the gap by itself within two frames.
        SavedTasks.ActiveTasks.Remove(TasksInSlots[^1]);
        Game.RunFrames(2);
        AssertTaskAndCooldownCounts(tasks: 4, cooldowns: 0);
        Assert.Equal(BackupTasksBefore - 1, SavedTasks.BackupTaskCount);

        // A completed task must use up just one backup task as well, so the count goes from 5 to 4
        // and then to 3.
        CompleteTask(TasksInSlots[0]);
        Assert.Equal(4, TasksInSlots.Count);
        Assert.Equal(BackupTasksBefore - 2, SavedTasks.BackupTaskCount);
    }

    [Fact]
    public void FailedTaskGenerationStartsTheCooldownOfItsSlotAndStillRewardsThePlayer()
    {
        StartAtLevel(9, SportsBagLevel4);
        var coinsBefore = Game.User.Coin;
        var levelConfig = Handler.Tier!.LevelConfig;
        var validGoalCounts = levelConfig.ItemCountBag;
        // The null entry makes the generation throw when it reads the goal counts.
        var invalidGoalCounts = JsonUtils.Deserialize<JsonDictionaryWithIntKeys<int>>("""{"Items":[null]}""");

        levelConfig.ItemCountBag = invalidGoalCounts;
        // The test engine throws after each logged error, but the game continues.
        Assert.Contains("GenerateTask exception", Assert.Throws<HeadlessGameException>(() => CompleteTask(EasyTask)).Message);
        Game.WaitForIdleTaskStrip();
        Game.RunFor(4);
        AssertTaskAndCooldownCounts(tasks: 3, cooldowns: 1);
        Assert.True(Game.User.Coin > coinsBefore);

        // The valid config must be back before the clock moves, or the next attempt for the slot
        // would fail too.
        levelConfig.ItemCountBag = validGoalCounts;
        Game.ShiftClock(SecondsLongerThanAnyCooldown);
        Game.WaitForIdleTaskStrip();
        AssertTaskAndCooldownCounts(tasks: 4, cooldowns: 0);
        AssertEveryTaskHasACard();
    }

    /// <summary>If the season's values change after a task has come, only later tasks use the new values.</summary>
    [Fact]
    public void SeasonPointsAreAddedToOpenTasksOnce()
    {
        const int FirstPoints = 7,
            ChangedPoints = 9;
        StartAtLevel(9, SportsBagLevel4);

        StartSeason(FirstPoints);
        Assert.All(TasksInSlots, task => Assert.Equal(FirstPoints, task.SeasonPoint));
        // The open tasks already have points, so this second season must leave them alone.
        StartSeason(ChangedPoints);
        Assert.All(TasksInSlots, task => Assert.Equal(FirstPoints, task.SeasonPoint));
    }

    [Fact]
    public void SeasonStartUpdatesTheTaskCards()
    {
        const int ChangedCoins = 77;
        StartAtLevel(9, SportsBagLevel4);
        // The card shows the changed coins only after its next update.
        TasksInSlots[0].CoinReward = ChangedCoins;

        StartSeason(pointsPerTask: 7);
        Assert.Contains(Node.Root.GetComponentsInChildren<TaskRewardRow>(activeOnly: true), row =>
            row.AmountText.Text == $"+{ChangedCoins}"
        );
    }

    private void StartSeason(int pointsPerTask)
    {
        var features = CurrentGame.Features!;
        // The handler is registered only once. A second call just replaces its season.
        if (features.GetHandler<TestSeasonOwner>() == null)
            features.StartHandler(new TestSeasonOwner());
        // The season does not end during a test, and its single map entry gives the tasks the same
        // number of points.
        features.GetHandler<TestSeasonOwner>()!.CurrentSeason = new(
            new() { EndTime = long.MaxValue, CoinToSeasonPointMap = [new() { MaxCoin = 1, SeasonPoints = pointsPerTask }] },
            new(),
            new()
        );
        // The points reach the tasks only while the game runs, so callers can check them right
        // after this method.
        Game.RunFor(0.5f);
    }

    private sealed class TestSeasonOwner : FeatureHandlerBase, ISeasonOwner
    {
        public Season? CurrentSeason { get; set; }
    }

    /// <summary>All tasks ask for Hair5, which is more expensive, and Makeup4.</summary>
    [Theory]
    [InlineData("", HairLevel5)]
    // These items merge to Hair5.
    [InlineData($"{HairLevel4} {HairLevel4}", MakeupLevel4)]
    public void SupportChestGivesAnItemForTheMostExpensiveGoalThatIsMissing(string itemsOnBoard, string expectedGoal) =>
        AssertSupportChestGivesItemForGoal(itemsOnBoard, expectedGoal);

    /// <summary>The player has both wanted items, Hair5 and the cheaper Makeup4.</summary>
    [Fact]
    public void SupportChestGivesAnItemForTheMostExpensiveGoalIfNoneIsMissing() =>
        AssertSupportChestGivesItemForGoal(itemsOnBoard: $"{HairLevel5} {MakeupLevel4}", expectedGoal: HairLevel5);

    /// <summary>All tasks ask for Hair5 and Makeup4.</summary>
    private void AssertSupportChestGivesItemForGoal(string itemsOnBoard, string expectedGoal)
    {
        StartAtLevel(9, itemsOnBoard.Split(' ', StringSplitOptions.RemoveEmptyEntries));
        SavedTasks.ActiveTasks.ForEach(task => task.SetGoals([new(MakeupSetId, 4, 1), new(HairSetId, 5, 1)]));
        var (itemsBefore, energyBefore) = (Game.Board.Items.ToList(), Game.User.Energy);
        // The chest joins the items from before, so that Except does not take it for the given
        // item.
        itemsBefore.Add(Game.PutItem(TaskSupportChest, 6, 7));
        Game.RunFor(0.5f);
        // The first tap selects the chest.
        Game.Tap("6,7");
        Game.RunFor(0.5f);
        Game.Tap("6,7");

        var given = Game.Board.Items.Except(itemsBefore).First().Entity;
        var wanted = ItemKeyConverter.ParseItemInfo(expectedGoal);
        Assert.Equal(wanted.SetID, given.SetID);
        // The chest may give a lower item, which the player still has to merge, but none above the
        // wanted level.
        Assert.InRange(given.Level, 1, wanted.Level);
        Assert.True(Game.User.Energy < energyBefore);
    }

    private void AssertTaskAndCooldownCounts(int tasks, int cooldowns)
    {
        Assert.Equal(tasks, TasksInSlots.Count);
        Assert.Equal(cooldowns, SavedTasks.SlotCooldowns.Count);
    }

    /// <summary>
    /// Completes a task without a backup task and lets its cooldown end, because refilling begins
    /// only then. How many backup tasks there are afterwards depends on the length of the cooldown,
    /// so a test that needs a certain number sets it itself.
    /// </summary>
    private void StartCountdownToNextBackupTask()
    {
        SavedTasks.BackupTaskCount = 0;
        CompleteTask(EasyTask);
        Game.ShiftClock(SecondsLongerThanAnyCooldown);
        Game.WaitForIdleTaskStrip();
    }
}
