namespace RibbonRoom;

public static partial class PlayerCheats
{
    private const int MostTasksOfALevel = 50;

    [Cheat("Jumps to a higher level, as if every task before it had been served", NeedsRestart = true)]
    public static void SkipToGameplayLevel(int level)
    {
        if (level <= User.Level)
            throw new CheatRefusedException("new level should be higher than previous levels");

        var (completed, surplusXP) = ServeWrittenTasksUntil(level);
        User.LevelXP = surplusXP;
        var tasks = Record.BoardTask;
        if (tasks.DynamicTaskEnabled)
        {
            while (User.Level < level)
                CurrentGame.Chains.RetireLinksAt(++User.Level);
        }
        else
        {
            User.Level = level;
            RetireOutgrownChains();
            tasks.CompletedTasks = completed;
            (tasks.LevelStartConfigEnabled, tasks.DynamicXpFromLevel) = (false, 0);
            tasks.ActiveTasks.Clear();
        }
        SettleIn(tasks);
    }

    /// <summary>The level and experience of a player who has served the written tasks before this one.</summary>
    internal static (int Level, int LastTask, int TotalXP, int LevelXP) FindPlaceBefore(int taskNo)
    {
        var (levels, tasks) = (CurrentGame.Balance.BalanceLevelRewardConfig.LevelData, CurrentGame.Balance.BalanceBoardTaskConfig.BoardTaskData);
        var served = Enumerable.Range(1, taskNo - 1).Select(tasks.GetBoardTaskItem).OfType<BoardTaskItem>().ToList();
        var (level, total, reached) = (1, served.Sum(task => task.XP), 0);
        while (levels.LevelItems[levels.GetModuloLevel(level) - 1].TotalXP is > 0 and var span && total >= reached + span)
            (level, reached) = (level + 1, reached + span);
        return (level, served.Count + 1, total, total - reached);
    }

    [Cheat("Puts the player before a written task, with the level and experience that belong there", NeedsRestart = true)]
    public static void GoToTask(int taskNo)
    {
        if (taskNo < 1)
            throw new CheatRefusedException("completed task no invalid!");
        var place = FindPlaceBefore(taskNo);
        GoToTask(place.Level, place.LastTask, place.TotalXP, place.LevelXP);
    }

    internal static void GoToTask(int level, int taskNo, int totalXP, int levelXP)
    {
        var tasks = Record.BoardTask;
        foreach (var list in new[] { tasks.ActiveTasks, tasks.LeftoverActiveTasks, tasks.LeftoverDoubleTasks })
            list.Clear();
        tasks.CompletedTasks.Clear();
        tasks.CompletedMaxTaskNoInRow = taskNo - 1;
        tasks.DynamicTaskEnabled = false;
        (User.Level, User.TotalXP, User.LevelXP) = (level, totalXP, levelXP);
        RetireOutgrownChains();
        SettleIn(tasks);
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
            running.BoardTask.AddCompletedTaskAndRemoveFromActiveTasks(task.TaskNo, BoardTaskType.Default);
        running.Step = level;
        LogManager.Log($"Step {level} LevelXP {running.Progress}");
        running.SaveBoard();
    }

    private static void SettleIn(BoardTaskEntity tasks)
    {
        User.ClearTempLevelupPopup();
        User.CheckBoosterLockStatuses(User.Level);
        LaySpawnersIfAllHaveRetired();
        // The restart then makes the tasks of the new level. From here on the written ones ask for what a jump does not give.
        if (CurrentGame.Features!.BoardTaskHandler is { IsConfigEnabled: true } handler && User.Level >= handler.DynamicTaskLevel)
            tasks.DynamicTaskEnabled = tasks.PendingLevelUpTaskGeneration = true;
        User.SaveBoard();
    }

    /// <summary>Without the trades, whose popups would stand before whatever the tester has come for.</summary>
    internal static void RetireOutgrownChains()
    {
        CurrentGame.Chains.RetireOverdueLinks();
        Record.Inventory.ArchiveTaskItems.Clear();
    }

    /// <summary>
    /// Customers ask for what the spawners on the main board make. Who has only retired ones gets new ones in place of outgrown things:
    /// among the won items they would bring nobody. They are laid in the record, as an event's board may be open.
    /// </summary>
    private static void LaySpawnersIfAllHaveRetired()
    {
        static bool IsOutgrown(ItemEntity? item) => item != null && ItemChainManager.IsItemArchived(item.SetID);
        static BoardItemData? KindOf(ItemEntity? item) => item == null ? null : CurrentGame.MainBoard.GetExactItemData(item.SetID, item.Level);
        var places = Record.Positions.FindAll(place => !place.Cell.IsLocked);
        if (places.Exists(place => KindOf(place.Item) is BoardItemSpawnerData && !IsOutgrown(place.Item)))
            return;
        var room = places
            .Where(place => IsOutgrown(place.ActiveItem()) && KindOf(place.Item)?.CanSpawn() != true)
            .Concat(places.Where(PositionQueries.IsFree));
        foreach (var ((set, level), place) in CurrentGame.Chains.GetGuaranteedSpawners().Zip(room.ToList()))
        {
            var spawner = ItemEntityFactory.Make(new(set, level), "extra", place.Index);
            if (KindOf(spawner) is BoardItemSpawnerData kind)
                (spawner.SpawnerState, spawner.CurrentCapacity) = (
                    SpawnerState.BIG_CAPACITY,
                    kind.GetStartCapacity(SpawnerState.BIG_CAPACITY)
                );
            place.Item = spawner;
        }
    }

    private static (List<int> Completed, int SurplusXP) ServeWrittenTasksUntil(int level)
    {
        var (levels, tasks) = (
            CurrentGame.Balance.BalanceLevelRewardConfig.LevelData.LevelItems,
            CurrentGame.Balance.BalanceBoardTaskConfig.BoardTaskData
        );
        var needed = Enumerable.Range(0, level - 1).Sum(row => levels[Math.Min(row, levels.Count - 1)].TotalXP);
        var completed = new List<int>();
        User.TotalXP = 0;
        for (var taskNo = 1; User.TotalXP < needed && taskNo <= level * MostTasksOfALevel; taskNo++)
        {
            if (tasks.GetBoardTaskItem(taskNo) is not { } task)
                continue;
            User.TotalXP += task.XP;
            completed.Add(taskNo);
        }
        return (completed, Math.Max(0, User.TotalXP - needed));
    }
}
