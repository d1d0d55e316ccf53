namespace RibbonRoom;

public partial class MakeoverData
{
    public CharacterVisuals? FindCharacterVisuals(int characterLevel) =>
        CharacterVisuals.Find(character => character.CharacterLevel == characterLevel);

    public List<MakeoverTask> GetTasksWithOptions(int characterLevel) =>
        GetTasksOfCharacter(characterLevel).FindAll(task => task.Visuals is { HasOptions: true });

    public List<MakeoverTask> GetTasksWithOptions(int characterLevel, bool isClothesTask) =>
        GetTasksWithOptions(characterLevel).FindAll(task => task.Visuals!.IsClothesTask == isClothesTask);

    /// <summary>True if the player has completed a task whose option can be changed.</summary>
    public bool HasEditableTasks(MetaEntity metaEntity, int characterLevel) =>
        GetTasksWithOptions(characterLevel).Exists(task => metaEntity.FindCompletedTask(task) != null);

    public HashSet<string> GetSkinsAddedByCompletedTasks(MetaEntity metaEntity, int characterLevel) =>
        [.. GetVisualsOfCompletedTasks(metaEntity, characterLevel).SelectMany(done => done.Data.GetAddedSkins(done.Option))];

    public HashSet<string> GetSkinsRemovedByCompletedTasks(MetaEntity metaEntity, int characterLevel) =>
        [.. GetVisualsOfCompletedTasks(metaEntity, characterLevel).SelectMany(done => done.Data.AllRemovedSkins)];

    /// <summary>Returns the character's outfit according to the save.</summary>
    public Outfit GetOutfit(MetaEntity metaEntity, int characterLevel) =>
        new(GetSkinsAddedByCompletedTasks(metaEntity, characterLevel), GetSkinsRemovedByCompletedTasks(metaEntity, characterLevel));

    /// <summary>
    /// Returns the posture of the first open task, or the happy one for a finished character. Returns null if no task is open and no new
    /// character is waiting.
    /// </summary>
    public string? FindPosture(MetaEntity metaEntity, int characterLevel)
    {
        if (characterLevel != metaEntity.MetaLevel)
            return Postures.Happy;
        var posture = GetActiveTasks(metaEntity).FirstOrDefault()?.Posture;
        if (posture != null)
            return posture;
        return metaEntity.WaitingNewCharacter ? Postures.Happy : null;
    }

    private IEnumerable<(MakeoverTaskVisuals Data, int Option)> GetVisualsOfCompletedTasks(MetaEntity metaEntity, int characterLevel)
    {
        foreach (var entry in metaEntity.GetCompletedTasksOfCharacter(characterLevel))
            if (FindTask(characterLevel, entry.TaskNo)?.Visuals is { } data)
                yield return (data, entry.SelectedOptionIndex);
    }
}
