namespace RibbonRoom;

/// <summary>Adapts the player's XP and completed tasks when the level table or the task table has changed.</summary>
public class LevelAndTaskTableMigration(PlayerSave player, BalanceValues balance)
{
    // Limits the search for the task that matches the player's XP. Without a limit, the search would never end if the tasks give no XP.
    private const int MaxSearchedTasks = 1_000_000;

    private readonly UserEntity _user = player.User;
    private readonly LevelData _levelTable = balance.LevelRewardsConfig.LevelData;
    private readonly DesignedTaskData _taskTable = balance.BoardTasksConfig.BoardTaskData;

    /// <param name="advanceToEndOfTask">True if players should be moved to the end of their task when the task table has changed.</param>
    public void AdaptToChangedLevelAndTaskTables(bool advanceToEndOfTask)
    {
        if (player.BoardTask is null or { DynamicTaskEnabled: true })
            return;
        if (_levelTable.LevelItems is not { Count: > 0 })
            return;
        var haveTasksChanged = player.SaveTaskXPValuesIfChanged(balance.BoardTasksConfig);
        var levelBounds = _levelTable.GetTotalXPAtLevelStartAndEnd(_user.Level);
        var levelStartXP = levelBounds[0];
        var levelEndXP = levelBounds[1];
        var levelXPRange = levelEndXP - levelStartXP;

        if (HasLevelXPRangeChanged(levelXPRange))
            RescaleLevelXP(levelStartXP, levelXPRange, player.LastLegacyLevelXPRange);
        else if (advanceToEndOfTask && haveTasksChanged)
            AdvancePlayerToEndOfTask(levelEndXP);
        SaveXPRangeOfCurrentLevel();
    }

    // Saves how much XP the level needs, so that the next start can detect whether the level table has changed.
    private void SaveXPRangeOfCurrentLevel()
    {
        var levelBounds = _levelTable.GetTotalXPAtLevelStartAndEnd(_user.Level);
        player.LastLegacyLevelXPRange = levelBounds[1] - levelBounds[0];
        player.LastLegacyLevelXPRangeLevel = _user.Level;
    }

    private bool HasLevelXPRangeChanged(int levelXPRange)
    {
        var savedRange = player.LastLegacyLevelXPRange;
        var isSameLevel = player.LastLegacyLevelXPRangeLevel == _user.Level;
        var areRangesValid = levelXPRange >= 1 && savedRange >= 1;
        return isSameLevel && areRangesValid && levelXPRange != savedRange;
    }

    /// <summary>
    /// Changes the XP within the level, so that the player has completed the same part of the level as before. The result is rounded to the
    /// nearest XP value that a player can have after completing a task.
    /// </summary>
    private void RescaleLevelXP(int levelStartXP, int levelXPRange, int oldLevelXPRange)
    {
        var oldTotalXP = _user.TotalXP;
        var oldLevelXP = _user.LevelXP;
        var progress = Math.Clamp(_user.LevelXP / (float)oldLevelXPRange, 0, 1);
        var totalXPAtSameProgress = levelStartXP + (int)MathF.Round(progress * levelXPRange);
        var (taskIndex, taskEndXP) = _taskTable.FindTaskClosestToTotalXp(totalXPAtSameProgress);
        _user.LevelXP = Math.Clamp(taskEndXP - levelStartXP, 0, levelXPRange - 1);
        _user.TotalXP = levelStartXP + _user.LevelXP;
        Log(
            $"Legacy Level XP Rollout: Level={_user.Level}, OldRange={oldLevelXPRange}, NewRange={levelXPRange}, Progress={progress:P}, "
                + $"OldTotalXP={oldTotalXP}, NewTotalXP={_user.TotalXP}, OldLevelXP={oldLevelXP}, NewLevelXP={_user.LevelXP}, TaskIndex={taskIndex}"
        );
        CompleteTasksUpTo(taskIndex);
    }

    private void AdvancePlayerToEndOfTask(int levelEndXP)
    {
        Log("started rollout operation");
        var reachedTask = FindTaskReachingTotalXP(minTotalXP: _user.TotalXP);
        if (reachedTask == null)
        {
            Log("abandoned: the task table does not reach the player's experience");
            return;
        }

        var (lastTask, taskEndXP) = reachedTask.Value;
        if (taskEndXP >= levelEndXP)
            AdvancePlayerToNextLevel(levelEndXP, newTotalXP: taskEndXP);
        else
            AdvancePlayerWithinLevel(newTotalXP: taskEndXP);
        CompleteTasksUpTo(lastTask);
    }

    private void AdvancePlayerToNextLevel(int levelEndXP, int newTotalXP)
    {
        var xpInNextLevel = newTotalXP - levelEndXP;
        var reward = _levelTable.GetCurrentLevelRow(_user).LevelUpReward;
        _user.SetLevelAfterXPTableChange(_user.Level + 1, xpInNextLevel, newTotalXP, reward);
        Log($"Level UPDATE !!! Also LevelXP and TotalXP increased. XP Increased {xpInNextLevel}");
    }

    private void AdvancePlayerWithinLevel(int newTotalXP)
    {
        var missingXP = newTotalXP - _user.TotalXP;
        Log($"Just LevelXP and TotalXP increased. XP Increased {missingXP}");
        _user.LevelXP += missingXP;
        _user.TotalXP = newTotalXP;
    }

    private (int TaskNo, int TotalXP)? FindTaskReachingTotalXP(int minTotalXP)
    {
        var taskNo = 0;
        var totalXP = 0;
        while (totalXP < minTotalXP)
        {
            taskNo++;
            var task = taskNo <= MaxSearchedTasks ? _taskTable.GetTaskDefinition(taskNo) : null;
            if (task is null)
                return null;
            totalXP += task.XP;
        }
        return (taskNo, totalXP);
    }

    private void CompleteTasksUpTo(int taskNo)
    {
        player.BoardTask.CompletedTasks.Clear();
        player.BoardTask.CompletedMaxTaskNoInRow = taskNo;
        var removed = player.RemoveTasksExceptSpecialAndTimeLimited();
        Log($"Tasks Completed Until Task No : {taskNo} (inclusive), ActiveTasks Removed {string.Join(", ", removed)}");
        Log($"New Level: {_user.Level}, New LevelXP: {_user.LevelXP} , New TotalXP {_user.TotalXP}");
    }

    private static void Log(string message) => LogManager.Log("Rollout operation " + message);
}
