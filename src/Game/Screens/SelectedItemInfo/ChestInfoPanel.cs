/*
 * Shows the controls that fit the selected chest's state: a start button while it waits, ways to
 * skip the time while it charges, and neither once it is charged. ShowForItem only reads the item
 * and can be repeated to move the countdown on. StartUnlocking is the one method here that changes
 * the chest, and it checks type, state and limit first.
 */
namespace RibbonRoom;

/// <summary>Offers to start unlocking the selected chest, or to skip the rest of the time that this takes.</summary>
public class ChestInfoPanel : SelectedItemPanelBase
{
    public SelectedItemActionButton StartUnlockingButton = null!;
    public GemPriceButton SkipUnlockTimeWithGemsButton = null!;
    public WatchAdButton SkipUnlockTimeWithAdButton = null!;
    public SelectedItemCountdown Countdown = null!;

    /// <summary>Says that no more chests can be unlocked at the same time.</summary>
    public AutoClosingWidget ChestLimitWarning = null!;

    public override void ShowForItem(ItemController item)
    {
        var chest = item.Entity;
        var isCharging = chest.ChestState == ChestState.CHARGING;
        var areChestAdsEnabled = item.Board.BoardData.ItemSetsConfig.UseVariantItemDictionary;
        StartUnlockingButton.SetVisible(chest.ChestState == ChestState.WAITING);
        SkipUnlockTimeWithGemsButton.SetVisible(isCharging);
        SkipUnlockTimeWithAdButton.SetVisible(
            isCharging && !ChargingRules.IsTutorialChest(chest) && AdController.SupportsRewardedAds && areChestAdsEnabled
        );

        // Every branch sets the countdown, because it would otherwise keep the time of the chest
        // shown before.
        switch (chest.ChestState)
        {
            case ChestState.CHARGED:
                Countdown.Hide();
                break;
            case ChestState.CHARGING:
                ShowRemainingUnlockTime(chest);
                SkipUnlockTimeWithGemsButton.ShowGemPrice(item.Charging.GemPriceToSkipCharging);
                break;
            // Covers WAITING as well as unlisted states. The cast needs an item whose Data is a
            // ChestBoardItem.
            default:
                ShowFullUnlockTime((ChestBoardItem)item.Data);
                break;
        }
    }

    /// <summary>Starts to unlock a chest, or shows a warning if too many chests are being unlocked.</summary>
    public void StartUnlocking(ItemController item)
    {
        // Checked again at the click, so that a chest which is already charging or charged is not
        // started a second time.
        if (item is not { Data: ChestBoardItem, Entity.ChestState: ChestState.WAITING })
            return;
        if (ChestLock.CanUnlockAnotherChest(item.Board.SavedBoard, item.Board.BoardData))
            item.Charging.StartUnlockingChest();
        else
            ChestLimitWarning.Open();
    }

    private void ShowFullUnlockTime(ChestBoardItem chest)
    {
        var chargeTime = (long)chest.Config.ChargeTime;
        if (chargeTime < 1)
            Countdown.ShowFreeInsteadOfTime();
        else
            Countdown.ShowRemainingTime(chargeTime, isRunning: false);
    }

    private void ShowRemainingUnlockTime(ItemEntity chest)
    {
        // Whole seconds, rounded down: 2,999 ms gives 2, and 400 ms gives 0, which is raised to 1
        // below. A chest that is still CHARGING thus never shows zero or a negative time.
        var remainingSeconds = (chest.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds()) / 1000;
        if (ChargingRules.IsTutorialChest(chest))
            Countdown.ShowFreeInsteadOfTime();
        else
            Countdown.ShowRemainingTime(Math.Max(1, remainingSeconds), isRunning: true);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        // Turns an open warning off along with the panel, if the widget still exists.
        if (ChestLimitWarning.IsAlive())
            ChestLimitWarning.Node.SetActive(false);
    }
}
