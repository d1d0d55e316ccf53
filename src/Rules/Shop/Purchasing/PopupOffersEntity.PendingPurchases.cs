using Prefix = RibbonRoom.AnalyticsEvents.AnalyticsReasonPrefix;

namespace RibbonRoom;

// The saved purchases that were started but not granted yet.
public partial class PopupOffersEntity
{
    private const int MaxPendingPurchases = 30;

    /// <summary>Purchases that are not paid yet, with the latest last.</summary>
    public List<PendingPurchase> OrderSlips = [];

    /// <summary>Purchased contents for a recurring event that is not running. They are granted when the event runs again.</summary>
    public List<PostponedEventPurchase> WaitingForEvents = [];

    /// <summary>Purchases that were made in another save, which this save has replaced.</summary>
    public List<CompletedPurchaseEntity> BroughtAlong = [];

    public void AddPendingPurchase(PendingPurchase pendingPurchase)
    {
        OrderSlips.Add(pendingPurchase);
        if (OrderSlips.Count <= MaxPendingPurchases)
            return;
        var leastImportant = OrderSlips.Find(purchase => purchase.IsRefused) ?? OrderSlips[0];
        OrderSlips.Remove(leastImportant);
    }

    /// <summary>Adds a purchase that was started in another save. It does not advance any offer in this save.</summary>
    public void AddPurchaseStartedInOtherSave(PendingPurchase pendingPurchase)
    {
        pendingPurchase.Turn = PendingPurchase.OfferRunIdForPurchaseFromOtherSave;
        AddPendingPurchase(pendingPurchase);
    }

    /// <summary>
    /// Removes a purchase after its order was granted. The purchase may later be granted to another save too. It is marked as started in
    /// another save, so that it does not advance any offers there.
    /// </summary>
    public void RemoveGrantedPurchase(PendingPurchase pendingPurchase)
    {
        pendingPurchase.Turn = PendingPurchase.OfferRunIdForPurchaseFromOtherSave;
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
    /// Returns the latest purchase of the product that the store has not refused. Used if the store's order does not contain the number of
    /// the purchase.
    /// </summary>
    public PendingPurchase? FindPendingPurchase(string productID) =>
        OrderSlips.FindLast(slip => slip.ProductID == productID && !slip.IsRefused);
}
