/*
 * Picks rating defaults, K factors, task tiers and tier numbers from the two configs, and gathers
 * the play statistics of the current level. Ratings, counters and the clock's start mark live in
 * the SavedTasksEntity passed in, so these methods read and change shared saved state. Either
 * config may be null, and the lookups then fall back to constants, null or tier 1. Board time is
 * banked by pausing, so a caller that closes a level pauses first, then creates the statistics,
 * then resets them.
 */
namespace RibbonRoom;

/// <summary>
/// Sends the statistics of each completed level to the rating service, which returns the player's XP rating and task rating. Each rating
/// belongs to a tier, which determines the config that the player gets.
/// </summary>
public partial class SkillRatingHandler(GlickoRatingConfig? config, SavedTasksEntity entity, GeneratedTaskConfig? dynamicConfig)
{
    private const int DefaultSkillRatingWithoutConfig = 1000;
    private const int DefaultKFactor = 32;

    public int DefaultXpSkillRating => config?.DefaultXpRating ?? DefaultSkillRatingWithoutConfig;

    public int DefaultTaskSkillRating => config?.DefaultTaskRating ?? DefaultSkillRatingWithoutConfig;

    private static long CurrentUnixMs => DateUtils.GetCurrentUnixMilliseconds();

    public void InitializeRatingsIfNeeded()
    {
        int xpRating = entity.GetCurrentXpSkillRating();
        int taskRating = entity.GetCurrentTaskSkillRating();
        // A stored rating of 0 counts as not yet set and is replaced, while the other keeps its
        // value. With no config, XP 0 and task 1200 are saved as 1000 and 1200.
        if (xpRating == 0 || taskRating == 0)
            entity.SetSkillRatingsOfCurrentGroup(
                xpRating == 0 ? DefaultXpSkillRating : xpRating,
                taskRating == 0 ? DefaultTaskSkillRating : taskRating
            );
    }

    public int GetKFactor(int playerLevel)
    {
        var buckets = config?.KFactorBuckets;
        if (buckets == null || buckets.Count == 0)
            return DefaultKFactor;
        // Both ends of a bucket are inclusive and buckets may overlap; the one with the highest
        // MinLevel wins. With buckets 1-10 and 8-20, level 9 takes the second. A level in no
        // bucket, too low or too high, takes the last of the list.
        var bucketsOfLevel = buckets.Where(bucket => bucket.MinLevel <= playerLevel && playerLevel <= bucket.MaxLevel);
        var bucket = bucketsOfLevel.MaxBy(bucket => bucket.MinLevel) ?? buckets[^1];
        return bucket.KFactor;
    }

    public TaskGenerationLevelConfig? FindTaskConfigOfLevel(int playerLevel) => dynamicConfig?.FindTaskConfigOfLevel(playerLevel);

    public TaskTierConfig? GetTierConfigForTaskRating(TaskGenerationLevelConfig? levelConfig)
    {
        var tiers = levelConfig?.TierConfigs;
        if (tiers == null || tiers.Count == 0)
            return null;
        int activeRating = entity.GetCurrentTaskSkillRating();
        // An unset rating is read as the default here without being saved, so the lookup also
        // works before InitializeRatingsIfNeeded.
        int rating = activeRating == 0 ? DefaultTaskSkillRating : activeRating;
        // Takes the highest minimum that the rating reaches, whatever the order of the list: with
        // minimums 0, 900 and 1100, a rating of 1000 gets the tier of 900. If the rating is below
        // them all, the first tier listed is used.
        return tiers.Where(tier => tier.MinTaskRating <= rating).MaxBy(tier => tier.MinTaskRating) ?? tiers[0];
    }

    /// <summary>Returns the tier of a rating, starting at 1.</summary>
    public int GetSkillRatingTier(int playerLevel, int rating, bool isXpRating)
    {
        var thresholds = isXpRating
            ? dynamicConfig?.FindXpConfigOfLevel(playerLevel)?.XpRanges?.Select(range => range.MinXpRating)
            : FindTaskConfigOfLevel(playerLevel)?.TierConfigs?.Select(tier => tier.MinTaskRating);
        // The tier is the number of different thresholds reached. Thresholds 0, 800, 800 and 1200
        // with a rating of 1000 give 2, as the repeated 800 counts once. Missing configs, or a
        // rating below them all, give 1. A rating of 0 is compared as it stands, not replaced by
        // the default.
        return Math.Max(1, thresholds?.Distinct().Count(threshold => threshold <= rating) ?? 0);
    }

    public (int TaskTier, int XpTier) GetTaskAndXpRatingTiers(int playerLevel) =>
        (
            GetSkillRatingTier(playerLevel, entity.GetCurrentTaskSkillRating(), isXpRating: false),
            GetSkillRatingTier(playerLevel, entity.GetCurrentXpSkillRating(), isXpRating: true)
        );

    public void AddCompletedTaskToStatistics(float taskGemValue)
    {
        entity.CurrentLevelTotalTaskGemValue += taskGemValue;
        entity.CurrentLevelTaskCount++;
    }

    /// <summary>
    /// Overwrites the start mark, so a stretch that is still running must be paused first or its
    /// time is lost.
    /// </summary>
    public void StartBoardTimeTracking() => entity.BoardTimeTrackingStartMs = CurrentUnixMs;

    /// <param name="endTimeMs">The end of the measured time, or null for the current time.</param>
    public void PauseBoardTimeTracking(long? endTimeMs = null)
    {
        // A mark below 1 means that the clock is not running, so a second pause in a row adds
        // nothing.
        if (entity.BoardTimeTrackingStartMs < 1)
            return;
        long trackingEndMs = endTimeMs ?? CurrentUnixMs;
        // An end before the start, as after a change of the device clock, adds 0 and cannot
        // shorten the banked time.
        entity.CurrentLevelBoardTimeMs += Math.Max(0, trackingEndMs - entity.BoardTimeTrackingStartMs);
        entity.BoardTimeTrackingStartMs = 0;
    }

    public float GetSecondsOnBoardSinceLevelUp()
    {
        bool isTracking = entity.BoardTimeTrackingStartMs > 0;
        // The running stretch is added without being banked, so this may be asked at any moment:
        // 90000 ms banked and a start 5500 ms ago give 95.5 seconds.
        long runningMs = isTracking ? CurrentUnixMs - entity.BoardTimeTrackingStartMs : 0;
        return (entity.CurrentLevelBoardTimeMs + runningMs) / 1000f;
    }

    public LevelTaskStatistics CreatePlayerLevelStatistics(int completedLevel)
    {
        // Holds banked time alone, without a running stretch. A level with no tasks gets an
        // average of 0, which avoids a division by zero.
        return new()
        {
            CompletedLevel = completedLevel,
            AverageTaskGemValue =
                entity.CurrentLevelTaskCount < 1 ? 0 : entity.CurrentLevelTotalTaskGemValue / entity.CurrentLevelTaskCount,
            BoardTimeSpentMs = entity.CurrentLevelBoardTimeMs,
            TaskCount = entity.CurrentLevelTaskCount,
            CompletedTimestamp = CurrentUnixMs,
        };
    }

    public void ResetPlayerLevelStatistics()
    {
        entity.CurrentLevelTotalTaskGemValue = 0;
        entity.CurrentLevelTaskCount = 0;
        entity.CurrentLevelBoardTimeMs = 0;
        // This stops the clock too; time counts again after the next StartBoardTimeTracking.
        entity.BoardTimeTrackingStartMs = 0;
    }
}
