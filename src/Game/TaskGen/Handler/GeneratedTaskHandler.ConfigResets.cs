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
        if (_tierConfig is not { } tier)
            return default;
        bool isNewKey = !entity.AppliedResetTasksVersions.ContainsKey(ConfigKey);
        return (
            Take(
                ref entity.LastAppliedGlobalResetTasksVersion,
                _config!.GlobalResetTasksVersion,
                entity.AppliedResetTasksVersions,
                tier.ResetTasksVersion
            ),
            Take(
                ref entity.LastAppliedGlobalResetCountdownVersion,
                _config.GlobalResetCountdownVersion,
                entity.AppliedResetCountdownVersions,
                tier.ResetCountdownVersion
            )
        );

        bool Take(ref int appliedGlobal, int global, Dictionary<string, int> applied, int local)
        {
            bool isDue = !isNewKey && (appliedGlobal < global || applied.GetValueOrDefault(ConfigKey) < local);
            if (hasNewSlots || !isNewKey)
                appliedGlobal = isNewKey ? global : Math.Max(appliedGlobal, global);
            if (isNewKey || isDue)
                applied[ConfigKey] = local;
            return isDue;
        }
    }

    private void ApplyNewLevelXp(BoardTaskEntity entity)
    {
        if (
            _levelConfig == null
            || entity.LastProcessedLevel != User.Level
            || _config!.LevelXpConfigs?.Find(config => config.Level == _levelConfig.Level)?.XpRanges is not { Count: > 0 } ranges
        )
            return;
        int rating = entity.GetActiveXpRating() is not 0 and var active ? active : _glickoRatingHandler!.DefaultXpRating;
        var range = ranges.Where(each => each.MinXpRating <= rating).MaxBy(each => each.MinXpRating)
            ?? ranges.MinBy(each => each.MinXpRating)!;
        string key = $"{_levelConfig.Level}_{range.MinXpRating}";
        bool isGlobal = entity.LastAppliedGlobalXpRolloutVersion < _config.GlobalXpRolloutVersion;
        bool isKnown = entity.AppliedXpRolloutVersions.TryGetValue(key, out int applied);
        if (!isGlobal && (!isKnown || applied >= range.RolloutVersion))
        {
            entity.AppliedXpRolloutVersions.TryAdd(key, range.RolloutVersion);
            return;
        }

        LogManager.Log($"[XpRollout] {(isGlobal ? "Global" : "Local")} detected for {key}: v{applied} -> v{range.RolloutVersion}");
        int before = entity.LastLevelXPRequirement,
            after = GetLevelXpRequirement();
        if (before > 0 && after > 0 && before != after)
        {
            float fraction = Maths.Clamp01(User.LevelXP / (float)before);
            int levelXp = (int)MathF.Round(fraction * after);
            LogManager.Log($"[XpRollout] Scaling: {User.LevelXP}/{before} ({fraction:P}) -> {levelXp}/{after}");
            User.TotalXP += levelXp - User.LevelXP;
            User.LevelXP = levelXp;
        }
        if (after > 0)
            entity.LastLevelXPRequirement = after;
        if (isGlobal)
            entity.LastAppliedGlobalXpRolloutVersion = _config.GlobalXpRolloutVersion;
        entity.AppliedXpRolloutVersions[key] = range.RolloutVersion;
        EventBusRaiser.SaveBoard();
    }

    /// <returns>Whether tasks were removed.</returns>
    private bool RemovePurgedTasks(BoardTaskEntity entity)
    {
        bool purged = false;
        foreach (var level in _config!.BoardTaskLevelConfigList ?? [])
        {
            foreach (var tier in level.TierConfigs?.Where(tier => tier.PurgeLevelVersion >= 1) ?? [])
            {
                string key = GetConfigKey(level, tier);
                int applied = entity.AppliedPurgeLevelVersions.GetValueOrDefault(key);
                if (applied >= tier.PurgeLevelVersion)
                    continue;
                int count = RemoveTasks(entity, task => task.UsesTaskSlot && task.GeneratedConfigKey == key);
                entity.AppliedPurgeLevelVersions[key] = tier.PurgeLevelVersion;
                purged |= count > 0;
                LogManager.Log(
                    count > 0
                        ? $"[LevelPurge] Purged {count} tasks from config {key} (version {applied} -> {tier.PurgeLevelVersion})"
                        : $"[LevelPurge] Version bump for {key} ({applied} -> {tier.PurgeLevelVersion}) but no matching tasks found"
                );
            }
        }
        return purged;
    }

    // A new level or rating can bring a reset in the middle of play, and a card must not outlive its task.
    private int RemoveTasks(BoardTaskEntity entity, Predicate<BoardTaskItem> match)
    {
        var removed = entity.ActiveTasks.FindAll(match);
        entity.ActiveTasks.RemoveAll(removed.Contains);
        if (_boardTaskController.IsAlive())
            _boardTaskController.RemoveCardsOfTasks(removed);
        return removed.Count;
    }
}
