namespace RibbonRoom;

/// <summary>One entry of the purchase history.</summary>
public class PurchaseItemEntity
{
    public int ID;
    public string Name = "";
    public int PriceCent;
    public string AndroidPackageID = "";
    public string IOSPackageID = "";
    public long PurchaseTime;
    public string? PurchaseVersion;

    /// <summary>The store's number of the order that brought it. Whatever becomes of this record, it tells whether the goods are in it.</summary>
    public string? TransactionID;

    /// <summary>Of a linked game: what it has brought, should the game of another device take this one's place.</summary>
    public PendingPurchase? Slip;

    /// <summary>The account that the game was linked to. The next one on this machine may be somebody else's.</summary>
    public string? Account;

    public PurchaseItemEntity() { }

    public PurchaseItemEntity(ShopBasePackage package)
    {
        ID = package.ID;
        Name = package.Name;
        PriceCent = package.GetPriceCent();
        AndroidPackageID = package.GetProductIdForPlatform(GeneralUtils.PlatformAndroid);
        IOSPackageID = package.GetProductIdForPlatform(GeneralUtils.PlatformIOS);
        PurchaseTime = DateUtils.GetCurrentMilliseconds();
        PurchaseVersion = App.Version;
    }

    public string GetProductId() => AndroidPackageID;
}
