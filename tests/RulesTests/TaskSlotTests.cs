/*
 * Checks how GeneratedTaskHandler fills task slots after completions, cooldowns and level changes.
 * The class is both the board and the customer display of the handler, and counts the shown
 * customers in _shownCustomerCount. The constructor sets up the save and config, initializes the
 * handler and lets time pass, so a test starts with filled slots. After that, CompleteTask and
 * PassTimeAndUpdateTasks drive the handler.
 */
namespace RulesTests;

/// <summary>There are two slots for tasks, and one backup task.</summary>
public sealed class TaskSlotTests : RulesTestBase, ITaskBoard, ITaskCustomers
{
    private const int CooldownSeconds = 60;

    private readonly GeneratedTaskHandler _handler;
    private int _shownCustomerCount;

    public TaskSlotTests()
    {
        PutItemsOnBoard("10_4");
        Player.User.Level = 9;
        Player.BoardTask.DynamicTaskEnabled = true;
        // The same tier replaces those of each level, so the two slots still apply after the
        // player moves from level 9 to 10.
        var config = RemoteFeatures.GeneratedTasks.ReadBuiltInValue();
        foreach (var level in config.BoardTaskLevelConfigList!)
            level.TierConfigs = [CreateConfigWithTwoSlots()];
        // The handler is also set in CurrentGame, so code that looks it up there works with the
        // same one as the tests.
        _handler = CurrentGame.GeneratedTasks = new(config);
        _handler.Initialize(this);
        // Lets the handler create the two tasks and the backup task that the tests rely on.
        PassTimeAndUpdateTasks(5);
    }

    bool ITaskBoard.IsDestroyed => false;
    bool ITaskCustomers.IsDestroyed => false;
    public PlayerSave PlayerSave => Player;
    public BoardData BoardData => Board;
    public ITaskCustomers Customers => this;
    public bool IsCustomerLeaving => false;

    private static List<CustomerTask> Tasks => Player.BoardTask.ActiveTasks;

    private static TaskTierConfig CreateConfigWithTwoSlots() =>
        new()
        {
            BackupTaskCount = 1,
            TaskTypes =
            [
                new()
                {
                    DifficultyType = TaskDifficulty.Easy,
                    SlotCount = 2,
                    GemMin = 7,
                    GemMax = 11,
                    CooldownSecond = CooldownSeconds,
                },
            ],
        };

    /// <summary>
    /// Showing customers sets the count to the number of active tasks, and removing cards lowers
    /// it. A replacement task that was never shown would therefore leave the count too low.
    /// </summary>
    void ITaskCustomers.ShowNewCustomers() => _shownCustomerCount = Tasks.Count;

    void ITaskCustomers.RemoveCardsOfTasks(List<CustomerTask> tasks) => _shownCustomerCount -= tasks.Count;

    [Fact]
    public void EachSlotGetsATask() => Assert.Equal(2, Tasks.Count);

    [Fact]
    public void BackupTaskReplacesACompletedTaskAtOnceAndHasACustomer()
    {
        CompleteTask();
        Assert.Equal(2, Tasks.Count);
        Assert.Equal(2, _shownCustomerCount);
        Assert.Equal(0, Player.BoardTask.BackupTaskCount);
    }

    [Fact]
    public void WithoutABackupTaskTheSlotStaysEmptyDuringItsCooldown()
    {
        CompleteTask();
        CompleteTask();
        Assert.Single(Tasks);
        // The first completion used up the backup task and the second left a slot empty. After 59
        // seconds the slot is still waiting; after 61 it has a task.
        PassTimeAndUpdateTasks(CooldownSeconds - 1);
        Assert.Single(Tasks);
        PassTimeAndUpdateTasks(2);
        Assert.Equal(2, Tasks.Count);
    }

    [Fact]
    public void LastTaskIsReplacedEvenWithoutABackupTask()
    {
        CompleteTask();
        CompleteTask();
        // Two completions leave one task. The third would leave none, so a replacement must come
        // without waiting for the cooldown.
        CompleteTask();
        Assert.Single(Tasks);
    }

    /// <summary>After the completion of a level, the free slots wait until the player has closed the level's chest.</summary>
    [Fact]
    public void TheNextLevelFillsTheFreeSlots()
    {
        // With this flag set, not even the available backup task fills the slot, so one task
        // remains until the next level starts.
        Player.BoardTask.PendingLevelUpTaskGeneration = true;
        CompleteTask();
        Assert.Single(Tasks);

        new NextLevelStart(Player, CurrentGame.ItemChains, _handler).GrantChestAndStartLevel(new());

        Assert.Equal(10, Player.User.Level);
        Assert.Equal(2, Tasks.Count);
    }

    [Fact]
    public void TasksOfAnUndoneChangeGetNoCustomers()
    {
        // Starting from 0 shows whether customers were announced: doing so for the replacement
        // task would raise the count to 2. The exception comes after the completion, so the
        // handler has already reacted when the save is restored.
        _shownCustomerCount = 0;
        Assert.Throws<InvalidOperationException>(() => SaveChanges.ChangeOrRestore(Player, () =>
            {
                CompleteTask();
                throw new InvalidOperationException();
            }));
        Assert.Equal(0, _shownCustomerCount);
    }

    /// <summary>
    /// Takes the task out of the list before telling the handler, which then finds its slot free.
    /// </summary>
    private void CompleteTask()
    {
        var task = Tasks[0];
        Tasks.Remove(task);
        _handler.OnTaskCompleted(task);
    }

    /// <summary>
    /// Moves the clock and the handler by the same number of seconds, so that cooldowns and updates
    /// agree on the time.
    /// </summary>
    private void PassTimeAndUpdateTasks(int seconds)
    {
        PassTime(seconds);
        _handler.UpdateTasks(seconds);
    }
}
