/*
 * Carries a level from its first completed task to a new rating. The running totals live in the
 * entity, not in the handler, so the methods work together through its fields. Completed tasks and
 * board time are added during the level, CreatePlayerLevelStatistics takes a snapshot, and
 * SendPlayerLevelStatistics sends it together with the player's tiers and the K-factor. Take the
 * snapshot before ResetPlayerLevelStatistics clears the totals. InitializeRatingsIfNeeded belongs
 * before the first request, because a rating of 0 means that none is set yet.
 */
namespace RibbonRoom;

/// <summary>
/// Collects the statistics of each level, and sends them to the rating service, which returns the player's XP rating and task rating.
/// </summary>
/// <param name="service">Null if the player's skill is not rated.</param>
public sealed class SkillRatingHandler(GeneratedTaskConfig config, SavedTasksEntity entity, ISkillRatingService? service)
{
    private const string LogTag = "[GlickoRatingHandler]";
    /// <summary>
    /// Used if the config has no K-factor buckets, not if a level lies outside them.
    /// </summary>
    private const int DefaultRatingChangeFactor = 32;

    public SkillRatingTiers Tiers { get; } = new(config, entity);

    private static long CurrentUnixMs => DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>
    /// Replaces only the ratings that are 0: with an XP rating of 0 and a task rating of 1200, the
    /// XP rating gets its default and 1200 is written back unchanged. Calling it again changes
    /// nothing once both are set.
    /// </summary>
    public void InitializeRatingsIfNeeded()
    {
        int xpRating = entity.GetSkillRatingForLevelXpRequirement();
        int taskRating = entity.GetSkillRatingForTasks();
        if (xpRating == 0 || taskRating == 0)
            entity.SetSkillRatings(
                xpRating == 0 ? Tiers.DefaultSkillRatingForLevelXpRequirement : xpRating,
                taskRating == 0 ? Tiers.DefaultSkillRatingForTasks : taskRating
            );
    }

    /// <summary>
    /// Returns the K-factor of the bucket that contains the level. SendPlayerLevelStatistics also
    /// asks for the level after the completed one, so levels beyond the last bucket must work.
    /// </summary>
    public int GetRatingChangeFactor(int playerLevel)
    {
        var buckets = config.GlickoRatingConfig?.KFactorBuckets;
        if (buckets == null || buckets.Count == 0)
            return DefaultRatingChangeFactor;
        // Both limits belong to the bucket, so neighbouring buckets may overlap.
        var bucketsOfLevel = buckets.Where(bucket => bucket.MinLevel <= playerLevel && playerLevel <= bucket.MaxLevel);
        // The overlapping bucket that starts latest wins: level 7 lies in 1-10 and 5-20, and gets
        // the factor of 5-20. If no bucket contains the level, the last one in the list is used,
        // even for a level below all buckets, so the order of the list matters.
        var bucket = bucketsOfLevel.MaxBy(bucket => bucket.MinLevel) ?? buckets[^1];
        return bucket.KFactor;
    }

    public void AddCompletedTaskToStatistics(float taskGemValue)
    {
        entity.CurrentLevelTotalTaskGemValue += taskGemValue;
        entity.CurrentLevelTaskCount++;
    }

    /// <summary>
    /// A start while a measurement runs replaces its start time, and the time before is not
    /// counted. Pause first to keep it.
    /// </summary>
    public void StartBoardTimeTracking() => entity.BoardTimeTrackingStartMs = CurrentUnixMs;

    /// <param name="endTimeMs">The end of the measured time, or null for the current time.</param>
    public void PauseBoardTimeTracking(long? endTimeMs = null)
    {
        // Makes a pause without a running measurement harmless to the total.
        if (entity.BoardTimeTrackingStartMs < 1)
            return;
        long trackingEndMs = endTimeMs ?? CurrentUnixMs;
        // Adds to the earlier intervals of the level: 3500 ms for a start at 1000 and an end at
        // 4500. Max keeps the total from shrinking if the end lies before the start.
        entity.CurrentLevelBoardTimeMs += Math.Max(0, trackingEndMs - entity.BoardTimeTrackingStartMs);
        entity.BoardTimeTrackingStartMs = 0;
    }

    /// <summary>
    /// Includes the interval that still runs, without ending it: 60000 ms saved and 1500 ms running
    /// give 61.5 seconds.
    /// </summary>
    public float GetSecondsOnBoardSinceLevelUp()
    {
        bool isTracking = entity.BoardTimeTrackingStartMs > 0;
        long runningMs = isTracking ? CurrentUnixMs - entity.BoardTimeTrackingStartMs : 0;
        return (entity.CurrentLevelBoardTimeMs + runningMs) / 1000f;
    }

