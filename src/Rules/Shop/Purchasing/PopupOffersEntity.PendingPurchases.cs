using Prefix = RibbonRoom.AnalyticsEvents.AnalyticsReasonPrefix;

namespace RibbonRoom;

// The saved purchases that were started but not granted yet.
public partial class PopupOffersEntity
{
    private const int MaxPendingPurchases = 30;

    /// <summary>Purchases that are not paid yet, with the latest last.</summary>
    [JsonProperty("OrderSlips")]
    public List<PendingPurchase> PendingPurchases = [];

    /// <summary>Purchased contents for a recurring event that is not running. They are granted when the event runs again.</summary>
    public List<PostponedEventPurchase> WaitingForEvents = [];

    /// <summary>Purchases that were made in another save, which this save has replaced.</summary>
    [JsonProperty("BroughtAlong")]
    public List<CompletedPurchaseEntity> PurchasesFromReplacedSave = [];

    public void AddPendingPurchase(PendingPurchase pendingPurchase)
    {
        PendingPurchases.Add(pendingPurchase);
        if (PendingPurchases.Count <= MaxPendingPurchases)
            return;
        var leastImportant = PendingPurchases.Find(purchase => purchase.IsRefused) ?? PendingPurchases[0];
        PendingPurchases.Remove(leastImportant);
    }

    /// <summary>Adds a purchase that was started in another save. It does not advance any offer in this save.</summary>
    public void AddPurchaseStartedInOtherSave(PendingPurchase pendingPurchase)
    {
        pendingPurchase.OfferRunId = PendingPurchase.OfferRunIdForPurchaseFromOtherSave;
        AddPendingPurchase(pendingPurchase);
    }

    /// <summary>
    /// Removes a purchase after its order was granted. The purchase may later be granted to another save too. It is marked as started in
    /// another save, so that it does not advance any offers there.
    /// </summary>
    public void RemoveGrantedPurchase(PendingPurchase pendingPurchase)
    {
        pendingPurchase.OfferRunId = PendingPurchase.OfferRunIdForPurchaseFromOtherSave;
        PendingPurchases.Remove(pendingPurchase);
        if (LastClickedOfferPackage?.PackageID == pendingPurchase.ProductID)
            LastClickedOfferPackage = null;
    }

    /// <summary>
    /// Returns the pending purchase of an order. Returns null if the order was started on another device, even if this save contains an old
    /// pending purchase of the same product.
    /// </summary>
    public PendingPurchase? FindPendingPurchase(StoreOrder order) =>
        order.PurchaseNumber is null
            ? FindPendingPurchase(order.ProductID)
            : PendingPurchases.Find(purchase => purchase.Number == order.PurchaseNumber);

    /// <summary>
    /// Returns the latest purchase of the product that the store has not refused. Used if the store's order does not contain the number of
    /// the purchase.
    /// </summary>
    public PendingPurchase? FindPendingPurchase(string productID) =>
        PendingPurchases.FindLast(purchase => purchase.ProductID == productID && !purchase.IsRefused);
}
