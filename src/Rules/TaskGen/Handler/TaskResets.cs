namespace RibbonRoom;

/// <summary>
/// Resets the player's tasks or cooldowns when the config requests it. For this, the config contains a version number that is higher than
/// the one in the save, so each player is reset only once.
/// </summary>
internal sealed class TaskResets(
    SavedTasksEntity savedTasks,
    GeneratedTaskConfig config,
    TaskTier tier,
    IntroTasks introTasks,
    OpenTaskList openTasks
)
{
    /// <summary>
    /// Applies the resets that are due. When the player reaches a level and rating tier for the first time, the resets for this level and
    /// tier are skipped, but also marked as applied.
    /// </summary>
    /// <param name="hasLevelOrConfigChanged">
    /// False if only the rating tier has changed. Resets that are meant for all players are then not skipped, but applied at the next
    /// check.
    /// </param>
    /// <returns>What was reset.</returns>
    public (bool Tasks, bool Countdown) ApplyDueResets(bool hasLevelOrConfigChanged)
    {
        var (resetsTasks, resetsCountdown) = FindDueResetsAndMarkAsApplied(hasLevelOrConfigChanged);
        if (resetsTasks)
        {
            openTasks.Remove(task => task.UsesGeneratedTaskSlot || (task.IntroBatchLevel > 0 && introTasks.IsRemovedFromConfig(task)));
            savedTasks.PendingIntroBatches.ForEach(batch => batch.Tasks?.RemoveAll(introTasks.IsRemovedFromConfig));
        }
        if (resetsCountdown)
            savedTasks.SlotCooldowns.Clear();
        return (resetsTasks, resetsCountdown);
    }

    /// <summary>Removes the tasks that were generated for certain tiers, if the config requests it.</summary>
    /// <returns>True if tasks were removed.</returns>
    public bool RemoveTasksOfTiersIfConfigRequiresIt()
    {
        bool areTasksRemoved = false;
        foreach (var level in config.BoardTaskLevelConfigList ?? [])
        {
            foreach (var tierConfig in level.TierConfigs?.Where(tier => tier.PurgeLevelVersion >= 1) ?? [])
                areTasksRemoved |= RemoveTasksOfTierIfConfigRequiresIt(TaskTier.GetKey(level, tierConfig), tierConfig.PurgeLevelVersion);
        }
        return areTasksRemoved;
    }

    private (bool Tasks, bool Countdown) FindDueResetsAndMarkAsApplied(bool hasLevelOrConfigChanged)
    {
        bool isTierNewToPlayer = !savedTasks.AppliedResetTasksVersions.ContainsKey(tier.Key);
        if (isTierNewToPlayer)
        {
            savedTasks.AppliedResetTasksVersions[tier.Key] = tier.Config.ResetTasksVersion;
            savedTasks.AppliedResetCountdownVersions[tier.Key] = tier.Config.ResetCountdownVersion;
            if (hasLevelOrConfigChanged)
            {
                savedTasks.LastAppliedGlobalResetTasksVersion = config.GlobalResetTasksVersion;
                savedTasks.LastAppliedGlobalResetCountdownVersion = config.GlobalResetCountdownVersion;
            }
            return default;
        }
        bool resetsTasks = IsResetDueAndMarkAsApplied(
            ref savedTasks.LastAppliedGlobalResetTasksVersion,
            config.GlobalResetTasksVersion,
            savedTasks.AppliedResetTasksVersions,
            tier.Config.ResetTasksVersion
        );
        bool resetsCountdown = IsResetDueAndMarkAsApplied(
            ref savedTasks.LastAppliedGlobalResetCountdownVersion,
            config.GlobalResetCountdownVersion,
            savedTasks.AppliedResetCountdownVersions,
            tier.Config.ResetCountdownVersion
        );
        return (resetsTasks, resetsCountdown);
    }

    private bool IsResetDueAndMarkAsApplied(
        ref int appliedGlobalVersion,
        int globalVersion,
        Dictionary<string, int> appliedTierVersions,
        int tierVersion
    )
    {
        bool isGlobalResetDue = appliedGlobalVersion < globalVersion;
        bool isTierResetDue = appliedTierVersions.GetValueOrDefault(tier.Key) < tierVersion;
        if (!isGlobalResetDue && !isTierResetDue)
            return false;
        appliedGlobalVersion = Math.Max(appliedGlobalVersion, globalVersion);
        appliedTierVersions[tier.Key] = tierVersion;
        return true;
    }

    private bool RemoveTasksOfTierIfConfigRequiresIt(string tierKey, int purgeVersion)
    {
        int appliedVersion = savedTasks.AppliedPurgeLevelVersions.GetValueOrDefault(tierKey);
        if (appliedVersion >= purgeVersion)
            return false;
        int count = openTasks.Remove(task => task.UsesGeneratedTaskSlot && task.GeneratedConfigKey == tierKey);
        savedTasks.AppliedPurgeLevelVersions[tierKey] = purgeVersion;
        LogManager.Log(
            count > 0
                ? $"[LevelPurge] Purged {count} tasks from config {tierKey} (version {appliedVersion} -> {purgeVersion})"
                : $"[LevelPurge] Version bump for {tierKey} ({appliedVersion} -> {purgeVersion}) but no matching tasks found"
        );
        return count > 0;
    }
}
