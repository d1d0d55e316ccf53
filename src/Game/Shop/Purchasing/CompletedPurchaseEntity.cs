namespace RibbonRoom;

/// <summary>One entry of the purchase history.</summary>
public class CompletedPurchaseEntity
{
    public int ID;
    public string Name = "";
    public int PriceCent;
    public string AndroidPackageID = "";
    public string IOSPackageID = "";
    public long PurchaseTime;
    public string? PurchaseVersion;

    /// <summary>The store's transaction id. It shows that the purchase is already part of this save.</summary>
    public string? TransactionID;

    /// <summary>
    /// The purchase's contents, saved only if an account is linked: they are granted again if the save of another device replaces this one.
    /// </summary>
    public PendingPurchase? Slip;

    /// <summary>The linked account. It is saved because another player may use this device later.</summary>
    public string? Account;

    public CompletedPurchaseEntity() { }

    public CompletedPurchaseEntity(ShopBasePackage package)
    {
        ID = package.ID;
        Name = package.Name;
        PriceCent = package.GetPriceInCents();
        AndroidPackageID = package.GetProductIdForPlatform(GeneralUtils.AndroidPlatformName);
        IOSPackageID = package.GetProductIdForPlatform(GeneralUtils.PlatformNameOfIos);
        PurchaseTime = DateUtils.GetCurrentUnixMilliseconds();
        PurchaseVersion = App.Version;
    }

    public string GetProductId() => AndroidPackageID;
}
