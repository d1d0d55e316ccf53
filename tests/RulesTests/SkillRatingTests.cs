/*
 * Checks which level, tiers and task version are reported when a player completes a level. The
 * class acts as the rating service itself: RequestRatings only stores the request in _request,
 * without calling the callback, and the test then reads it.
 */
namespace RulesTests;

/// <summary>Levels 3 and 4 of the config repeat for all players beyond level 4.</summary>
public sealed class SkillRatingTests : RulesTestBase, ISkillRatingService
{
    private const int TaskRating = 1000,
        XpRating = 1500;

    private readonly SkillRatingHandler _ratings;
    private SkillRatingRequest? _request;

    public SkillRatingTests()
    {
        // The expected tiers count the minimum ratings reached. A task rating of 1000 reaches 0
        // and 900 in level 3, which is tier 2, and 0, 500 and 900 in level 4, which is tier 3. An
        // XP rating of 1500 gives tiers 1 and 2.
        Player.BoardTask.SetSkillRatings(XpRating, TaskRating);
        var config = new GeneratedTaskConfig
        {
            LevelLoopStart = 3,
            LevelLoopEnd = 4,
            BoardTaskLevelConfigList = [CreateLevel(3, slotCount: 3, [0, 900]), CreateLevel(4, slotCount: 4, [0, 500, 900])],
            LevelXpConfigs = [CreateXpLevel(3, [0]), CreateXpLevel(4, [0, 1200])],
        };
        _ratings = new(config, Player.BoardTask, this);
    }

    void ISkillRatingService.RequestRatings(SkillRatingRequest request, Action<SkillRatingResponse?> callback) => _request = request;

    private static TaskGenerationLevelConfig CreateLevel(int level, int slotCount, int[] minRatingsOfTiers) =>
        new() { Level = new(level), TierConfigs = [.. minRatingsOfTiers.Select(rating => CreateTier(rating, slotCount))] };

    private static TaskTierConfig CreateTier(int minRating, int slotCount) =>
        new() { MinTaskRating = minRating, TaskTypes = [new() { SlotCount = slotCount }] };

    private static LevelXpConfig CreateXpLevel(int level, int[] minRatings) =>
        new() { Level = new(level), XpRanges = [.. minRatings.Select(rating => new RequiredXpForSkillRating { MinXpRating = rating })] };

    /// <summary>
    /// Levels 5 and 7 use the config of level 3, and level 6 that of level 4. The reported level is
    /// still the player's own.
    /// </summary>
    [Theory]
    [InlineData(3, 3, 2, 1)]
    [InlineData(4, 4, 3, 2)]
    [InlineData(5, 3, 2, 1)]
    [InlineData(6, 4, 3, 2)]
    [InlineData(7, 3, 2, 1)]
    public void CompletedLevelIsReportedWithTheTasksThatThePlayerHadInIt(int playerLevel, int slotCount, int taskTier, int xpTier)
    {
        _ratings.SendPlayerLevelStatistics(new() { CompletedLevel = playerLevel }, (_, _) => { });
        Assert.Equal(playerLevel, _request!.level);
        Assert.Equal((taskTier, xpTier), (_request.task_tier, _request.xp_tier));
        // The player's tier has a minimum rating of 900 and this one has 0, so the checksum has to
        // depend on the slots and not on the rating.
        Assert.Equal(CreateTier(minRating: 0, slotCount).ComputeTaskSlotChecksum(), _request.task_version);
    }
}
