/*
 * Decides whether a board's next tasks come from the designed list or from the generator, and
 * moves the save from one mode to the other. Initialize must run first, because it sets the task
 * list, level table and event board that are read here. AddTasksUpToLimit takes the decision from
 * the handler's config and the saved flags: LevelStartConfigEnabled is set at a level-up and
 * permits the switch, while DynamicTaskEnabled records that it has happened. When the config stops
 * generation, SwitchToDesignedTasks converts the player's progress into a completed task number
 * and a matching XP total.
 */
namespace RibbonRoom;

public partial class SavedTasksEntity
{
    /// <summary>
    /// Opens designed tasks until the strip is full. If the player gets generated tasks instead, returns null, because
    /// <see cref="GeneratedTaskHandler"/> adds those.
    /// </summary>
    public List<CustomerTask>? AddTasksUpToLimit(PlayerSave playerSave, int newLevel, CustomerTask? completedTask)
    {
        if (_boardWeekEntity != null)
            return AddDesignedTasksForLevel(newLevel, completedTask);

        var handler = GetGeneratedTaskHandler();
        bool isGenerationEnabled = handler is { AreGeneratedTasksEnabled: true };
        bool levelsUp = completedTask != null && playerSave.User.Level < newLevel;
        // Leaves out the completed task, which is still in ActiveTasks at this point, so that the
        // last designed task does not block the switch.
        bool hasOpenDesignedTasks = GetActiveTasksExcept(completedTask).Exists(task => task.BoardTaskType == BoardTaskType.Default);
        // Permits the switch only at a level-up, so that a level begun with designed tasks also
        // ends with them. For example, a task that takes the player from level 7 to 8 sets
        // DynamicXpFromLevel to 8.
        if (levelsUp && isGenerationEnabled && !DynamicTaskEnabled)
        {
            LevelStartConfigEnabled = true;
            DynamicXpFromLevel = newLevel;
        }
        LogMessageAboutAddingTasks(
            $"DynamicTaskEnabled={DynamicTaskEnabled}, Level={newLevel}, DynamicTaskLevel={handler?.FirstLevelWithGeneratedTasks}, "
                + $"HasLegacyTasks={hasOpenDesignedTasks}, ActiveTasksCount={ActiveTasks.Count}, ConfigEnabled={isGenerationEnabled}, "
                + $"LevelStartConfigEnabled={LevelStartConfigEnabled}, DynamicXpFromLevel={DynamicXpFromLevel}"
        );

        if (DynamicTaskEnabled)
        {
            // The handler for generated tasks may not exist yet. Until it does, the open tasks stay unchanged.
            if (handler == null)
                return null;
            if (isGenerationEnabled)
            {
                // If the player has reached a new level, makes the handler generate the tasks of that level.
                PendingLevelUpTaskGeneration |= levelsUp;
                return null;
            }
            // Generation is off here, so after this call the next condition leads to designed
            // tasks.
            SwitchToDesignedTasks(playerSave, _levelTable);
        }
        if (handler == null || !isGenerationEnabled || newLevel < handler.FirstLevelWithGeneratedTasks)
            return AddDesignedTasksForLevel(newLevel, completedTask);
        if (hasOpenDesignedTasks)
        {
            int count = ActiveTasks.Count(task => task.BoardTaskType == BoardTaskType.Default);
            LogMessageAboutAddingTasks(
                $"At dynamic level {newLevel} but still has {count} legacy tasks. Waiting for clear before enabling dynamic mode."
            );
            // An empty list, unlike null, means that designed tasks still apply but none may open
            // until the remaining ones are completed.
            return [];
        }
        if (!LevelStartConfigEnabled)
        {
            LogMessageAboutAddingTasks("Config not enabled at level start - deferring dynamic mode activation to next level-up");
            return AddDesignedTasksForLevel(playerSave.User.Level, completedTask);
        }
        SwitchToGeneratedTasks(handler, levelsUp);
        return null;
    }

    private void SwitchToGeneratedTasks(GeneratedTaskHandler handler, bool isDuringLevelUp)
    {
        LogMessageAboutAddingTasks(
            $"Dynamic mode FIRST ENABLED{(isDuringLevelUp ? " during level-up - deferring it to after the popup" : "")}"
        );
        PendingLevelUpTaskGeneration = true;
        // DynamicTaskEnabled stays false during a level-up. LevelStartConfigEnabled is already
        // set, so a later call without a level-up gets here again and completes the switch.
        if (isDuringLevelUp)
            return;
        DynamicTaskEnabled = true;
        handler.GeneratePendingTasks();
    }

