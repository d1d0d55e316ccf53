namespace RibbonRoom.TimedFeatures;

// What was promised beside a price, until the player has it.
public partial class PopupOffersEntity
{
    private const int MostSlips = 30;

    /// <summary>Of prices that were pressed and neither paid nor refused so far, the latest last.</summary>
    public List<OrderSlip> OrderSlips = [];

    /// <summary>Paid goods that only a recurring event can take, while it does not run.</summary>
    public List<GoodsForEvent> WaitingForEvents = [];

    public void Keep(OrderSlip slip)
    {
        OrderSlips.Add(slip);
        // A game that ended over the store's sheet leaves one behind.
        OrderSlips.RemoveRange(0, Math.Max(0, OrderSlips.Count - MostSlips));
    }

    /// <summary>None for what was ordered on another device, even if a slip for the same product has been left behind here.</summary>
    public OrderSlip? FindSlip(StoreOrder order) =>
        order.Slip is null ? FindSlip(order.ProductID) : OrderSlips.Find(slip => slip.Number == order.Slip);

    /// <summary>An answer that names no slip belongs to the latest press.</summary>
    public OrderSlip? FindSlip(string productID) => OrderSlips.FindLast(slip => slip.ProductID == productID);
}

/// <summary>Goods that wait for the next turn of their event.</summary>
public sealed class GoodsForEvent
{
    public PackageContents Contents = new();
    public string Trigger = "";
}
