/*
 * Makes tasks synchronously for free slots and returns them to the caller. PickTaskItems asks
 * MayPick for permission, then works out for each difficulty of the tier how many tasks to
 * attempt. Each attempt goes through GenerateTaskForDifficulty, which takes a gem range from
 * TakeNextRange, calls the content generator and has Stamp mark the result. The entity's cooldowns
 * and backups decide which difficulties get tasks, and _isGeneratingTasks keeps this path from
 * running during an asynchronous refill.
 */
namespace RibbonRoom;

public partial class BoardTaskHandler
{
    private const float DefaultControlValue = 0.1f;

    private bool _generationWasDeferred;

    /// <summary>
    /// A missing tier, null, zero or a negative value all fail the pattern and give the default of
    /// 0.1.
    /// </summary>
    private float ControlValue => _tierConfig?.TaskContentControlValue is > 0 and var value ? value : DefaultControlValue;

    /// <summary>
    /// Makes tasks for the free slots at once. They join <paramref name="activeTasks"/>; saving and showing them is up to the caller.
    /// </summary>
    public virtual List<BoardTaskItem> PickTaskItems(
        List<BoardTaskItem> activeTasks,
        BoardTaskDifficultyType? completedTaskDifficulty,
        string source,
        string trigger,
        BoardTaskItem? completedTask
    )
    {
        List<BoardTaskItem> picked = [];
        if (!MayPick(completedTaskDifficulty, trigger, completedTask) || Entity is not { } entity)
            return picked;
        // Counted once and not updated in the loop below, so it means the slot holders present at
        // the start. The branches for an empty strip rely on that while tasks are being added.
        int regular = CountSlotHolders(activeTasks);
        LogPick(
            $"PickTaskItems: Starting. TaskTypes={_tierConfig!.TaskTypes!.Count}, ActiveTasks={activeTasks.Count}, "
                + $"RegularGemIndexTasks={regular}, CompletedDifficulty={completedTaskDifficulty}"
        );
        if (regular >= TotalSlots)
        {
            LogPick($"PickTaskItems: SAFETY CAP: Already at max ({regular}/{TotalSlots}). Skipping generation.");
            return picked;
        }

        var introSets = GetPendingIntroTaskSetIds(entity);
        foreach (var model in _tierConfig.TaskTypes)
        {
            var difficulty = model.DifficultyType;
            // Counted afresh for each difficulty. With 3 slots, 1 active task and 1 cooldown, one
            // is available. A negative result is harmless, since the loop then makes no pass.
            int current = CountTasksOfDifficulty(activeTasks, difficulty),
                resting = CountCooldowns(entity, difficulty);
            int available = model.SlotCount - current - resting,
                count = available;
            if (regular == 0 && completedTaskDifficulty == difficulty && picked.Count == 0)
            {
                LogPick($"SAFETY: 0 GemIndex tasks remain! Force generating for {difficulty} (completed slot)");
                // Forces at least one attempt for the difficulty just completed, even if its slots
                // all rest: available 0 becomes 1, while 2 stays 2.
                count = Math.Max(1, available);
            }
            else if (regular == 0 && completedTaskDifficulty == null && entity.SlotCooldowns.Count == 0)
            {
                // With no task, no cooldown and no completed difficulty, this is a first fill,
                // which goes ahead without asking for backups.
                LogPick($"Initial generation detected - generating tasks for {difficulty}");
            }
            else if (entity.BackupTaskCount == 0)
            {
                // Only a count of zero stops a difficulty here; otherwise the number of attempts
                // comes from the free slots.
                LogPick($"Difficulty {difficulty}: No backups left, skipping generation (cooldown applies)");
                continue;
            }
            LogPick(
                $"Difficulty {difficulty}: SlotCount={model.SlotCount}, CurrentCount={current}, OnCooldown={resting}, "
                    + $"Available={available}, BackupCount={entity.BackupTaskCount}"
            );
            for (int i = 0; i < count; i++)
            {
                // A failed attempt does not end the loop. With a custom gem list the next attempt
                // already uses the next target.
                if (GenerateTaskForDifficulty(model, activeTasks, introSets, source, trigger, completedTask) is not { } task)
                {
                    LogManager.LogWarning($"[GemIndex] Failed to generate task for difficulty {difficulty}");
                    continue;
                }
                picked.Add(task);
                // The list is passed to the generator again, so the next attempt and the counts
                // for later difficulties include this task.
                activeTasks.Add(task);
                TaskServices.MarkGoalsSeen(task);
                LogPick($"Generated task: TaskNo={task.TaskNo}, GemValue={task.GemValue}");
            }
        }
        LogPick($"PickTaskItems: Finished. Generated {picked.Count} tasks");
        return picked;
    }

    private static void LogPick(string message) => LogManager.Log("[GemIndex] " + message);

