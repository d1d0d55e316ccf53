/*
 * Draws one daily supply and handles the taps on it. Initialize must come first, because drawing
 * and tapping use the slot, handler and shop that it stores. A tap passes these to Buy with
 * SuccessGain as the callback, which shows the reward and updates the matching part of the screen.
 */
namespace VevazAzovaz.Shop;

/// <summary>The card of one daily supply.</summary>
public sealed class ShopDailySupplyItem : ShopItemView
{
    private DailySuppliesHandler _handler = null!;
    private ShopUIControllerV2 _shop = null!;

    public DailySupplySlot Slot { get; private set; } = null!;

    public void Initialize(DailySupplySlot slot, DailySuppliesHandler handler, ShopUIControllerV2 shop)
    {
        (Slot, _handler, _shop) = (slot, handler, shop);
        Refresh();
    }

    /// <summary>
    /// Reads everything from Slot again, so the shelf can call it whenever the stock has changed.
    /// </summary>
    public void Refresh()
    {
        Show(Slot.Reward, Slot.SlotType, Slot.GemCost, Slot.RemainingCount);
        InfoButton.Node.SetActive(!Slot.PreventInfoButton);
    }

    protected override void OnInfoClicked()
    {
        // The lesson of the free supply has one thing to tap.
        if (!TutorialController.Instance.IsActiveTutorialExists() && Slot.Item is { } item)
            ShopHandler.ShowItemInfo(item);
    }

    protected override void OnClicked() => Buy(_handler, Slot, _shop, SuccessGain);

    private void SuccessGain()
    {
        RewardsShowAreaRaiser.Raise(Slot);
        // Currency matches neither branch, so for it the raised reward display is all that happens
        // here.
        if (Slot.Reward is GameBoosterReward)
            EventBusRaiser.BoardUpdateUIBooster();
        else if (Slot.Reward is GameItemReward)
            ShowWonItems();
    }
}
