/*
 * Checks when surplus items on the board lead to a sweeper task. The constructor puts two equal
 * items on the board, exactly the configured surplus, so one further condition decides each case:
 * an unlocked set, an open task or a leaving customer. The class serves as the ITaskCustomers of
 * the open task list, which lets a test set IsCustomerLeaving.
 */
namespace RulesTests;

/// <summary>A task takes surplus items if the player has at least two more of them than open tasks require.</summary>
public sealed class SurplusItemTaskTests : RulesTestBase, ITaskCustomers
{
    private const int MakeupSet = 11;
    private const string MakeupOfHighestLevel = "11_9";

    private readonly SurplusItemTasks _surplusItemTasks;

    public SurplusItemTaskTests()
    {
        // Two spare items are enough to trigger a task, and that task then asks for one of them.
        var config = new GeneratedTaskConfig { BoardSweepTriggerSurplus = 2, SweeperTaskRequestCount = 1 };
        var openTasks = new OpenTaskList(SavedTasks) { Customers = this };
        var generator = new TaskGenerator(Player, Board, config);
        var rewards = new GeneratedTaskRewards(SavedTasks, config, generator.Prices);
        _surplusItemTasks = new(Player, Board, config, generator.ExcludedItemSetIds, rewards, openTasks);
        PutItemsOnBoard(MakeupOfHighestLevel, MakeupOfHighestLevel);
    }

    bool ITaskCustomers.IsDestroyed => false;
    public bool IsCustomerLeaving { get; set; }

    private static SavedTasksEntity SavedTasks => Player.BoardTask;

    void ITaskCustomers.ShowNewCustomers() { }

    void ITaskCustomers.RemoveCardsOfTasks(List<CustomerTask> tasks) { }

    /// <summary>
    /// Returns the items of the sweeper tasks that are active after the check, including any from
    /// an earlier call. The filter leaves out ordinary tasks that a test has added itself.
    /// </summary>
    private List<ItemInfo> GetItemsOfNewTask()
    {
        _surplusItemTasks.AddTaskIfDue();
        return [.. SavedTasks.ActiveTasks.Where(task => task.IsSweeperTask).SelectMany(task => task.GetRequiredItems())];
    }

    [Fact]
    public void OnlyItemsOfAnUnlockedSetAreSurplus()
    {
        Assert.Empty(GetItemsOfNewTask());
        SavedTasks.UnlockedItemSetIds.Add(MakeupSet);
        Assert.Equal([ItemKeyConverter.ParseItemInfo(MakeupOfHighestLevel)], GetItemsOfNewTask());
    }

    [Fact]
    public void ItemsThatAnOpenTaskRequiresAreNotSurplus()
    {
        SavedTasks.UnlockedItemSetIds.Add(MakeupSet);
        // This task needs one of the two items, which leaves a surplus of 2 - 1 = 1, below the
        // trigger of 2.
        SavedTasks.ActiveTasks.Add(new() { Goals = [new(MakeupSet, 9, 1)] });
        Assert.Empty(GetItemsOfNewTask());
    }

    [Fact]
    public void TheNextCustomerWaitsUntilTheLastOneHasLeft()
    {
        SavedTasks.UnlockedItemSetIds.Add(MakeupSet);
        IsCustomerLeaving = true;
        Assert.Empty(GetItemsOfNewTask());
        IsCustomerLeaving = false;
        Assert.Single(GetItemsOfNewTask());
    }
}
