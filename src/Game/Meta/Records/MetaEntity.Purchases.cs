namespace VevazAzovaz.Meta;

public partial class MetaEntity
{
    public PurchaseItemEntity AddPurchase(
        int id,
        string name,
        int priceCent,
        string androidPackageID,
        string iosPackageID,
        ShopBasePackage? extraPackage
    )
    {
        var purchase = new PurchaseItemEntity(id, name, priceCent, androidPackageID, iosPackageID);
        (PurchasedItemEntities ??= []).Add(purchase);
        if (extraPackage is { } extra)
            PurchasedItemEntities.Add(new(extra.ID, extra.Name, extra.GetPriceCent(), extra.AndroidPackageID, extra.IOSPackageID));
        return purchase;
    }

    public bool HasOrder(string transactionID) =>
        transactionID != "" && PurchasedItemEntities?.Exists(purchase => purchase.TransactionID == transactionID) == true;

    public bool IsPayer() => PurchasedItemEntities is { Count: > 0 };

    public PurchaseItemEntity? GetLargestPurchase() => PurchasedItemEntities?.MaxBy(purchase => purchase.PriceCent);

    public PurchaseItemEntity? GetLatestPurchase() => PurchasedItemEntities?.LastOrDefault();

    /// <summary>Up to then, purchases did not note the version.</summary>
    public PurchaseItemEntity? GetLatestPurchasedItemBeforeVersion_2_0_6() =>
        PurchasedItemEntities?.FindLast(purchase => string.IsNullOrWhiteSpace(purchase.PurchaseVersion));

    /// <summary>What the player has spent in all, in cents.</summary>
    public int GetInAppPurchases() => PurchasedItemEntities?.Sum(purchase => purchase.PriceCent) ?? 0;

    /// <summary>The purchases of the local day, newest first.</summary>
    public List<PurchaseItemEntity> GetTodayPurchaseItemEntities(bool isTimeParallel)
    {
        var today = PurchasedItemEntities?.FindAll(purchase => DaysSince(purchase.PurchaseTime) == 0) ?? [];
        today.Reverse();
        return today;

        long DaysSince(long time) => isTimeParallel ? DateUtils.ReturnDaysSinceTimeParallel(time) : DateUtils.ReturnDaysSince(time);
    }
}
