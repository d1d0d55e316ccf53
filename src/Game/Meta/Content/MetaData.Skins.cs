/*
 * Works out from the player's record what a character wears and which choices can be made again.
 * Completed pairs each recorded task with its authored data and chosen option, and the two skin
 * sets that make up an outfit are gathered from those pairs. The posture depends on the open tasks
 * instead, and only for the level that the player is on.
 */
namespace RibbonRoom;

public partial class MetaData
{
    public MetaCharacterData? GetCharacterData(int level) => MetaCharacterTemplates.Find(character => character.Level == level);

    /// <summary>
    /// The pattern also drops tasks that have no authored data, which is why the overload below can
    /// read that data without a null check.
    /// </summary>
    public List<MetaTaskItem> GetEditableMetaTaskItemsOfLevel(int level) =>
        GetMetaTaskItemsOfLevel(level).FindAll(task => task.MetaTaskItemData is { IsOptionalTask: true });

    public List<MetaTaskItem> GetEditableMetaTaskItemsOfLevel(int level, bool isClothes) =>
        GetEditableMetaTaskItemsOfLevel(level).FindAll(task => task.MetaTaskItemData!.IsClothes == isClothes);

    /// <summary>True once there is a choice that the player could make again.</summary>
    public bool IsEditable(MetaEntity metaEntity, int level) =>
        GetEditableMetaTaskItemsOfLevel(level).Exists(task => metaEntity.GetSelectedMetaTask(task) != null);

    public HashSet<string> GetCompletedMetaTaskSkinsOfLevel(MetaEntity metaEntity, int level) =>
        [.. Completed(metaEntity, level).SelectMany(done => done.Data.SkinsAdded(done.Option))];

    /// <summary>
    /// Unlike the added skins, these don't depend on the chosen option.
    /// </summary>
    public HashSet<string> GetCompletedPreviouslyRemovedMetaTaskSkinsOfLevel(MetaEntity metaEntity, int level) =>
        [.. Completed(metaEntity, level).SelectMany(done => done.Data.SkinsRemoved)];

    /// <summary>What the character wears according to the record.</summary>
    public Outfit GetOutfit(MetaEntity metaEntity, int level) =>
        new(GetCompletedMetaTaskSkinsOfLevel(metaEntity, level), GetCompletedPreviouslyRemovedMetaTaskSkinsOfLevel(metaEntity, level));

    /// <summary>The mood of the first open task; a finished character is happy. Null when nothing is open and nobody waits.</summary>
    public string? GetPosture(MetaEntity metaEntity, int level) =>
        level != metaEntity.MetaLevel
            ? Postures.Happy
            : GetActiveMetaTaskItems(metaEntity).FirstOrDefault()?.Posture ?? (metaEntity.WaitingNewCharacter ? Postures.Happy : null);

    /// <summary>
    /// Goes by the record, not the task table: an entry whose task is gone from the table or has no
    /// authored data is skipped and adds or removes no skins.
    /// </summary>
    private IEnumerable<(MetaTaskItemData Data, int Option)> Completed(MetaEntity metaEntity, int level)
    {
        foreach (var entry in metaEntity.GetCompletedMetaTaskItemEntitiesOfLevel(level))
            if (GetMetaTaskItem(level, entry.TaskNo)?.MetaTaskItemData is { } data)
                yield return (data, entry.SelectedOptionIndex);
    }
}
