/*
 * Tracks the rest periods of task slots as entries in the entity's SlotCooldowns. AddCooldown
 * appends an entry, WakeSlots removes those whose end time has passed, and ReportCooldown raises
 * the countdown event for both the start and the end. WakeSlots only frees slots; UpdateTick
 * passes its result to GrowBackups and then fills what became free.
 */
namespace RibbonRoom;

public partial class BoardTaskHandler
{
    internal static BoardTaskSlotCooldown AddCooldown(BoardTaskEntity entity, BoardTaskDifficultyTypeModel model, long start)
    {
        // The index is counted before the entry is added, so the first resting slot of a
        // difficulty gets 0 and the next one 1.
        var cooldown = new BoardTaskSlotCooldown
        {
            Difficulty = model.DifficultyType,
            SlotIndex = CountCooldowns(entity, model.DifficultyType),
            StartTime = start,
            EndTime = start + model.CooldownMs,
            GemMin = model.GemRange.Min,
            GemMax = model.GemRange.Max,
        };
        entity.SlotCooldowns.Add(cooldown);
        return cooldown;
    }

    /// <param name="startTrigger">Empty when the cooldown ends.</param>
    private void ReportCooldown(BoardTaskSlotCooldown cooldown, string startTrigger)
    {
        // A difficulty missing from the current configuration is still reported, with a duration
        // of 0.
        bool ends = startTrigger == "";
        EventBus<ReportEvent.TaskSlotCountdown>.Raise(
            new(
                ends ? "end" : "start",
                FindModel(cooldown.Difficulty)?.CooldownSecond ?? 0,
                startTrigger,
                ends ? "timer" : "",
                cooldown.SlotIndex,
                User.Level,
                cooldown.Difficulty.ToString()
            )
        );
    }

    /// <summary>Frees the slots that have rested enough. What ended while the player was away is not reported.</summary>
    /// <returns>When the last of them had; null if none has.</returns>
    private long? WakeSlots(BoardTaskEntity entity)
    {
        long now = Now;
        long? latest = null;
        // Runs backwards because RemoveAt shifts the later entries down; going forwards would skip
        // the one after each removal.
        for (int i = entity.SlotCooldowns.Count - 1; i >= 0; i--)
        {
            var cooldown = entity.SlotCooldowns[i];
            // A rest can't have more left than its full length. With a limit of 60000 ms, an entry
            // with 90000 ms left is set to end 60000 ms from now. A difficulty without a model is
            // not checked.
            if (FindModel(cooldown.Difficulty) is { CooldownMs: var longest } && cooldown.EndTime - now > longest)
            {
                LogManager.LogWarning(
                    $"[UpdateTick] Time manipulation detected! Remaining {cooldown.EndTime - now}ms exceeds max {longest}ms "
                        + $"for {cooldown.Difficulty}. Resetting."
                );
                cooldown.EndTime = now + longest;
            }
            if (cooldown.EndTime > now)
                continue;
            LogManager.Log($"[UpdateTick] Cooldown EXPIRED: {cooldown.Difficulty} slot {cooldown.SlotIndex}");
            if (!_isBack)
                ReportCooldown(cooldown, "");
            entity.SlotCooldowns.RemoveAt(i);
            entity.HasHadCooldownSinceLastReset = true;
            // Entries are not sorted by end time, so the maximum is kept rather than the last one
            // seen.
            latest = Math.Max(latest ?? 0, cooldown.EndTime);
        }
        return latest;
    }
}