    /// <summary>
    /// Switches from generated to designed tasks, and continues with the task that matches the player's progress in the level.
    /// </summary>
    public void SwitchToDesignedTasks(PlayerSave playerSave, LevelData levelData)
    {
        if (!DynamicTaskEnabled)
            return;
        var user = playerSave.User;
        // Must be read before StopTaskGeneration, which resets LastLevelXPRequirement to 0.
        float progress = GetPlayerLevelProgress(user);
        LogManager.Log(
            $"[TransitionToLegacy] Starting transition. Level={user.Level}, LevelXP={user.LevelXP}, "
                + $"DynamicXPReq={LastLevelXPRequirement}, Progress={progress:P}"
        );
        int[] range = levelData.GetTotalXPAtLevelStartAndEnd(user.Level);
        var (minTotalXp, maxTotalXp) = (range[0], range[1]);
        // Leaves before anything is changed. With an empty range, the Clamp below would get a
        // maximum under its minimum and throw.
        if (maxTotalXp - minTotalXp < 1)
        {
            LogManager.LogWarning("[TransitionToLegacy] Invalid legacy XP range, aborting");
            return;
        }
        // With 30 of 120 XP, progress is 0.25. In a range of 1000 to 1400 this gives 100 level XP
        // and a target of 1100. If the closest task has a total of 1120, the player ends with 120
        // level XP; a total of 1450 would be limited to 1399.
        int levelXp = Maths.RoundToInt(progress * (maxTotalXp - minTotalXp));
        int neededTotalXp = minTotalXp + levelXp;
        LogManager.Log(
            $"[TransitionToLegacy] Target: LegacyLevelXP={levelXp}, LegacyTotalXP={neededTotalXp} (range [{minTotalXp}-{maxTotalXp}])"
        );
        var (lastCompletedTaskNo, totalXpOfTask) = _designedTasks.FindTaskClosestToTotalXp(neededTotalXp);

        StopTaskGeneration();
        CompleteDesignedTasksUpTo(lastCompletedTaskNo);
        // Limits the XP to the player's current level, because the task with the closest XP may belong to the level before or after it.
        user.TotalXP = Math.Clamp(totalXpOfTask, minTotalXp, maxTotalXp - 1);
        user.LevelXP = user.TotalXP - minTotalXp;
        LogManager.Log(
            $"[TransitionToLegacy] Complete. CompletedMaxTaskNo={lastCompletedTaskNo}, NewTotalXP={user.TotalXP}, NewLevelXP={user.LevelXP}"
        );
    }

    /// <summary>
    /// A requirement below 1 counts as no progress, which also avoids a division by zero.
    /// </summary>
    private float GetPlayerLevelProgress(UserEntity user) =>
        LastLevelXPRequirement < 1 ? 0 : Maths.Clamp01(user.LevelXP / (float)LastLevelXPRequirement);

    private void CompleteDesignedTasksUpTo(int taskNo)
    {
        // The single number now stands for all lower ones: with 40, tasks 1 to 40 count as
        // completed, and 41 can open even if it was completed before.
        CompletedTasks.Clear();
        CompletedMaxTaskNoInRow = taskNo;
    }

    private void StopTaskGeneration()
    {
        DynamicTaskEnabled = false;
        BackupsInitialized = false;
        LevelStartConfigEnabled = false;
        LastLevelXPRequirement = 0;
        DynamicXpFromLevel = 0;
        ActiveTasks.RemoveAll(task => task.BoardTaskType is BoardTaskType.GemIndex or BoardTaskType.Sweeper || task.IsStaticTask);
        // These tasks stay open and keep their other rewards, but no longer add XP to the
        // recalculated total.
        foreach (var task in ActiveTasks.Where(task => task.BoardTaskType is BoardTaskType.Short or BoardTaskType.TimeLimited))
            task.XP = 0;
        PendingIntroBatches.Clear();
        SlotCooldowns.Clear();
    }

    private static void LogMessageAboutAddingTasks(string message) => LogManager.Log("[FillFromUpcomingTasks] " + message);
}
