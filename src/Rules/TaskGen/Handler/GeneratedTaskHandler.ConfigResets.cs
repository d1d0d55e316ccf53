/*
 * Compares version numbers in the config with those recorded in SavedTasksEntity and acts on the
 * newer ones. One path tells its caller which resets of tasks and countdowns are due, one scales
 * the player's XP when the requirement of the level changes, and one removes generated tasks that
 * came from a given level and tier. The handled version is then recorded, so a repeated check does
 * nothing until the config raises the number again. A key made from level and tier, or from level
 * and rating range, keeps the records apart.
 */
namespace RibbonRoom;

// Resets the player's tasks or cooldowns when the config requests it. For this, the config contains a version number that is higher than
// the one in the save, so each player is reset only once.
public partial class GeneratedTaskHandler
{
    /// <summary>
    /// Returns the resets that are due, and marks them as applied. When the player reaches a level and rating tier for the first time, the
    /// resets for this level and tier are skipped, but also marked as applied.
    /// </summary>
    /// <param name="entity">The saved state, which contains the applied versions.</param>
    /// <param name="hasLevelOrConfigChanged">
    /// False if only the rating tier has changed. Resets that are meant for all players are then not skipped, but applied at the next
    /// check.
    /// </param>
    private (bool Tasks, bool Countdown) FindDueTaskResetsAndMarkAsApplied(SavedTasksEntity entity, bool hasLevelOrConfigChanged)
    {
        // Nothing is marked as applied here, so a due reset stays due until a tier config exists.
        if (_taskConfigOfSkillRatingTier == null)
            return default;
        // A missing key, not a version of 0, marks a tier as new. Looking in one dictionary is
        // enough for both kinds of reset, because MarkTaskResetsOfTierAsApplied writes both.
        bool isTierNewToPlayer = !entity.AppliedResetTasksVersions.ContainsKey(TaskConfigKey);
        if (isTierNewToPlayer)
        {
            MarkTaskResetsOfTierAsApplied(entity, _taskConfigOfSkillRatingTier);
            if (hasLevelOrConfigChanged)
                MarkGlobalTaskResetsAsApplied(entity);
            return default;
        }
        // Both checks run in full and store their results separately, so a due task reset doesn't
        // keep the countdown reset from being recorded. The global versions are passed by ref and
        // therefore have to be fields, not ordinary properties.
        bool resetsTasks = IsResetDueAndMarkAsApplied(
            ref entity.LastAppliedGlobalResetTasksVersion,
            _config!.GlobalResetTasksVersion,
            entity.AppliedResetTasksVersions,
            _taskConfigOfSkillRatingTier.ResetTasksVersion
        );
        bool resetsCountdown = IsResetDueAndMarkAsApplied(
            ref entity.LastAppliedGlobalResetCountdownVersion,
            _config.GlobalResetCountdownVersion,
            entity.AppliedResetCountdownVersions,
            _taskConfigOfSkillRatingTier.ResetCountdownVersion
        );
        return (resetsTasks, resetsCountdown);

        bool IsResetDueAndMarkAsApplied(
            ref int appliedGlobalVersion,
            int globalVersion,
            Dictionary<string, int> appliedTierVersions,
            int tierVersion
        )
        {
            bool isGlobalResetDue = appliedGlobalVersion < globalVersion;
            bool isTierResetDue = appliedTierVersions.GetValueOrDefault(TaskConfigKey) < tierVersion;
            if (!isGlobalResetDue && !isTierResetDue)
                return false;
            // Both versions are recorded even if only one was due, so raising the global and the
            // tier version together causes one reset, not two. With a saved global version of 2
            // and a configured one of 3, the reset is due once and 3 is saved. Max keeps the saved
            // global version from falling if the config has a lower one.
            appliedGlobalVersion = Math.Max(appliedGlobalVersion, globalVersion);
            appliedTierVersions[TaskConfigKey] = tierVersion;
            return true;
        }
    }

    private void MarkTaskResetsOfTierAsApplied(SavedTasksEntity entity, TaskTierConfig tier)
    {
        entity.AppliedResetTasksVersions[TaskConfigKey] = tier.ResetTasksVersion;
        entity.AppliedResetCountdownVersions[TaskConfigKey] = tier.ResetCountdownVersion;
    }

    private void MarkGlobalTaskResetsAsApplied(SavedTasksEntity entity)
    {
        entity.LastAppliedGlobalResetTasksVersion = _config!.GlobalResetTasksVersion;
        entity.LastAppliedGlobalResetCountdownVersion = _config.GlobalResetCountdownVersion;
    }

    private void UpdateLevelXpRequirementIfConfigChanged(SavedTasksEntity entity)
    {
        // Waits while the player's level differs from the last processed one, because the saved
        // requirement may then belong to another level.
        if (_taskConfigOfPlayerLevel == null || entity.LastProcessedLevel != User.Level)
            return;
        var ranges = _config!.LevelXpConfigs?.Find(config => config.Level == _taskConfigOfPlayerLevel.Level)?.XpRanges;
        if (ranges is not { Count: > 0 })
            return;
        var range = FindRequiredXpForSkillRating(ranges, entity.GetSkillRatingForLevelXpRequirement());
        // Level 12 with a range that starts at rating 300 gives the key "12_300". A player whose
        // rating moves to another range therefore gets a separate record.
        string key = $"{_taskConfigOfPlayerLevel.Level}_{range.MinXpRating}";
        bool isGlobalRollout = entity.LastAppliedGlobalXpRolloutVersion < _config.GlobalXpRolloutVersion;
        bool isRangeNewToPlayer = !entity.AppliedXpRolloutVersions.TryGetValue(key, out int appliedVersion);
        // A range the player meets for the first time is recorded without scaling any XP. A global
        // rollout goes on instead, with appliedVersion left at 0 by the failed lookup.
        if (isRangeNewToPlayer && !isGlobalRollout)
        {
            entity.AppliedXpRolloutVersions.Add(key, range.RolloutVersion);
            return;
        }
        bool isLocalRollout = appliedVersion < range.RolloutVersion;
        if (!isGlobalRollout && !isLocalRollout)
            return;

        LogManager.Log(
            $"[XpRollout] {(isGlobalRollout ? "Global" : "Local")} detected for {key}: v{appliedVersion} -> v{range.RolloutVersion}"
        );
        UpdateLevelXpRequirement(entity);
        if (isGlobalRollout)
            entity.LastAppliedGlobalXpRolloutVersion = _config.GlobalXpRolloutVersion;
        // Also recorded after a global rollout, so that the same range doesn't count as a local
        // rollout at the next check.
        entity.AppliedXpRolloutVersions[key] = range.RolloutVersion;
        EventRaiser.RequestPlayerDataSave();
    }

