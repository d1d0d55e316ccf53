namespace RibbonRoom;

/// <summary>Adapts the player's XP and completed tasks when the level table or the task table has changed.</summary>
public class PlayerProgressUpdater(BoardEntity player, BalanceValues balance)
{
    // Far more tasks than anybody can complete. Without this limit, the search would never end in a looping table whose tasks give no XP.
    private const int MaxCheckedTasks = 1_000_000;

    private readonly UserEntity _user = player.User;
    private readonly LevelData _levels = balance.BalanceLevelRewardConfig.LevelData;
    private readonly BoardTaskData _tasks = balance.BalanceBoardTaskConfig.BoardTaskData;

    /// <param name="advanceToEndOfTask">True if players should be moved to the end of their task when the task table has changed.</param>
    public void UpdatePlayerProgress(bool advanceToEndOfTask)
    {
        if (player.BoardTask is null or { DynamicTaskEnabled: true })
            return;
        if (_levels.LevelItems is not { Count: > 0 })
            return;
        var haveTasksChanged = player.SaveBoardTaskXPConfigIfChanged(balance.BalanceBoardTaskConfig);
        var bounds = _levels.GetTotalXPRangeOfLevel(_user.Level);
        var range = bounds[1] - bounds[0];
        var oldRange = player.LastLegacyLevelXPRange;
        var isSameLevel = player.LastLegacyLevelXPRangeLevel == _user.Level;
        var hasRangeChanged = isSameLevel && range >= 1 && oldRange >= 1 && range != oldRange;

        if (hasRangeChanged)
            RescaleLevelXP(bounds[0], range, oldRange);
        else if (advanceToEndOfTask && haveTasksChanged)
            AdvanceToEndOfTask(bounds[1]);

        // The player may have reached the next level by now. Its range is saved, so that it does not count as changed next time.
        bounds = _levels.GetTotalXPRangeOfLevel(_user.Level);
        player.LastLegacyLevelXPRange = bounds[1] - bounds[0];
        player.LastLegacyLevelXPRangeLevel = _user.Level;
    }

    /// <summary>Keeps the player's relative progress within the level, rounded to the nearest end of a task.</summary>
    private void RescaleLevelXP(int levelStartXP, int levelXPRange, int oldLevelXPRange)
    {
        var (oldTotal, oldLevel) = (_user.TotalXP, _user.LevelXP);
        var progress = Math.Clamp(_user.LevelXP / (float)oldLevelXPRange, 0, 1);
        var (taskIndex, boundaryXP) = _tasks.FindTaskWithClosestTotalXp(levelStartXP + (int)MathF.Round(progress * levelXPRange));
        _user.LevelXP = Math.Clamp(boundaryXP - levelStartXP, 0, levelXPRange - 1);
        _user.TotalXP = levelStartXP + _user.LevelXP;
        Log(
            $"Legacy Level XP Rollout: Level={_user.Level}, OldRange={oldLevelXPRange}, NewRange={levelXPRange}, Progress={progress:P}, "
                + $"OldTotalXP={oldTotal}, NewTotalXP={_user.TotalXP}, OldLevelXP={oldLevel}, NewLevelXP={_user.LevelXP}, TaskIndex={taskIndex}"
        );
        CompleteTasksUpTo(taskIndex);
    }

    private void AdvanceToEndOfTask(int levelEnd)
    {
        Log("started rollout operation");
        var lastTask = 0;
        var tasksXP = 0;
        while (tasksXP < _user.TotalXP)
        {
            lastTask++;
            var task = lastTask <= MaxCheckedTasks ? _tasks.GetTaskDefinition(lastTask) : null;
            if (task is null)
            {
                Log("abandoned: the task table does not reach the player's experience");
                return;
            }
            tasksXP += task.XP;
        }

        if (tasksXP >= levelEnd)
        {
            var reward = _levels.GetCurrentLevelData(_user).LevelUpReward;
            _user.MoveToLevelOfNewXPTable(_user.Level + 1, tasksXP - levelEnd, tasksXP, reward);
            Log($"Level UPDATE !!! Also LevelXP and TotalXP increased. XP Increased {tasksXP - levelEnd}");
        }
        else
        {
            Log($"Just LevelXP and TotalXP increased. XP Increased {tasksXP - _user.TotalXP}");
            _user.LevelXP += tasksXP - _user.TotalXP;
            _user.TotalXP = tasksXP;
        }
        CompleteTasksUpTo(lastTask);
    }

    private void CompleteTasksUpTo(int taskNo)
    {
        player.BoardTask.CompletedTasks.Clear();
        player.BoardTask.CompletedMaxTaskNoInRow = taskNo;
        var removed = player.RemoveOrdinaryActiveTasks();
        Log($"Tasks Completed Until Task No : {taskNo} (inclusive), ActiveTasks Removed {string.Join(", ", removed)}");
        Log($"New Level: {_user.Level}, New LevelXP: {_user.LevelXP} , New TotalXP {_user.TotalXP}");
    }

    private static void Log(string message) => LogManager.Log("Rollout operation " + message);
}
