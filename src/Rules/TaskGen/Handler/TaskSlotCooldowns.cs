/*
 * Keeps the cooldowns of task slots as entries in the save, where each entry occupies one slot of
 * its difficulty until it is removed. Start adds an entry that begins now, and
 * EndExpiredAndGetLatestEndMs removes those whose end has passed, so a slot becomes free only when
 * that method runs. Add and Count are static because TaskSlotMigration and TaskSlots use them with
 * just the save.
 */
namespace RibbonRoom;

/// <summary>Starts and ends the cooldowns of task slots.</summary>
internal sealed class TaskSlotCooldowns(SavedTasksEntity savedTasks, UserEntity user, TaskTierConfig tier)
{
    private static long CurrentUnixMs => DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>
    /// Sets the end from the given start, which may lie in the past when a cooldown is moved to
    /// another slot. A start 10 minutes ago with a cooldown of 30 minutes leaves 20 minutes.
    /// </summary>
    public static TaskSlotCooldown Add(SavedTasksEntity savedTasks, TaskSlotConfig slotConfig, long startMs)
    {
        // The index is counted before the new entry is added, so the first cooldown of a
        // difficulty gets 0 and the second gets 1.
        var cooldown = new TaskSlotCooldown
        {
            Difficulty = slotConfig.DifficultyType,
            SlotIndex = Count(savedTasks, slotConfig.DifficultyType),
            StartTime = startMs,
            EndTime = startMs + slotConfig.CooldownMs,
            GemMin = slotConfig.GemPriceRange.Min,
            GemMax = slotConfig.GemPriceRange.Max,
        };
        savedTasks.SlotCooldowns.Add(cooldown);
        return cooldown;
    }

    public static int Count(SavedTasksEntity savedTasks, TaskDifficulty difficulty) =>
        savedTasks.SlotCooldowns.Count(cooldown => cooldown.Difficulty == difficulty);

    /// <param name="slotConfig">The slot that stays empty.</param>
    /// <param name="reportedReason">Null if analytics gets no report, because no task could be generated.</param>
    public void Start(TaskSlotConfig slotConfig, string? reportedReason)
    {
        var cooldown = Add(savedTasks, slotConfig, CurrentUnixMs);
        savedTasks.HasHadCooldownSinceLastReset = true;
        if (reportedReason != null)
            Report(cooldown, "start", startReason: reportedReason, endReason: "");
    }

    /// <summary>Removes the cooldowns that are over.</summary>
    /// <param name="wasPlayerAway">True if they ended while the player was away. Analytics then gets no report.</param>
    /// <returns>The latest end of these cooldowns, or null if none is over.</returns>
    public long? EndExpiredAndGetLatestEndMs(bool wasPlayerAway)
    {
        long now = CurrentUnixMs;
        long? latestEndMs = null;
        // Runs backwards, so that RemoveAt does not shift entries that are still to be checked.
        for (int i = savedTasks.SlotCooldowns.Count - 1; i >= 0; i--)
        {
            var cooldown = savedTasks.SlotCooldowns[i];
            // Must come before the expiry check, because it can change the end time.
            RestartIfTooLong(cooldown, now);
            if (cooldown.EndTime > now)
                continue;
            LogManager.Log($"[UpdateTick] Cooldown EXPIRED: {cooldown.Difficulty} slot {cooldown.SlotIndex}");
            if (!wasPlayerAway)
                Report(cooldown, "end", startReason: "", endReason: "timer");
            savedTasks.SlotCooldowns.RemoveAt(i);
            savedTasks.HasHadCooldownSinceLastReset = true;
            // The entries are not sorted by end time, so the latest end is found by comparison.
            latestEndMs = Math.Max(latestEndMs ?? 0, cooldown.EndTime);
        }
        return latestEndMs;
    }

    private void RestartIfTooLong(TaskSlotCooldown cooldown, long now)
    {
        var slotConfig = tier.FindSlotConfig(cooldown.Difficulty);
        // The remaining time can exceed the full cooldown if the clock now shows an earlier time
        // than at the start. With a cooldown of 600000 ms and 900000 ms remaining, the end moves
        // to 600000 ms from now. Without a slot config for the difficulty there is no limit to
        // compare with, so the end stays.
        if (slotConfig == null || cooldown.EndTime - now <= slotConfig.CooldownMs)
            return;
        LogManager.LogWarning(
            $"[UpdateTick] Time manipulation detected! Remaining {cooldown.EndTime - now}ms exceeds max {slotConfig.CooldownMs}ms "
                + $"for {cooldown.Difficulty}. Resetting."
        );
        cooldown.EndTime = now + slotConfig.CooldownMs;
    }

    /// <summary>
    /// The reported duration comes from the current tier, not from the saved start and end, and is
    /// 0 if the tier has no slot of this difficulty.
    /// </summary>
    private void Report(TaskSlotCooldown cooldown, string startOrEnd, string startReason, string endReason) =>
        EventBus<AnalyticsEvents.TaskSlotCountdownStartedOrEnded>.Raise(
            new(
                startOrEnd,
                CountdownSeconds: tier.FindSlotConfig(cooldown.Difficulty)?.CooldownSecond ?? 0,
                startReason,
                endReason,
                cooldown.SlotIndex,
                user.Level,
                cooldown.Difficulty.ToString()
            )
        );
}
