/*
 * Simulates a new player with tutorials up to level 7 and checks the pace of the task config. One
 * run produces a log, from which the level entries and the text report shown by failing assertions
 * are taken. The currency ledger is attached before play begins, because it is read after the run.
 * A separate quick test fails when the generated config file is out of date.
 */
using static Tests.ItemCodes;

namespace Tests.TaskGenTests;

public sealed class TaskBalanceTests
{
    [Fact]
    public void TaskGenerationConfigFileIsUpToDate() => Assert.False(TaskGenerationConfigWriter.IsConfigFileOutdated(), "Run ./dev tables");

    [Fact]
    [SlowTest]
    public void NewPlayerReachesGeneratedTasksWithoutWaitingAndEachLevelTakesSimilarlyLong()
    {
        const int MinMinutesUntilEnergyIsUsedUp = 10,
            MaxSecondsOfWaiting = 30;
        using var game = new HeadlessGame(hasTutorials: true);
        game.StartAnalyticsReportJournal();
        game.Start();
        var ledger = new CurrencyLedger(game);
        var log = new SimulatedPlayer(game).PlayUntil(() => game.User.Level == 7);
        var (levels, report) = (log.PlayerLevelEntries[..6], log.CreateReport(includesTasks: true));

        // Without any recorded session the fallback of 60 minutes passes the check below.
        var firstSessionMinutes = levels.SelectMany(level => level.PlaySessionMinutes).FirstOrDefault(60);
        Assert.True(firstSessionMinutes > MinMinutesUntilEnergyIsUsedUp, report);
        Assert.True(levels.Sum(level => level.SecondsWithoutMove) < MaxSecondsOfWaiting, report);
        // Compares neighbouring levels: 10 minutes followed by 20 gives 2.0 and passes, while 10
        // followed by 7 gives 0.7 and fails.
        Assert.True(
            levels.Zip(levels.Skip(1)).All(pair => pair.Second.PlayedMinutes / pair.First.PlayedMinutes is > 0.75 and < 2.25),
            report
        );

        // This long simulation also shows whether every currency change is reported, and whether tasks use new spawners.
        Assert.Empty(ledger.UnreportedBalanceChanges);
        var generatedGoals = levels[^1]
            .CompletedTasks.Where(task => task.UsesGeneratedTaskSlot)
            .SelectMany(task => task.SplitIntoSingleItemGoals());
        Assert.True(
            generatedGoals.Any(goal => goal.ItemSet is BathSetId or FlowerSetId or ToySetId),
            "No generated task asks for items of the spawners that are new at these levels.\n" + report
        );
    }
}
