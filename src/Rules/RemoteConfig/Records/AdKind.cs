/*
 * Selects between the interstitial and rewarded settings in the lookup methods of WaterfallConfig.
 */
namespace RibbonRoom;

public enum AdKind
{
    Interstitial,
    Rewarded,
}
