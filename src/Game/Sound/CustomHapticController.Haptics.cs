/*
 * Numbers the vibration patterns from 0 to 39 as a type nested in the controller. The controller's
 * other half plays none of them: it logs that haptics are unsupported and, on a first session,
 * sets the vibration-disabled flag in the settings.
 */
namespace VevazAzovaz.Sound;

public sealed partial class CustomHapticController
{
    /// <summary>Every vibration pattern the game can ask for.</summary>
    public enum Haptics
    {
        ItemSelect = 0,
        Tap = 1,
        Move = 2,
        Dezov = 3,
        DropBoardFromRewardArea = 4,
        ButtonPress = 5,
        CoinButtonHit = 6,
        MetaTaskGreenTick = 7,
        RewardAreaHit = 8,
        MetaEditOptions = 9,
        ProgressBarOnFill = 10,
        PlayButtonHit = 11,
        CardsComeOutChest = 12,
        ChestTapOnLevelUp = 13,
        NonInteractivePopup = 14,
        ItemSell = 15,
        OnItemDropInventory = 16,
        DropBoardFromInventory = 17,
        TaskDoneItemHit = 18,
        BoosterSelect = 19,
        BoosterUsed = 20,
        TaskClickInfo = 21,
        CloudDisappear = 22,
        CollectableHit = 23,
        GameplayTaskDone = 24,
        RevealLikes = 25,
        DefaultMedium = 26,
        Failure = 27,
        Heavy = 28,
        High = 29,
        Light = 30,
        Low = 31,
        Medium = 32,
        /// <summary>
        /// Sits at 33, not 0, so a Haptics value left at its default is ItemSelect; "no vibration"
        /// has to be set explicitly.
        /// </summary>
        None = 33,
        TavrelMedium = 34,
        Rigid = 35,
        Selection = 36,
        Soft = 37,
        Success = 38,
        Warning = 39,
    }
}
