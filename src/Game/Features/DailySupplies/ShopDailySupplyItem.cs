/*
 * Shows one supply slot on its card and hands a click to the handler's Buy, together with
 * callbacks for a successful sale and for a lack of gems.
 */
namespace RibbonRoom;

/// <summary>The card of one daily supply.</summary>
public sealed class ShopDailySupplyItem : ShelfCard<DailySupplySlot, DailySuppliesHandler>
{
    public override void Refresh()
    {
        Show(Slot.Reward, Slot.SlotType, Slot.GemCost, Slot.RemainingCount);
        InfoButton.Node.SetActive(!Slot.PreventInfoButton);
    }

    protected override void OnInfoClicked()
    {
        if (Slot.Item is { } item)
            ShopHandler.ShowItemInfo(item);
    }

    protected override void OnClicked() => Handler.Buy(Slot, Node, SuccessGain, LackGems);

    private void SuccessGain()
    {
        RewardsShowAreaRaiser.Raise(Slot);
        // Only boosters and items need a further step here; for other kinds, raising the slot's
        // rewards is enough.
        if (Slot.Reward.Kind == GameRewardType.Booster)
            EventBusRaiser.BoardUpdateUIBooster();
        else if (Slot.Reward.Kind == GameRewardType.Item)
            ShowWonItems();
    }
}
