/*
 * Compares version numbers in the configuration with those remembered in the entity, and acts once
 * when a number has risen. ConsumePendingResets only tells which resets are due and leaves
 * carrying them out to its caller. ApplyNewLevelXp converts the progress within the current level
 * to a changed XP requirement, and RemovePurgedTasks deletes the open tasks that were generated
 * for a purged level and tier. In each case the new version is stored in the entity, so a repeated
 * call does nothing more.
 */
namespace RibbonRoom;

// Raising a version in the configuration resets something once for every player: globally, or for one level and tier.
public partial class GeneratedTaskHandler
{
    /// <summary>
    /// The resets that are due. They count as applied from now on, and those of a level and tier that she meets for the first time always have.
    /// </summary>
    /// <param name="entity">Remembers them.</param>
    /// <param name="hasNewSlots">Whether her level or the tables are new. Where only her tier is, a reset for all is still to come.</param>
    private (bool Tasks, bool Countdown) ConsumePendingResets(BoardTaskEntity entity, bool hasNewSlots)
    {
        if (_tierConfig == null)
            return default;
        // Read once before both calls, because the first call adds the key to this dictionary.
        // Asked again for the countdown, the answer would be false, and a reset could fire for a
        // tier that is new to her.
        bool isFirstTime = !entity.AppliedResetTasksVersions.ContainsKey(ConfigKey);
        bool resetsTasks = ConsumeReset(
            ref entity.LastAppliedGlobalResetTasksVersion,
            _config!.GlobalResetTasksVersion,
            entity.AppliedResetTasksVersions,
            _tierConfig.ResetTasksVersion
        );
        bool resetsCountdown = ConsumeReset(
            ref entity.LastAppliedGlobalResetCountdownVersion,
            _config.GlobalResetCountdownVersion,
            entity.AppliedResetCountdownVersions,
            _tierConfig.ResetCountdownVersion
        );
        return (resetsTasks, resetsCountdown);

        bool ConsumeReset(ref int appliedGlobalVersion, int globalVersion, Dictionary<string, int> appliedVersions, int version)
        {
            if (isFirstTime)
            {
                // Without new slots the global version stays as it was. The key is known from now
                // on, so the next call finds the global reset due.
                if (hasNewSlots)
                    appliedGlobalVersion = globalVersion;
                appliedVersions[ConfigKey] = version;
                return false;
            }
            // Either version is enough. With global 3 applied and 4 configured the reset is due
            // even if the local version is unchanged, and both are then recorded, so that one call
            // covers both.
            bool isDue = appliedGlobalVersion < globalVersion || appliedVersions.GetValueOrDefault(ConfigKey) < version;
            // The maximum keeps the applied version from falling when the configuration carries a
            // lower one, so going back to the former number triggers nothing.
            appliedGlobalVersion = Math.Max(appliedGlobalVersion, globalVersion);
            if (isDue)
                appliedVersions[ConfigKey] = version;
            return isDue;
        }
    }

    private void ApplyNewLevelXp(BoardTaskEntity entity)
    {
        // Scaling makes sense only within a level that was already processed. After a level change
        // the stored requirement still belongs to the former level.
        if (_levelConfig == null || entity.LastProcessedLevel != User.Level)
            return;
        var ranges = _config!.LevelXpConfigs?.Find(config => config.Level == _levelConfig.Level)?.XpRanges;
        if (ranges is not { Count: > 0 })
            return;
        var range = FindXpRange(ranges, entity.GetActiveXpRating());
        // The key joins the config level and the lower bound of the rating range: level 12 with a
        // range from 1500 gives "12_1500". Each range thus has its own rollout version.
        string key = $"{_levelConfig.Level}_{range.MinXpRating}";
        bool isGlobalRollout = entity.LastAppliedGlobalXpRolloutVersion < _config.GlobalXpRolloutVersion;
        bool isKnown = entity.AppliedXpRolloutVersions.TryGetValue(key, out int appliedVersion);
        bool isLocalRollout = isKnown && appliedVersion < range.RolloutVersion;
        if (!isGlobalRollout && !isLocalRollout)
        {
            // A range met for the first time is only noted, since there is no earlier version to
            // compare with. A later rise above the noted version then counts as a local rollout.
            entity.AppliedXpRolloutVersions.TryAdd(key, range.RolloutVersion);
            return;
        }

        LogManager.Log(
            $"[XpRollout] {(isGlobalRollout ? "Global" : "Local")} detected for {key}: v{appliedVersion} -> v{range.RolloutVersion}"
        );
        int oldRequirement = entity.LastLevelXPRequirement;
        int newRequirement = GetLevelXpRequirement();
        // Zero stands for no known requirement, so there is no fraction to convert. The versions
        // below are recorded even then, and the rollout is not tried again.
        if (oldRequirement > 0 && newRequirement > 0 && oldRequirement != newRequirement)
            ScaleLevelXp(oldRequirement, newRequirement);
        if (newRequirement > 0)
            entity.LastLevelXPRequirement = newRequirement;
        if (isGlobalRollout)
            entity.LastAppliedGlobalXpRolloutVersion = _config.GlobalXpRolloutVersion;
        entity.AppliedXpRolloutVersions[key] = range.RolloutVersion;
        EventBusRaiser.SaveBoard();
    }