    private void UpdateLevelXpRequirement(SavedTasksEntity entity)
    {
        int oldRequirement = entity.LastLevelXPRequirement;
        int newRequirement = GetLevelXpRequirement();
        if (newRequirement <= 0)
            return;
        // An old requirement of 0 gives no fraction to scale by, so the new requirement is then
        // stored without changing the player's XP.
        if (oldRequirement > 0 && oldRequirement != newRequirement)
            ScalePlayerXpToNewRequirement(oldRequirement, newRequirement);
        entity.LastLevelXPRequirement = newRequirement;
    }

    private RequiredXpForSkillRating FindRequiredXpForSkillRating(List<RequiredXpForSkillRating> requirementsByXpRating, int xpRating)
    {
        // A rating of 0 is replaced by the default rating.
        int rating = xpRating == 0 ? _skillRatingHandler!.DefaultSkillRatingForLevelXpRequirement : xpRating;
        var reachedRanges = requirementsByXpRating.Where(range => range.MinXpRating <= rating);
        // Takes the highest range whose minimum is reached, whatever the order of the list. With
        // minimums of 100, 300 and 500, a rating of 350 gives the range of 300, and a rating of 50
        // reaches none and falls back to 100. The caller must pass a list that isn't empty.
        return reachedRanges.MaxBy(range => range.MinXpRating) ?? requirementsByXpRating.MinBy(range => range.MinXpRating)!;
    }

    private void ScalePlayerXpToNewRequirement(int oldRequirement, int newRequirement)
    {
        // Keeps the player's relative progress. With 50 of 200 XP the fraction is 0.25, so a new
        // requirement of 300 gives 75 XP, and the total rises by 25. XP above the old requirement
        // counts as a full level.
        float fraction = Maths.Clamp01(User.LevelXP / (float)oldRequirement);
        int levelXp = (int)MathF.Round(fraction * newRequirement);
        LogManager.Log($"[XpRollout] Scaling: {User.LevelXP}/{oldRequirement} ({fraction:P}) -> {levelXp}/{newRequirement}");
        // Must come before LevelXP is overwritten, because the difference is taken from its old
        // value.
        User.TotalXP += levelXp - User.LevelXP;
        User.LevelXP = levelXp;
    }

    /// <returns>True if tasks were removed.</returns>
    private bool RemoveTasksOfSkillRatingTiersIfConfigRequiresIt(SavedTasksEntity entity)
    {
        bool areTasksRemoved = false;
        foreach (var level in _config!.BoardTaskLevelConfigList ?? [])
        {
            // Versions below 1 request no removal. The |= operator still calls the method after an
            // earlier tier has removed tasks, so the later tiers are handled too.
            foreach (var tier in level.TierConfigs?.Where(tier => tier.PurgeLevelVersion >= 1) ?? [])
                areTasksRemoved |= RemoveTasksOfSkillRatingTierIfConfigRequiresIt(
                    entity,
                    GetTaskConfigKey(level, tier),
                    tier.PurgeLevelVersion
                );
        }
        return areTasksRemoved;
    }

    private bool RemoveTasksOfSkillRatingTierIfConfigRequiresIt(SavedTasksEntity entity, string taskConfigKey, int purgeVersion)
    {
        // A tier without a record counts as version 0, so a first purge version of 1 is due for
        // players who have never had it applied.
        int appliedVersion = entity.AppliedPurgeLevelVersions.GetValueOrDefault(taskConfigKey);
        if (appliedVersion >= purgeVersion)
            return false;
        int count = RemoveTasks(entity, task => task.UsesGeneratedTaskSlot && task.GeneratedConfigKey == taskConfigKey);
        // Recorded even if no task matched. Tasks created later with this key therefore stay until
        // the config raises the version again.
        entity.AppliedPurgeLevelVersions[taskConfigKey] = purgeVersion;
        LogManager.Log(
            count > 0
                ? $"[LevelPurge] Purged {count} tasks from config {taskConfigKey} (version {appliedVersion} -> {purgeVersion})"
                : $"[LevelPurge] Version bump for {taskConfigKey} ({appliedVersion} -> {purgeVersion}) but no matching tasks found"
        );
        return count > 0;
    }

    // Also removes the cards of these tasks, because a reset can happen while the player is on the board.
    private int RemoveTasks(SavedTasksEntity entity, Predicate<CustomerTask> match)
    {
        // Collected before the removal, because the same tasks are needed afterwards to find their
        // cards.
        var removed = entity.ActiveTasks.FindAll(match);
        entity.ActiveTasks.RemoveAll(removed.Contains);
        if (_customers is { IsDestroyed: false })
            _customers.RemoveCardsOfTasks(removed);
        return removed.Count;
    }
}
