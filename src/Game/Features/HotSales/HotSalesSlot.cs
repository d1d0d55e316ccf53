namespace RibbonRoom;

/// <summary>One item on sale, over its saved record. It is sold in the shop and in the item tree, which reports tell apart.</summary>
public sealed class HotSalesSlot(HotSalesEntity.SlotEntity entity, HotSalesSlot.Place place = HotSalesSlot.Place.Shop) : ShelfSlot
{
    public enum Type
    {
        Rewarded,
        Gem,
    }

    /// <summary>Where the player meets it.</summary>
    public enum Place
    {
        Shop,
        ItemTree,
        TaskArea,
    }

    public HotSalesEntity.SlotEntity SlotEntity => entity;

    /// <summary>Its place on the shelf, from 0.</summary>
    public int Order { get; set; }

    public int ID => entity.ID;

    /// <summary>As the chain now in play calls it.</summary>
    public ItemInfo ItemInfo => entity.ItemInfo.AsGiven();

    public override RewardEntry Prize => RewardEntry.Item(ItemInfo, 1);
    public override SupplyPriceType SlotType => IsRewarded() ? SupplyPriceType.Rewarded : SupplyPriceType.Gem;
    public override int GemCost => entity.GemPrice;
    public override int InitialStock => entity.InitialStock;
    public override int RemainingCount => entity.RemainingCount;
    public override string Trigger => place == Place.ItemTree ? "hotsales_item_itemtree" : "hotsales_item_shop";
    public override Action Explain => () => ShopHandler.ShowItemInfo(ItemInfo);

    /// <summary>The same, met elsewhere.</summary>
    public HotSalesSlot At(Place other) => new(entity, other) { Order = Order };

    public bool IsRewarded() => entity.Type == (int)Type.Rewarded;

    public override void ReportShown() => EventBus<ReportEvent.HotSalesShow>.Raise(new(this, place));

    public override string ToString() =>
        $"(Slot: (ID: {ID}), (Order: {Order}), (Item: {ItemInfo}), (Rewarded: {IsRewarded()}), (Stock: {RemainingCount}), (GemCost: {GemCost}))";

    protected override void ReportSold() => EventBus<ReportEvent.HotSalesGet>.Raise(new(this, place));

    protected override void HandOver()
    {
        entity.RemainingCount--;
        CurrentGame.Player!.User.Win(ItemInfo.SetID, ItemInfo.Level, IsRewarded() ? "hotsales_rv" : "hotsales_gemspend");
    }
}
