/*
 * Compares the saved ratings with the minimum ratings in the config of the player's level.
 * GetTierConfig returns the matching task config itself, while GetTier returns a number for either
 * rating. Nothing is cached, so a changed rating or config takes effect at the next call.
 */
namespace RibbonRoom;

/// <summary>Finds the tiers of the player's skill ratings. A tier determines the config that the player gets.</summary>
public sealed class SkillRatingTiers(GeneratedTaskConfig config, SavedTasksEntity savedTasks)
{
    private const int DefaultSkillRatingWithoutConfig = 1000;

    public int DefaultSkillRatingForLevelXpRequirement => config.GlickoRatingConfig?.DefaultXpRating ?? DefaultSkillRatingWithoutConfig;

    public int DefaultSkillRatingForTasks => config.GlickoRatingConfig?.DefaultTaskRating ?? DefaultSkillRatingWithoutConfig;

    public TaskTierConfig? GetTierConfig(TaskGenerationLevelConfig? levelConfig)
    {
        var tiers = levelConfig?.TierConfigs;
        if (tiers == null || tiers.Count == 0)
            return null;
        int activeRating = savedTasks.GetSkillRatingForTasks();
        // A saved rating of 0 means that none is set yet.
        int rating = activeRating == 0 ? DefaultSkillRatingForTasks : activeRating;
        // With minimums 0, 900 and 1200, a rating of 1000 gets the tier of 900. A rating below all
        // minimums gets the first tier in the list.
        return tiers.Where(tier => tier.MinTaskRating <= rating).MaxBy(tier => tier.MinTaskRating) ?? tiers[0];
    }

    /// <summary>Returns the tier of a rating, starting at 1.</summary>
    public int GetTier(int playerLevel, int rating, bool isXpRating)
    {
        var level = config.GetConfigLevel(playerLevel);
        var thresholds = isXpRating
            ? config.FindXpConfigOfLevel(level)?.XpRanges?.Select(range => range.MinXpRating)
            : config.FindTaskConfigOfLevel(level)?.TierConfigs?.Select(tier => tier.MinTaskRating);
        // Counts the different minimums that the rating reaches: for 0, 800, 800 and 1200, a
        // rating of 900 gives tier 2. Missing thresholds give tier 1.
        return Math.Max(1, thresholds?.Distinct().Count(threshold => threshold <= rating) ?? 0);
    }

    public (int TaskTier, int XpTier) GetTiersForTasksAndXp(int playerLevel) =>
        (
            GetTier(playerLevel, savedTasks.GetSkillRatingForTasks(), isXpRating: false),
            GetTier(playerLevel, savedTasks.GetSkillRatingForLevelXpRequirement(), isXpRating: true)
        );
}
