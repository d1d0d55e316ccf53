/*
 * Keeps the waiting times of task slots as entries in SavedTasksEntity.SlotCooldowns.
 * AddSlotCooldown creates an entry, and EndExpiredSlotCooldownsAndGetLatestEndMs removes those
 * that are over, after correcting end times that lie too far ahead. The latest end it returns can
 * serve as the start of the backup task countdown. Starts and ends are reported to analytics
 * through a shared method.
 */
namespace RibbonRoom;

public partial class GeneratedTaskHandler
{
    internal static TaskSlotCooldown AddSlotCooldown(SavedTasksEntity entity, TaskSlotConfig slotConfig, long startMs)
    {
        // Created before it joins the list, so the count behind SlotIndex doesn't include the new
        // cooldown itself.
        var cooldown = new TaskSlotCooldown
        {
            Difficulty = slotConfig.DifficultyType,
            SlotIndex = CountSlotCooldowns(entity, slotConfig.DifficultyType),
            StartTime = startMs,
            EndTime = startMs + slotConfig.CooldownMs,
            GemMin = slotConfig.GemPriceRange.Min,
            GemMax = slotConfig.GemPriceRange.Max,
        };
        entity.SlotCooldowns.Add(cooldown);
        return cooldown;
    }

    private void ReportSlotCooldownStart(TaskSlotCooldown cooldown, string reason) =>
        ReportSlotCooldownChange(cooldown, "start", startReason: reason, endReason: "");

    private void ReportSlotCooldownEnd(TaskSlotCooldown cooldown) =>
        ReportSlotCooldownChange(cooldown, "end", startReason: "", endReason: "timer");

    /// <summary>
    /// The reported duration comes from the current slot config, not from the saved start and end,
    /// and is 0 if no slot has this difficulty.
    /// </summary>
    private void ReportSlotCooldownChange(TaskSlotCooldown cooldown, string startOrEnd, string startReason, string endReason) =>
        EventBus<AnalyticsEvents.TaskSlotCountdownStartedOrEnded>.Raise(
            new(
                startOrEnd,
                CountdownSeconds: FindTaskSlotOfDifficulty(cooldown.Difficulty)?.CooldownSecond ?? 0,
                startReason,
                endReason,
                cooldown.SlotIndex,
                User.Level,
                cooldown.Difficulty.ToString()
            )
        );

    /// <summary>
    /// Removes the slot cooldowns that are over. Analytics does not get a report about those that ended while the player was away.
    /// </summary>
    /// <returns>The latest end of these cooldowns, or null if none is over.</returns>
    private long? EndExpiredSlotCooldownsAndGetLatestEndMs(SavedTasksEntity entity)
    {
        long now = CurrentUnixMs;
        long? latestEndMs = null;
        // Runs backwards so that RemoveAt doesn't shift entries that are still to be visited.
        for (int i = entity.SlotCooldowns.Count - 1; i >= 0; i--)
        {
            var cooldown = entity.SlotCooldowns[i];
            RestartCooldownIfTooLong(cooldown, now);
            if (cooldown.EndTime > now)
                continue;
            LogManager.Log($"[UpdateTick] Cooldown EXPIRED: {cooldown.Difficulty} slot {cooldown.SlotIndex}");
            bool endedWhilePlayerWasAway = _wasPlayerAway;
            if (!endedWhilePlayerWasAway)
                ReportSlotCooldownEnd(cooldown);
            entity.SlotCooldowns.RemoveAt(i);
            // Without this flag, UpdateBackupTasksAndCountdown keeps the backup countdown stopped.
            entity.HasHadCooldownSinceLastReset = true;
            // The list isn't sorted by end time, so ends of 5000 and 8000 must give 8000 in either
            // order.
            latestEndMs = Math.Max(latestEndMs ?? 0, cooldown.EndTime);
        }
        return latestEndMs;
    }

    private void RestartCooldownIfTooLong(TaskSlotCooldown cooldown, long now)
    {
        var slotConfig = FindTaskSlotOfDifficulty(cooldown.Difficulty);
        // No more than a full cooldown can remain. With a cooldown of 60,000 ms and 90,000 ms
        // remaining, the end moves to 60,000 ms from now. This also shortens running cooldowns
        // when the config lowers their duration.
        if (slotConfig == null || cooldown.EndTime - now <= slotConfig.CooldownMs)
            return;
        LogManager.LogWarning(
            $"[UpdateTick] Time manipulation detected! Remaining {cooldown.EndTime - now}ms exceeds max {slotConfig.CooldownMs}ms "
                + $"for {cooldown.Difficulty}. Resetting."
        );
        cooldown.EndTime = now + slotConfig.CooldownMs;
    }
}
