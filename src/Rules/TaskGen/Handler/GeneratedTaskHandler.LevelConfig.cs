/*
 * Picks the task configuration for the player's level and skill rating, and brings saved tasks,
 * cooldowns and backup tasks into line with it. SelectTaskConfigsForPlayerLevelAndSkillRating does
 * this by comparing the level, bucket and control version stored in SavedTasksEntity with the
 * current ones, cleaning up what no longer fits, storing the new values and then calling
 * FillTaskSlots. The two selected configs stay in fields that the rest of the class reads. The
 * task generator must exist before the selection runs, because filling the slots uses it.
 */
namespace RibbonRoom;

public partial class GeneratedTaskHandler
{
    private string TaskConfigKey => GetTaskConfigKey(_taskConfigOfPlayerLevel, _taskConfigOfSkillRatingTier);

    /// <summary>
    /// Maps the player level to a config level first, so several player levels can share one
    /// config. Returns null if the config is missing or disabled.
    /// </summary>
    public TaskGenerationLevelConfig? FindConfigForPlayerLevel(int playerLevel) =>
        _config is { Enabled: true } ? _config.FindTaskConfigOfLevel(_config.GetConfigLevel(playerLevel)) : null;

    /// <summary>Returns the XP needed for the current level, or 0 if the normal level table applies.</summary>
    public int GetLevelXpRequirement() =>
        _taskConfigOfPlayerLevel != null && FindConfigForPlayerLevel(CurrentGame.PlayerLevel) != null
            ? _config!.GetXpNeededToCompleteLevel(_taskConfigOfPlayerLevel.Level, SavedTasks?.GetSkillRatingForLevelXpRequirement() ?? 0)
            : 0;

    /// <summary>
    /// Works for an arbitrary level and rating without touching the selected configs. As in the
    /// overload above, 0 means that the config sets no requirement.
    /// </summary>
    public int GetLevelXpRequirement(int playerLevel, int xpRating) =>
        _config is { Enabled: true } ? _config.GetXpNeededToCompleteLevel(_config.GetConfigLevel(playerLevel), xpRating) : 0;

