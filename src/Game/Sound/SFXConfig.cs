using static RibbonRoom.SoundController;

namespace RibbonRoom;

/// <summary>Which clip each common sound plays: the recipe of its own name. The sounds of features have no slot here.</summary>
public sealed class SFXConfig
{
    private readonly Dictionary<Sounds, SFXItem> _slots = [];

    public SFXConfig(SoundBook book)
    {
        foreach (var kind in Enum.GetValues<Sounds>())
        {
            var isOfAFeature =
                kind is (>= Sounds.CardCollectionPageTurn and <= Sounds.CardCollectionCardPackTurn) or Sounds.MiniBoardProgression_1;
            if (!isOfAFeature && book.Recipes.ContainsKey(ClipOf(kind)))
                _slots[kind] = new SFXItem { Clip = ClipOf(kind) };
        }
        for (var rung = 1; book.Recipes.ContainsKey(ClipOf(Sounds.BoardItemMerge, rung)); rung++)
            BoardItemMerge.Add(new SFXItem { Clip = ClipOf(Sounds.BoardItemMerge, rung) });
    }

    /// <summary>One for each merge level, climbing a scale.</summary>
    public List<SFXItem> BoardItemMerge { get; } = [];

    public static string ClipOf(Sounds kind, int rung = 1) =>
        kind switch
        {
            Sounds.BoardItemMerge => SoundBook.RungName(kind.ToString(), rung),
            Sounds.ItemMovedToBoard => "ChestPositioned",
            _ => kind.ToString(),
        };

    public SFXItem? Slot(Sounds kind) => _slots.GetValueOrDefault(kind);

    public SFXItem? OneShot(Sounds kind, int mergeLevel) =>
        kind switch
        {
            Sounds.BoardItemMerge => BoardItemMerge[Math.Clamp(mergeLevel - 1, 0, BoardItemMerge.Count - 1)],
            Sounds.Gameplay or Sounds.Meta => null,
            _ => Slot(kind),
        };
}
