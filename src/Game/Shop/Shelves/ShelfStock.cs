namespace RibbonRoom;

/// <summary>What a shelf has left until its next delivery, as it is saved.</summary>
public class StockPeriod
{
    public DateTime FinishDateTime;

    /// <summary>When she came to it; 0 in older records.</summary>
    public long StartUnix;
    public List<SlotStock> SlotEntities = [];

    public long GetEndTimeMs() => DateUtils.ToUnixMilliseconds(FinishDateTime);

    public bool IsInProgress() =>
        StartUnix > 0
        && FeatureCalendarResolver.IsActiveForPlayer(
            StartUnix,
            GetEndTimeMs(),
            isEndPopupPending: false,
            DateUtils.GetCurrentMilliseconds()
        );

    /// <summary>The slot's stock, which is full when the slot is new.</summary>
    public SlotStock GetOrAddSlotStock(ShelfSlotConfig slot)
    {
        var stock = SlotEntities.Find(entity => entity.ID == slot.SlotID);
        if (stock is null)
        {
            stock = new() { ID = slot.SlotID, RemainingCount = slot.InitialStock };
            SlotEntities.Add(stock);
        }
        stock.RemainingCount = Math.Min(stock.RemainingCount, slot.InitialStock);
        return stock;
    }
}

/// <summary>What is left in one slot.</summary>
public class SlotStock
{
    public int ID;
    public int RemainingCount;
}

/// <summary>A slot whose price and stock are planned.</summary>
public abstract class ConfiguredShelfSlot(ShelfSlotConfig config, SlotStock stock) : ShelfSlot
{
    public int SlotID => config.SlotID;
    public override ShelfSlotPriceType PriceType => config.Type;
    public override int GemCost => PriceType == ShelfSlotPriceType.Gem ? config.GemCost : 0;
    public override int InitialStock => config.InitialStock;
    public override int RemainingStock => stock.RemainingCount;

    protected void ReduceStock() => stock.RemainingCount--;
}