    private void SelectTaskConfigsForPlayerLevelAndSkillRating()
    {
        if (_config == null || _skillRatingHandler is not { } ratings || SavedTasks is not { } entity)
            return;
        _taskConfigOfPlayerLevel = _config.GetTaskConfigForPlayerLevel(User.Level);
        if (_config.GroupId != entity.CurrentGroupId)
        {
            LogManager.Log($"[BoardTaskHandler] Group changed: {entity.CurrentGroupId} -> {_config.GroupId}");
            entity.SwitchSkillRatingGroup(
                _config.GroupId,
                ratings.DefaultSkillRatingForLevelXpRequirement,
                ratings.DefaultSkillRatingForTasks
            );
        }
        // Runs after the group switch, because that call is handed the default ratings of the new
        // group and the tier is looked up by rating.
        _taskConfigOfSkillRatingTier = ratings.GetTierConfigForSkillRating(_taskConfigOfPlayerLevel);
        if (!entity.DynamicTaskEnabled)
            return;

        // Queues the intro tasks first, because the tasks in the slots must not require the new item sets yet.
        QueueIntroTaskBatch(entity, _config.GetConfigLevel(User.Level));
        UpdateItemSetsToCheckForSurplusItems();
        // The stored values are overwritten further down, so both comparisons must be made before
        // that. Otherwise no change would be noticed.
        bool isLevelChange = entity.LastProcessedLevel != User.Level;
        bool isConfigChange = entity.LastProcessedControlVersion != _config.ControlVersion;
        if (isLevelChange)
            entity.CustomGemListIndices.Clear();
        // A level-up within the same bucket keeps the shuffle bags and the countdown. If levels 12
        // and 13 both use the config with Number 10, going from 12 to 13 clears nothing here
        // unless the control version changed too.
        if (
            _taskConfigOfPlayerLevel != null
            && (isConfigChange || entity.LastProcessedBucketLevel != _taskConfigOfPlayerLevel.Level.Number)
        )
        {
            ClearShuffleBagsOfItemCountsAndItemSets(entity);
            ResetBackupTaskCountdown(entity);
        }
        var (resetsTasks, resetsCountdown) = FindDueTaskResetsAndMarkAsApplied(entity, isLevelChange || isConfigChange);
        if (resetsTasks)
        {
            // Removes the tasks in generated slots, but keeps an intro task as long as the config
            // still contains it.
            RemoveTasks(entity, task => task.UsesGeneratedTaskSlot || (task.IntroBatchLevel > 0 && IsIntroTaskRemovedFromConfig(task)));
            entity.PendingIntroBatches.ForEach(batch => batch.Tasks?.RemoveAll(IsIntroTaskRemovedFromConfig));
        }
        if (resetsCountdown)
            entity.SlotCooldowns.Clear();
        bool isReset = resetsTasks || resetsCountdown;
        bool needsNewSlots = isLevelChange || isConfigChange || isReset;
        // Runs after the removals, so that only surviving tasks and cooldowns are moved to the
        // slots of the new tier.
        if (needsNewSlots)
            TaskSlotMigration.MoveTasksAndCooldownsToNewSlots(entity, _taskConfigOfSkillRatingTier);
        bool isPurged = RemoveTasksOfSkillRatingTiersIfConfigRequiresIt(entity);
        LogManager.Log(
            $"[SetLevelConfig] UserLevel={User.Level}, Config={TaskConfigKey}, ControlVersion={_config.ControlVersion}, "
                + $"LevelChange={isLevelChange}, Change={needsNewSlots}, ResetTasks={resetsTasks}, ResetCountdown={resetsCountdown}, Purged={isPurged}"
        );

        entity.LastProcessedLevel = User.Level;
        entity.LastProcessedBucketLevel = _taskConfigOfPlayerLevel?.Level.Number ?? entity.LastProcessedBucketLevel;
        // Without a tier the control version stays unrecorded, so the next call still sees a
        // config change and handles it then.
        if (_taskConfigOfSkillRatingTier != null)
        {
            entity.LastProcessedControlVersion = _config.ControlVersion;
            UpdateLevelXpRequirementIfConfigChanged(entity);
            // Applies a new XP requirement to the current level after a reset without a new config. If the config has changed, the
            // requirement applies only from the next level on.
            bool isResetOnly = isReset && !isConfigChange;
            if (isLevelChange || isResetOnly || entity.LastLevelXPRequirement < 1)
                entity.LastLevelXPRequirement = Math.Max(0, GetLevelXpRequirement());
        }
        // After a reset or purge the new tasks cost no backup tasks. After a mere level or config
        // change they do, once the backup tasks have been initialized.
        if (needsNewSlots || isPurged || !entity.BackupsInitialized)
            FillTaskSlots(resetsTasks || isPurged ? ReasonToFillTaskSlotsAfterReset : ReasonToFillTaskSlotsAfterLevelUp);
    }

    /// <summary>
    /// Joins the config level and the lowest rating of the tier. The key is "0_0" until both
    /// configs are selected.
    /// </summary>
    private static string GetTaskConfigKey(TaskGenerationLevelConfig? levelConfig, TaskTierConfig? tierConfig) =>
        levelConfig == null || tierConfig == null ? "0_0" : $"{levelConfig.Level}_{tierConfig.MinTaskRating}";

    private static void ClearShuffleBagsOfItemCountsAndItemSets(SavedTasksEntity entity)
    {
        entity.ItemCountBagRemaining?.Clear();
        entity.ItemSetBagRemaining?.Clear();
        entity.ItemCountBagLevelBucket = 0;
        entity.ItemSetBagLevelBucket = 0;
    }

    /// <summary>
    /// Only lowers the number of backup tasks to the maximum and does not top it up. The refill
    /// countdown is cancelled and starts again from the first duration.
    /// </summary>
    private void ResetBackupTaskCountdown(SavedTasksEntity entity)
    {
        if (entity.BackupTaskCount > MaxBackupTaskCount)
            LogManager.Log($"[SetLevelConfig] Capping BackupTaskCount from {entity.BackupTaskCount} to {MaxBackupTaskCount}");
        if (entity.BackupRefillDurationIndex != 0)
            LogManager.Log($"[SetLevelConfig] Resetting BackupRefillDurationIndex from {entity.BackupRefillDurationIndex} to 0");
        if (entity.BackupRefillEndTime > 0)
            LogManager.Log("[SetLevelConfig] Clearing BackupRefillEndTime (old countdown invalidated by bucket change)");
        entity.BackupTaskCount = Math.Min(entity.BackupTaskCount, MaxBackupTaskCount);
        entity.BackupRefillDurationIndex = 0;
        entity.BackupRefillEndTime = 0;
    }
}
