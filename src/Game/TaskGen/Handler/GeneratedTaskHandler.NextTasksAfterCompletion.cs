namespace RibbonRoom;

public partial class GeneratedTaskHandler
{
    /// <summary>
    /// Generates the next tasks after a task was completed. The completed task is already removed from the save, but its items are still on
    /// the board.
    /// </summary>
    public void OnTaskCompleted(CustomerTask task)
    {
        if (SavedTasks is not { DynamicTaskEnabled: true } entity)
            return;
        LogManager.Log(
            $"[OnTaskClaimed] Task {task.TaskNo} ({task.Difficulty}, {task.TaskTypeNameForReports}). Active={entity.ActiveTasks.Count}, "
                + $"Cooldowns={entity.SlotCooldowns.Count}, Backups={entity.BackupTaskCount}"
        );
        TaskGenerationRecorder.RemoveRecordOfTask(task.TaskNo);
        if (!task.IsStaticTask && !task.IsSweeperTask)
            _skillRatingHandler?.AddCompletedTaskToStatistics(task.GemValue);

        PauseBackupTaskRefillUntilNextCooldown(entity);
        // Does not fill the slots after a level-up, because the tasks for the new level are generated later.
        if (!entity.PendingLevelUpTaskGeneration)
            FillTaskSlots(FillReasonTaskCompleted, task);
        if (task.IsStaticTask)
            EndIntroBatchOfTask(entity, task);
        EventBusRaiser.SavePlayerData();
    }

    private static void PauseBackupTaskRefillUntilNextCooldown(SavedTasksEntity entity)
    {
        entity.BackupRefillDurationIndex = 0;
        entity.BackupRefillEndTime = 0;
        entity.HasHadCooldownSinceLastReset = false;
    }
}
