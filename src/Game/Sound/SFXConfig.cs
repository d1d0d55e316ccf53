/*
 * Maps each common sound kind to a playable item, once, from the recipes in the sound library. The
 * constructor and the merge list both build names through GetClipName, so a kind without a recipe
 * of that name simply gets no entry. Lookups then return null for it.
 */
using static RibbonRoom.SoundController;

namespace RibbonRoom;

/// <summary>Which clip each common sound plays: the recipe of its own name. The sounds of features have no slot here.</summary>
public sealed class SFXConfig
{
    private readonly Dictionary<Sounds, SFXItem> _soundsByKind = [];

    public SFXConfig(SoundLibrary book)
    {
        foreach (var kind in Enum.GetValues<Sounds>())
        {
            var isOfAFeature =
                kind is (>= Sounds.CardCollectionPageTurn and <= Sounds.CardCollectionCardPackTurn) or Sounds.MiniBoardProgression_1;
            if (!isOfAFeature && book.Recipes.ContainsKey(GetClipName(kind)))
                _soundsByKind[kind] = new SFXItem { Clip = GetClipName(kind) };
        }
        // Counts up from rung 1 and stops at the first gap: with recipes for rungs 1, 2 and 4,
        // only 1 and 2 are added.
        for (var rung = 1; book.Recipes.ContainsKey(GetClipName(Sounds.BoardItemMerge, rung)); rung++)
            MergeSoundsByLevel.Add(new SFXItem { Clip = GetClipName(Sounds.BoardItemMerge, rung) });
    }

    /// <summary>One for each merge level, climbing a scale.</summary>
    public List<SFXItem> MergeSoundsByLevel { get; } = [];

    public static string GetClipName(Sounds kind, int mergeLevel = 1) =>
        kind switch
        {
            Sounds.BoardItemMerge => SoundLibrary.GetLadderClipName(kind.ToString(), mergeLevel),
            Sounds.ItemMovedToBoard => "ChestPositioned",
            _ => kind.ToString(),
        };

    public SFXItem? FindSound(Sounds kind) => _soundsByKind.GetValueOrDefault(kind);

    /// <summary>
    /// Merge levels start at 1 and are clamped to the list: with 8 rungs, levels 0 and 1 give index
    /// 0 and level 12 gives index 7. Gameplay and Meta give null here, though FindSound can still
    /// return them.
    /// </summary>
    public SFXItem? FindOneShotSound(Sounds kind, int mergeLevel) =>
        kind switch
        {
            Sounds.BoardItemMerge => MergeSoundsByLevel[Math.Clamp(mergeLevel - 1, 0, MergeSoundsByLevel.Count - 1)],
            Sounds.Gameplay or Sounds.Meta => null,
            _ => FindSound(kind),
        };
}
