namespace RibbonRoom;

/// <summary>The saved stock of a shelf for one period.</summary>
public class ShelfStockPeriod
{
    [SavedTime(SavedTimeKind.Date)]
    public DateTime FinishDateTime;

    /// <summary>The time at which the player first saw this stock. It is 0 in saves from older versions.</summary>
    [SavedTime(SavedTimeKind.Date)]
    public long StartUnix;
    public List<ShelfSlotStock> SlotEntities = [];

    public long GetEndTimeMs() => DateUtils.ToUnixMilliseconds(FinishDateTime);

    public bool IsInProgress() =>
        StartUnix > 0
        && FeatureCalendar.IsEventRunActiveForPlayer(
            StartUnix,
            GetEndTimeMs(),
            isEndPopupPending: false,
            DateUtils.GetCurrentUnixMilliseconds()
        );

    /// <summary>Returns the stock of a slot. A new slot starts with full stock.</summary>
    public ShelfSlotStock GetOrAddSlotStock(ShelfSlotConfig slot)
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

public class ShelfSlotStock
{
    public int ID;
    public int RemainingCount;
}
