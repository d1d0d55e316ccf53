/*
 * Rewrites the save so that the player stands at another level or task. SkipToGameplayLevel and
 * GoToTask derive XP and completed tasks from the balance data, store them, archive outdated item
 * chains and finish in UpdateSaveAfterLevelJump, which adds spawners if needed, decides on
 * generated tasks and saves. The order matters: the level is set before the archiving, and the
 * spawner check looks at what was archived. SkipToEventLevel changes only the entity of the event
 * run and saves that instead.
 */
namespace RibbonRoom;

public static partial class PlayerCheats
{
    /// <summary>
    /// Bounds the search in CalculateProgressBeforeLevel: for level 10 it looks at task numbers up
    /// to 500.
    /// </summary>
    private const int MaxTasksPerPlayerLevel = 50;

    [Cheat("Jumps to a higher level, as if every task before it was completed", NeedsRestart = true)]
    public static void SkipToGameplayLevel(int level)
    {
        if (level <= User.Level)
            throw new CheatRefusedException("new level should be higher than previous levels");

        var (completedTasks, totalXP, surplusXP) = CalculateProgressBeforeLevel(level);
        User.TotalXP = totalXP;
        User.LevelXP = surplusXP;
        var tasks = Player.BoardTask;
        // With dynamic tasks, the lists of active and completed tasks stay untouched; only the
        // level rises and chains are archived.
        if (tasks.DynamicTaskEnabled)
            RaisePlayerLevelStepByStep(level);
        else
        {
            User.Level = level;
            // The archiver receives no level here, so User.Level must already hold the new one.
            ArchiveOverdueItemChains();
            tasks.CompletedTasks = completedTasks;
            tasks.StopGeneratedTasks();
            tasks.ActiveTasks.Clear();
        }
        UpdateSaveAfterLevelJump(tasks);
    }

    private static void RaisePlayerLevelStepByStep(int newLevel)
    {
        // Archives once per level on the way: from 5 to 8 it runs for 6, 7 and 8, each time after
        // the level was raised.
        while (User.Level < newLevel)
        {
            User.Level++;
            new ItemChainArchiver(CurrentGame.ItemChains).ArchiveChainVersionsAtPlayerLevel(User.Level);
        }
    }

    /// <summary>
    /// Calculates the level and XP of a player who has completed all predefined tasks before <paramref name="taskNumber"/>.
    /// </summary>
    internal static (int Level, int NextTaskNo, int TotalXP, int LevelXP) CalculateProgressBeforeTask(int taskNumber)
    {
        var levels = CurrentGame.Balance.LevelRewardsConfig.LevelData;
        var tasks = CurrentGame.Balance.BoardTasksConfig.BoardTaskData;
        // Needs a task number of at least 1, because Range throws on a negative count; 1 gives an
        // empty list. OfType drops numbers without a definition, so NextTaskNo is based on the
        // tasks found: for task 6 with number 3 undefined, four are completed and it is 5.
        var completedTasks = Enumerable.Range(1, taskNumber - 1).Select(tasks.GetTaskDefinition).OfType<CustomerTask>().ToList();
        var totalXP = completedTasks.Sum(task => task.XP);
        var (level, levelXP) = GetPlayerLevelForXP(levels, totalXP);
        return (level, completedTasks.Count + 1, totalXP, levelXP);
    }

    private static (int Level, int SurplusXP) GetPlayerLevelForXP(LevelData levels, int totalXP)
    {
        var level = 1;
        var surplusXP = totalXP;
        while (true)
        {
            var neededXP = levels.LevelItems[levels.GetLevelRowNumber(level) - 1].TotalXP;
            // If the levels need 100, 150 and 200 XP, a total of 270 gives level 3 with 20 left,
            // and exactly 100 gives level 2 with 0. A level that needs no XP ends the search,
            // since any surplus would pass it without being reduced.
            if (neededXP <= 0 || surplusXP < neededXP)
                return (level, surplusXP);
            surplusXP -= neededXP;
            level++;
        }
    }

    [Cheat("Jumps to a designed task, with the matching level and XP", NeedsRestart = true)]
    public static void GoToTask(int taskNo)
    {
        // Keeps the range in CalculateProgressBeforeTask from getting a negative count.
        if (taskNo < 1)
            throw new CheatRefusedException("completed task no invalid!");
        var (level, nextTaskNo, totalXP, levelXP) = CalculateProgressBeforeTask(taskNo);
        GoToTask(level, nextTaskNo, totalXP, levelXP);
    }

