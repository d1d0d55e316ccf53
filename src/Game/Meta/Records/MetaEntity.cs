/*
 * Keeps the makeover progress as a list of completed tasks, in which the character level and the
 * task number together identify an entry. TryAddCompletedTask refuses a second entry for the same
 * pair, and the lookups treat a missing list as empty. Adding a task, changing an option and
 * resetting do not save by themselves; only SetCurrentCharacterLevel also announces its change and
 * requests a save.
 */
namespace RibbonRoom;

/// <summary>The saved progress of the makeover, and the player's purchase history.</summary>
public partial class MetaEntity
{
    public int MetaLevel;
    public bool WaitingNewCharacter;
    public List<CompletedPurchaseEntity> PurchasedItemEntities = [];
    public List<CompletedMakeoverTaskEntity> CompletedMetaTaskItemEntities = [];
    public List<CompletedMakeoverTaskEntity> LastActiveTaskItems = [];
    public ShopEntity? ShopEntity;

    /// <summary>The rewards of the current makeover's tasks, saved when the first of them was granted.</summary>
    public List<MakeoverTaskRewardConfig>? BegunRewards;

    public MetaEntity() { }

    /// <summary>
    /// Creates the data of a new player. The unused parameter distinguishes this constructor from the one for the JSON reader.
    /// </summary>
    public MetaEntity(BoardData? boardData)
    {
        MetaLevel = 1;
        ShopEntity = new ShopEntity(1);
    }

    /// <summary>
    /// Returns null if the task is already in the list, and the earlier entry keeps its option. A
    /// new entry stores the option twice: ChangeSelectedOption later replaces the selected one,
    /// while the first one stays as it was.
    /// </summary>
    public virtual CompletedMakeoverTaskEntity? TryAddCompletedTask(MakeoverTask task, int selectedOptionIndex)
    {
        // The list can be null despite its initializer, for instance when a save contains null.
        CompletedMetaTaskItemEntities ??= [];
        if (FindCompletedTask(task) != null)
        {
            LogManager.LogWarning($"Meta task {task.GetReportedTaskId()} is already completed.");
            return null;
        }

        var entry = new CompletedMakeoverTaskEntity(
            task,
            selectedOptionIndex,
            firstSelectedOptionIndex: selectedOptionIndex,
            isOptional: task.HasOptions()
        );
        CompletedMetaTaskItemEntities.Add(entry);
        return entry;
    }

    public void AddCompletedTaskWithFirstOption(MakeoverTask task) => TryAddCompletedTask(task, 0);

    public void ChangeSelectedOption(MakeoverTask task, int selectedOptionIndex)
    {
        if (FindCompletedTask(task) is not { } entry)
        {
            LogManager.LogWarning("Error: Can not update meta task. Since it has not completed yet!!");
            return;
        }

        entry.SelectedOptionIndex = selectedOptionIndex;
    }

    /// <summary>
    /// The list is a new one, but its entries are the saved objects: removing an entry from it
    /// changes nothing in the save, while editing one does.
    /// </summary>
    public List<CompletedMakeoverTaskEntity> GetCompletedTasksOfCharacter(int characterLevel) =>
        CompletedMetaTaskItemEntities?.FindAll(entry => entry.Level == characterLevel) ?? [];

    public CompletedMakeoverTaskEntity? FindFurthestCompletedTaskOfCurrentCharacter() => FindFurthestCompletedTask(MetaLevel);

    /// <summary>
    /// Gives 0 before the first task. It is the highest number and not a count: with tasks 1, 2 and
    /// 5 done it gives 5.
    /// </summary>
    public int GetHighestCompletedMakeoverTaskNumber() => FindFurthestCompletedTaskOfCurrentCharacter()?.TaskNo ?? 0;

    public CompletedMakeoverTaskEntity? FindCompletedTask(MakeoverTask task) => FindCompletedTaskByNumber(task.Level, task.TaskNo);

    public CompletedMakeoverTaskEntity? FindCompletedTaskByNumber(int characterLevel, int taskNo) =>
        CompletedMetaTaskItemEntities?.Find(entry => entry.Level == characterLevel && entry.TaskNo == taskNo);

    public CompletedMakeoverTaskEntity? FindFurthestCompletedTask(int characterLevel) =>
        GetCompletedTasksOfCharacter(characterLevel).MaxBy(entry => entry.TaskNo);

    public int GetCompletedMakeoverTaskCount() => CompletedMetaTaskItemEntities?.Count ?? 0;

    public void SetCurrentCharacterLevel(int newLevel)
    {
        // Set before the event, so that receivers already read the new level here.
        MetaLevel = newLevel;
        EventBus<HomeScreenEvents.CurrentCharacterChanged>.Raise(new(newLevel));
        EventBusRaiser.SavePlayerData();
    }

    /// <summary>
    /// The purchase history and the shop's data stay. The lists are replaced rather than emptied,
    /// so a list fetched earlier keeps its old entries.
    /// </summary>
    public void ResetMakeoverProgress()
    {
        MetaLevel = 1;
        WaitingNewCharacter = false;
        CompletedMetaTaskItemEntities = [];
        LastActiveTaskItems = [];
    }
}
