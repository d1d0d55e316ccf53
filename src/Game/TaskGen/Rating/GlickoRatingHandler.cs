/*
 * Keeps the play figures of the current level and derives tiers from the saved ratings. Tasks and
 * board time add up in the entity until TakeLevelStatistics packs them into a rating update and
 * clears them. Board time is measured in stretches: StartBoardTimeTracking saves a start, and
 * PauseBoardTimeTracking adds the time since then. A start of 0 means that no stretch is running.
 */
namespace RibbonRoom;

/// <summary>Gathers a level's figures for the rating service, and turns the two ratings that it answers into tiers.</summary>
public partial class GlickoRatingHandler(GlickoRatingConfig? config, BoardTaskEntity entity, DynamicBoardTaskConfig? dynamicConfig)
{
    private const int DefaultRating = 1000;
    private const int DefaultKFactor = 32;

    public int DefaultXpRating => config?.DefaultXpRating ?? DefaultRating;

    public int DefaultTaskRating => config?.DefaultTaskRating ?? DefaultRating;

    private static long CurrentTimeMs => DateUtils.GetCurrentMilliseconds();

    /// <summary>
    /// A rating of 0 counts as missing. Only the missing one gets its default, and the other keeps
    /// its value.
    /// </summary>
    public void InitializeRatingsIfNeeded()
    {
        var (xp, task) = (entity.GetActiveXpRating(), entity.GetActiveTaskRating());
        if (xp == 0 || task == 0)
            entity.SetActiveRatings(xp == 0 ? DefaultXpRating : xp, task == 0 ? DefaultTaskRating : task);
    }

    /// <summary>
    /// Where buckets overlap, the one with the highest MinLevel wins: with 1 to 10 and 5 to 20,
    /// level 7 uses the second. A level outside all buckets uses the last in the list.
    /// </summary>
    public int GetKFactor(int level) =>
        config?.KFactorBuckets is { Count: > 0 } buckets
            ? (
                buckets.Where(bucket => bucket.MinLevel <= level && level <= bucket.MaxLevel).MaxBy(bucket => bucket.MinLevel)
                ?? buckets[^1]
            ).KFactor
            : DefaultKFactor;

    public TaskGenerationLevelModel? GetLevelConfig(int level) => dynamicConfig?.GetLevelConfig(level);

    public TaskTierConfig? GetMatchingTierConfig(TaskGenerationLevelModel? levelConfig)
    {
        int rating = entity.GetActiveTaskRating() is not 0 and var active ? active : DefaultTaskRating;
        // Picks the highest threshold that the rating reaches: with 800, 1000 and 1200, a rating
        // of 1100 gets the tier of 1000. A rating below all of them gets the first tier in the
        // list.
        return levelConfig?.TierConfigs is { Count: > 0 } tiers
            ? tiers.Where(tier => tier.MinTaskRating <= rating).MaxBy(tier => tier.MinTaskRating) ?? tiers[0]
            : null;
    }

    /// <summary>The tier, counted from 1, of an XP rating (<paramref name="isXpRating"/>) or a task rating.</summary>
    public int CalculateTier(int level, int ratingValue, bool isXpRating)
    {
        var thresholds = isXpRating
            ? dynamicConfig?.GetLevelXpConfig(level)?.XpRanges?.Select(range => range.MinXpRating)
            : GetLevelConfig(level)?.TierConfigs?.Select(tier => tier.MinTaskRating);
        // Equal thresholds count once: with 0, 900, 900 and 1100, a rating of 1000 is in tier 2.
        // Without thresholds the tier is 1.
        return Math.Max(1, thresholds?.Distinct().Count(threshold => threshold <= ratingValue) ?? 0);
    }

    public (int TaskTier, int XpTier) GetCurrentTiers(int level) =>
        (
            CalculateTier(level, entity.GetActiveTaskRating(), isXpRating: false),
            CalculateTier(level, entity.GetActiveXpRating(), isXpRating: true)
        );

    public void RecordTaskCompletion(float taskGemValue)
    {
        entity.CurrentLevelTotalTaskGemValue += taskGemValue;
        entity.CurrentLevelTaskCount++;
    }

    /// <summary>
    /// Overwrites the saved start, so a running stretch must be paused first for its time to count.
    /// </summary>
    public void StartBoardTimeTracking() => entity.BoardTimeTrackingStartMs = CurrentTimeMs;

    /// <param name="endTimeMs">0 means the present moment.</param>
    public void PauseBoardTimeTracking(long endTimeMs)
    {
        // With no stretch running there is nothing to add, so pausing twice does no harm.
        if (entity.BoardTimeTrackingStartMs < 1)
            return;
        // An end before the start, for example after a clock change, adds 0 and does not reduce
        // the total.
        entity.CurrentLevelBoardTimeMs += Math.Max(0, (endTimeMs >= 1 ? endTimeMs : CurrentTimeMs) - entity.BoardTimeTrackingStartMs);
        entity.BoardTimeTrackingStartMs = 0;
    }

    /// <summary>
    /// Includes the running stretch without ending it.
    /// </summary>
    public float GetTotalBoardTimeSeconds() =>
        (entity.CurrentLevelBoardTimeMs + (entity.BoardTimeTrackingStartMs > 0 ? CurrentTimeMs - entity.BoardTimeTrackingStartMs : 0))
        / 1000f;

    public PendingRatingUpdate TakeLevelStatistics(int completedLevel)
    {
        // Closes the running stretch first, so that its time is part of the figures. Tracking
        // stays off until it is started again.
        PauseBoardTimeTracking(0);
        var figures = new PendingRatingUpdate
        {
            CompletedLevel = completedLevel,
            AverageTaskGemValue =
                entity.CurrentLevelTaskCount < 1 ? 0 : entity.CurrentLevelTotalTaskGemValue / entity.CurrentLevelTaskCount,
            BoardTimeSpentMs = entity.CurrentLevelBoardTimeMs,
            TaskCount = entity.CurrentLevelTaskCount,
            CompletedTimestamp = CurrentTimeMs,
        };
        // Must follow the copying above, because it clears the same fields. Three tasks worth 60
        // gems in total have by then given an average of 20.
        ResetLevelStatistics();
        return figures;
    }

    public void ResetLevelStatistics()
    {
        (entity.CurrentLevelTotalTaskGemValue, entity.CurrentLevelTaskCount) = (0, 0);
        entity.CurrentLevelBoardTimeMs = entity.BoardTimeTrackingStartMs = 0;
    }
}