    /// <summary>
    /// Copies the totals and leaves them as they are. The time of a running interval is missing
    /// from the copy, so pause the measurement before. A level without tasks gets an average of 0,
    /// which avoids a division by zero.
    /// </summary>
    public LevelTaskStatistics CreatePlayerLevelStatistics(int completedLevel)
    {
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

    /// <summary>
    /// Also drops a running measurement, so board time counts again only after the next
    /// StartBoardTimeTracking.
    /// </summary>
    public void ResetPlayerLevelStatistics()
    {
        entity.CurrentLevelTotalTaskGemValue = 0;
        entity.CurrentLevelTaskCount = 0;
        entity.CurrentLevelBoardTimeMs = 0;
        entity.BoardTimeTrackingStartMs = 0;
    }

    /// <param name="levelStatistics">The statistics of the completed level. If the request fails, they are not sent again.</param>
    /// <param name="onComplete">Receives the saved XP rating and task rating, even if the request failed.</param>
    public void SendPlayerLevelStatistics(LevelTaskStatistics? levelStatistics, Action<int, int> onComplete)
    {
        if (levelStatistics == null)
        {
            LogManager.LogWarning($"{LogTag} SendLevelRating called with null data");
            onComplete(entity.XpRating, entity.TaskRating);
            return;
        }
        // The statistics are dropped if the config was switched on or off since the level started,
        // but the caller still gets the saved ratings.
        if (config.Enabled != entity.LevelStartConfigEnabled)
        {
            LogManager.Log($"{LogTag} Config enabled state changed during level - skipping rating submission");
            onComplete(entity.XpRating, entity.TaskRating);
            return;
        }

        var request = CreateRatingRequest(levelStatistics);
        int level = request.level;
        // The ratings in this event are those before the response. The last two values are the
        // K-factors of the completed level and of the next one.
        EventBus<AnalyticsEvents.LevelWithGeneratedTasksCompleted>.Raise(
            new(
                $"{level}",
                level,
                request.level_xp,
                request.task_version,
                request.duration,
                request.gem_average,
                request.xp_tier,
                request.task_tier,
                entity.GetSkillRatingForLevelXpRequirement(),
                entity.GetSkillRatingForTasks(),
                IsSkillRatingActive: true,
                Device.UtcNow.ToString("o"),
                request.k_factor,
                GetRatingChangeFactor(level + 1)
            )
        );
        LogManager.Log(
            $"{LogTag} Sending rating request: level={level}, version={request.task_version}, group_id={request.group_id}, "
                + $"task_tier={request.task_tier}, xp_tier={request.xp_tier}, gem_avg={request.gem_average:F2}, "
                + $"duration={request.duration:F1}s, "
                + $"task_count={request.task_count}, k_factor={request.k_factor}"
        );
        // Checked only here, so that the analytics event is raised even for a player without a
        // rating service.
        if (service == null)
        {
            onComplete(entity.XpRating, entity.TaskRating);
            return;
        }
        service.RequestRatings(request, response =>
        {
            if (response is { error: null or "" })
            {
                // The ratings must be stored before the save request, the log and the callback,
                // which work with the entity's values.
                entity.SetSkillRatings((int)response.xpRating, (int)response.taskRating);
                EventRaiser.RequestPlayerDataSave();
                LogManager.Log(
                    $"{LogTag} Level {level} rating synced (Group {entity.CurrentGroupId}). "
                        + $"New ratings: XP={entity.GetSkillRatingForLevelXpRequirement()}, Task={entity.GetSkillRatingForTasks()}"
                );
            }
            else
            {
                LogManager.LogWarning(
                    $"{LogTag} Failed to sync level {level} rating: {response?.error ?? "null response"}. "
                        + "Data discarded (offline levels not saved)."
                );
            }
            onComplete(entity.XpRating, entity.TaskRating);
        });
    }

    /// <summary>
    /// Converts the board time from milliseconds to seconds, and sends 0 as the task version if no
    /// tier config is found for the level.
    /// </summary>
    private SkillRatingRequest CreateRatingRequest(LevelTaskStatistics levelStatistics)
    {
        int level = levelStatistics.CompletedLevel;
        var (taskTier, xpTier) = Tiers.GetTiersForTasksAndXp(level);
        return new(
            corvane_id: "",
            level,
            level_xp: GetRequiredXpOfLevelBeingCompleted(),
            task_version: Tiers.GetTierConfig(config.FindTaskConfigOfLevel(config.GetConfigLevel(level)))?.ComputeTaskSlotChecksum() ?? 0,
            duration: levelStatistics.BoardTimeSpentMs / 1000.0,
            gem_average: levelStatistics.AverageTaskGemValue,
            taskTier,
            xpTier,
            levelStatistics.TaskCount,
            GetRatingChangeFactor(level),
            group_id: entity.CurrentGroupId
        );
    }

    private int GetRequiredXpOfLevelBeingCompleted()
    {
        if (entity.DynamicTaskEnabled)
            return entity.LastLevelXPRequirement;
        // Without dynamic tasks, the requirement depends on the player's present level state, not
        // on the statistics.
        var player = CurrentGame.Player;
        if (player == null)
            return 0;
        return CurrentGame.Balance.LevelRewardsConfig.LevelData.GetCurrentLevelRow(player.User).TotalXP;
    }
}
