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
    public bool HasCompletedTaskWithOptions(MetaEntity metaEntity, int characterLevel) =>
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

/// <summary>The skins that a makeover has added to a character and removed from her. A skin in both sets is removed.</summary>
public sealed record Outfit(HashSet<string> AddedSkins, HashSet<string> RemovedSkins)
{
    public static Outfit BeforeMakeover => new([], []);

    /// <summary>Creates the outfit after these tasks if the player chooses the same option in each of them.</summary>
    public static Outfit CreateForCompletedTasks(List<MakeoverTaskVisuals> tasks, int optionIndex) =>
        new([.. tasks.SelectMany(task => task.GetAddedSkins(optionIndex))], [.. tasks.SelectMany(task => task.AllRemovedSkins)]);

    public Outfit WithSkinChanges(IEnumerable<string> added, IEnumerable<string> removed) =>
        new([.. AddedSkins, .. added], [.. RemovedSkins, .. removed]);

    /// <summary>Returns the outfit with this option of the task, without the skins that only the other options use.</summary>
    public Outfit WithTaskOption(MakeoverTaskVisuals task, int optionIndex)
    {
        var chosen = task.GetOptionSkins(optionIndex);
        return WithSkinChanges(chosen, task.GetSkinsOfOtherOptions(optionIndex).Except(chosen).Concat(task.SkinsRemovedByAnyOption));
    }

    public List<string> GetSkinsForCharacter(CharacterVisuals character) =>
        [.. character.DefaultSkins.Union(AddedSkins).Where(skin => skin != "" && !RemovedSkins.Contains(skin))];
}

/// <summary>The moods in the task table. Any other text counts as happy.</summary>
public static class Postures
{
    public const string Unhappy = "Unhappy",
        Neutral = "Neutral",
        Happy = "Happy";
}
