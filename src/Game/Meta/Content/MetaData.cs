namespace RibbonRoom;

/// <summary>The authored characters and tasks of the makeover, joined with the balance's task table.</summary>
public partial class MetaData
{
    public List<MetaVisitData> MetaCharacterList = [];
    public List<MetaTaskItemData> MetaTaskItemList = [];
    public List<MetaCharacterData> MetaCharacterTemplates = [];
    public MetaCommonAssetContainer MetaCommonAssetContainer = new();
    public AvatarPortraitAssetContainer AvatarPortraitAssetContainer = new();

    [JsonIgnore]
    public MetaTaskData MetaTaskData { get; private set; } = new();

    public void SetMetaTaskData(MetaTaskData? metaTaskData)
    {
        MetaTaskData = metaTaskData ?? new();
        var assets = MetaTaskItemList.ToLookup(data => (data.Level, data.TaskNo));
        foreach (var task in MetaTaskData.MetaTasks)
            task.MetaTaskItemData = assets[(task.Level, task.TaskNo)].FirstOrDefault();
    }

    public List<MetaTaskItem> GetMetaTaskItemsOfLevel(int level) => MetaTaskData.MetaTasks.FindAll(task => task.Level == level);

    public MetaTaskItem? GetMetaTaskItem(int level, int taskNo) =>
        MetaTaskData.MetaTasks.Find(task => task.Level == level && task.TaskNo == taskNo);

    public MetaVisitData? GetMetaCharacter(int metaLevel) => MetaCharacterList.Find(character => character.Level == metaLevel);

    /// <summary>Tasks open in stages: what is left of the first that isn't done. Whoever is in the middle may get a table with others.</summary>
    public List<MetaTaskItem> GetActiveMetaTaskItems(MetaEntity metaEntity)
    {
        var left = GetMetaTaskItemsOfLevel(metaEntity.MetaLevel).FindAll(task => metaEntity.GetSelectedMetaTask(task) == null);
        var stage = left.Select(task => task.Precondition).DefaultIfEmpty().Min();
        return left.FindAll(task => task.Precondition == stage);
    }

    public MetaTaskItem? GetActiveMetaTaskItem(MetaEntity metaEntity) =>
        GetActiveMetaTaskItems(metaEntity).MinBy(task => task.TaskNo)
        ?? GetMetaTaskItemsOfLevel(metaEntity.MetaLevel).MaxBy(task => task.TaskNo);

    /// <summary>The character's last task, which ends in the reveal; -1 if she has none.</summary>
    public int GetRevealTaskNoForLevel(int level) => GetMetaTaskItemsOfLevel(level).Select(task => task.TaskNo).DefaultIfEmpty(-1).Max();

    /// <summary>How many of a character's tasks are done. What she had done under another table does not count.</summary>
    public (int Done, int Total) GetProgress(MetaEntity metaEntity, int level)
    {
        var tasks = GetMetaTaskItemsOfLevel(level);
        return (tasks.Count(task => metaEntity.GetSelectedMetaTask(task) != null), tasks.Count);
    }

    public bool UpdateMetaLevelIfRequired(MetaEntity metaEntity)
    {
        var (done, total) = GetProgress(metaEntity, metaEntity.MetaLevel);
        if (done == 0 || done != total)
            return false;
        if (!MetaTaskItemList.Exists(data => data.Level > metaEntity.MetaLevel))
        {
            LogManager.Log("Game Over");
            return false;
        }

        metaEntity.ChangeMetaLevel(metaEntity.MetaLevel + 1);
        return true;
    }
}
