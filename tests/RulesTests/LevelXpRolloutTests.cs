/*
 * Checks when and how a raised XP requirement reaches a player who is in the middle of a level.
 * ApplyIfConfigChanged compares the config's rollout version with the save, and only a new version
 * changes the XP and the saved requirement.
 */
namespace RulesTests;

public sealed class LevelXpRolloutTests : RulesTestBase
{
    private const int OldRequirement = 400,
        NewRequirement = 600;

    private static readonly TaskConfigLevel Level9 = new(9);

    /// <summary>
    /// The share of the level is kept: 100 of 400 XP is a quarter, which is 150 of 600. 500 of 400
    /// would become 750 and is limited to 600.
    /// </summary>
    [Theory]
    [InlineData(100, 150)]
    [InlineData(500, NewRequirement)]
    public void PlayerKeepsTheProgressInTheLevelWhenItNeedsMoreXp(int levelXp, int expectedLevelXp)
    {
        var (user, savedTasks) = (Player.User, Player.BoardTask);
        (user.Level, user.LevelXP, user.TotalXP) = (9, levelXp, 1000 + levelXp);
        (savedTasks.LastProcessedLevel, savedTasks.LastLevelXPRequirement) = (9, OldRequirement);
        var range = new RequiredXpForSkillRating();
        var config = new GeneratedTaskConfig { LevelXpConfigs = [new() { Level = Level9, XpRanges = [range] }] };
        var rollout = new LevelXpRollout(savedTasks, user, config, defaultXpRating: 1000);

        // Without a new version in the config, the requirement only applies to the next level.
        rollout.ApplyIfConfigChanged(Level9, NewRequirement);
        Assert.Equal((levelXp, OldRequirement), (user.LevelXP, savedTasks.LastLevelXPRequirement));

        // The config holds this same object, so the existing rollout sees the new version.
        range.RolloutVersion = 1;
        rollout.ApplyIfConfigChanged(Level9, NewRequirement);
        Assert.Equal((expectedLevelXp, NewRequirement), (user.LevelXP, savedTasks.LastLevelXPRequirement));
        Assert.Equal(1000 + expectedLevelXp, user.TotalXP);
    }
}
