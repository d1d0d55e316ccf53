namespace RibbonRoom;

public partial class MetaEntity
{
    private const string LastVersionWithOldShop = "2.0.5";
    private const int MaxPurchasesSavedWithDetails = 30,
        DefaultDailyBundlePriceTier = 3;

    /// <summary>
    /// Stores the details of a purchase, so that it can be granted again if the save of another device replaces this one. Only the latest
    /// purchases keep their details.
    /// </summary>
    public void SavePurchaseDetails(CompletedPurchaseEntity purchase, PendingPurchase pendingPurchase, string account)
    {
        purchase.PurchaseDetails = pendingPurchase;
        purchase.Account = account;
        var purchasesWithDetails = PurchasedItemEntities!.FindAll(purchase => purchase.PurchaseDetails != null);
        if (purchasesWithDetails.Count > MaxPurchasesSavedWithDetails)
            purchasesWithDetails[0].PurchaseDetails = null;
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

    /// <summary>
    /// Returns the lowest price tier of the daily bundles for this player. It may depend on the last purchase in the old shop.
    /// </summary>
    public int GetLowestPriceTierOfDailyBundles()
    {
        bool isOldInstall =
            Installation.SavedData != null
            && GeneralUtils.CompareAppVersions(Installation.GetInstallVersion(), LastVersionWithOldShop) <= 0;
        int lastOldShopPurchaseCents = isOldInstall ? FindLatestPurchaseWithoutAppVersion()?.PriceCent ?? 0 : 0;
        int extraTiers = lastOldShopPurchaseCents switch
        {
            < 800 => 0,
            < 1300 => 1,
            < 2500 => 2,
            _ => 3,
        };
        return DefaultDailyBundlePriceTier + extraTiers;
    }
}
