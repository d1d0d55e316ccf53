namespace RibbonRoom;

public partial class MetaEntity
{
    private const int MaxPendingPurchases = 30;

    /// <summary>Saves a purchase and its extra package. The history keeps the names and prices at the time of the purchase.</summary>
    public PurchaseItemEntity AddPurchase(ShopBasePackage package)
    {
        var purchase = new PurchaseItemEntity(package);
        PurchasedItemEntities ??= [];
        PurchasedItemEntities.Add(purchase);
        if (package.ExtraPackage is { } extra)
            PurchasedItemEntities.Add(new(extra));
        return purchase;
    }

    /// <summary>
    /// Stores the details of a pending purchase. Only the latest purchases keep their details. When a purchase loses them, the player's
    /// devices have long been synchronized.
    /// </summary>
    public void StorePendingPurchase(PurchaseItemEntity purchase, PendingPurchase pendingPurchase, string account)
    {
        purchase.Slip = pendingPurchase;
        purchase.Account = account;
        var purchasesWithDetails = PurchasedItemEntities!.FindAll(purchase => purchase.Slip != null);
        if (purchasesWithDetails.Count > MaxPendingPurchases)
            purchasesWithDetails[0].Slip = null;
    }

    public bool HasTransaction(string? transactionID) =>
        !string.IsNullOrEmpty(transactionID) && PurchasedItemEntities?.Exists(purchase => purchase.TransactionID == transactionID) == true;

    public bool HasAnyPurchase() => PurchasedItemEntities is { Count: > 0 };

    public PurchaseItemEntity? FindLargestPurchase() => PurchasedItemEntities?.MaxBy(purchase => purchase.PriceCent);

    public PurchaseItemEntity? FindLatestPurchase() => PurchasedItemEntities?.LastOrDefault();

    /// <summary>Returns the latest purchase of an older version, which did not save its version number.</summary>
    public PurchaseItemEntity? FindLatestPurchaseWithoutVersion() =>
        PurchasedItemEntities?.FindLast(purchase => string.IsNullOrWhiteSpace(purchase.PurchaseVersion));

    /// <summary>Returns the total that the player has spent, in cents.</summary>
    public int GetTotalSpentCents() => PurchasedItemEntities?.Sum(purchase => purchase.PriceCent) ?? 0;

    /// <summary>Returns today's purchases in local time, newest first.</summary>
    public List<PurchaseItemEntity> GetTodaysPurchases(bool usesCalendarDays)
    {
        var today = PurchasedItemEntities?.FindAll(purchase => DaysSince(purchase.PurchaseTime) == 0) ?? [];
        today.Reverse();
        return today;

        long DaysSince(long time) => usesCalendarDays ? DateUtils.GetCalendarDaysSince(time) : DateUtils.GetDaysSince(time);
    }
}
