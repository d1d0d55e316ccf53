/*
 * Expands the new tier's config into a list with one entry per slot, then assigns the slots in two
 * passes. Tasks choose first, and cooldowns share what is left. A task without a slot stays open
 * but is marked as an orphan, while a cooldown without a slot is dropped. TaskTierChange runs this
 * after the due resets, so tasks and cooldowns removed by them take no slot.
 */
namespace RibbonRoom;

/// <summary>
/// Moves open tasks and cooldowns to new slots when the player level or config changes. Each one gets the free slot whose price range is
/// closest to its own price.
/// </summary>
internal static class TaskSlotMigration
{
    public static void MoveTasksAndCooldownsToNewSlots(SavedTasksEntity entity, TaskTierConfig? tier)
    {
        // Without task types there are no slots to assign, so tasks and cooldowns stay as they
        // are.
        if (tier?.TaskTypes is not { Count: > 0 } models)
        {
            LogManager.LogWarning("[LevelTransition] New config has no TaskTypes - skipping transition");
            return;
        }
        // Repeats the same config object for each of its slots, so removing one entry later uses
        // up one slot. A negative count gives no slots.
        var allSlots = models.SelectMany(model => Enumerable.Repeat(model, Math.Max(0, model.SlotCount))).ToList();
        LogSlotMigration(
            $"New config has {allSlots.Count} total slots: "
                + string.Join(", ", models.Select(model => $"{model.DifficultyType}x{model.SlotCount}[{model.GemMin}-{model.GemMax}]"))
        );
        var freeSlots = MoveTasks(entity, allSlots);
        if (entity.SlotCooldowns.Count > 0)
            MoveCooldowns(entity, freeSlots);
    }

    /// <returns>The slots that are still free.</returns>
    private static List<TaskSlotConfig> MoveTasks(SavedTasksEntity entity, List<TaskSlotConfig> allSlots)
    {
        List<TaskSlotConfig> freeSlots = [.. allSlots];
        // The cheapest tasks choose first. If there are too few slots, the most expensive tasks
        // become orphans.
        var tasks = entity.ActiveTasks.Where(task => task.UsesGeneratedTaskSlot).OrderBy(task => task.GemValue).ToList();
        LogSlotMigration(
            tasks.Count == 0
                ? "No GemIndex tasks to reassign - proceeding to cooldown migration"
                : $"Reassigning {tasks.Count} GemIndex tasks to new config"
        );
        foreach (var task in tasks)
        {
            var slot = FindSlotWithClosestPrice(freeSlots, minGems: task.GemValue, maxGems: task.GemValue);
            // Also clears the mark of an earlier orphan that gets a slot this time.
            task.IsOrphanTask = slot == null;
            string slotText =
                slot == null ? "ORPHAN (no slot available)" : $"{slot.DifficultyType} [{slot.GemPriceRange.Min}-{slot.GemPriceRange.Max}]";
            LogSlotMigration($"Task {task.TaskNo} (GemValue={task.GemValue:F2}) → {slotText}");
            if (slot == null)
                continue;
            // Slots are counted by difficulty, so this is what makes the task occupy its new slot.
            // GeneratedConfigKey stays unchanged, so a purge still finds the task under the tier
            // it was generated for.
            task.Difficulty = slot.DifficultyType;
            freeSlots.Remove(slot);
        }
        return freeSlots;
    }