    /// <summary>
    /// More than a test: it can load the configuration and can mark the entity as waiting for
    /// level-up tasks. Call it once per pick, before reading _tierConfig.
    /// </summary>
    private bool MayPick(BoardTaskDifficultyType? completedDifficulty, string trigger, BoardTaskItem? completedTask)
    {
        if (_isGeneratingTasks)
        {
            // Only a request that follows a completed task is remembered; others are dropped
            // without a trace beyond the log.
            _generationWasDeferred |= completedDifficulty != null;
            LogManager.LogWarning(
                completedDifficulty != null
                    ? "[GemIndex] PickTaskItems: DEFERRED - async generation in progress, flagging for recovery "
                        + $"(trigger={trigger}, difficulty={completedDifficulty})"
                    : $"[GemIndex] PickTaskItems: Skipping - async task generation already in progress (trigger={trigger})"
            );
            return false;
        }
        // Must precede the tier check below, because SetLevelConfig sets the tier as well.
        if (_levelConfig == null)
        {
            SetLevelConfig();
            SetAvailableItemSets();
        }
        // When the completed task brings a level-up, nothing is made now. The flag lets
        // TriggerLevelUpTaskGeneration select the new level's configuration first, so the tasks
        // are not made for the old one.
        if (
            Entity is { } entity
            && completedTask != null
            && trigger == "task_complete"
            && DescribeLevelUp(entity, completedTask) is { } sum
        )
        {
            LogPick($"PickTaskItems: Level-up detected ({sum}) - deferring task generation to post-level-up SetLevelConfig");
            entity.PendingLevelUpTaskGeneration = true;
            return false;
        }
        // PickTaskItems and GenerateTaskForDifficulty use both values without a null check and
        // depend on this one.
        if (_tierConfig?.TaskTypes != null && _taskContentGenerator != null)
            return true;
        LogManager.LogWarning(
            "[GemIndex] PickTaskItems: Cannot generate - "
                + $"_tierConfig.TaskTypes is null: {_tierConfig?.TaskTypes == null}, "
                + $"_taskContentGenerator is null: {_taskContentGenerator == null}"
        );
        return false;
    }

    private BoardTaskItem? GenerateTaskForDifficulty(
        BoardTaskDifficultyTypeModel model,
        List<BoardTaskItem> activeTasks,
        List<int> introSetIds,
        string source,
        string trigger,
        BoardTaskItem? completedTask
    )
    {
        var (min, max, target) = TakeNextRange(model);
        var task = _taskContentGenerator!.GenerateTask(min, max, activeTasks, introSetIds, source, trigger, ControlValue, completedTask);
        return Stamp(task, model, target, source, trigger);
    }

    /// <summary>
    /// Without custom targets the model's own range applies. Otherwise the list is walked in order
    /// and repeated: with 3 targets, position 4 reads index 1. A target of 50 with a tolerance of
    /// 0.2 gives 40 to 60, and a tolerance above 1 is held at a minimum of 0. The list needs at
    /// least one entry, as the remainder is taken by its count.
    /// </summary>
    private (float Min, float Max, int? Target) TakeNextRange(BoardTaskDifficultyTypeModel model)
    {
        if (model.CustomTargets is not { } targets)
            return (model.GemMin, model.GemMax, null);
        int position = Entity!.CustomGemListIndices.GetValueOrDefault(model.DifficultyType);
        // Advanced before the task is made, so a failed attempt uses up its target too. The stored
        // position keeps growing and wraps only when read.
        Entity.CustomGemListIndices[model.DifficultyType] = position + 1;
        int target = targets[position % targets.Count];
        float min = Math.Max(0, (1 - model.CustomGemTolerance) * target),
            max = (1 + model.CustomGemTolerance) * target;
        LogManager.Log(
            $"[BoardTaskHandler] CustomGemList: target={target}, "
                + $"range=[{min:F1}-{max:F1}] (tolerance={model.CustomGemTolerance}), "
                + $"tcv={ControlValue:F2}"
        );
        return (min, max, target);
    }

    /// <summary>
    /// Passes null through, so callers need to test only once. The configuration key is the one
    /// current at stamping, not at the start of generation.
    /// </summary>
    private BoardTaskItem? Stamp(BoardTaskItem? task, BoardTaskDifficultyTypeModel model, int? customTarget, string source, string trigger)
    {
        if (task == null)
        {
            if (customTarget != null)
                LogManager.LogWarning($"[BoardTaskHandler] Failed to generate task from CustomGemList. Target gem: {customTarget}");
            return null;
        }
        (task.TaskSource, task.TaskTrigger, task.Difficulty, task.GeneratedConfigKey) = (source, trigger, model.DifficultyType, ConfigKey);
        if (customTarget is { } target)
            TaskDebugDataCollector.RecordCustomTarget(task.TaskNo, target);
        return task;
    }
}
