/*
 * Chooses the configuration for the player's level and task rating and brings the saved tasks in
 * line with it. SelectLevelAndTierConfigs compares the present level and control version with
 * those last processed, then resets, migrates and purges tasks and cooldowns, and finally fills
 * the slots. The order matters: the comparisons must precede the writing of the processed values,
 * and tasks must be removed before slots are filled. The XP methods answer with 0 where the normal
 * level table applies.
 */
namespace RibbonRoom;

public partial class GeneratedTaskHandler
{
    /// <summary>
    /// Level 10 with a tier from rating 1200 gives "10_1200"; if either is missing the key is
    /// "0_0".
    /// </summary>
    private string LevelAndTierKey => GetLevelAndTierKey(_taskConfigOfPlayerLevel, _taskConfigOfRatingTier);

    public TaskGenerationLevelConfig? FindConfigForPlayerLevel(int playerLevel) =>
        _config is { Enabled: true } ? _config.GetLevelConfig(_config.GetConfigLevelForPlayerLevel(playerLevel)) : null;

    /// <summary>Returns the XP needed for the current level, or 0 if the normal level table applies.</summary>
    public int GetLevelXpRequirement() =>
        _taskConfigOfPlayerLevel != null && FindConfigForPlayerLevel(CurrentGame.PlayerLevel) != null
            ? _config!.GetXpNeededForLevel(_taskConfigOfPlayerLevel.Level, SavedTasks?.GetCurrentXpRating() ?? 0)
            : 0;

    /// <summary>
    /// Looks the config level up for the given player level instead of using the selected one, so
    /// it can also answer for other levels and ratings.
    /// </summary>
    public int GetLevelXpRequirement(int playerLevel, int xpRating) =>
        _config is { Enabled: true } ? _config.GetXpNeededForLevel(_config.GetConfigLevelForPlayerLevel(playerLevel), xpRating) : 0;

    private void SelectLevelAndTierConfigs()
    {
        if (_config == null || _skillRatingHandler is not { } ratings || SavedTasks is not { } entity)
            return;
        _taskConfigOfPlayerLevel = _config.GetConfigForPlayerLevel(User.Level);
        // The group is switched before the tier is chosen, because the tier depends on the task
        // rating.
        if (_config.GroupId != entity.CurrentGroupId)
        {
            LogManager.Log($"[BoardTaskHandler] Group changed: {entity.CurrentGroupId} -> {_config.GroupId}");
            entity.SwitchSkillRatingGroup(_config.GroupId, ratings.DefaultXpRating, ratings.DefaultTaskRating);
        }
        _taskConfigOfRatingTier = ratings.GetTierConfigForTaskRating(_taskConfigOfPlayerLevel);
        // The level and tier are selected even when generated tasks are off; only the changes to
        // saved tasks are left out.
        if (!entity.DynamicTaskEnabled)
            return;

        // Queues the intro tasks first, because the tasks in the slots must not require the new item sets yet.
        QueueIntroTaskBatch(entity, _config.GetConfigLevelForPlayerLevel(User.Level));
        UpdateItemSetsToCheckForSurplus();
        // Both flags are read before the processed values are overwritten further down; after that
        // they would be false.
        bool isLevelChange = entity.LastProcessedLevel != User.Level;
        bool isConfigChange = entity.LastProcessedControlVersion != _config.ControlVersion;
        if (isLevelChange)
            entity.CustomGemListIndices.Clear();
        // A new player level served by the same config level keeps its bags and backup countdown.
        // A new control version resets them even at the same level.
        if (_taskConfigOfPlayerLevel != null && (isConfigChange || entity.LastProcessedBucketLevel != _taskConfigOfPlayerLevel.Level))
        {
            ResetItemCountAndSetBags(entity);
            ResetBackupTaskCountdown(entity);
        }
        var (resetsTasks, resetsCountdown) = FindAndMarkDueTaskResets(entity, isLevelChange || isConfigChange);
        if (resetsTasks)
        {
            // Introductory tasks go only if the configuration no longer has them, and the same
            // test then clears the waiting ones. Others survive the reset, so an introduction
            // continues where it stood.
            RemoveTasks(entity, task => task.UsesGeneratedTaskSlot || (task.IntroBatchLevel > 0 && IsRemovedFromConfig(task)));
            entity.PendingIntroBatches.ForEach(batch => batch.Tasks?.RemoveAll(IsRemovedFromConfig));
        }
        // Cleared before the migration, so that no old cooldown is carried into the new slots.
        if (resetsCountdown)
            entity.SlotCooldowns.Clear();
        bool isReset = resetsTasks || resetsCountdown;
        // A purge is not included: it removes tasks but leaves the slots as they are, so it needs
        // filling and no migration.
        bool needsNewSlots = isLevelChange || isConfigChange || isReset;
        if (needsNewSlots)
            TaskSlotMigration.MoveTasksAndCooldownsToNewSlots(entity, _taskConfigOfRatingTier);
        bool isPurged = RemoveTasksOfPurgedTiers(entity);
        LogManager.Log(
            $"[SetLevelConfig] UserLevel={User.Level}, Config={LevelAndTierKey}, ControlVersion={_config.ControlVersion}, "
                + $"LevelChange={isLevelChange}, Change={needsNewSlots}, ResetTasks={resetsTasks}, ResetCountdown={resetsCountdown}, Purged={isPurged}"
        );

        entity.LastProcessedLevel = User.Level;
        entity.LastProcessedBucketLevel = _taskConfigOfPlayerLevel?.Level ?? entity.LastProcessedBucketLevel;
        if (_taskConfigOfRatingTier != null)
        {
            // Stored only when a tier was found. Without one the change of version stays pending
            // and is noticed again on the next call.
            entity.LastProcessedControlVersion = _config.ControlVersion;
            UpdateLevelXpIfConfigChanged(entity);
            // Applies a new XP requirement to the current level after a reset without a new config. If the config has changed, the
            // requirement applies only from the next level on.
            bool isResetOnly = isReset && !isConfigChange;
            // A stored requirement of 200 stays when only the control version changes, and is
            // replaced on a level change or a reset alone. A value below 1 means that none is
            // stored yet and is filled in at once.
            if (isLevelChange || isResetOnly || entity.LastLevelXPRequirement < 1)
                entity.LastLevelXPRequirement = Math.Max(0, GetLevelXpRequirement());
        }
        // The last condition fills the slots on a first run in which nothing else has changed.
        if (needsNewSlots || isPurged || !entity.BackupsInitialized)
            FillSlots(resetsTasks || isPurged ? TasksResetReason : LevelUpReason);
    }

    private static string GetLevelAndTierKey(TaskGenerationLevelConfig? levelConfig, TaskTierConfig? tierConfig) =>
        levelConfig == null || tierConfig == null ? "0_0" : $"{levelConfig.Level}_{tierConfig.MinTaskRating}";

    private static void ResetItemCountAndSetBags(SavedTasksEntity entity)
    {
        entity.ItemCountBagRemaining?.Clear();
        entity.ItemSetBagRemaining?.Clear();
        entity.ItemCountBagLevelBucket = 0;
        entity.ItemSetBagLevelBucket = 0;
    }

    private void ResetBackupTaskCountdown(SavedTasksEntity entity)
    {
        // The count is only ever lowered: with a maximum of 10, 14 backups become 10 and 4 stay 4.
        // The refill restarts from the first duration, and an end time of 0 means that no
        // countdown is running.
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
