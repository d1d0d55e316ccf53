namespace RibbonRoom;

public partial class MetaEntity
{
    private const int MostSlips = 30;

    /// <summary>Notes a sale, and whatever came with it. The history remembers the names and prices of its day.</summary>
    public PurchaseItemEntity AddPurchase(ShopBasePackage package)
    {
        var purchase = new PurchaseItemEntity(package);
        (PurchasedItemEntities ??= []).Add(purchase);
        if (package.ExtraPackage is { } extra)
            PurchasedItemEntities.Add(new(extra));
        return purchase;
    }

    /// <summary>Only the latest purchases keep theirs: before the oldest of them goes, her devices have met.</summary>
    public void KeepSlip(PurchaseItemEntity purchase, PendingPurchase slip, string account)
    {
        (purchase.Slip, purchase.Account) = (slip, account);
        if (PurchasedItemEntities!.FindAll(each => each.Slip != null) is { Count: > MostSlips } kept)
            kept[0].Slip = null;
    }

    public bool HasOrder(string? transactionID) =>
        !string.IsNullOrEmpty(transactionID) && PurchasedItemEntities?.Exists(purchase => purchase.TransactionID == transactionID) == true;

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
