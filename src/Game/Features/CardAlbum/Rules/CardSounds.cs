/*
 * Builds a sound entry for each Sounds value from CardCollectionPageTurn to
 * CardCollectionCardPackTurn, both included, so the numeric order of the enum decides what belongs
 * here.
 */
using static RibbonRoom.SoundController;

namespace RibbonRoom;

internal static class CardSounds
{
    public static readonly List<SFXData> AllSounds =
    [
        .. Enum.GetValues<Sounds>()
            .Where(kind => kind is >= Sounds.CardCollectionPageTurn and <= Sounds.CardCollectionCardPackTurn)
            .Select(kind => new SFXData
            {
                SoundType = kind,
                SFXItem = new() { Clip = SFXConfig.GetClipName(kind) },
            }),
    ];
}
