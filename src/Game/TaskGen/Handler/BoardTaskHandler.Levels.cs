/*
 * Selects the level and tier configuration for the player and moves the stored task state over to
 * it. SetLevelConfig is the entry: it sets _levelConfig, then derives _tierConfig from it, and
 * goes further only when dynamic tasks are enabled. It compares the current level and control
 * version with those last processed. A difference leads to ChangeConfig, which applies resets, the
 * slot transition and the purge before it starts a refill; otherwise rollouts and the purge are
 * checked alone.
 */
namespace RibbonRoom;

public partial class BoardTaskHandler
{
    /// <summary>
    /// Computed on each read, so it follows _levelConfig and _tierConfig as soon as either is
    /// replaced.
    /// </summary>
    private string ConfigKey => GetConfigKey(_levelConfig, _tierConfig);

    /// <summary>
    /// Takes the player's level, not a table level: WrapLevel converts it before the lookup.
    /// </summary>
    public BoardTaskLevelModel? FindLevelConfig(int level) =>
        _config is { Enabled: true } ? _config.GetLevelConfig(_config.WrapLevel(level)) : null;

    /// <summary>0 where the level table says it.</summary>
    public int GetLevelXpRequirement() =>
        _levelConfig != null && FindLevelConfig(Live.PlayerLevel) != null
            ? _config!.GetLevelXp(_levelConfig.Level, Entity?.GetActiveXpRating() ?? 0)
            : 0;

    /// <summary>
    /// Depends on neither the selected level nor the entity's own rating, so it can be asked about
    /// other levels. Gives 0 when the configuration is missing or disabled.
    /// </summary>
    public int GetLevelXpRequirement(int level, int xpRating) =>
        _config is { Enabled: true } ? _config.GetLevelXp(_config.WrapLevel(level), xpRating) : 0;

    /// <summary>Chooses the configuration for the player's level and rating, and carries the open tasks over to it.</summary>
    private void SetLevelConfig()
    {
        if (_config == null || _glickoRatingHandler is not { } ratings || Entity is not { } entity)
            return;
        _levelConfig = _config.GetCustomerConfig(User.Level);
        // Comes before the tier is matched: the migration is handed default ratings, and a tier
        // chosen earlier would not take them into account.
        if (_config.GroupId != entity.CurrentGroupId)
        {
            LogManager.Log($"[BoardTaskHandler] Group changed: {entity.CurrentGroupId} -> {_config.GroupId}");
            entity.MigrateToGroup(_config.GroupId, ratings.DefaultXpRating, ratings.DefaultTaskRating);
        }
        _tierConfig = ratings.GetMatchingTierConfig(_levelConfig);
        if (!entity.DynamicTaskEnabled)
            return;

        // Before any refill, which must already know that the new sets are barred.
        QueueIntroBatch(entity, _config.WrapLevel(User.Level));
        // ChangeConfig stores the values compared here, so a repeated call at the same level and
        // version takes the quieter branch below.
        bool isLevelChange = entity.LastProcessedLevel != User.Level;
        bool isConfigChange = entity.LastProcessedControlVersion != _config.ControlVersion;
        LogManager.Log(
            $"[SetLevelConfig] UserLevel={User.Level}, LastProcessedLevel={entity.LastProcessedLevel}, "
                + $"isLevelChange={isLevelChange}, isConfigChange={isConfigChange}, ConfigLevel={_levelConfig?.Level}, "
                + $"LastProcessedBucket={entity.LastProcessedBucketLevel}, ControlVersion={_config.ControlVersion}, "
                + $"LastControlVersion={entity.LastProcessedControlVersion}"
        );
        if (isLevelChange || isConfigChange)
        {
            ChangeConfig(entity, isLevelChange, isConfigChange);
        }
        else if (_levelConfig != null)
        {
            CheckForRollout(entity);
            // Purged slots are refilled under the reset trigger, so their new tasks cost no
            // backups.
            if (CheckForLevelPurge(entity))
                StartRefill(ResetExistingTasks);
            CheckForXpRollout(entity);
        }
    }

    /// <summary>
    /// Level 12 with a minimum rating of 300 gives "12_300". The key is stamped on generated tasks
    /// and looks up applied resets, so changing its format would make known configurations look
    /// new.
    /// </summary>
    private static string GetConfigKey(BoardTaskLevelModel? levelConfig, TaskTierConfig? tierConfig) =>
        levelConfig == null || tierConfig == null ? "0_0" : $"{levelConfig.Level}_{tierConfig.MinTaskRating}";

