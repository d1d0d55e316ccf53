namespace VevazAzovaz.Cheats;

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
        User.ClearTempLevelupPopup();
        User.CheckBoosterLockStatuses(level);
        var tasks = Record.BoardTask;
        if (tasks.DynamicTaskEnabled)
        {
            while (User.Level < level)
                Live.Chains.RetireLinksAt(++User.Level);
        }
        else
        {
            User.Level = level;
            tasks.CompletedTasks = completed;
            (tasks.LevelStartConfigEnabled, tasks.DynamicXpFromLevel) = (false, 0);
            tasks.ActiveTasks.Clear();
        }
        // The restart then makes the tasks of the new level. From here on the written ones ask for what a jump does not give.
        if (Live.Features!.BoardTaskHandler is { IsConfigEnabled: true } handler && level >= handler.DynamicTaskLevel)
            tasks.DynamicTaskEnabled = tasks.PendingLevelUpTaskGeneration = true;
        User.SaveBoard();
    }

    private static (List<int> Completed, int SurplusXP) ServeWrittenTasksUntil(int level)
    {
        var (levels, tasks) = (
            Live.Balance.BalanceLevelRewardConfig.LevelData.LevelItems,
            Live.Balance.BalanceBoardTaskConfig.BoardTaskData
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
