namespace RibbonRoom;

public partial class GeneratedTaskHandler
{
    internal static BoardTaskSlotCooldown AddCooldown(BoardTaskEntity entity, TaskSlotModel model, long start)
    {
        var cooldown = new BoardTaskSlotCooldown
        {
            Difficulty = model.DifficultyType,
            SlotIndex = CountCooldowns(entity, model.DifficultyType),
            StartTime = start,
            EndTime = start + model.CooldownMs,
            GemMin = model.GemPriceRange.Min,
            GemMax = model.GemPriceRange.Max,
        };
        entity.SlotCooldowns.Add(cooldown);
        return cooldown;
    }

    /// <param name="startReason">Empty when the cooldown ends.</param>
    private void ReportCooldown(BoardTaskSlotCooldown cooldown, string startReason)
    {
        bool ends = startReason == "";
        EventBus<ReportEvents.TaskSlotCountdownChanged>.Raise(
            new(
                ends ? "end" : "start",
                FindSlotModel(cooldown.Difficulty)?.CooldownSecond ?? 0,
                startReason,
                ends ? "timer" : "",
                cooldown.SlotIndex,
                User.Level,
                cooldown.Difficulty.ToString()
            )
        );
    }

    /// <summary>Frees the slots that have rested enough. What ended while the player was away is not reported.</summary>
    /// <returns>When the last of them had; null if none has.</returns>
    private long? EndExpiredCooldowns(BoardTaskEntity entity)
    {
        long now = CurrentTimeMs;
        long? latest = null;
        for (int i = entity.SlotCooldowns.Count - 1; i >= 0; i--)
        {
            var cooldown = entity.SlotCooldowns[i];
            if (FindSlotModel(cooldown.Difficulty) is { CooldownMs: var longest } && cooldown.EndTime - now > longest)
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
            if (!_hasPlayerReturned)
                ReportCooldown(cooldown, "");
            entity.SlotCooldowns.RemoveAt(i);
            entity.HasHadCooldownSinceLastReset = true;
            latest = Math.Max(latest ?? 0, cooldown.EndTime);
        }
        return latest;
    }
}
