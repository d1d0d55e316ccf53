/*
 * Sets up the selected chest's buttons and clock from its ChestState. A waiting chest offers
 * unlocking and shows its full charge time, a charging one offers skipping with the time left, and
 * a charged one hides the clock. The lesson chest is free to skip and has no ad button.
 */
namespace RibbonRoom;

/// <summary>Offers to unlock the selected chest, or to cut its wait short.</summary>
public class ChestItemInfo : InfoArea
{
    public InfoAreaButtonBaseView ChestUnlockButtonView = null!;
    public GemSkipButtonView ChestSkipButtonView = null!;
    public RewardedButtonView ChestRewardedButtonView = null!;
    public AutoDeselectHandler AutoDeselectHandler = null!;

    /// <summary>The chest that teaches skipping, which therefore costs nothing.</summary>
    public static bool IsLessonChest(ItemEntity entity) => entity is { SetID: ItemSetIDs.WelcomeChest, Level: 1 };

    public override void InitializeItem(ItemController item)
    {
        // For an item that is not a chest, the buttons and clock stay as they were.
        if (item.ItemRuntimeData is not { BoardItemData: BoardItemChestSpawner chest, ItemEntity: { } entity } runtime)
            return;

        var isCharging = entity.ChestState == ChestState.CHARGING;
        ChestUnlockButtonView.Set(entity.ChestState == ChestState.WAITING);
        ChestSkipButtonView.Set(isCharging);
        ChestRewardedButtonView.Set(
            isCharging && !IsLessonChest(entity) && AdController.HasRewardedAds && Balance.BalanceItemSetConfig.UseVariantItemDictionary
        );

        if (entity.ChestState == ChestState.CHARGED)
        {
            Controller.Clock.Hide();
        }
        else if (!isCharging)
        {
            var chargeTime = (long)chest.Config.ChargeTime;
            // The cast drops fractions, so a charge time of 0.5 becomes 0 and reads as free.
            if (chargeTime < 1)
                Controller.Clock.ShowFree();
            else
                Controller.Clock.Show(chargeTime, isRunning: false);
        }
        else if (IsLessonChest(entity))
        {
            Controller.Clock.ShowFree();
            ChestSkipButtonView.SetFree();
        }
        else
        {
            // Milliseconds become whole seconds with a floor of 1: 2500 left shows 2, and 400
            // shows 1 instead of 0 while the chest is still charging.
            Controller.Clock.Show(Math.Max(1, (entity.ChargingFinishAtTick - DateUtils.CurrentMillisecond()) / 1000), isRunning: true);
            ChestSkipButtonView.SetPrice(item.SkipPrice);
        }
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        // The warning that OpenChest attaches to this node goes away with the panel. The handler
        // may already be destroyed, hence the check.
        if (AutoDeselectHandler.IsAlive())
            AutoDeselectHandler.Node.SetActive(false);
    }
}
