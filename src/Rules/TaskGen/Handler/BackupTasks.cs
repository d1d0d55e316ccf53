namespace RibbonRoom;

/// <summary>
/// Adds backup tasks over time. While the player has backup tasks, a completed task is replaced at once, without a cooldown. Backup tasks
/// are only added while no slot has a cooldown, and only if a cooldown has ended since the player last completed a task.
/// </summary>
internal sealed class BackupTasks(SavedTasksEntity savedTasks, TaskTierConfig tier)
{
    private int MaxCount => tier.BackupTaskCount;

    private long CooldownMs => tier.GetBackupTaskCooldownSeconds(savedTasks.BackupRefillDurationIndex) * 1000L;

    private static long CurrentUnixMs => DateUtils.GetCurrentUnixMilliseconds();

    public void AddFirstTasks()
    {
        if (savedTasks.BackupsInitialized)
            return;
        savedTasks.BackupTaskCount = MaxCount;
        savedTasks.BackupsInitialized = true;
    }

    /// <summary>
    /// Uses up one backup task to replace a completed generated task. Returns false if none is left. For other tasks, and for tasks whose
    /// slot no longer exists, returns true without using up a backup task.
    /// </summary>
    public bool TryReplaceCompletedTask(CustomerTask completedTask)
    {
        if (completedTask.BoardTaskType != BoardTaskType.GemIndex || completedTask.IsOrphanTask)
            return true;
        if (savedTasks.BackupTaskCount < 1)
            return false;
        savedTasks.BackupTaskCount--;
        return true;
    }

    /// <summary>Stops the countdown when the player completes a task. It can start again after the next cooldown.</summary>
    public void StopRefill()
    {
        savedTasks.BackupRefillDurationIndex = 0;
        savedTasks.BackupRefillEndTime = 0;
        savedTasks.HasHadCooldownSinceLastReset = false;
    }

    public void LimitCountAndResetCountdown()
    {
        if (savedTasks.BackupTaskCount > MaxCount)
            LogManager.Log($"[SetLevelConfig] Capping BackupTaskCount from {savedTasks.BackupTaskCount} to {MaxCount}");
        if (savedTasks.BackupRefillDurationIndex != 0)
            LogManager.Log($"[SetLevelConfig] Resetting BackupRefillDurationIndex from {savedTasks.BackupRefillDurationIndex} to 0");
        if (savedTasks.BackupRefillEndTime > 0)
            LogManager.Log("[SetLevelConfig] Clearing BackupRefillEndTime (old countdown invalidated by bucket change)");
        savedTasks.BackupTaskCount = Math.Min(savedTasks.BackupTaskCount, MaxCount);
        savedTasks.BackupRefillDurationIndex = 0;
        savedTasks.BackupRefillEndTime = 0;
    }

    /// <summary>Starts or stops the countdown, and adds the backup tasks that are due.</summary>
    /// <param name="lastCooldownEndMs">
    /// The end of the last cooldown if one has just ended. The countdown for the next backup task starts at this time.
    /// </param>
    public void Update(long? lastCooldownEndMs)
    {
        bool isFull = savedTasks.BackupTaskCount >= MaxCount;
        if (isFull || savedTasks.SlotCooldowns.Count > 0 || !savedTasks.HasHadCooldownSinceLastReset)
        {
            StopCountdown(isFull);
            return;
        }
        bool isRefilledOverTime = tier.BackupTaskCooldownSeconds is { Count: > 0 };
        if (!isRefilledOverTime)
            return;
        if (savedTasks.BackupRefillEndTime <= 0)
        {
            StartCountdown(lastCooldownEndMs ?? CurrentUnixMs);
            LogManager.Log(
                $"[Backup] Prerequisites met! Starting countdown. Index={savedTasks.BackupRefillDurationIndex}, "
                    + $"Count={savedTasks.BackupTaskCount}/{MaxCount}"
            );
        }
        AddDueTasks();
    }

    private void StartCountdown(long startMs) => savedTasks.BackupRefillEndTime = startMs + CooldownMs;

    private void StopCountdown(bool isFull)
    {
        if (savedTasks.BackupRefillEndTime <= 0)
            return;
        savedTasks.BackupRefillEndTime = 0;
        LogManager.Log(
            isFull
                ? $"[Backup] Full ({savedTasks.BackupTaskCount}/{MaxCount}). Countdown stopped."
                : $"[Backup] Prerequisites not met. Countdown paused. SlotCooldowns={savedTasks.SlotCooldowns.Count}, "
                    + $"HasHadCooldown={savedTasks.HasHadCooldownSinceLastReset}"
        );
    }

    private void AddDueTasks()
    {
        long now = CurrentUnixMs;
        RestartCountdownIfTooLong(now);
        int oldCount = savedTasks.BackupTaskCount;
        while (savedTasks.BackupTaskCount < MaxCount && now >= savedTasks.BackupRefillEndTime)
            AddTaskAndContinueCountdown();
        if (savedTasks.BackupTaskCount > oldCount)
            EventRaiser.RequestPlayerDataSave();
    }

    private void RestartCountdownIfTooLong(long now)
    {
        if (savedTasks.BackupRefillEndTime - now <= CooldownMs)
            return;
        LogManager.LogWarning(
            $"[BackupRefill] Time manipulation detected! Remaining {savedTasks.BackupRefillEndTime - now}ms "
                + $"exceeds max {CooldownMs}ms. Resetting."
        );
        StartCountdown(now);
    }

    private void AddTaskAndContinueCountdown()
    {
        savedTasks.BackupTaskCount++;
        if (savedTasks.BackupRefillDurationIndex < tier.BackupTaskCooldownSeconds!.Count - 1)
            savedTasks.BackupRefillDurationIndex++;
        LogManager.Log($"[BackupRefill] Backup refilled! Count: {savedTasks.BackupTaskCount}/{MaxCount}");
        bool isFull = savedTasks.BackupTaskCount >= MaxCount;
        savedTasks.BackupRefillEndTime = isFull ? 0 : savedTasks.BackupRefillEndTime + CooldownMs;
        LogManager.Log(
            isFull
                ? "[BackupRefill] Backups full. Countdown stopped."
                : $"[BackupRefill] Next backup EndTime={savedTasks.BackupRefillEndTime}"
        );
    }
}
