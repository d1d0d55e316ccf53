/*
 * Decides whether a new XP requirement reaches the level the player is already in, and rescales
 * the earned XP so that the completed share of the level stays the same. A change is triggered by
 * a higher global version, or by a higher version of the range that fits the player's rating. The
 * save remembers the versions already applied, so that a rollout does not rescale the XP again.
 */
namespace RibbonRoom;

/// <summary>
/// Changes the XP that the player's current level needs when the config requests it. Otherwise, new values only apply to the next level.
/// </summary>
/// <param name="defaultXpRating">The XP rating of a player who has none yet.</param>
internal sealed class LevelXpRollout(SavedTasksEntity savedTasks, UserEntity user, GeneratedTaskConfig config, int defaultXpRating)
{
    public void ApplyIfConfigChanged(TaskConfigLevel level, int newRequirement)
    {
        if (savedTasks.LastProcessedLevel != user.Level)
            return;
        var ranges = config.LevelXpConfigs?.Find(row => row.Level == level)?.XpRanges;
        if (ranges is not { Count: > 0 })
            return;
        var range = FindRangeOfRating(ranges, savedTasks.GetSkillRatingForLevelXpRequirement());
        string key = $"{level}_{range.MinXpRating}";
        bool isGlobalRollout = savedTasks.LastAppliedGlobalXpRolloutVersion < config.GlobalXpRolloutVersion;
        bool isRangeNewToPlayer = !savedTasks.AppliedXpRolloutVersions.TryGetValue(key, out int appliedVersion);
        // A range seen for the first time only has its version noted. If that is 2, the
        // requirement stays as it is until the config raises the range to 3.
        if (isRangeNewToPlayer && !isGlobalRollout)
        {
            savedTasks.AppliedXpRolloutVersions.Add(key, range.RolloutVersion);
            return;
        }
        bool isLocalRollout = appliedVersion < range.RolloutVersion;
        if (!isGlobalRollout && !isLocalRollout)
            return;

        LogManager.Log(
            $"[XpRollout] {(isGlobalRollout ? "Global" : "Local")} detected for {key}: v{appliedVersion} -> v{range.RolloutVersion}"
        );
        ChangeRequirement(newRequirement);
        if (isGlobalRollout)
            savedTasks.LastAppliedGlobalXpRolloutVersion = config.GlobalXpRolloutVersion;
        savedTasks.AppliedXpRolloutVersions[key] = range.RolloutVersion;
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>
    /// Picks the highest range the rating reaches, or the lowest if it reaches none. With minimums
    /// 100, 200 and 300, a rating of 250 gets 200, and 50 gets 100.
    /// </summary>
    private RequiredXpForSkillRating FindRangeOfRating(List<RequiredXpForSkillRating> ranges, int xpRating)
    {
        int rating = xpRating == 0 ? defaultXpRating : xpRating;
        var reachedRanges = ranges.Where(range => range.MinXpRating <= rating);
        return reachedRanges.MaxBy(range => range.MinXpRating) ?? ranges.MinBy(range => range.MinXpRating)!;
    }

    private void ChangeRequirement(int newRequirement)
    {
        int oldRequirement = savedTasks.LastLevelXPRequirement;
        if (newRequirement <= 0)
            return;
        // Without an earlier requirement there is no share to preserve, so the new one is only
        // stored.
        if (oldRequirement > 0 && oldRequirement != newRequirement)
            ScalePlayerXp(oldRequirement, newRequirement);
        savedTasks.LastLevelXPRequirement = newRequirement;
    }

    private void ScalePlayerXp(int oldRequirement, int newRequirement)
    {
        // XP beyond the old requirement counts as a full level. For example, 50 of 200 is 0.25,
        // which becomes 75 of 300.
        float fraction = Maths.Clamp01(user.LevelXP / (float)oldRequirement);
        int levelXp = (int)MathF.Round(fraction * newRequirement);
        LogManager.Log($"[XpRollout] Scaling: {user.LevelXP}/{oldRequirement} ({fraction:P}) -> {levelXp}/{newRequirement}");
        // Must run before LevelXP is overwritten, as it adds the difference to the old value: 25
        // in the example of 50 and 75.
        user.TotalXP += levelXp - user.LevelXP;
        user.LevelXP = levelXp;
    }
}
