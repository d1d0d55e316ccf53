namespace RibbonRoom;

public static partial class PlayerCheats
{
    private const int MaxTasksPerLevel = 50;

    [Cheat("Jumps to a higher level, as if every task before it had been served", NeedsRestart = true)]
    public static void SkipToGameplayLevel(int level)
    {
        if (level <= User.Level)
            throw new CheatRefusedException("new level should be higher than previous levels");

        var (completed, surplusXP) = CompleteTasksUntilLevel(level);
        User.LevelXP = surplusXP;
        var tasks = Player.BoardTask;
        if (tasks.DynamicTaskEnabled)
        {
            while (User.Level < level)
                CurrentGame.ItemChains.ArchiveLinksOfLevel(++User.Level);
        }
        else
        {
            User.Level = level;
            RetireOverdueChains();
            tasks.CompletedTasks = completed;
            (tasks.LevelStartConfigEnabled, tasks.DynamicXpFromLevel) = (false, 0);
            tasks.ActiveTasks.Clear();
        }
        FinishLevelJump(tasks);
    }

    /// <summary>The level and experience of a player who has served the written tasks before this one.</summary>
    internal static (int Level, int LastTask, int TotalXP, int LevelXP) CalculateProgressBeforeTask(int taskNo)
    {
        var (levels, tasks) = (
            CurrentGame.Balance.BalanceLevelRewardConfig.LevelData,
            CurrentGame.Balance.BalanceBoardTaskConfig.BoardTaskData
        );
        var served = Enumerable.Range(1, taskNo - 1).Select(tasks.GetTaskDefinition).OfType<BoardTaskItem>().ToList();
        var (level, total, reached) = (1, served.Sum(task => task.XP), 0);
        while (levels.LevelItems[levels.GetLoopedLevel(level) - 1].TotalXP is > 0 and var span && total >= reached + span)
            (level, reached) = (level + 1, reached + span);
        return (level, served.Count + 1, total, total - reached);
    }

    [Cheat("Puts the player before a written task, with the level and experience that belong there", NeedsRestart = true)]
    public static void GoToTask(int taskNo)
    {
        if (taskNo < 1)
            throw new CheatRefusedException("completed task no invalid!");
        var place = CalculateProgressBeforeTask(taskNo);
        GoToTask(place.Level, place.LastTask, place.TotalXP, place.LevelXP);
    }

    internal static void GoToTask(int level, int taskNo, int totalXP, int levelXP)
    {
        var tasks = Player.BoardTask;
        foreach (var list in new[] { tasks.ActiveTasks, tasks.LeftoverActiveTasks, tasks.LeftoverDoubleTasks })
            list.Clear();
        tasks.CompletedTasks.Clear();
        tasks.CompletedMaxTaskNoInRow = taskNo - 1;
        tasks.DynamicTaskEnabled = false;
        (User.Level, User.TotalXP, User.LevelXP) = (level, totalXP, levelXP);
        RetireOverdueChains();
        FinishLevelJump(tasks);
    }

    [Cheat("Jumps to a higher level of the board week that is open", NeedsRestart = true)]
    public static void SkipToEventLevel(int level)
    {
        if (level < 3)
            throw new CheatRefusedException("level should be greater than 2");
        if (CurrentGame.ShownBoard is not { EventEntity: { } running } board)
            throw new CheatRefusedException("Try again at EventGameplay");
        if (running.Step >= level)
            throw new CheatRefusedException("new level should be higher than previous levels");
        var tasks = board.BoardTaskData.TaskList;
        var last = tasks.FindLastIndex(task => task.LevelCondition == level);
        if (board.LevelData.LevelItems.Count < level || last < 0)
            throw new CheatRefusedException($"The event has no level {level}");
        running.Progress = board.LevelData.LevelItems[level - 1].TotalXP - tasks[last].XP;
        foreach (var task in tasks.Take(last))
            running.BoardTask.CompleteActiveTask(task.TaskNo, BoardTaskType.Default);
        running.Step = level;
        LogManager.Log($"Step {level} LevelXP {running.Progress}");
        running.SaveBoard();
    }

    private static void FinishLevelJump(BoardTaskEntity tasks)
    {
        User.ClearPendingLevelUp();
        User.UnlockBoostersOfLevel(User.Level);
        ReplaceRetiredSpawners();
        // The restart then makes the tasks of the new level. From here on the written ones ask for what a jump does not give.
        if (
            CurrentGame.Features!.GeneratedTaskHandler is { AreGeneratedTasksEnabled: true } handler
            && User.Level >= handler.FirstLevelWithGeneratedTasks
        )
            tasks.DynamicTaskEnabled = tasks.PendingLevelUpTaskGeneration = true;
        User.SaveBoard();
    }

    /// <summary>Without the trades, whose popups would stand before whatever the tester has come for.</summary>
    internal static void RetireOverdueChains()
    {
        CurrentGame.ItemChains.ArchiveOverdueLinks();
        Player.Inventory.ArchiveTaskItems.Clear();
    }

    /// <summary>
    /// Customers ask for what the spawners on the main board make. Who has only retired ones gets new ones in place of outgrown things:
    /// among the won items they would bring nobody. They are laid in the record, as an event's board may be open.
    /// </summary>
    private static void ReplaceRetiredSpawners()
    {
        static bool IsOutgrown(ItemEntity? item) => item != null && ItemChainManager.IsItemArchived(item.SetID);
        static BoardItemData? KindOf(ItemEntity? item) =>
            item == null ? null : CurrentGame.MainBoardData.GetExactItemData(item.SetID, item.Level);
        var places = Player.Positions.FindAll(place => !place.Cell.IsLocked);
        if (places.Exists(place => KindOf(place.Item) is BoardItemSpawnerData && !IsOutgrown(place.Item)))
            return;
        var room = places
            .Where(place => IsOutgrown(place.GetActiveItem()) && KindOf(place.Item)?.CanSpawn() != true)
            .Concat(places.Where(BoardPositionExtensions.IsFree));
        foreach (var ((set, level), place) in CurrentGame.ItemChains.GetGuaranteedSpawners().Zip(room.ToList()))
        {
            var spawner = ItemEntityFactory.Create(new(set, level), "extra", place.Index);
            if (KindOf(spawner) is BoardItemSpawnerData kind)
                (spawner.SpawnerState, spawner.CurrentCapacity) = (
                    SpawnerState.BIG_CAPACITY,
                    kind.GetStartCapacity(SpawnerState.BIG_CAPACITY)
                );
            place.Item = spawner;
        }
    }

    private static (List<int> Completed, int SurplusXP) CompleteTasksUntilLevel(int level)
    {
        var (levels, tasks) = (
            CurrentGame.Balance.BalanceLevelRewardConfig.LevelData.LevelItems,
            CurrentGame.Balance.BalanceBoardTaskConfig.BoardTaskData
        );
        var needed = Enumerable.Range(0, level - 1).Sum(row => levels[Math.Min(row, levels.Count - 1)].TotalXP);
        var completed = new List<int>();
        User.TotalXP = 0;
        for (var taskNo = 1; User.TotalXP < needed && taskNo <= level * MaxTasksPerLevel; taskNo++)
        {
            if (tasks.GetTaskDefinition(taskNo) is not { } task)
                continue;
            User.TotalXP += task.XP;
            completed.Add(taskNo);
        }
        return (completed, Math.Max(0, User.TotalXP - needed));
    }
}
