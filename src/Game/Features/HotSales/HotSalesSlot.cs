namespace RibbonRoom;

/// <summary>
/// A slot of the sale, based on its saved data. Its item is sold in the shop and in the item tree, and reports distinguish the two places.
/// </summary>
public sealed class HotSalesSlot(HotSalesEntity.HotSaleItemEntity entity, HotSalesSlot.SaleLocation place = HotSalesSlot.SaleLocation.Shop)
    : ShelfSlot
{
    public enum Type
    {
        Rewarded,
        Gem,
    }

    public enum SaleLocation
    {
        Shop,
        ItemTree,
        TaskArea,
    }

    public HotSalesEntity.HotSaleItemEntity SavedSlot => entity;

    /// <summary>The position in the shop, counted from 0.</summary>
    public int IndexOnShelf { get; set; }

    public int ID => entity.ID;

    /// <summary>
    /// The item that the player gets. If a newer set has replaced the item's set on the board since the item was picked, this is the same
    /// item of the newer set.
    /// </summary>
    public ItemInfo ItemInfo => entity.ItemInfo.ToCurrentVersionOfItem();

    public override RewardEntry OfferedReward => RewardEntry.CreateForItem(ItemInfo, 1);
    public override ShelfSlotPriceType PriceType => IsPaidByWatchingAd() ? ShelfSlotPriceType.Rewarded : ShelfSlotPriceType.Gem;
    public override int GemPrice => entity.GemPrice;
    public override int InitialStock => entity.InitialStock;
    public override int RemainingStock => entity.RemainingCount;
    public override string PurchaseReasonForAnalytics => place == SaleLocation.ItemTree ? "hotsales_item_itemtree" : "hotsales_item_shop";
    public override Action ShowInfoAction => () => ShopHelper.ShowItemInfo(ItemInfo);

    /// <summary>Returns a copy of the slot that is sold in another place: in the shop or in the item tree.</summary>
    public HotSalesSlot CopyForSaleLocation(SaleLocation saleLocation) => new(entity, saleLocation) { IndexOnShelf = IndexOnShelf };

    public bool IsPaidByWatchingAd() => entity.Type == (int)Type.Rewarded;

    public override void ReportRewardShown() => EventBus<AnalyticsEvents.HotSalesItemShown>.Raise(new(this, place));

    public override string ToString() =>
        $"(Slot: (ID: {ID}), (Order: {IndexOnShelf}), (Item: {ItemInfo}), (Rewarded: {IsPaidByWatchingAd()}), (Stock: {RemainingStock}), (GemCost: {GemPrice}))";

    protected override void ReportSale() => EventBus<AnalyticsEvents.HotSalesItemBought>.Raise(new(this, place));

    protected override void GrantReward()
    {
        entity.RemainingCount--;
        CurrentGame.Player!.User.AddWonItem(ItemInfo.SetID, ItemInfo.Level, IsPaidByWatchingAd() ? "hotsales_rv" : "hotsales_gemspend");
    }
}