    internal static void GoToTask(int playerLevel, int taskNo, int totalXP, int levelXP)
    {
        var tasks = Player.BoardTask;
        tasks.ActiveTasks.Clear();
        tasks.LeftoverActiveTasks.Clear();
        tasks.LeftoverDoubleTasks.Clear();
        tasks.CompletedTasks.Clear();
        // This number stands in for the cleared list of completed tasks: for task 12 it is 11.
        tasks.CompletedMaxTaskNoInRow = taskNo - 1;
        tasks.StopGeneratedTasks();
        User.Level = playerLevel;
        User.TotalXP = totalXP;
        User.LevelXP = levelXP;
        // Follows the change of the level, which decides what is outdated.
        ArchiveOverdueItemChains();
        UpdateSaveAfterLevelJump(tasks);
    }

    [Cheat("Jumps to a higher level of the current board week", NeedsRestart = true)]
    public static void SkipToEventLevel(int level)
    {
        if (level < 3)
            throw new CheatRefusedException("level should be greater than 2");
        // Refuses on the main board and when no board is shown, since both lack an event run.
        if (CurrentGame.ShownBoard is not { EventEntity: { } eventRun } board)
            throw new CheatRefusedException("Try again at EventGameplay");
        if (eventRun.Step >= level)
            throw new CheatRefusedException("new level should be higher than previous levels");
        var tasks = board.Session.DesignedTasks.TaskList;
        // Is -1 if no task has this level as its condition, which is checked before the index is
        // used.
        var lastTaskIndex = tasks.FindLastIndex(task => task.LevelCondition == level);
        var levels = board.Session.LevelTable.CreateLevelsOfEventRun(eventRun);
        if (levels.Count < level || lastTaskIndex < 0)
            throw new CheatRefusedException($"The event has no level {level}");
        // If the level needs 300 XP and its last task gives 40, the progress becomes 260, so that
        // completing this task fills the level.
        var xpBeforeLastTask = levels[level - 1].TotalXP - tasks[lastTaskIndex].XP;
        // Take excludes the last task itself, so it remains to be done. The tasks before it in the
        // list count as completed, including those of lower levels.
        GoToLastTaskOfEventLevel(eventRun, level, xpBeforeLastTask, tasks.Take(lastTaskIndex));
    }

    private static void GoToLastTaskOfEventLevel(
        BoardWeekEntity eventRun,
        int level,
        int levelXP,
        IEnumerable<CustomerTask> tasksToComplete
    )
    {
        eventRun.Progress = levelXP;
        foreach (var task in tasksToComplete)
            eventRun.BoardTask.CompleteActiveTask(task.TaskNo, BoardTaskType.Default);
        eventRun.Step = level;
        LogManager.Log($"Step {level} LevelXP {eventRun.Progress}");
        // Saves the event run itself, because this path does not pass through
        // UpdateSaveAfterLevelJump.
        eventRun.SavePlayerData();
    }

    private static void UpdateSaveAfterLevelJump(SavedTasksEntity tasks)
    {
        // The level was written directly, so a level-up left from before the jump no longer
        // applies.
        User.ClearPendingLevelUp();
        User.UnlockBoostersOfLevel(User.Level);
        // Must run after the archiving, because it tests which spawners are archived.
        AddSpawnersIfAllAreArchived();
        // After a jump to another level, the player lacks the items that the predefined tasks of this level need. So generated tasks are
        // switched on, and are created after the restart.
        var handler = CurrentGame.GeneratedTasks;
        // If generated tasks start at level 20, a jump to 20 switches them on and a jump to 19
        // does not. Without a handler, or with the feature disabled, nothing is switched on here.
        if (handler is { AreGeneratedTasksEnabled: true } && User.Level >= handler.FirstLevelWithGeneratedTasks)
        {
            tasks.StartGeneratedTasks();
            tasks.PendingLevelUpTaskGeneration = true;
        }
        User.SavePlayerData();
    }

    /// <summary>Archives the spawners and items that are outdated at the player's level, without offers to trade them in.</summary>
    internal static void ArchiveOverdueItemChains()
    {
        new ItemChainArchiver(CurrentGame.ItemChains).ArchiveChainVersionsOfPassedPlayerLevels();
        Player.Inventory.ArchiveTaskItems.Clear();
    }

