/*
 * Turns the statistics of a completed level into a rating request and stores the ratings that come
 * back. SendPlayerLevelStatistics first checks whether the level can be rated, then builds the
 * request, raises the analytics event, and calls the service if there is one. The response handler
 * updates the entity before it reports to the caller. CreateRatingRequest combines the statistics
 * with tiers, config checksum and group, which it reads from the state at the time of the call.
 */
namespace RibbonRoom;

public partial class SkillRatingHandler
{
    private const string LogTag = "[GlickoRatingHandler]";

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
        // Without a dynamic config there is nothing to compare, and the level is sent.
        if (dynamicConfig != null && dynamicConfig.Enabled != entity.LevelStartConfigEnabled)
        {
            LogManager.Log($"{LogTag} Config enabled state changed during level - skipping rating submission");
            onComplete(entity.XpRating, entity.TaskRating);
            return;
        }

        var request = CreateRatingRequest(levelStatistics);
        int level = request.level;
        // Raised before the request, so the event carries the ratings from before the response,
        // and it is also raised when there is no service.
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
        if (service == null)
        {
            onComplete(entity.XpRating, entity.TaskRating);
            return;
        }
        service.RequestRatings(request, response =>
        {
            // A null response does not match this pattern, so it counts as a failure and leaves
            // the ratings unchanged.
            if (response is { error: null or "" })
            {
                // The casts cut off a fraction: 1016.8 becomes 1016. The save is requested
                // afterwards, so that it can include the new ratings.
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
            // Read after the branch, so the caller gets the new ratings on success and the old
            // ones on failure.
            onComplete(entity.XpRating, entity.TaskRating);
        });
    }

    private SkillRatingRequest CreateRatingRequest(LevelTaskStatistics levelStatistics)
    {
        int level = levelStatistics.CompletedLevel;
        var (taskTier, xpTier) = GetSkillRatingTiersForTasksAndXp(level);
        return new(
            corvane_id: "",
            level,
            level_xp: GetRequiredXpOfLevelBeingCompleted(),
            task_version: GetTierConfigForSkillRating(FindTaskConfigForPlayerLevel(level))?.ComputeTaskSlotChecksum() ?? 0,
            duration: levelStatistics.BoardTimeSpentMs / 1000.0,
            gem_average: levelStatistics.AverageTaskGemValue,
            taskTier,
            xpTier,
            levelStatistics.TaskCount,
            GetRatingChangeFactor(level),
            group_id: entity.CurrentGroupId
        );
    }

    /// <summary>
    /// With dynamic tasks, this is the requirement saved in the entity. Otherwise the level table
    /// looks it up from the player's present state, not from the completed level in the statistics,
    /// so the time of the call matters. Returns 0 if there is no player.
    /// </summary>
    private int GetRequiredXpOfLevelBeingCompleted()
    {
        if (entity.DynamicTaskEnabled)
            return entity.LastLevelXPRequirement;
        var player = CurrentGame.Player;
        if (player == null)
            return 0;
        return CurrentGame.Balance.LevelRewardsConfig.LevelData.GetCurrentLevelRow(player.User).TotalXP;
    }
}
