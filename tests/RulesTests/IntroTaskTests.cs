/*
 * Checks how tasks that introduce an item set are queued, opened one at a time and finished. The
 * constructor configures one level with two tasks whose goals come from the same item set. The
 * tested object works on the player's saved tasks, which the tests read back. A batch must be
 * queued with QueueBatch before AddNextTasks can open its tasks, and
 * EndBatchIfCompletedTaskWasLast runs after a completed task has left the active ones.
 */
namespace RulesTests;

/// <summary>Two tasks introduce an item set at level 7.</summary>
public sealed class IntroTaskTests : RulesTestBase
{
    private const int NewItemSet = 41;

    private static readonly TaskConfigLevel Level7 = new(7);

    private readonly IntroTasks _introTasks;

    public IntroTaskTests()
    {
        var config = new IntroTaskLevelData
        {
            Level = Level7,
            StaticTasks = [CreateTask(1), CreateTask(2)],
            UnlockedItemSets = [NewItemSet],
        };
        _introTasks = new(SavedTasks, [config], new(SavedTasks));
    }

    private static SavedTasksEntity SavedTasks => Player.BoardTask;

    private static CustomerTask CreateTask(int itemLevel) => new() { TaskNo = itemLevel, Goals = [new(NewItemSet, itemLevel, 1)] };

    [Fact]
    public void TasksOpenOneAfterTheOtherAndTheLastOneUnlocksTheItemSet()
    {
        _introTasks.QueueBatch(Level7);
        foreach (var itemLevel in (int[])[1, 2])
        {
            _introTasks.AddNextTasks();
            // The second call must add nothing while the first task is still active, or
            // Assert.Single fails.
            _introTasks.AddNextTasks();
            var task = Assert.Single(SavedTasks.ActiveTasks);
            Assert.Equal(itemLevel, task.GetSavedGoals()[0].ItemLevel);
            Assert.Equal([NewItemSet], SavedTasks.GetItemSetIdsBeingIntroduced());
            Assert.Empty(SavedTasks.UnlockedItemSetIds);
            // Removing the task stands for its completion. Otherwise the next round could not open
            // the second task.
            SavedTasks.ActiveTasks.Clear();
            _introTasks.EndBatchIfCompletedTaskWasLast(task);
        }
        Assert.Equal([NewItemSet], SavedTasks.UnlockedItemSetIds);
        Assert.Empty(SavedTasks.GetItemSetIdsBeingIntroduced());
    }

    [Fact]
    public void ItemSetIsIntroducedOnlyOnce()
    {
        _introTasks.QueueBatch(Level7);
        _introTasks.QueueBatch(Level7);
        Assert.Single(SavedTasks.PendingIntroBatches);
        SavedTasks.PendingIntroBatches.Clear();
        // With no batch pending any more, only the unlocked set can keep the third call from
        // queueing.
        SavedTasks.UnlockedItemSetIds.Add(NewItemSet);
        _introTasks.QueueBatch(Level7);
        Assert.Empty(SavedTasks.PendingIntroBatches);
    }

    [Fact]
    public void IntroTasksWaitUntilTheDesignedTasksAreCompleted()
    {
        var designedTask = new CustomerTask();
        SavedTasks.ActiveTasks.Add(designedTask);
        _introTasks.QueueBatch(Level7);
        _introTasks.AddNextTasks();
        Assert.Equal([designedTask], SavedTasks.ActiveTasks);
    }
}
