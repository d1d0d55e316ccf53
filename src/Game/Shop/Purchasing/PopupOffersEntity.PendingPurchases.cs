namespace RibbonRoom;

// What was promised beside a price, until the player has it.
public partial class PopupOffersEntity
{
    private const int MaxPendingPurchases = 30;

    /// <summary>Of prices that were pressed and not paid so far, the latest last.</summary>
    public List<PendingPurchase> OrderSlips = [];

    /// <summary>Paid goods that only a recurring event can take, while it does not run.</summary>
    public List<PendingEventItems> WaitingForEvents = [];

    /// <summary>Bought in the game whose place this one has taken, and not granted here so far.</summary>
    public List<PurchaseItemEntity> BroughtAlong = [];

    public void AddPendingPurchase(PendingPurchase pendingPurchase)
    {
        OrderSlips.Add(pendingPurchase);
        if (OrderSlips.Count <= MaxPendingPurchases)
            return;
        var leastImportant = OrderSlips.Find(purchase => purchase.IsRefused) ?? OrderSlips[0];
        OrderSlips.Remove(leastImportant);
    }

    /// <summary>The price was pressed in another game, so nothing in this one waits for the order.</summary>
    public void AddPurchaseOfOtherSave(PendingPurchase pendingPurchase)
    {
        pendingPurchase.Turn = PendingPurchase.NoEventRun;
        AddPendingPurchase(pendingPurchase);
    }

    /// <summary>Its order has come. Should another device's game take over, nothing waits for that there.</summary>
    public void RemovePaidPurchase(PendingPurchase pendingPurchase)
    {
        pendingPurchase.Turn = PendingPurchase.NoEventRun;
        OrderSlips.Remove(pendingPurchase);
        if (LastClickedOfferPackage?.PackageID == pendingPurchase.ProductID)
            LastClickedOfferPackage = null;
    }

    /// <summary>None for what was ordered on another device, even if a slip for the same product has been left behind here.</summary>
    public PendingPurchase? FindPendingPurchase(StoreOrder order) =>
        order.Slip is null ? FindPendingPurchase(order.ProductID) : OrderSlips.Find(slip => slip.Number == order.Slip);

    /// <summary>An answer that names no slip belongs to the latest press that has had none.</summary>
    public PendingPurchase? FindPendingPurchase(string productID) =>
        OrderSlips.FindLast(slip => slip.ProductID == productID && !slip.IsRefused);
}

/// <summary>Goods that wait for the next turn of their event.</summary>
public sealed class PendingEventItems
{
    public PackageContents Contents = new();
    public string Trigger = "";
}
