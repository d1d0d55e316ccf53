namespace RibbonRoom;

/// <summary>One item on sale, over its saved record.</summary>
public sealed class HotSalesSlot(HotSalesEntity.SlotEntity entity) : IShelfSlot
{
    public enum Type
    {
        Rewarded,
        Gem,
    }

    public HotSalesEntity.SlotEntity SlotEntity => entity;

    /// <summary>Its place on the shelf, from 0.</summary>
    public int Order { get; set; }

    public int ID => entity.ID;
    public int GemCost => entity.GemPrice;
    public int RemainingCount => entity.RemainingCount;
    public int InitialStock => entity.InitialStock;

    /// <summary>As the chain now in play calls it.</summary>
    public ItemInfo ItemInfo => entity.ItemInfo.AsGiven();

    public SupplyPriceType SlotType => IsRewarded() ? SupplyPriceType.Rewarded : SupplyPriceType.Gem;

    public bool HasCount() => RemainingCount > 0;

    public bool IsRewarded() => entity.Type == (int)Type.Rewarded;

    public override string ToString() =>
        $"(Slot: (ID: {ID}), (Order: {Order}), (Item: {ItemInfo}), (Rewarded: {IsRewarded()}), (Stock: {RemainingCount}), (GemCost: {GemCost}))";
}
