namespace RibbonRoom;

/// <summary>
/// Switches the main board from designed tasks to generated ones when the player has reached the configured level, and back if the config
/// no longer generates tasks.
/// </summary>
internal sealed class TaskGenerationSwitch(PlayerSave player, DesignedTaskData taskList, LevelData levelTable)
{
    private SavedTasksEntity SavedTasks => player.BoardTask;

    /// <param name="newLevel">The player's level after the rewards of the completed task.</param>
    /// <param name="completedTask">A task that is still open in the save, or null.</param>
    /// <returns>The player level whose designed tasks can open now, or null if none can open.</returns>
    public int? SwitchAndGetLevelOfDesignedTasks(int newLevel, CustomerTask? completedTask)
    {
        var handler = CurrentGame.GeneratedTasks;
        bool isGenerationEnabled = handler is { AreGeneratedTasksEnabled: true };
        bool levelsUp = completedTask != null && player.User.Level < newLevel;
        bool hasOpenDesignedTasks = SavedTasks
            .GetActiveTasksExcept(completedTask)
            .Exists(task => task.BoardTaskType == BoardTaskType.Default);
        if (levelsUp && isGenerationEnabled && !SavedTasks.DynamicTaskEnabled)
            SavedTasks.StartXPOfGeneratedTasks(newLevel);
        LogSwitch(
            $"DynamicTaskEnabled={SavedTasks.DynamicTaskEnabled}, Level={newLevel}, DynamicTaskLevel={handler?.FirstLevelWithGeneratedTasks}, "
                + $"HasLegacyTasks={hasOpenDesignedTasks}, ActiveTasksCount={SavedTasks.ActiveTasks.Count}, "
                + $"ConfigEnabled={isGenerationEnabled}, LevelStartConfigEnabled={SavedTasks.LevelStartConfigEnabled}, "
                + $"DynamicXpFromLevel={SavedTasks.DynamicXpFromLevel}"
        );

        if (SavedTasks.DynamicTaskEnabled)
        {
            // The handler for generated tasks may not exist yet. Until it does, the open tasks stay unchanged.
            if (handler == null)
                return null;
            if (isGenerationEnabled)
            {
                // If the player has reached a new level, makes the handler generate the tasks of that level.
                SavedTasks.PendingLevelUpTaskGeneration |= levelsUp;
                return null;
            }
            new ReturnToDesignedTasks(SavedTasks, player.User, taskList).StopTaskGeneration(levelTable);
        }
        if (handler == null || !isGenerationEnabled || newLevel < handler.FirstLevelWithGeneratedTasks)
            return newLevel;
        if (hasOpenDesignedTasks)
        {
            int count = SavedTasks.ActiveTasks.Count(task => task.BoardTaskType == BoardTaskType.Default);
            LogSwitch($"At dynamic level {newLevel} but still has {count} legacy tasks. Waiting for clear before enabling dynamic mode.");
            return null;
        }
        if (!SavedTasks.LevelStartConfigEnabled)
        {
            LogSwitch("Config not enabled at level start - deferring dynamic mode activation to next level-up");
            return player.User.Level;
        }
        StartTaskGeneration(handler, isDuringLevelUp: levelsUp);
        return null;
    }

    private void StartTaskGeneration(GeneratedTaskHandler handler, bool isDuringLevelUp)
    {
        LogSwitch($"Dynamic mode FIRST ENABLED{(isDuringLevelUp ? " during level-up - deferring it to after the popup" : "")}");
        SavedTasks.PendingLevelUpTaskGeneration = true;
        if (isDuringLevelUp)
            return;
        SavedTasks.StartGeneratedTasks();
        handler.GeneratePendingTasks();
    }

    private static void LogSwitch(string message) => LogManager.Log("[FillFromUpcomingTasks] " + message);
}
