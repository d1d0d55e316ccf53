/*
 * Checks which levels an event run uses when the configuration differs from what the run has
 * saved. `SaveChestsAndRequiredPoints` stores the levels in the run's entity, and
 * `CreateLevelsOfEventRun` later combines that entity with a configuration. The number of gems in
 * a chest and the required points tell which of the two a level came from.
 */
namespace RulesTests;

public sealed class BoardWeekLevelsTests
{
    private const int ConfiguredPoints = 50;

    [Theory]
    [InlineData(2)]
    [InlineData(5)]
    public void AStartedEventRunKeepsItsLevelsWhenTheConfigChanges(int newLevelCount)
    {
        const int SavedLevelCount = 3,
            SavedPoints = 80;
        var config = CreateLevels(levelCount: SavedLevelCount, gemsInChest: 1, SavedPoints);
        BoardWeekEntity eventRun = new() { Step = 2 };
        eventRun.SaveChestsAndRequiredPoints(config);

        var newConfig = CreateLevels(newLevelCount, gemsInChest: 9, ConfiguredPoints);
        // The run already has saved chests, so this second call must not overwrite them with those
        // of the new config.
        eventRun.SaveChestsAndRequiredPoints(newConfig);
        var levels = newConfig.CreateLevelsOfEventRun(eventRun);

        // Three saved chests give three levels, whether the new config has two rows or five. With
        // only two rows, the third level still gets the configured 50 points.
        Assert.Equal([1, 1, 1], levels.Select(level => level.LevelUpReward.MaxGemCount));
        // Only the current level has begun, so the others need as many points as the new config says.
        Assert.Equal([ConfiguredPoints, SavedPoints, ConfiguredPoints], levels.Select(level => level.TotalXP));
        Assert.Equal(SavedPoints, newConfig.GetCurrentLevelRow(eventRun).TotalXP);
    }

    [Fact]
    public void TheNextEventRunStartsWithTheConfiguredLevels()
    {
        var config = CreateLevels(levelCount: 2, gemsInChest: 9, ConfiguredPoints);
        // One saved chest limits this run to one level, although the config has two.
        BoardWeekEntity earlierRun = new()
        {
            Step = 1,
            BegunStep = 1,
            BegunStepXP = 80,
            Chests = [new() { MaxGemCount = 1 }],
        };
        Assert.Single(config.CreateLevelsOfEventRun(earlierRun));

        // A new entity has nothing saved, so both levels come from the config.
        var levels = config.CreateLevelsOfEventRun(new() { Step = 1 });
        Assert.Equal(
            [(9, ConfiguredPoints), (9, ConfiguredPoints)],
            levels.Select(level => (level.LevelUpReward.MaxGemCount, level.TotalXP))
        );
    }

    private static LevelData CreateLevels(int levelCount, int gemsInChest, int points) =>
        new()
        {
            LevelItems =
            [
                .. Enumerable
                    .Range(1, levelCount)
                    .Select(level => new LevelTableRow
                    {
                        Level = level,
                        TotalXP = points,
                        LevelUpReward = new() { MaxGemCount = gemsInChest },
                    }),
            ],
        };
}
