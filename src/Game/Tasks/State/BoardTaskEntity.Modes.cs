/*
 * Decides whether a board's new tasks come from the designed list or the generator, and moves the
 * board between these two modes. FillFromUpcomingTasks is the entry: event boards go straight to
 * the designed list, the others are sorted by handler, config, level and the saved flags
 * DynamicTaskEnabled and LevelStartConfigEnabled. Dynamic mode comes on here only once the legacy
 * tasks are gone and the level has begun with the config on. TransitionToLegacyMode leads back,
 * and rewrites the player's XP as well as the tasks. A level-up in dynamic mode, or on the way
 * into it, only raises PendingLevelUpTaskGeneration.
 */
namespace RibbonRoom;

public partial class BoardTaskEntity
{
    /// <summary>Fills the free places from the designed list or the generator. Null when generation is deferred or handed over.</summary>
    public List<BoardTaskItem>? FillFromUpcomingTasks(BoardEntity boardEntity, int newLevel, BoardTaskItem? completedTask)
    {
        if (_isEventBoard)
            return FillFromDesignedList(newLevel, completedTask);

        var handler = GetTaskHandler();
        bool configEnabled = handler is { IsConfigEnabled: true };
        // The user still holds the old level here, so a higher newLevel together with a completed
        // task means that this task causes the level-up.
        bool levelsUp = completedTask != null && boardEntity.User.Level < newLevel;
        bool hasLegacyTasks = FindActiveTasks(completedTask).Exists(task => task.BoardTaskType == BoardTaskType.Default);
        // Records that the new level begins with the config on. The check further down reads this
        // in the same call: going from 9 to 10 with DynamicTaskLevel 10 and no legacy tasks left,
        // it passes and generation is deferred.
        if (levelsUp && configEnabled && !DynamicTaskEnabled)
            (LevelStartConfigEnabled, DynamicXpFromLevel) = (true, newLevel);
        LogFill(
            $"DynamicTaskEnabled={DynamicTaskEnabled}, Level={newLevel}, DynamicTaskLevel={handler?.DynamicTaskLevel}, "
                + $"HasLegacyTasks={hasLegacyTasks}, ActiveTasksCount={ActiveTasks.Count}, ConfigEnabled={configEnabled}, "
                + $"LevelStartConfigEnabled={LevelStartConfigEnabled}, DynamicXpFromLevel={DynamicXpFromLevel}"
        );

        if (DynamicTaskEnabled)
        {
            // A handler that does not exist yet is no reason to throw the open tasks away.
            if (handler == null)
                return null;
            if (configEnabled)
                return FillFromGenerator(handler, boardEntity.User.Level, newLevel, completedTask);
            // The config is off here, so the next check ends in the designed list whether the
            // transition completes or aborts.
            TransitionToLegacyMode(boardEntity, _levelData);
        }
        if (handler == null || !configEnabled || newLevel < handler.DynamicTaskLevel)
            return FillFromDesignedList(newLevel, completedTask);
        // Designed and generated tasks are not mixed at the switch: the empty list adds nothing
        // until the last legacy task is gone.
        if (hasLegacyTasks)
        {
            int count = ActiveTasks.Count(task => task.BoardTaskType == BoardTaskType.Default);
            LogFill($"At dynamic level {newLevel} but still has {count} legacy tasks. Waiting for clear before enabling dynamic mode.");
            return [];
        }
        // Reached when the config came on in mid-level. Legacy tasks carry the player to the next
        // level-up, which sets the flag.
        if (!LevelStartConfigEnabled)
        {
            LogFill("Config not enabled at level start - deferring dynamic mode activation to next level-up");
            return FillFromLegacyTasks(boardEntity, completedTask);
        }
        if (levelsUp)
            return DeferGeneration(
                "Dynamic mode FIRST ENABLED during level-up - deferring task generation AND DynamicTaskEnabled to after popup"
            );
        // Set before the call, so that the handler finds dynamic mode already on.
        DynamicTaskEnabled = true;
        LogFill("Dynamic mode FIRST ENABLED (no level-up) - delegating to TriggerFirstEnableTaskGeneration");
        handler.TriggerFirstEnableTaskGeneration();
        return null;
    }

