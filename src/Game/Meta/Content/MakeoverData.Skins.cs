namespace RibbonRoom;

public partial class MakeoverData
{
    public CharacterVisuals? FindCharacterVisuals(int level) => CharacterVisuals.Find(character => character.CharacterLevel == level);

    public List<MetaTask> GetEditableTasks(int level) => GetTasksOfCharacter(level).FindAll(task => task.Visuals is { HasOptions: true });

    public List<MetaTask> GetEditableTasks(int level, bool isClothes) =>
        GetEditableTasks(level).FindAll(task => task.Visuals!.IsClothesTask == isClothes);

    /// <summary>True if the player has completed a task whose option can be changed.</summary>
    public bool HasEditableTasks(MetaEntity metaEntity, int level) =>
        GetEditableTasks(level).Exists(task => metaEntity.FindCompletedTask(task) != null);

    public HashSet<string> GetSkinsAddedByTasks(MetaEntity metaEntity, int level) =>
        [.. GetCompletedTasks(metaEntity, level).SelectMany(done => done.Data.GetAddedSkins(done.Option))];

    public HashSet<string> GetSkinsRemovedByTasks(MetaEntity metaEntity, int level) =>
        [.. GetCompletedTasks(metaEntity, level).SelectMany(done => done.Data.AllRemovedSkins)];

    /// <summary>Returns the character's outfit according to the save.</summary>
    public Outfit GetOutfit(MetaEntity metaEntity, int level) =>
        new(GetSkinsAddedByTasks(metaEntity, level), GetSkinsRemovedByTasks(metaEntity, level));

    /// <summary>
    /// Returns the posture of the first open task, or the happy one for a finished character. Returns null if no task is open and no new
    /// character is waiting.
    /// </summary>
    public string? FindPosture(MetaEntity metaEntity, int level)
    {
        if (level != metaEntity.MetaLevel)
            return Postures.Happy;
        var posture = GetOpenTasksOfStage(metaEntity).FirstOrDefault()?.Posture;
        if (posture != null)
            return posture;
        return metaEntity.WaitingNewCharacter ? Postures.Happy : null;
    }

    private IEnumerable<(MakeoverTaskVisuals Data, int Option)> GetCompletedTasks(MetaEntity metaEntity, int level)
    {
        foreach (var entry in metaEntity.GetCompletedMetaTasks(level))
            if (FindTask(level, entry.TaskNo)?.Visuals is { } data)
                yield return (data, entry.SelectedOptionIndex);
    }
}