    private XpRatingRange FindXpRange(List<XpRatingRange> ranges, int activeRating)
    {
        // A rating of 0 means none yet and is replaced by the default. With ranges from 0, 1000
        // and 1500 a rating of 1200 picks the one from 1000; a rating below all of them picks the
        // lowest. The list must not be empty.
        int rating = activeRating == 0 ? _glickoRatingHandler!.DefaultXpRating : activeRating;
        var reachedRanges = ranges.Where(range => range.MinXpRating <= rating);
        return reachedRanges.MaxBy(range => range.MinXpRating) ?? ranges.MinBy(range => range.MinXpRating)!;
    }

    private void ScaleLevelXp(int oldRequirement, int newRequirement)
    {
        // With 50 of 200 XP and a new requirement of 300 the fraction is 0.25, so she gets 75. XP
        // beyond the old requirement counts as a full bar.
        float fraction = Maths.Clamp01(User.LevelXP / (float)oldRequirement);
        int levelXp = (int)MathF.Round(fraction * newRequirement);
        LogManager.Log($"[XpRollout] Scaling: {User.LevelXP}/{oldRequirement} ({fraction:P}) -> {levelXp}/{newRequirement}");
        // The total moves by the same difference, here 25, and must be changed before LevelXP is
        // overwritten.
        User.TotalXP += levelXp - User.LevelXP;
        User.LevelXP = levelXp;
    }

    /// <returns>Whether tasks were removed.</returns>
    private bool RemovePurgedTasks(BoardTaskEntity entity)
    {
        bool areTasksRemoved = false;
        // Goes through every level and tier, not just the current one, because an open task can
        // stem from an earlier one.
        foreach (var level in _config!.BoardTaskLevelConfigList ?? [])
        {
            foreach (var tier in level.TierConfigs?.Where(tier => tier.PurgeLevelVersion >= 1) ?? [])
            {
                string key = GetConfigKey(level, tier);
                int applied = entity.AppliedPurgeLevelVersions.GetValueOrDefault(key);
                if (applied >= tier.PurgeLevelVersion)
                    continue;
                int count = RemoveTasks(entity, task => task.UsesTaskSlot && task.GeneratedConfigKey == key);
                // Recorded even if no task matched. Otherwise tasks generated later for this key
                // would fall to the same purge.
                entity.AppliedPurgeLevelVersions[key] = tier.PurgeLevelVersion;
                areTasksRemoved |= count > 0;
                LogManager.Log(
                    count > 0
                        ? $"[LevelPurge] Purged {count} tasks from config {key} (version {applied} -> {tier.PurgeLevelVersion})"
                        : $"[LevelPurge] Version bump for {key} ({applied} -> {tier.PurgeLevelVersion}) but no matching tasks found"
                );
            }
        }
        return areTasksRemoved;
    }

    // A new level or rating can bring a reset in the middle of play, and a card must not outlive its task.
    private int RemoveTasks(BoardTaskEntity entity, Predicate<BoardTaskItem> match)
    {
        // The matches are collected first because the controller needs the same tasks to remove
        // their cards after the list has lost them.
        var removed = entity.ActiveTasks.FindAll(match);
        entity.ActiveTasks.RemoveAll(removed.Contains);
        if (_boardTaskController.IsAlive())
            _boardTaskController.RemoveCardsOfTasks(removed);
        return removed.Count;
    }
}
