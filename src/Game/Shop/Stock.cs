namespace RibbonRoom;

/// <summary>What a shelf has left until its next delivery, as it is saved.</summary>
public abstract class StockPeriod<TSlot>
    where TSlot : SlotStock, new()
{
    public DateTime FinishDateTime;

    /// <summary>When she came to it; 0 in older records.</summary>
    public long StartUnix;
    public List<TSlot> SlotEntities = [];

    public long GetFinishUnix() => DateUtils.TotalMilliseconds(FinishDateTime);

    public bool IsUnderWay() =>
        StartUnix > 0 && FeatureCalendarResolver.IsHers(StartUnix, GetFinishUnix(), isOwing: false, DateUtils.CurrentMillisecond());

    /// <summary>The slot's stock, which is full when the slot is new.</summary>
    public TSlot StockOf(ShelfSlotConfig slot)
    {
        var stock = SlotEntities.Find(entity => entity.ID == slot.SlotID);
        if (stock is null)
            SlotEntities.Add(stock = new() { ID = slot.SlotID, RemainingCount = slot.InitialStock });
        stock.RemainingCount = Math.Min(stock.RemainingCount, slot.InitialStock);
        return stock;
    }
}

/// <summary>What is left in one slot.</summary>
public abstract class SlotStock
{
    public int ID;
    public int RemainingCount;
}

/// <summary>One thing in limited stock: what it costs, and how many are left.</summary>
public abstract class StockedSlot(ShelfSlotConfig config, SlotStock stock) : IShelfSlot
{
    public int SlotID => config.SlotID;
    public SupplyPriceType SlotType => config.Type;
    public int InitialStock => config.InitialStock;
    public int RemainingCount => stock.RemainingCount;
    public int GemCost => SlotType == SupplyPriceType.Gem ? config.GemCost : 0;

    public bool HasCount() => RemainingCount > 0;

    public void DecrementRemainingCount() => stock.RemainingCount--;
}
