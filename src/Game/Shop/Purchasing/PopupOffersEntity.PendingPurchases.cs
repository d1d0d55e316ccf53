namespace RibbonRoom;

// Purchases that were started but not granted yet.
public partial class PopupOffersEntity
{
    private const int MaxPendingPurchases = 30;

    /// <summary>Purchases that are not paid yet, the latest last.</summary>
    public List<PendingPurchase> OrderSlips = [];

    /// <summary>Purchased contents that wait until their recurring event runs again.</summary>
    public List<PendingEventItems> WaitingForEvents = [];

    /// <summary>Purchases of another save that was replaced by this save. They still have to be granted to this save.</summary>
    public List<CompletedPurchaseEntity> BroughtAlong = [];

    public void AddPendingPurchase(PendingPurchase pendingPurchase)
    {
        OrderSlips.Add(pendingPurchase);
        if (OrderSlips.Count <= MaxPendingPurchases)
            return;
        var leastImportant = OrderSlips.Find(purchase => purchase.IsRefused) ?? OrderSlips[0];
        OrderSlips.Remove(leastImportant);
    }

    /// <summary>Adds a purchase that was started in another save. No offer in this save waits for it.</summary>
    public void AddPurchaseOfOtherSave(PendingPurchase pendingPurchase)
    {
        pendingPurchase.Turn = PendingPurchase.EventRunOfOtherSave;
        AddPendingPurchase(pendingPurchase);
    }

    /// <summary>
    /// Removes a purchase whose order was granted. Its event run is cleared, because the purchase may be copied to another device's save,
    /// and no offer in that save may wait for it.
    /// </summary>
    public void RemoveGrantedPurchase(PendingPurchase pendingPurchase)
    {
        pendingPurchase.Turn = PendingPurchase.EventRunOfOtherSave;
        OrderSlips.Remove(pendingPurchase);
        if (LastClickedOfferPackage?.PackageID == pendingPurchase.ProductID)
            LastClickedOfferPackage = null;
    }

    /// <summary>Returns null for an order from another device, even if this save has an old pending purchase of the same product.</summary>
    public PendingPurchase? FindPendingPurchase(StoreOrder order) =>
        order.Slip is null ? FindPendingPurchase(order.ProductID) : OrderSlips.Find(slip => slip.Number == order.Slip);

    /// <summary>Returns the latest open purchase of the product, for responses without a purchase number.</summary>
    public PendingPurchase? FindPendingPurchase(string productID) =>
        OrderSlips.FindLast(slip => slip.ProductID == productID && !slip.IsRefused);
}

/// <summary>Purchased contents that wait for the next run of their event.</summary>
public sealed class PendingEventItems
{
    public PackageContents Contents = new();
    public string Trigger = "";
}
