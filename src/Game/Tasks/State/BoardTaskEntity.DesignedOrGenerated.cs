/*
 * Decides whether free task places are filled from the designed list or left to the generated task
 * handler, and switches between the two. FillFreeTaskPlaces runs on loading and when a task is
 * completed. The saved flags carry the decision from call to call: DynamicTaskEnabled says which
 * mode is on, and LevelStartConfigEnabled says that generation was enabled at a level-up. The way
 * back converts the player's XP, so that progress through the level is kept.
 */
namespace RibbonRoom;

public partial class BoardTaskEntity
{
    /// <summary>Fills the free places from the designed list. Null where tasks are generated: those come by themselves.</summary>
    public List<BoardTaskItem>? FillFreeTaskPlaces(BoardEntity boardEntity, int newLevel, BoardTaskItem? completedTask)
    {
        // Events use the designed list only, so none of the mode flags is touched for them.
        if (_eventEntity != null)
            return AddDesignedTasksUpToLevel(newLevel, completedTask);

        var handler = GetGeneratedTaskHandler();
        bool configEnabled = handler is { AreGeneratedTasksEnabled: true };
        // The user still has the old level here, because the tasks are filled before the XP is
        // granted. Going from 7 to a newLevel of 8 therefore counts as a level-up.
        bool levelsUp = completedTask != null && boardEntity.User.Level < newLevel;
        bool hasLegacyTasks = GetActiveTasksExcept(completedTask).Exists(task => task.BoardTaskType == BoardTaskType.Default);
        if (levelsUp && configEnabled && !DynamicTaskEnabled)
        {
            LevelStartConfigEnabled = true;
            DynamicXpFromLevel = newLevel;
        }
        LogTaskFilling(
            $"DynamicTaskEnabled={DynamicTaskEnabled}, Level={newLevel}, DynamicTaskLevel={handler?.FirstLevelWithGeneratedTasks}, "
                + $"HasLegacyTasks={hasLegacyTasks}, ActiveTasksCount={ActiveTasks.Count}, ConfigEnabled={configEnabled}, "
                + $"LevelStartConfigEnabled={LevelStartConfigEnabled}, DynamicXpFromLevel={DynamicXpFromLevel}"
        );

        if (DynamicTaskEnabled)
        {
            // A handler that does not exist yet is no reason to throw the open tasks away.
            if (handler == null)
                return null;
            // Generation has been switched off remotely if this is false. The code then returns to
            // the designed list and goes on below, where the designed tasks are added.
            if (configEnabled)
            {
                // The handler looks after its slots itself; it only has to know that the new level's customers are about to come.
                PendingLevelUpTaskGeneration |= levelsUp;
                return null;
            }
            SwitchToDesignedTasks(boardEntity, _levelData);
        }
        if (handler == null || !configEnabled || newLevel < handler.FirstLevelWithGeneratedTasks)
            return AddDesignedTasksUpToLevel(newLevel, completedTask);
        // The modes do not mix: nothing new opens until the last designed task is done. With two
        // open and one just completed, one remains and the list stays empty; completing that one
        // lets the switch go ahead.
        if (hasLegacyTasks)
        {
            int count = ActiveTasks.Count(task => task.BoardTaskType == BoardTaskType.Default);
            LogTaskFilling(
                $"At dynamic level {newLevel} but still has {count} legacy tasks. Waiting for clear before enabling dynamic mode."
            );
            return [];
        }
        // If generation was enabled in the middle of a level, designed tasks continue until the
        // next level-up sets the flag.
        if (!LevelStartConfigEnabled)
        {
            LogTaskFilling("Config not enabled at level start - deferring dynamic mode activation to next level-up");
            return AddDesignedTasks(boardEntity, completedTask);
        }
        SwitchToGeneratedTasks(handler, levelsUp);
        return null;
    }

    /// <summary>
    /// During a level-up only the pending flag is set, and DynamicTaskEnabled stays false.
    /// Otherwise the mode is turned on and the handler generates the tasks at once.
    /// </summary>
    private void SwitchToGeneratedTasks(GeneratedTaskHandler handler, bool levelsUp)
    {
        LogTaskFilling($"Dynamic mode FIRST ENABLED{(levelsUp ? " during level-up - deferring it to after the popup" : "")}");
        PendingLevelUpTaskGeneration = true;
        if (levelsUp)
            return;
        DynamicTaskEnabled = true;
        handler.GeneratePendingLevelUpTasks();
    }

    /// <summary>Returns to the designed list at the place that matches the player's progress through the level.</summary>
    public void SwitchToDesignedTasks(BoardEntity boardEntity, LevelData levelData)
    {
        if (!DynamicTaskEnabled)
            return;
        var user = boardEntity.User;
        // The share of the generated level that is done, from 0 to 1. A requirement below 1 counts
        // as no progress, which also avoids a division by zero.
        float progress = LastLevelXPRequirement < 1 ? 0 : Maths.Clamp01(user.LevelXP / (float)LastLevelXPRequirement);
        LogManager.Log(
            $"[TransitionToLegacy] Starting transition. Level={user.Level}, LevelXP={user.LevelXP}, "
                + $"DynamicXPReq={LastLevelXPRequirement}, Progress={progress:P}"
        );
        int[] range = levelData.GetTotalXPRangeOfLevel(user.Level);
        var (min, max) = (range[0], range[1]);
        // Checked before anything is changed, so an unusable range leaves the generated mode as it
        // was.
        if (max - min < 1)
        {
            LogManager.LogWarning("[TransitionToLegacy] Invalid legacy XP range, aborting");
            return;
        }
        int levelXp = Maths.RoundToInt(progress * (max - min));
        LogManager.Log($"[TransitionToLegacy] Target: LegacyLevelXP={levelXp}, LegacyTotalXP={min + levelXp} (range [{min}-{max}])");
        // With 30 of 120 XP the progress is 0.25. In a range from 1000 to 1400 that is 100 XP into
        // the level, so the boundary closest to 1100 is looked up.
        var (boundary, totalXp) = _boardTaskData.FindClosestTaskBoundary(min + levelXp);

        DynamicTaskEnabled = false;
        BackupsInitialized = false;
        LevelStartConfigEnabled = false;
        ActiveTasks.RemoveAll(task => task.BoardTaskType is BoardTaskType.GemIndex or BoardTaskType.Sweeper || task.IsStaticTask);
        // These tasks stay open for the player but give no more XP.
        foreach (var task in ActiveTasks.Where(task => task.BoardTaskType is BoardTaskType.Short or BoardTaskType.TimeLimited))
            task.XP = 0;
        PendingIntroBatches.Clear();
        SlotCooldowns.Clear();
        CompletedTasks.Clear();
        // CompletedTasks has just been emptied, so this number now marks how far the player is in
        // the designed list.
        CompletedMaxTaskNoInRow = boundary;
        // The nearest boundary may lie in a neighbouring level, but the level number stays.
        user.TotalXP = Math.Clamp(totalXp, min, max - 1);
        // Derived from the clamped total, so the two always agree. In a range from 1000 to 1400, a
        // boundary at 1420 gives a total of 1399 and 399 in the level, one short of a level-up.
        user.LevelXP = user.TotalXP - min;
        LastLevelXPRequirement = 0;
        DynamicXpFromLevel = 0;
        LogManager.Log(
            $"[TransitionToLegacy] Complete. CompletedMaxTaskNo={boundary}, NewTotalXP={user.TotalXP}, NewLevelXP={user.LevelXP}"
        );
    }

    private static void LogTaskFilling(string message) => LogManager.Log("[FillFromUpcomingTasks] " + message);
}
