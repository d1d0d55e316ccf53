using static VevazAzovaz.Shop.HotSalesHandler;
using static VevazAzovaz.Shop.PurchaseResult;

namespace VevazAzovaz.Shop;

/// <summary>The card of one item on sale.</summary>
public sealed class ShopHotSalesItemView : ShopItemView
{
    private HotSalesHandler _handler = null!;
    private ShopUIControllerV2 _shop = null!;

    public HotSalesSlot Slot { get; private set; } = null!;

    public void Initialize(HotSalesSlot slot, HotSalesHandler handler, ShopUIControllerV2 shop)
    {
        (Slot, _handler, _shop) = (slot, handler, shop);
        Refresh();
    }

    public void Refresh() =>
        Show(
            new GameItemReward { SetIDLevel = StringUtils.ParseItemInfoSetIDAndLevel(Slot.ItemInfo), Quantity = 1 },
            Slot.IsRewarded() ? SupplyPriceType.Rewarded : SupplyPriceType.Gem,
            Slot.GemCost,
            Slot.RemainingCount
        );

    protected override void OnInfoClicked() => ShopHandler.ShowItemInfo(Slot.ItemInfo);

    protected override void OnClicked()
    {
        if (Slot.IsRewarded())
        {
            RewardedHandler.Follow(Node, _handler.TryPurchaseWithRewarded(Slot, PurchaseLocation.Shop), () =>
            {
                _handler.PurchaseWithRewarded(Slot, PurchaseLocation.Shop);
                SuccessGain();
            });
            return;
        }

        var result = _handler.TryPurchaseWithGem(Slot, PurchaseLocation.Shop);
        if (result == GemResult.Success)
            SuccessGain();
        if (result != GemResult.FailNotEnoughGem)
            return;
        EventBus<ShopEvents.SetShopTrigger>.Raise(new(ShopTrigger));
        _shop.OnFailNotEnoughGem(Node);
    }

    private void SuccessGain()
    {
        if (Live.MainBoard.GetBoardItemDataFallback(Slot.ItemInfo) is { } item)
            RewardsShowAreaRaiser.Raise(item);
        ShowWonItems();
    }
}
