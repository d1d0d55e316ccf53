/*
 * Refits open tasks and cooldowns when the tier, and with it the set of slots, changes. Run builds
 * a list with one entry per free slot, AssignTasks takes entries out of it, and MigrateCooldowns
 * shares out what is left, so tasks go before cooldowns. A tier without task types leaves the
 * saved entity untouched.
 */
namespace RibbonRoom;

/// <summary>Moves the open tasks and running cooldowns into another tier's slots, each to the free one nearest in price.</summary>
internal static class SlotTransition
{
    public static void Run(BoardTaskEntity entity, TaskTierConfig? tier)
    {
        if (tier?.TaskTypes is not { Count: > 0 } models)
        {
            LogManager.LogWarning("[LevelTransition] New config has no TaskTypes - skipping transition");
            return;
        }
        // A model with 2 slots appears twice, so removing one entry takes up one slot. A negative
        // count is treated as 0.
        var free = models.SelectMany(model => Enumerable.Repeat(model, Math.Max(0, model.SlotCount))).ToList();
        Note(
            $"New config has {free.Count} total slots: "
                + string.Join(", ", models.Select(model => $"{model.DifficultyType}x{model.SlotCount}[{model.GemMin}-{model.GemMax}]"))
        );
        AssignTasks(entity, free);
        if (entity.SlotCooldowns.Count > 0)
            MigrateCooldowns(entity, [.. free.OrderBy(slot => slot.GemRange.Min)]);
    }

    private static void AssignTasks(BoardTaskEntity entity, List<BoardTaskDifficultyTypeModel> free)
    {
        // Cheap tasks choose first, so when slots run out it is the most expensive ones that go
        // without.
        var tasks = entity.ActiveTasks.Where(task => task.HoldsSlot).OrderBy(task => task.GemValue).ToList();
        Note(
            tasks.Count == 0
                ? "No GemIndex tasks to reassign - proceeding to cooldown migration"
                : $"Reassigning {tasks.Count} GemIndex tasks to new config"
        );
        foreach (var task in tasks)
        {
            var slot = Nearest(free, task.GemValue, task.GemValue);
            // An orphan stays in the active tasks with its old difficulty.
            task.IsOrphanTask = slot == null;
            Note(
                $"Task {task.TaskNo} (GemValue={task.GemValue:F2}) → "
                    + (slot == null ? "ORPHAN (no slot available)" : $"{slot.DifficultyType} [{slot.GemRange.Min}-{slot.GemRange.Max}]")
            );
            if (slot == null)
                continue;
            task.Difficulty = slot.DifficultyType;
            free.Remove(slot);
        }
    }

    private static void MigrateCooldowns(BoardTaskEntity entity, List<BoardTaskDifficultyTypeModel> free)
    {
        // The sorted copy must exist before the saved list is cleared, because the loop adds the
        // surviving cooldowns back to that list.
        var cooldowns = entity.SlotCooldowns.OrderBy(cooldown => cooldown.GemMin).ToList();
        entity.SlotCooldowns.Clear();
        long now = DateUtils.CurrentMillisecond();
        int orphaned = 0;
        foreach (var old in cooldowns)
        {
            // Early versions saved neither a start nor a range.
            bool isLegacy = old.StartTime == 0 || old is { GemMin: 0, GemMax: 0 };
            string name = $"Cooldown {old.Difficulty}[{old.GemMin}-{old.GemMax}]";
            long start = isLegacy ? now : old.StartTime;
            // A legacy cooldown has no usable range to compare, so it gets the cheapest free slot.
            if ((isLegacy ? free.FirstOrDefault() : Nearest(free, old.GemMin, old.GemMax)) is not { } slot)
            {
                orphaned++;
                Note($"{name} → ORPHAN (no matching empty slot)");
            }
            else if (isLegacy && old.EndTime <= now)
            {
                Note($"Legacy cooldown {old.Difficulty} expired. Remaining={old.EndTime - now}ms");
            }
            else if (now - start >= slot.CooldownMs)
            {
                // The slot is not removed here, so a later cooldown can still take it.
                Note($"{name} expired under new config. Elapsed={now - start}ms >= NewDuration={slot.CooldownMs}ms");
            }
            else
            {
                free.Remove(slot);
                // The old start is kept, so time already waited counts: 40 seconds into a new
                // duration of 60, the cooldown moves over, but after 70 seconds it is dropped.
                var moved = BoardTaskHandler.AddCooldown(entity, slot, start);
                Note(
                    $"{name} → {moved.Difficulty}[{moved.GemMin}-{moved.GemMax}]. SameDifficulty={moved.Difficulty == old.Difficulty}, "
                        + $"Remaining={moved.EndTime - now}ms"
                );
            }
        }
        // The list was emptied above, so its length is the number moved. Of 4 cooldowns with 2
        // moved and 1 orphaned, 1 has expired.
        int migrated = entity.SlotCooldowns.Count;
        Note($"Cooldown migration: {migrated} migrated, {cooldowns.Count - migrated - orphaned} expired, {orphaned} orphaned");
    }

    /// <summary>
    /// The distance is 0 when the ranges overlap, and otherwise the gap between them: a price of 25
    /// is 5 away from a slot of 10 to 20. The first slot wins a tie, and an empty list gives null.
    /// </summary>
    private static BoardTaskDifficultyTypeModel? Nearest(List<BoardTaskDifficultyTypeModel> slots, float min, float max) =>
        slots.MinBy(slot => Math.Max(0, Math.Max(slot.GemRange.Min - max, min - slot.GemRange.Max)));

    private static void Note(string message) => LogManager.Log("[LevelTransition] " + message);
}
