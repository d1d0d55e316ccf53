namespace RibbonRoom;

/// <summary>The saved progress of the makeover, and the player's purchase history.</summary>
public partial class MetaEntity
{
    public int MetaLevel;
    public bool WaitingNewCharacter;
    public List<PurchaseItemEntity> PurchasedItemEntities = [];
    public List<MetaTaskItemEntity> CompletedMetaTaskItemEntities = [];
    public List<MetaTaskItemEntity> LastActiveTaskItems = [];
    public ShopEntity? ShopEntity;

    /// <summary>What the tasks of the makeover under way pay.</summary>
    public List<MetaRewardConfig>? BegunRewards;

    public MetaEntity() { }

    /// <summary>The record of a new player, which is the same on every board.</summary>
    public MetaEntity(BoardData? boardData)
    {
        MetaLevel = 1;
        ShopEntity = new ShopEntity(1);
    }

    public virtual MetaTaskItemEntity? AddCompletedMetaTask(MetaTaskItem metaTaskItem, int selectedOptionIndex)
    {
        CompletedMetaTaskItemEntities ??= [];
        if (GetSelectedMetaTask(metaTaskItem) != null)
        {
            LogManager.LogWarning($"Meta task {metaTaskItem.GetStringValue()} is already completed.");
            return null;
        }

        var entry = new MetaTaskItemEntity(metaTaskItem, selectedOptionIndex, selectedOptionIndex, metaTaskItem.HasOptions());
        CompletedMetaTaskItemEntities.Add(entry);
        return entry;
    }

    public void AddCompletedTaskWithoutClick(MetaTaskItem metaTaskItem) => AddCompletedMetaTask(metaTaskItem, 0);

    public void UpdateCompletedMetaTask(MetaTaskItem metaTaskItem, int selectedOptionIndex)
    {
        if (GetSelectedMetaTask(metaTaskItem) is not { } entry)
        {
            LogManager.LogWarning("Error: Can not update meta task. Since it has not completed yet!!");
            return;
        }

        entry.SelectedOptionIndex = selectedOptionIndex;
    }

    public List<MetaTaskItemEntity> GetCompletedMetaTaskItemEntitiesOfLevel(int level) =>
        CompletedMetaTaskItemEntities?.FindAll(entry => entry.Level == level) ?? [];

    public MetaTaskItemEntity? GetMaxCompletedMetaTaskItemEntityOfLevel() => GetLastMetaTaskEntity(MetaLevel);

    public int GetMaxCompletedMetaTaskNoOfLevel() => GetMaxCompletedMetaTaskItemEntityOfLevel()?.TaskNo ?? 0;

    public MetaTaskItemEntity? GetSelectedMetaTask(MetaTaskItem task) => GetMetaTaskItemEntity(task.Level, task.TaskNo);

    public MetaTaskItemEntity? GetMetaTaskItemEntity(int metaLevel, int taskNo) =>
        CompletedMetaTaskItemEntities?.Find(entry => entry.Level == metaLevel && entry.TaskNo == taskNo);

    public MetaTaskItemEntity? GetLastMetaTaskEntity(int charLevel) =>
        GetCompletedMetaTaskItemEntitiesOfLevel(charLevel).MaxBy(entry => entry.TaskNo);

    public int GetNumberOfCompletedMetaTasks() => CompletedMetaTaskItemEntities?.Count ?? 0;

    public void ChangeMetaLevel(int newLevel)
    {
        MetaLevel = newLevel;
        EventBus<MetaEvent.MetaLevelUpdate>.Raise(new(newLevel));
        EventBusRaiser.SaveBoard();
    }

    public void ResetMetaTaskEntity()
    {
        MetaLevel = 1;
        WaitingNewCharacter = false;
        CompletedMetaTaskItemEntities = [];
        LastActiveTaskItems = [];
    }
}
