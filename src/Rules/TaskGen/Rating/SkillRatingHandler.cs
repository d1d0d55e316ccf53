namespace RibbonRoom;

/// <summary>
/// Sends the statistics of each completed level to the rating service, which returns the player's XP rating and task rating. Each rating
/// belongs to a tier, which determines the config that the player gets.
/// </summary>
/// <param name="service">Null if the player's skill is not rated.</param>
public partial class SkillRatingHandler(
    GlickoRatingConfig? config,
    SavedTasksEntity entity,
    GeneratedTaskConfig? dynamicConfig,
    ISkillRatingService? service
)
{
    private const int DefaultSkillRatingWithoutConfig = 1000;
    private const int DefaultRatingChangeFactor = 32;

    public int DefaultSkillRatingForLevelXpRequirement => config?.DefaultXpRating ?? DefaultSkillRatingWithoutConfig;

    public int DefaultSkillRatingForTasks => config?.DefaultTaskRating ?? DefaultSkillRatingWithoutConfig;

    private static long CurrentUnixMs => DateUtils.GetCurrentUnixMilliseconds();

    public void InitializeRatingsIfNeeded()
    {
        int xpRating = entity.GetSkillRatingForLevelXpRequirement();
        int taskRating = entity.GetSkillRatingForTasks();
        if (xpRating == 0 || taskRating == 0)
            entity.SetSkillRatings(
                xpRating == 0 ? DefaultSkillRatingForLevelXpRequirement : xpRating,
                taskRating == 0 ? DefaultSkillRatingForTasks : taskRating
            );
    }

    public int GetRatingChangeFactor(int playerLevel)
    {
        var buckets = config?.KFactorBuckets;
        if (buckets == null || buckets.Count == 0)
            return DefaultRatingChangeFactor;
        var bucketsOfLevel = buckets.Where(bucket => bucket.MinLevel <= playerLevel && playerLevel <= bucket.MaxLevel);
        var bucket = bucketsOfLevel.MaxBy(bucket => bucket.MinLevel) ?? buckets[^1];
        return bucket.KFactor;
    }

    private TaskGenerationLevelConfig? FindTaskConfigForPlayerLevel(int playerLevel) =>
        dynamicConfig?.FindTaskConfigOfLevel(dynamicConfig.GetConfigLevel(playerLevel));

    private LevelXpConfig? FindXpConfigForPlayerLevel(int playerLevel) =>
        dynamicConfig?.FindXpConfigOfLevel(dynamicConfig.GetConfigLevel(playerLevel));

    public TaskTierConfig? GetTierConfigForSkillRating(TaskGenerationLevelConfig? levelConfig)
    {
        var tiers = levelConfig?.TierConfigs;
        if (tiers == null || tiers.Count == 0)
            return null;
        int activeRating = entity.GetSkillRatingForTasks();
        int rating = activeRating == 0 ? DefaultSkillRatingForTasks : activeRating;
        return tiers.Where(tier => tier.MinTaskRating <= rating).MaxBy(tier => tier.MinTaskRating) ?? tiers[0];
    }

    /// <summary>Returns the tier of a rating, starting at 1.</summary>
    public int GetSkillRatingTier(int playerLevel, int rating, bool isXpRating)
    {
        var thresholds = isXpRating
            ? FindXpConfigForPlayerLevel(playerLevel)?.XpRanges?.Select(range => range.MinXpRating)
            : FindTaskConfigForPlayerLevel(playerLevel)?.TierConfigs?.Select(tier => tier.MinTaskRating);
        return Math.Max(1, thresholds?.Distinct().Count(threshold => threshold <= rating) ?? 0);
    }

    public (int TaskTier, int XpTier) GetSkillRatingTiersForTasksAndXp(int playerLevel) =>
        (
            GetSkillRatingTier(playerLevel, entity.GetSkillRatingForTasks(), isXpRating: false),
            GetSkillRatingTier(playerLevel, entity.GetSkillRatingForLevelXpRequirement(), isXpRating: true)
        );
}