    /// <summary>
    /// Puts new spawners on the main board if all spawners there are archived, because the player would otherwise get no new tasks. The
    /// save data is changed directly, because an event board may be open.
    /// </summary>
    private static void AddSpawnersIfAllAreArchived()
    {
        // Locked cells are ignored, so a spawner on one does not count as usable.
        var openPositions = Player.Positions.FindAll(position => !position.Cell.IsLocked);
        var hasUsableSpawner = openPositions.Exists(position =>
            FindItemData(position.Item) is RechargingSpawnerBoardItem && !IsArchived(position.Item)
        );
        // A single recharging spawner that is not archived is enough to leave the board alone.
        if (hasUsableSpawner)
            return;
        var positionsOfReplaceableItems = openPositions.Where(HasArchivedItemThatIsNoSpawner);
        var emptyPositions = openPositions.Where(AccessibleItemFinder.IsUnlockedAndEmpty);
        // Archived items are replaced first, and empty cells are used only after them. Zip below
        // stops at the shorter list: three spawners and two positions place two.
        var usablePositions = positionsOfReplaceableItems.Concat(emptyPositions).ToList();
        foreach (
            var ((set, level), position) in new SpawnersToKeep(CurrentGame.ItemChains)
                .GetGuaranteedSpawnerLevelsBySetId()
                .Zip(usablePositions)
        )
            position.Item = CreateFullyChargedSpawner(new(set, level), position.Index);
    }

    private static bool HasArchivedItemThatIsNoSpawner(BoardPositionEntity position)
    {
        var item = position.FindAccessibleItem();
        // An archived item without data also counts as replaceable, because null is not true. An
        // archived spawner stays where it is.
        return IsArchived(item) && FindItemData(item)?.CanSpawnItems() != true;
    }

    private static ItemEntity CreateFullyChargedSpawner(ItemInfo itemInfo, Coordinate coordinate)
    {
        var spawner = ItemEntityFactory.Create(itemInfo, "extra", coordinate);
        // Other kinds of items are returned as the factory made them, since they have no capacity
        // to fill here.
        if (FindItemData(spawner) is RechargingSpawnerBoardItem spawnerData)
        {
            spawner.SpawnerState = SpawnerState.BIG_CAPACITY;
            // Read for the same state that was just set, so that state and capacity match.
            spawner.CurrentCapacity = spawnerData.GetStartCapacity(SpawnerState.BIG_CAPACITY);
        }
        return spawner;
    }

    private static bool IsArchived(ItemEntity? item) => item != null && CurrentGame.ItemChains.IsItemSetArchived(item.SetID);

    /// <summary>
    /// Looks in the data of the main board even while an event board is shown. For null, the type
    /// checks of the callers simply fail.
    /// </summary>
    private static BoardItemData? FindItemData(ItemEntity? item) =>
        item == null ? null : CurrentGame.MainBoardData.GetItemData(item.SetID, item.Level);

    private static (List<int> CompletedTasks, int TotalXP, int SurplusXP) CalculateProgressBeforeLevel(int playerLevel)
    {
        var levels = CurrentGame.Balance.LevelRewardsConfig.LevelData.LevelItems;
        var tasks = CurrentGame.Balance.BoardTasksConfig.BoardTaskData;
        // Sums the levels below the target and repeats the last row beyond the end of the table:
        // with rows of 100 and 150, level 4 needs 100 + 150 + 150 = 400.
        var neededXP = Enumerable.Range(0, playerLevel - 1).Sum(row => levels[Math.Min(row, levels.Count - 1)].TotalXP);
        var completedTasks = new List<int>();
        var totalXP = 0;
        // Stops at the first task that reaches the needed XP: for 100 XP and tasks of 30 each,
        // four tasks give 120 and a surplus of 20.
        for (var taskNo = 1; totalXP < neededXP && taskNo <= playerLevel * MaxTasksPerPlayerLevel; taskNo++)
        {
            var task = tasks.GetTaskDefinition(taskNo);
            // Gaps in the numbering are skipped, but still count towards the limit of the loop.
            if (task == null)
                continue;
            totalXP += task.XP;
            completedTasks.Add(taskNo);
        }
        // If the loop ends at its limit with too little XP, the difference is negative and the
        // surplus becomes 0.
        return (completedTasks, totalXP, Math.Max(0, totalXP - neededXP));
    }
}
