namespace RibbonRoom;

public partial class MetaEntity
{
    private const int MaxPurchasesSavedWithDetails = 30;

    /// <summary>Adds a purchase and its extra package to the history, with the current names and prices.</summary>
    public CompletedPurchaseEntity AddPurchase(ShopPackage package)
    {
        var purchase = new CompletedPurchaseEntity(package);
        PurchasedItemEntities ??= [];
        PurchasedItemEntities.Add(purchase);
        if (package.ExtraPackage is { } extra)
            PurchasedItemEntities.Add(new(extra));
        return purchase;
    }

    /// <summary>
    /// Stores the details of a purchase, so that it can be granted again if the save of another device replaces this one. Only the latest
    /// purchases keep their details.
    /// </summary>
    public void SavePurchaseDetails(CompletedPurchaseEntity purchase, PendingPurchase pendingPurchase, string account)
    {
        purchase.Slip = pendingPurchase;
        purchase.Account = account;
        var purchasesWithDetails = PurchasedItemEntities!.FindAll(purchase => purchase.Slip != null);
        if (purchasesWithDetails.Count > MaxPurchasesSavedWithDetails)
            purchasesWithDetails[0].Slip = null;
    }

    public bool HasPurchaseWithTransaction(string? transactionID) =>
        !string.IsNullOrEmpty(transactionID) && PurchasedItemEntities?.Exists(purchase => purchase.TransactionID == transactionID) == true;

    public bool HasAnyPurchase() => PurchasedItemEntities is { Count: > 0 };

    public CompletedPurchaseEntity? FindLargestPurchase() => PurchasedItemEntities?.MaxBy(purchase => purchase.PriceCent);

    public CompletedPurchaseEntity? FindLatestPurchase() => PurchasedItemEntities?.LastOrDefault();

    /// <summary>Returns the latest purchase in the old shop, which saved purchases without an app version, or null.</summary>
    public CompletedPurchaseEntity? FindLatestPurchaseWithoutAppVersion() =>
        PurchasedItemEntities?.FindLast(purchase => string.IsNullOrWhiteSpace(purchase.PurchaseVersion));

    public int GetTotalSpentCents() => PurchasedItemEntities?.Sum(purchase => purchase.PriceCent) ?? 0;

    /// <summary>Returns the purchases of the current local calendar day, or of the last 24 hours, newest first.</summary>
    public List<CompletedPurchaseEntity> GetPurchasesOfTodayOrLast24Hours(bool usesCalendarDays)
    {
        var today = PurchasedItemEntities?.FindAll(purchase => DaysSince(purchase.PurchaseTime) == 0) ?? [];
        today.Reverse();
        return today;

        long DaysSince(long time) => usesCalendarDays ? DateUtils.GetCalendarDaysSince(time) : DateUtils.GetFullDaysSince(time);
    }
}