    /// <summary>Returns to the designed list at the place that matches the player's progress through the level.</summary>
    public void TransitionToLegacyMode(BoardEntity boardEntity, LevelData levelData)
    {
        if (!DynamicTaskEnabled)
            return;
        var user = boardEntity.User;
        // A requirement below 1 counts as no progress, which also avoids a division by zero. The
        // cast keeps the fraction: 150 of 300 XP gives 0.5.
        float progress = LastLevelXPRequirement < 1 ? 0 : Maths.Clamp01(user.LevelXP / (float)LastLevelXPRequirement);
        LogManager.Log(
            $"[TransitionToLegacy] Starting transition. Level={user.Level}, LevelXP={user.LevelXP}, "
                + $"DynamicXPReq={LastLevelXPRequirement}, Progress={progress:P}"
        );
        int[] range = levelData.GetMinMaxXPOfLevel(user.Level);
        var (min, max) = (range[0], range[1]);
        // Leaves before any state has changed, so dynamic mode stays on. It also protects the
        // clamp below, because Math.Clamp throws if min is above max - 1.
        if (max - min < 1)
        {
            LogManager.LogWarning("[TransitionToLegacy] Invalid legacy XP range, aborting");
            return;
        }
        // The same share of the legacy level: 0.5 of a range from 1000 to 1400 gives 200, so the
        // boundary is sought near 1200 total XP.
        int levelXp = Maths.RoundToInt(progress * (max - min));
        LogManager.Log($"[TransitionToLegacy] Target: LegacyLevelXP={levelXp}, LegacyTotalXP={min + levelXp} (range [{min}-{max}])");
        var (boundary, totalXp) = _boardTaskData.FindClosestTaskBoundary(min + levelXp);

        // With LevelStartConfigEnabled cleared, a config that comes back on in mid-level has to
        // wait for the next level-up.
        DynamicTaskEnabled = BackupsInitialized = LevelStartConfigEnabled = false;
        ActiveTasks.RemoveAll(task => task.BoardTaskType is BoardTaskType.GemIndex or BoardTaskType.Sweeper || task.IsStaticTask);
        foreach (var task in ActiveTasks.Where(task => task.BoardTaskType is BoardTaskType.Dynamic or BoardTaskType.TimeLimited))
            task.XP = 0;
        PendingIntroBatches.Clear();
        SlotCooldowns.Clear();
        // The list can go because the boundary number set next already stands for every designed
        // task up to it.
        CompletedTasks.Clear();
        CompletedMaxTaskNoInRow = boundary;
        // The nearest boundary may lie in a neighbouring level, but the level number stays.
        user.TotalXP = Math.Clamp(totalXp, min, max - 1);
        // Taken from the clamped total so that both agree: in a range from 1000 to 1400, a
        // boundary at 1410 becomes 1399, and LevelXP 399.
        user.LevelXP = user.TotalXP - min;
        LastLevelXPRequirement = DynamicXpFromLevel = 0;
        LogManager.Log(
            $"[TransitionToLegacy] Complete. CompletedMaxTaskNo={boundary}, NewTotalXP={user.TotalXP}, NewLevelXP={user.LevelXP}"
        );
    }

    private static void LogFill(string message) => LogManager.Log("[FillFromUpcomingTasks] " + message);

    private List<BoardTaskItem>? FillFromGenerator(BoardTaskHandler handler, int level, int newLevel, BoardTaskItem? completedTask)
    {
        LogFill("Using GemIndex dynamic task system");
        if (completedTask != null && level < newLevel)
            return DeferGeneration(
                $"Level-up detected (task completion causing {level} -> {newLevel}) - deferring task generation to after level-up popup"
            );
        var remaining = FindActiveTasks(completedTask);
        if (completedTask != null)
            LogFill(
                $"Removed completed task {completedTask.TaskNo} (Difficulty={completedTask.Difficulty}). "
                    + $"Tasks: {ActiveTasks.Count} -> {remaining.Count}"
            );
        string trigger = completedTask != null ? "task_complete" : "session_start";
        // The generator gets the remaining tasks and the completed task's difficulty. At session
        // start there is no completed task, so the difficulty is null.
        var added = handler.PickTaskItems(remaining, completedTask?.Difficulty, "gemindex", trigger, completedTask);
        LogFill($"Generated {added?.Count ?? 0} new tasks via PickTaskItems (trigger={trigger})");
        if (added is { Count: > 0 })
        {
            ActiveTasks.AddRange(added);
            LogFill($"Added {added.Count} tasks to ActiveTasks. New count: {ActiveTasks.Count}");
        }
        return added;
    }

    private List<BoardTaskItem>? DeferGeneration(string reason)
    {
        LogFill(reason);
        // Raised before the save is requested, so that the saved board can carry the pending work.
        PendingLevelUpTaskGeneration = true;
        EventBusRaiser.SaveBoard();
        return null;
    }
}
