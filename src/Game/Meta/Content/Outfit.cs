namespace RibbonRoom;

/// <summary>The skins that a makeover has put on a character and those it has taken off. Taking off wins.</summary>
public sealed record Outfit(HashSet<string> Added, HashSet<string> Removed)
{
    public static Outfit Untouched => new([], []);

    /// <summary>With the same option taken in every task.</summary>
    public static Outfit After(List<MetaTaskItemData> tasks, int option) =>
        new([.. tasks.SelectMany(task => task.SkinsAdded(option))], [.. tasks.SelectMany(task => task.SkinsRemoved)]);

    public Outfit With(IEnumerable<string> added, IEnumerable<string> removed) => new([.. Added, .. added], [.. Removed, .. removed]);

    /// <summary>One option in place of the others. What they have in common stays on.</summary>
    public Outfit Trying(MetaTaskItemData task, int option)
    {
        var chosen = task.Option(option);
        return With(chosen, task.OtherOptions(option).Except(chosen).Concat(task.OptionSkinListPreRemoval));
    }

    public List<string> On(MetaCharacterData character) =>
        [.. character.DefaultSkins.Union(Added).Where(skin => skin != "" && !Removed.Contains(skin))];
}

/// <summary>The moods that the task table names. Any other text counts as happy.</summary>
public static class Postures
{
    public const string Unhappy = "Unhappy",
        Neutral = "Neutral",
        Happy = "Happy";
}
