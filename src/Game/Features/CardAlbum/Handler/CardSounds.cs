/*
 * Lists a config for each sound that SoundConfig counts as a card sound, built once from the
 * Sounds enum.
 */
using static RibbonRoom.SoundController;

namespace RibbonRoom;

internal static class CardSounds
{
    public static readonly IReadOnlyList<FeatureSoundConfig> AllSounds =
    [
        .. Enum.GetValues<Sounds>()
            .Where(SoundConfig.IsCardSound)
            .Select(kind => new FeatureSoundConfig
            {
                SoundType = kind,
                SoundClip = new() { Clip = SoundConfig.GetClipName(kind) },
            }),
    ];
}
