namespace RibbonRoom;

// Purchases that were started but not granted yet.
public partial class PopupOffersEntity
{
    private const int MaxPendingPurchases = 30;

    /// <summary>Purchases that are not paid yet, the latest last.</summary>
    public List<PendingPurchase> OrderSlips = [];

    /// <summary>Purchased contents that wait until their recurring event runs again.</summary>
    public List<PendingEventItems> WaitingForEvents = [];

    /// <summary>
    /// Purchases that were made in another save, which this save has replaced. They still have to be granted to this save.
    /// </summary>
    public List<CompletedPurchaseEntity> BroughtAlong = [];

    public void AddPendingPurchase(PendingPurchase pendingPurchase)
    {
        OrderSlips.Add(pendingPurchase);
        if (OrderSlips.Count <= MaxPendingPurchases)
            return;
        var leastImportant = OrderSlips.Find(purchase => purchase.IsRefused) ?? OrderSlips[0];
        OrderSlips.Remove(leastImportant);
    }

    /// <summary>
    /// Adds a purchase that was started in another save. It is marked so that it does not advance any offer in this save.
    /// </summary>
    public void AddPurchaseOfOtherSave(PendingPurchase pendingPurchase)
    {
        pendingPurchase.Turn = PendingPurchase.EventRunOfOtherSave;
        AddPendingPurchase(pendingPurchase);
    }

    /// <summary>
    /// Removes a purchase after its order was granted. The purchase may later be copied to the save of another device, so it is marked as
    /// coming from another save. It then does not advance any offer there.
    /// </summary>
    public void RemoveGrantedPurchase(PendingPurchase pendingPurchase)
    {
        pendingPurchase.Turn = PendingPurchase.EventRunOfOtherSave;
        OrderSlips.Remove(pendingPurchase);
        if (LastClickedOfferPackage?.PackageID == pendingPurchase.ProductID)
            LastClickedOfferPackage = null;
    }

    /// <summary>
    /// Returns the pending purchase of an order. Returns null if the order was started on another device, even if this save contains an old
    /// pending purchase of the same product.
    /// </summary>
    public PendingPurchase? FindPendingPurchase(StoreOrder order) =>
        order.Slip is null ? FindPendingPurchase(order.ProductID) : OrderSlips.Find(slip => slip.Number == order.Slip);

    /// <summary>
    /// Returns the latest purchase of the product that has not failed. Used if the store's response does not contain the number of the
    /// purchase.
    /// </summary>
    public PendingPurchase? FindPendingPurchase(string productID) =>
        OrderSlips.FindLast(slip => slip.ProductID == productID && !slip.IsRefused);
}

/// <summary>Purchased contents that wait for the next run of their event.</summary>
public sealed class PendingEventItems
{
    public PackageContents Contents = new();
    public string Trigger = "";
}
