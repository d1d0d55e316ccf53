/*
 * Manages the rest periods of task slots: starts them, reports their start and end, and removes
 * those that have run out. The length and the gem prices come from the slot model of the
 * difficulty and are stored in the cooldown, so it keeps its values when the configuration
 * changes, apart from the cap in EndExpiredSlotCooldowns. That method hands back the latest end,
 * from which a caller can reckon on.
 */
namespace RibbonRoom;

public partial class GeneratedTaskHandler
{
    internal static BoardTaskSlotCooldown AddSlotCooldown(BoardTaskEntity entity, TaskSlotModel model, long start)
    {
        // The index is counted before the cooldown joins the list, so it does not count itself.
        // The end follows from the given start, not from the present: a start far enough back
        // yields a cooldown that is already over.
        var cooldown = new BoardTaskSlotCooldown
        {
            Difficulty = model.DifficultyType,
            SlotIndex = CountSlotCooldowns(entity, model.DifficultyType),
            StartTime = start,
            EndTime = start + model.CooldownMs,
            GemMin = model.GemPriceRange.Min,
            GemMax = model.GemPriceRange.Max,
        };
        entity.SlotCooldowns.Add(cooldown);
        return cooldown;
    }

    private void ReportSlotCooldownStart(BoardTaskSlotCooldown cooldown, string reason) =>
        ReportSlotCooldownChange(cooldown, "start", startReason: reason, endReason: "");

    private void ReportSlotCooldownEnd(BoardTaskSlotCooldown cooldown) =>
        ReportSlotCooldownChange(cooldown, "end", startReason: "", endReason: "timer");

    /// <summary>
    /// The duration is the configured one, not the time that really passed, and is 0 if the current
    /// tier has no model for the difficulty.
    /// </summary>
    private void ReportSlotCooldownChange(BoardTaskSlotCooldown cooldown, string startOrEnd, string startReason, string endReason) =>
        EventBus<ReportEvents.TaskSlotCountdownChanged>.Raise(
            new(
                startOrEnd,
                DurationSeconds: FindSlotModel(cooldown.Difficulty)?.CooldownSecond ?? 0,
                startReason,
                endReason,
                cooldown.SlotIndex,
                User.Level,
                cooldown.Difficulty.ToString()
            )
        );

    /// <summary>Removes cooldowns that are over. Those that ended while the player was away are not reported.</summary>
    /// <returns>The latest end of these cooldowns, or null if none is over.</returns>
    private long? EndExpiredSlotCooldowns(BoardTaskEntity entity)
    {
        long now = CurrentTimeMs;
        long? latestEndMs = null;
        // Runs backwards because RemoveAt shifts the entries behind the removed one.
        for (int i = entity.SlotCooldowns.Count - 1; i >= 0; i--)
        {
            var cooldown = entity.SlotCooldowns[i];
            var slotModel = FindSlotModel(cooldown.Difficulty);
            // No cooldown can have more left than its full length. With a length of 600,000 ms and
            // 900,000 ms left, the end moves to 600,000 ms from now. A length shortened in the
            // configuration has the same effect. Without a model there is no cap.
            if (slotModel != null && cooldown.EndTime - now > slotModel.CooldownMs)
            {
                LogManager.LogWarning(
                    $"[UpdateTick] Time manipulation detected! Remaining {cooldown.EndTime - now}ms exceeds max {slotModel.CooldownMs}ms "
                        + $"for {cooldown.Difficulty}. Resetting."
                );
                cooldown.EndTime = now + slotModel.CooldownMs;
            }
            if (cooldown.EndTime > now)
                continue;
            LogManager.Log($"[UpdateTick] Cooldown EXPIRED: {cooldown.Difficulty} slot {cooldown.SlotIndex}");
            bool endedWhilePlayerWasAway = _hasPlayerReturned;
            if (!endedWhilePlayerWasAway)
                ReportSlotCooldownEnd(cooldown);
            entity.SlotCooldowns.RemoveAt(i);
            entity.HasHadCooldownSinceLastReset = true;
            // Entries are not sorted by end time, hence the maximum: ends at 4,000 and 7,000 give
            // 7,000 in either order.
            latestEndMs = Math.Max(latestEndMs ?? 0, cooldown.EndTime);
        }
        return latestEndMs;
    }
}
