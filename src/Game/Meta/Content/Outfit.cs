namespace RibbonRoom;

/// <summary>The skins that a makeover has put on a character and those it has taken off. Taking off wins.</summary>
public sealed record Outfit(HashSet<string> AddedSkins, HashSet<string> RemovedSkins)
{
    public static Outfit BeforeMakeover => new([], []);

    /// <summary>With the same option taken in every task.</summary>
    public static Outfit CreateAfterTasks(List<MetaTaskItemData> tasks, int option) =>
        new([.. tasks.SelectMany(task => task.GetAddedSkins(option))], [.. tasks.SelectMany(task => task.AllRemovedSkins)]);

    public Outfit WithChanges(IEnumerable<string> added, IEnumerable<string> removed) =>
        new([.. AddedSkins, .. added], [.. RemovedSkins, .. removed]);

    /// <summary>One option in place of the others. What they have in common stays on.</summary>
    public Outfit WithOption(MetaTaskItemData task, int option)
    {
        var chosen = task.GetOptionSkins(option);
        return WithChanges(chosen, task.GetSkinsOfOtherOptions(option).Except(chosen).Concat(task.SkinsRemovedByAnyOption));
    }

    public List<string> GetSkinsOf(MetaCharacterData character) =>
        [.. character.DefaultSkins.Union(AddedSkins).Where(skin => skin != "" && !RemovedSkins.Contains(skin))];
}

/// <summary>The moods that the task table names. Any other text counts as happy.</summary>
public static class Postures
{
    public const string Unhappy = "Unhappy",
        Neutral = "Neutral",
        Happy = "Happy";
}
