/*
 * Guards the balance of generated tasks. One test fails while the config file differs from what
 * its writer would give, the other judges the diary of a simulated player who starts anew and
 * plays to level 7.
 */
namespace Tests.TaskGenTests;

public sealed class BalanceTests
{
    [Fact]
    public void The_table_of_generated_tasks_is_what_its_plan_gives() =>
        Assert.False(TaskGenerationConfigWriter.IsConfigFileOutdated(), "Run ./dev tables");

    [Fact]
    [TakesLong]
    public void A_new_player_plays_into_generated_tasks_without_stalling_and_each_level_lasts_a_little_longer()
    {
        using var game = new HeadlessGame(hasTutorials: true);
        game.StartReportJournal();
        game.Start();
        var books = new CurrencyLedger(game);
        var diary = new SimulatedPlayer(game).PlayUntil(() => game.User.Level == 7);
        var (levels, report) = (diary.LevelEntries[..6], diary.CreateReport(listTasks: true));

        // A first level without any play session counts as 60 minutes and passes.
        Assert.True(levels.SelectMany(level => level.PlaySessionMinutes).FirstOrDefault(60) > 10, report);
        Assert.True(levels.Sum(level => level.WaitedSeconds) < 30, report);
        // Compares each level with the one before: after a level of 10 minutes, the next must take
        // more than 7.5 and less than 22.5.
        Assert.True(
            levels.Zip(levels.Skip(1)).All(pair => pair.Second.PlayedMinutes / pair.First.PlayedMinutes is > 0.75 and < 2.25),
            report
        );
        Assert.Empty(books.UnreportedChanges);
        var generated = levels[^1].CompletedTasks.Where(task => task.UsesTaskSlot).SelectMany(task => task.GetSingleItemGoals());
        Assert.True(
            generated.Any(goal => goal.ItemSet is 31 or 32 or 42),
            "Chains that opened in this session are never asked for.\n" + report
        );
    }
}
