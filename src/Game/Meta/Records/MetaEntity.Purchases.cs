namespace RibbonRoom;

public partial class MetaEntity
{
    private const int MaxPendingPurchases = 30;

    /// <summary>Notes a sale, and whatever came with it. The history remembers the names and prices of its day.</summary>
    public PurchaseItemEntity AddPurchase(ShopBasePackage package)
    {
        var purchase = new PurchaseItemEntity(package);
        PurchasedItemEntities ??= [];
        PurchasedItemEntities.Add(purchase);
        if (package.ExtraPackage is { } extra)
            PurchasedItemEntities.Add(new(extra));
        return purchase;
    }

    /// <summary>Only the latest purchases keep theirs: before the oldest of them goes, her devices have met.</summary>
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

    /// <summary>Up to then, purchases did not note the version.</summary>
    public PurchaseItemEntity? FindLatestPurchaseWithoutVersion() =>
        PurchasedItemEntities?.FindLast(purchase => string.IsNullOrWhiteSpace(purchase.PurchaseVersion));

    /// <summary>What the player has spent in all, in cents.</summary>
    public int GetTotalSpentCents() => PurchasedItemEntities?.Sum(purchase => purchase.PriceCent) ?? 0;

    /// <summary>The purchases of the local day, newest first.</summary>
    public List<PurchaseItemEntity> GetTodaysPurchases(bool usesCalendarDays)
    {
        var today = PurchasedItemEntities?.FindAll(purchase => DaysSince(purchase.PurchaseTime) == 0) ?? [];
        today.Reverse();
        return today;

        long DaysSince(long time) => usesCalendarDays ? DateUtils.GetCalendarDaysSince(time) : DateUtils.GetDaysSince(time);
    }
}
