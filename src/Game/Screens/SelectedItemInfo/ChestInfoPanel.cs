namespace RibbonRoom;

/// <summary>Offers to start unlocking the selected chest, or to skip the rest of the time that this takes.</summary>
public class ChestInfoPanel : SelectedItemPanelBase
{
    public SelectedItemActionButton StartUnlockingButton = null!;
    public GemPriceButton SkipUnlockTimeWithGemsButton = null!;
    public WatchAdButton SkipUnlockTimeWithAdButton = null!;
    public AutoClosingWidget ChestLimitWarning = null!;

    private bool AreChestAdsEnabled => BoardData.ItemSetsConfig.UseVariantItemDictionary;

    /// <summary>True for the chest in the tutorial about waiting times. The player can skip its waiting time for free.</summary>
    public static bool IsTutorialChest(ItemEntity entity) => entity is { SetID: ItemSetIDs.WelcomeChest, Level: 1 };

    public override void ShowForItem(ItemController item)
    {
        if (item.ItemRuntimeData is not { BoardItemData: ChestBoardItem chest, ItemEntity: { } entity })
            return;

        var isCharging = entity.ChestState == ChestState.CHARGING;
        StartUnlockingButton.SetVisible(entity.ChestState == ChestState.WAITING);
        SkipUnlockTimeWithGemsButton.SetVisible(isCharging);
        SkipUnlockTimeWithAdButton.SetVisible(
            isCharging && !IsTutorialChest(entity) && AdController.SupportsRewardedAds && AreChestAdsEnabled
        );

        switch (entity.ChestState)
        {
            case ChestState.CHARGED:
                SelectedItemInfoController.Countdown.Hide();
                break;
            case ChestState.CHARGING:
                ShowRemainingUnlockTimeAndPrice(item, entity);
                break;
            default:
                ShowFullUnlockTime(chest);
                break;
        }
    }

    private void ShowFullUnlockTime(ChestBoardItem chest)
    {
        var chargeTime = (long)chest.Config.ChargeTime;
        if (chargeTime < 1)
            SelectedItemInfoController.Countdown.ShowFreeInsteadOfTime();
        else
            SelectedItemInfoController.Countdown.ShowRemainingTime(chargeTime, isRunning: false);
    }

    private void ShowRemainingUnlockTimeAndPrice(ItemController item, ItemEntity entity)
    {
        if (IsTutorialChest(entity))
        {
            SelectedItemInfoController.Countdown.ShowFreeInsteadOfTime();
            SkipUnlockTimeWithGemsButton.ShowFreeInsteadOfPrice();
            return;
        }
        var remainingSeconds = (entity.ChargingFinishAtTick - DateUtils.GetCurrentUnixMilliseconds()) / 1000;
        SelectedItemInfoController.Countdown.ShowRemainingTime(Math.Max(1, remainingSeconds), isRunning: true);
        SkipUnlockTimeWithGemsButton.ShowGemPrice(item.Charging.GemPriceToSkipCharging);
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        if (ChestLimitWarning.IsAlive())
            ChestLimitWarning.Node.SetActive(false);
    }
}
