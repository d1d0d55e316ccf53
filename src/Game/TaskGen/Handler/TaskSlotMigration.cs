namespace RibbonRoom;

/// <summary>Moves open tasks and cooldowns to the slots of another tier. Each gets the free slot with the closest price.</summary>
internal static class TaskSlotMigration
{
    public static void MoveTasksAndCooldownsToNewSlots(BoardTaskEntity entity, TaskTierConfig? tier)
    {
        if (tier?.TaskTypes is not { Count: > 0 } models)
        {
            LogManager.LogWarning("[LevelTransition] New config has no TaskTypes - skipping transition");
            return;
        }
        var freeSlots = models.SelectMany(model => Enumerable.Repeat(model, Math.Max(0, model.SlotCount))).ToList();
        Log(
            $"New config has {freeSlots.Count} total slots: "
                + string.Join(", ", models.Select(model => $"{model.DifficultyType}x{model.SlotCount}[{model.GemMin}-{model.GemMax}]"))
        );
        MoveTasks(entity, freeSlots);
        if (entity.SlotCooldowns.Count > 0)
            MoveCooldowns(entity, [.. freeSlots.OrderBy(slot => slot.GemPriceRange.Min)]);
    }

    private static void MoveTasks(BoardTaskEntity entity, List<TaskSlotModel> freeSlots)
    {
        var tasks = entity.ActiveTasks.Where(task => task.UsesTaskSlot).OrderBy(task => task.GemValue).ToList();
        Log(
            tasks.Count == 0
                ? "No GemIndex tasks to reassign - proceeding to cooldown migration"
                : $"Reassigning {tasks.Count} GemIndex tasks to new config"
        );
        foreach (var task in tasks)
        {
            var slot = FindNearestSlot(freeSlots, task.GemValue, task.GemValue);
            task.IsOrphanTask = slot == null;
            Log(
                $"Task {task.TaskNo} (GemValue={task.GemValue:F2}) → "
                    + (
                        slot == null
                            ? "ORPHAN (no slot available)"
                            : $"{slot.DifficultyType} [{slot.GemPriceRange.Min}-{slot.GemPriceRange.Max}]"
                    )
            );
            if (slot == null)
                continue;
            task.Difficulty = slot.DifficultyType;
            freeSlots.Remove(slot);
        }
    }

    private static void MoveCooldowns(BoardTaskEntity entity, List<TaskSlotModel> freeSlots)
    {
        var cooldowns = entity.SlotCooldowns.OrderBy(cooldown => cooldown.GemMin).ToList();
        entity.SlotCooldowns.Clear();
        long now = DateUtils.GetCurrentUnixMilliseconds();
        int orphaned = 0;
        foreach (var old in cooldowns)
        {
            // Early versions of the game saved neither a start time nor a price range.
            bool isLegacy = old.StartTime == 0 || old is { GemMin: 0, GemMax: 0 };
            string name = $"Cooldown {old.Difficulty}[{old.GemMin}-{old.GemMax}]";
            long start = isLegacy ? now : old.StartTime;
            var slot = isLegacy ? freeSlots.FirstOrDefault() : FindNearestSlot(freeSlots, old.GemMin, old.GemMax);
            if (slot == null)
            {
                orphaned++;
                Log($"{name} → ORPHAN (no matching empty slot)");
            }
            else if (isLegacy && old.EndTime <= now)
            {
                Log($"Legacy cooldown {old.Difficulty} expired. Remaining={old.EndTime - now}ms");
            }
            else if (now - start >= slot.CooldownMs)
            {
                Log($"{name} expired under new config. Elapsed={now - start}ms >= NewDuration={slot.CooldownMs}ms");
            }
            else
            {
                freeSlots.Remove(slot);
                var moved = GeneratedTaskHandler.AddSlotCooldown(entity, slot, start);
                Log(
                    $"{name} → {moved.Difficulty}[{moved.GemMin}-{moved.GemMax}]. SameDifficulty={moved.Difficulty == old.Difficulty}, "
                        + $"Remaining={moved.EndTime - now}ms"
                );
            }
        }
        int migrated = entity.SlotCooldowns.Count;
        Log($"Cooldown migration: {migrated} migrated, {cooldowns.Count - migrated - orphaned} expired, {orphaned} orphaned");
    }

    private static TaskSlotModel? FindNearestSlot(List<TaskSlotModel> slots, float minGems, float maxGems)
    {
        return slots.MinBy(GetDistance);

        float GetDistance(TaskSlotModel slot)
        {
            var (slotMinGems, slotMaxGems) = slot.GemPriceRange;
            return Math.Max(0, Math.Max(slotMinGems - maxGems, minGems - slotMaxGems));
        }
    }

    private static void Log(string message) => LogManager.Log("[LevelTransition] " + message);
}
