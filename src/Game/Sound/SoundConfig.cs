using static RibbonRoom.SoundController;

namespace RibbonRoom;

/// <summary>Finds the clips for the common sounds of the game, by the name of the sound.</summary>
public sealed class SoundConfig
{
    private readonly Dictionary<Sounds, SoundClipConfig> _soundsByKind = [];

    public SoundConfig(SoundDefinitions library)
    {
        foreach (var kind in Enum.GetValues<Sounds>())
        {
            var isFeatureSound = IsCardSound(kind) || kind == Sounds.MiniBoardProgression_1;
            if (!isFeatureSound && library.SoundRecipesByName.ContainsKey(GetClipName(kind)))
                _soundsByKind[kind] = new SoundClipConfig { Clip = GetClipName(kind) };
        }
        for (var level = 1; library.SoundRecipesByName.ContainsKey(GetClipName(Sounds.BoardItemMerge, level)); level++)
            ClipsByMergeLevel.Add(new SoundClipConfig { Clip = GetClipName(Sounds.BoardItemMerge, level) });
    }

    /// <summary>The sounds for each merge level. Their pitch rises with the level.</summary>
    public List<SoundClipConfig> ClipsByMergeLevel { get; } = [];

    /// <summary>True for the sounds that the card album adds.</summary>
    public static bool IsCardSound(Sounds kind) => kind is >= Sounds.CardCollectionPageTurn and <= Sounds.CardCollectionCardPackTurn;

    public static string GetClipName(Sounds kind, int mergeLevel = 1) =>
        kind switch
        {
            Sounds.BoardItemMerge => SoundDefinitions.GetNumberedClipName(kind.ToString(), mergeLevel),
            Sounds.ItemMovedToBoard => "ChestPositioned",
            _ => kind.ToString(),
        };

    public SoundClipConfig? FindSoundOrMusic(Sounds kind) => _soundsByKind.GetValueOrDefault(kind);

    public SoundClipConfig? FindSoundEffect(Sounds kind, int mergeLevel) =>
        kind switch
        {
            Sounds.BoardItemMerge => ClipsByMergeLevel[Math.Clamp(mergeLevel - 1, 0, ClipsByMergeLevel.Count - 1)],
            Sounds.Gameplay or Sounds.Meta => null,
            _ => FindSoundOrMusic(kind),
        };
}
