namespace RibbonRoom;

public partial class BoardTaskHandler
{
    /// <param name="slotsBefore">Slots of this difficulty that are counted before those that already rest.</param>
    internal static BoardTaskSlotCooldown AddCooldown(
        BoardTaskEntity entity,
        BoardTaskDifficultyTypeModel model,
        int slotsBefore,
        (int Min, int Max) gems,
        long start
    )
    {
        var cooldown = new BoardTaskSlotCooldown
        {
            Difficulty = model.DifficultyType,
            SlotIndex = CountCooldowns(entity, model.DifficultyType) + slotsBefore,
            StartTime = start,
            EndTime = start + model.CooldownMs,
            GemMin = gems.Min,
            GemMax = gems.Max,
        };
        entity.SlotCooldowns.Add(cooldown);
        return cooldown;
    }

    /// <param name="startTrigger">Empty when the cooldown ends.</param>
    private void ReportCooldown(BoardTaskSlotCooldown cooldown, string startTrigger)
    {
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

    /// <returns>When the last of the removed cooldowns ran out; null if none did.</returns>
    private long? ProcessSlotCooldownExpiry(BoardTaskEntity entity, bool isTick)
    {
        string tag = isTick ? "[UpdateTick]" : "[CooldownExpiry]";
        long now = Now;
        long? latest = null;
        for (int i = entity.SlotCooldowns.Count - 1; i >= 0; i--)
        {
            var cooldown = entity.SlotCooldowns[i];
            if (FindModel(cooldown.Difficulty) is { CooldownMs: var longest } && cooldown.EndTime - now > longest)
            {
                LogManager.LogWarning(
                    $"{tag} Time manipulation detected! Remaining {cooldown.EndTime - now}ms exceeds max {longest}ms "
                        + $"for {cooldown.Difficulty}. Resetting."
                );
                cooldown.EndTime = now + longest;
            }
            if (cooldown.EndTime > now)
                continue;
            LogManager.Log($"{tag} Cooldown EXPIRED: {cooldown.Difficulty} slot {cooldown.SlotIndex}");
            if (isTick)
                ReportCooldown(cooldown, "");
            entity.SlotCooldowns.RemoveAt(i);
            entity.HasHadCooldownSinceLastReset = true;
            latest = Math.Max(latest ?? 0, cooldown.EndTime);
        }
        return latest;
    }
}
