namespace RibbonRoom;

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