    private static void MoveCooldowns(SavedTasksEntity entity, List<TaskSlotConfig> freeSlots)
    {
        List<TaskSlotConfig> freeSlotsByPrice = [.. freeSlots.OrderBy(slot => slot.GemPriceRange.Min)];
        // The copy must be made before the list is cleared. Entries that survive are added again
        // through TaskSlotCooldowns.Add, which numbers them anew.
        var cooldowns = entity.SlotCooldowns.OrderBy(cooldown => cooldown.GemMin).ToList();
        entity.SlotCooldowns.Clear();
        long now = DateUtils.GetCurrentUnixMilliseconds();
        int movedCount = 0,
            expiredCount = 0,
            orphanedCount = 0;
        foreach (var cooldown in cooldowns)
        {
            // A cooldown with saved values keeps its start, so time already waited counts.
            // Otherwise it takes the cheapest free slot and starts now.
            var (slot, start) = HasStartTimeAndPrice(cooldown)
                ? (FindSlotWithClosestPrice(freeSlotsByPrice, cooldown.GemMin, cooldown.GemMax), cooldown.StartTime)
                : (freeSlotsByPrice.FirstOrDefault(), now);
            // Happens only when no free slot is left, because any slot is accepted, however
            // distant its price.
            if (slot == null)
            {
                orphanedCount++;
                LogSlotMigration($"{DescribeCooldown(cooldown)} → ORPHAN (no matching empty slot)");
                continue;
            }
            string? expiryReason = FindCooldownExpiryReason(cooldown, slot, start, now);
            // An expired cooldown is not added again, and its slot stays available to the next
            // cooldown.
            if (expiryReason != null)
            {
                expiredCount++;
                LogSlotMigration(expiryReason);
                continue;
            }
            movedCount++;
            freeSlotsByPrice.Remove(slot);
            var moved = TaskSlotCooldowns.Add(entity, slot, start);
            LogSlotMigration(
                $"{DescribeCooldown(cooldown)} → {moved.Difficulty}[{moved.GemMin}-{moved.GemMax}]. "
                    + $"SameDifficulty={moved.Difficulty == cooldown.Difficulty}, Remaining={moved.EndTime - now}ms"
            );
        }
        LogSlotMigration($"Cooldown migration: {movedCount} migrated, {expiredCount} expired, {orphanedCount} orphaned");
    }

    // False for a cooldown from an early version of the game, which did not save these values.
    private static bool HasStartTimeAndPrice(TaskSlotCooldown cooldown) =>
        cooldown.StartTime != 0 && cooldown is not { GemMin: 0, GemMax: 0 };

    private static string DescribeCooldown(TaskSlotCooldown cooldown) =>
        $"Cooldown {cooldown.Difficulty}[{cooldown.GemMin}-{cooldown.GemMax}]";

    /// <summary>Returns a text for the log that says why the cooldown has expired, or null if it has not expired.</summary>
    private static string? FindCooldownExpiryReason(TaskSlotCooldown cooldown, TaskSlotConfig slot, long start, long now)
    {
        // The old end time matters only if start or price is missing. The start passed in is then
        // the current time and cannot show that the cooldown is over.
        if (!HasStartTimeAndPrice(cooldown) && cooldown.EndTime <= now)
            return $"Legacy cooldown {cooldown.Difficulty} expired. Remaining={cooldown.EndTime - now}ms";
        // Measures the waited time against the new slot's duration. After 20 minutes, a cooldown
        // is over in a 15-minute slot but has 10 minutes left in a 30-minute slot.
        if (now - start >= slot.CooldownMs)
            return $"{DescribeCooldown(cooldown)} expired under new config. Elapsed={now - start}ms >= NewDuration={slot.CooldownMs}ms";
        return null;
    }

    /// <summary>
    /// Returns null if the list is empty. On a tie the first slot wins, so the order of the list
    /// matters.
    /// </summary>
    private static TaskSlotConfig? FindSlotWithClosestPrice(List<TaskSlotConfig> slots, float minGems, float maxGems)
    {
        return slots.MinBy(GetDistance);

        float GetDistance(TaskSlotConfig slot)
        {
            var (slotMinGems, slotMaxGems) = slot.GemPriceRange;
            // The gap between the two price ranges, or 0 if they touch or overlap. For a task
            // worth 12, the slot 1-5 is 7 away and the slot 20-30 is 8 away, so the first is
            // chosen.
            return Math.Max(0, Math.Max(slotMinGems - maxGems, minGems - slotMaxGems));
        }
    }

    private static void LogSlotMigration(string message) => LogManager.Log("[LevelTransition] " + message);
}
