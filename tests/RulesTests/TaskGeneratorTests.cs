/*
 * Checks the tasks that TaskGenerator makes for the spawners on the board: their items, their
 * coins and how they differ from open tasks. A test puts spawners on the board, creates a
 * generator and asks for tasks within a range of gems. The helpers reduce a task to its
 * single-item goals, so that tasks can be compared whatever the order of their goals.
 */
namespace RulesTests;

public sealed class TaskGeneratorTests : RulesTestBase
{
    private const string MakeupBagOfLevel4 = "10_4",
        SportsBagOfLevel4 = "20_4";
    /// <summary>
    /// A rule could hold for a single task by chance, so several tests repeat the generation this
    /// many times.
    /// </summary>
    private const int TaskCount = 100;

    /// <summary>
    /// Only for boards on which a task can be made. GenerateTask may return null, and the "!" does
    /// not check for it.
    /// </summary>
    private static CustomerTask Generate(TaskGenerator generator, float minGems, float maxGems, params List<CustomerTask> openTasks) =>
        generator.GenerateTask(CreateRequest(minGems, maxGems, openTasks))!;

    private static TaskGenerationRequest CreateRequest(float minGems, float maxGems, List<CustomerTask> openTasks) =>
        new(minGems, maxGems, PriceRangeWideningPerStep: 0.1f, "test", openTasks, JustCompletedTask: null);

    private static TaskGenerator CreateGenerator() => new(Player, Board, RemoteFeatures.GeneratedTasks.Value);

    /// <summary>
    /// Sorting gives two tasks with the same items the same text, whatever the order of their
    /// goals. A goal for two items contributes its code twice.
    /// </summary>
    private static string DescribeGoals(CustomerTask task) =>
        string.Join(' ', task.SplitIntoSingleItemGoals().Select(goal => $"{goal.ItemSet}_{goal.ItemLevel}").Order());

    private static IEnumerable<int> GetRequiredItemSets(CustomerTask task) => task.SplitIntoSingleItemGoals().Select(goal => goal.ItemSet);

    [Fact]
    public void TasksOnlyRequireItemsThatTheSpawnersOnTheBoardGive()
    {
        PutItemsOnBoard(MakeupBagOfLevel4);
        var generator = CreateGenerator();
        // The permitted sets are read from the item data of the bag itself, so the test follows
        // changes to what the bag gives.
        var spawned = Board.GetItemData(ItemKeyConverter.ParseItemInfo(MakeupBagOfLevel4))!.GetSpawnableItems()!;
        var setsOfMakeupBag = spawned.Select(item => item.Item.SetID).ToHashSet();
        for (int i = 0; i < TaskCount; i++)
            Assert.Subset(setsOfMakeupBag, GetRequiredItemSets(Generate(generator, 5, 50)).ToHashSet());
    }

    [Fact]
    public void MoreExpensiveTasksGrantMoreCoins()
    {
        PutItemsOnBoard(MakeupBagOfLevel4, SportsBagOfLevel4);
        var generator = CreateGenerator();
        // Compares averages, since single tasks can vary. The two ranges, 5 to 10 and 40 to 80, do
        // not overlap.
        double GetAverageCoins(float minGems, float maxGems) =>
            Enumerable.Range(0, TaskCount).Average(_ => Generate(generator, minGems, maxGems).CoinReward);
        Assert.True(GetAverageCoins(5, 10) < GetAverageCoins(40, 80));
    }

    [Fact]
    public void NewTaskDiffersFromTheOpenTasks()
    {
        PutItemsOnBoard(MakeupBagOfLevel4);
        var generator = CreateGenerator();
        var open = new List<CustomerTask>();
        for (int i = 0; i < 4; i++)
        {
            var task = Generate(generator, 5, 30, open);
            Assert.DoesNotContain(DescribeGoals(task), open.Select(DescribeGoals));
            // The list grows with each round, so the fourth task has to differ from three open
            // ones.
            open.Add(task);
        }
    }

    [Fact]
    public void NewTaskHasACustomerWithoutAnOpenTask()
    {
        const int OpenTaskCount = 3;
        PutItemsOnBoard(MakeupBagOfLevel4, SportsBagOfLevel4);
        var generator = CreateGenerator();
        var customers = CustomerFigureData.Load();
        var tasks = new List<CustomerTask>();
        for (int i = 0; i < TaskCount; i++)
        {
            // Only the latest three tasks count as open: the sixth round passes the third, fourth
            // and fifth task. A customer may therefore return once three other tasks have
            // followed.
            List<CustomerTask> openTasks = [.. tasks.TakeLast(OpenTaskCount)];
            var task = Generate(generator, 5, 50, openTasks);
            Assert.DoesNotContain(
                customers.GetCustomerOfTask(task.TaskNo),
                openTasks.Select(open => customers.GetCustomerOfTask(open.TaskNo))
            );
            tasks.Add(task);
        }
    }

    [Fact]
    public void WithoutASpawnerThereIsNoTask()
    {
        // Nothing has been put on the board here. This calls GenerateTask directly because null is
        // the expected result.
        Assert.Null(CreateGenerator().GenerateTask(CreateRequest(5, 50, [])));
    }
}