    /// <summary>
    /// The order matters: resets remove tasks and cooldowns first, the transition then works on
    /// what is left, and the refill comes last so that it sees the slots that became free.
    /// </summary>
    private void ChangeConfig(BoardTaskEntity entity, bool isLevelChange, bool isConfigChange)
    {
        // Each difficulty starts again at the first target of its custom gem list.
        if (isLevelChange)
            entity.CustomGemListIndices.Clear();
        // Different player levels can share one configured level. Moving between them keeps the
        // bags and the backup countdown, unless the control version has changed too.
        if (_levelConfig != null && (isConfigChange || entity.LastProcessedBucketLevel != _levelConfig.Level))
        {
            LogManager.Log(
                $"[SetLevelConfig] Config/bucket changed (LevelChange={isLevelChange}, ConfigChange={isConfigChange}). "
                    + "Clearing bags and resetting backups."
            );
            EnterBucket(entity);
        }

        bool isNewKey = !entity.AppliedResetTasksVersions.ContainsKey(ConfigKey);
        if (isNewKey)
        {
            // On the first visit to a key the current global versions are noted as applied before
            // pending resets are taken, so the visit does not start from older ones.
            entity.LastAppliedGlobalResetTasksVersion = _config!.GlobalResetTasksVersion;
            entity.LastAppliedGlobalResetCountdownVersion = _config.GlobalResetCountdownVersion;
            RecordFirstVisit(entity, "[LevelTransition]");
        }
        var (tasks, countdown) = TakePendingResets(entity);
        if (tasks.Any)
        {
            LogManager.Log(
                $"[LevelTransition] Task reset version triggered (Global:{tasks.Global}, Local:{tasks.Local}). " + "Wiping GemIndex tasks."
            );
            // The predicate accepts every slot holder, so none is spared.
            RemoveSlotHolders(entity, _ => true);
        }
        if (countdown.Any)
        {
            LogManager.Log(
                $"[LevelTransition] Countdown reset version triggered (Global:{countdown.Global}, Local:{countdown.Local}). "
                    + "Clearing slot cooldowns."
            );
            entity.SlotCooldowns.Clear();
        }
        LogManager.Log(
            $"[BoardTaskHandler] Transition triggered (LevelChange={isLevelChange}, ConfigChange={isConfigChange}, "
                + $"Wipe={tasks.Any}, UserLevel={User.Level}). Config: {_levelConfig?.Level}, NewConfigKey: {ConfigKey}, IsNewKey: {isNewKey}"
        );
        SlotTransition.Run(entity, _tierConfig);
        bool purged = CheckForLevelPurge(entity);

        entity.LastProcessedLevel = User.Level;
        entity.LastProcessedBucketLevel = _levelConfig?.Level ?? entity.LastProcessedBucketLevel;
        // Without a tier the control version stays unprocessed, so the next SetLevelConfig sees a
        // configuration change again and repeats the transition.
        if (_tierConfig != null)
        {
            entity.LastProcessedControlVersion = _config!.ControlVersion;
            CheckForXpRollout(entity);
            // A configuration change alone leaves a positive stored requirement as it is; only a
            // new level or a missing value replaces it.
            if (isLevelChange || entity.LastLevelXPRequirement < 1)
                entity.LastLevelXPRequirement = Math.Max(0, GetLevelXpRequirement());
        }
        // The trigger decides the price: after a reset or purge new tasks are free, while a plain
        // reassignment spends backups.
        StartRefill(tasks.Any || purged ? ResetExistingTasks : LevelUpReassign);
        EventBusRaiser.SaveBoard();
    }

    /// <summary>
    /// Backups are capped, not topped up: with a maximum of 3, a count of 5 becomes 3 and a count
    /// of 1 stays 1.
    /// </summary>
    private void EnterBucket(BoardTaskEntity entity)
    {
        entity.ItemCountBagRemaining?.Clear();
        entity.ItemSetBagRemaining?.Clear();
        entity.ItemCountBagLevelBucket = entity.ItemSetBagLevelBucket = 0;
        // The messages print the old values, so they have to come before the assignments below.
        if (entity.BackupTaskCount > BackupMaximum)
            LogManager.Log($"[SetLevelConfig] Capping BackupTaskCount from {entity.BackupTaskCount} to {BackupMaximum}");
        if (entity.BackupRefillDurationIndex != 0)
            LogManager.Log($"[SetLevelConfig] Resetting BackupRefillDurationIndex from {entity.BackupRefillDurationIndex} to 0");
        if (entity.BackupRefillEndTime > 0)
            LogManager.Log("[SetLevelConfig] Clearing BackupRefillEndTime (old countdown invalidated by bucket change)");
        entity.BackupTaskCount = Math.Min(entity.BackupTaskCount, BackupMaximum);
        (entity.BackupRefillDurationIndex, entity.BackupRefillEndTime) = (0, 0);
    }
}
