/*
 * Carries tasks and cooldowns over to the slots of a new tier. MoveTasksAndCooldownsToNewSlots
 * lists the free slots, and the two steps after it use up that shared list, first for tasks and
 * then for cooldowns. The order matters, because a cooldown may only have a slot that no task
 * took. Whatever finds no slot is handled differently: a task stays open as an orphan, while a
 * cooldown is dropped.
 */
namespace RibbonRoom;

/// <summary>
/// Moves the open tasks and cooldowns to the slots of another rating tier. Each gets the free slot with the closest price.
/// </summary>
internal static class TaskSlotMigration
{
    public static void MoveTasksAndCooldownsToNewSlots(SavedTasksEntity entity, TaskTierConfig? tier)
    {
        // Returning here keeps the old tasks and cooldowns as they are, since an empty slot list
        // would orphan them all.
        if (tier?.TaskTypes is not { Count: > 0 } models)
        {
            LogManager.LogWarning("[LevelTransition] New config has no TaskTypes - skipping transition");
            return;
        }
        // Each slot gets its own entry, which for slots of one model is the same object repeated.
        // Remove takes out just one of them.
        var freeSlots = models.SelectMany(model => Enumerable.Repeat(model, Math.Max(0, model.SlotCount))).ToList();
        LogSlotMigration(
            $"New config has {freeSlots.Count} total slots: "
                + string.Join(", ", models.Select(model => $"{model.DifficultyType}x{model.SlotCount}[{model.GemMin}-{model.GemMax}]"))
        );
        MoveTasks(entity, freeSlots);
        // Sorting by minimum price makes the first entry the cheapest, which decides both ties and
        // the slot of a legacy cooldown.
        if (entity.SlotCooldowns.Count > 0)
            MoveCooldowns(entity, [.. freeSlots.OrderBy(slot => slot.GemPriceRange.Min)]);
    }

    private static void MoveTasks(SavedTasksEntity entity, List<TaskSlotConfig> freeSlots)
    {
        var tasks = entity.ActiveTasks.Where(task => task.UsesGeneratedTaskSlot).OrderBy(task => task.GemValue).ToList();
        LogSlotMigration(
            tasks.Count == 0
                ? "No GemIndex tasks to reassign - proceeding to cooldown migration"
                : $"Reassigning {tasks.Count} GemIndex tasks to new config"
        );
        foreach (var task in tasks)
        {
            // A task has a single price, so it is passed as both ends of the range.
            var slot = FindSlotWithClosestPrice(freeSlots, task.GemValue, task.GemValue);
            // Set in both cases, so a task that finds a slot also loses an earlier orphan mark.
            task.IsOrphanTask = slot == null;
            LogSlotMigration(
                $"Task {task.TaskNo} (GemValue={task.GemValue:F2}) → "
                    + (
                        slot == null
                            ? "ORPHAN (no slot available)"
                            : $"{slot.DifficultyType} [{slot.GemPriceRange.Min}-{slot.GemPriceRange.Max}]"
                    )
            );
            if (slot == null)
                continue;
            // The difficulty ties the task to its slot, since free slots are counted by
            // difficulty.
            task.Difficulty = slot.DifficultyType;
            freeSlots.Remove(slot);
        }
    }

    private static void MoveCooldowns(SavedTasksEntity entity, List<TaskSlotConfig> freeSlots)
    {
        var cooldowns = entity.SlotCooldowns.OrderBy(cooldown => cooldown.GemMin).ToList();
        // From here on, a cooldown survives only if the loop adds it again. Expired and orphaned
        // ones are gone from the save.
        entity.SlotCooldowns.Clear();
        long now = DateUtils.GetCurrentUnixMilliseconds();
        int orphaned = 0;
        foreach (var old in cooldowns)
        {
            // For a cooldown, early versions of the game saved neither a start time nor a price range.
            bool isLegacy = old.StartTime == 0 || old is { GemMin: 0, GemMax: 0 };
            string name = $"Cooldown {old.Difficulty}[{old.GemMin}-{old.GemMax}]";
            // A legacy cooldown starts afresh at the present moment, so if it moves, it waits the
            // full duration of its new slot.
            var (slot, start) = isLegacy
                ? (freeSlots.FirstOrDefault(), now)
                : (FindSlotWithClosestPrice(freeSlots, old.GemMin, old.GemMax), old.StartTime);
            if (slot == null)
            {
                orphaned++;
                LogSlotMigration($"{name} → ORPHAN (no matching empty slot)");
            }
            else if (isLegacy && old.EndTime <= now)
            {
                // With the start set to now, the elapsed time would be 0, so a legacy cooldown is
                // judged by its saved end instead.
                LogSlotMigration($"Legacy cooldown {old.Difficulty} expired. Remaining={old.EndTime - now}ms");
            }
            else if (now - start >= slot.CooldownMs)
            {
                // The new slot's duration decides, not the old one: 90 seconds of waiting end a
                // cooldown that moves to a slot of 60 seconds. The slot stays free.
                LogSlotMigration($"{name} expired under new config. Elapsed={now - start}ms >= NewDuration={slot.CooldownMs}ms");
            }
            else
            {
                freeSlots.Remove(slot);
                var moved = GeneratedTaskHandler.AddSlotCooldown(entity, slot, start);
                LogSlotMigration(
                    $"{name} → {moved.Difficulty}[{moved.GemMin}-{moved.GemMax}]. SameDifficulty={moved.Difficulty == old.Difficulty}, "
                        + $"Remaining={moved.EndTime - now}ms"
                );
            }
        }
        int migrated = entity.SlotCooldowns.Count;
        // The expired ones are what remains: 5 cooldowns with 3 migrated and 1 orphaned leave 1.
        LogSlotMigration($"Cooldown migration: {migrated} migrated, {cooldowns.Count - migrated - orphaned} expired, {orphaned} orphaned");
    }

    /// <summary>
    /// Null only if no slot is left. Among equally close slots, the first in the list is chosen.
    /// </summary>
    private static TaskSlotConfig? FindSlotWithClosestPrice(List<TaskSlotConfig> slots, float minGems, float maxGems)
    {
        return slots.MinBy(GetDistance);

        float GetDistance(TaskSlotConfig slot)
        {
            var (slotMinGems, slotMaxGems) = slot.GemPriceRange;
            // At most one of the two differences is positive for an ordinary range. For a cooldown
            // of 30 to 40 and a slot of 50 to 80 they are 10 and -50, so the distance is 10.
            // Overlapping ranges give 0.
            return Math.Max(0, Math.Max(slotMinGems - maxGems, minGems - slotMaxGems));
        }
    }

    private static void LogSlotMigration(string message) => LogManager.Log("[LevelTransition] " + message);
}
