namespace VevazAzovaz.Shop;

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

    public PurchaseItemEntity() { }

    public PurchaseItemEntity(int id, string name, int priceCent, string androidPackageID, string iosPackageID)
    {
        ID = id;
        Name = name;
        PriceCent = priceCent;
        AndroidPackageID = androidPackageID;
        IOSPackageID = iosPackageID;
        PurchaseTime = DateUtils.CurrentMillisecond();
        PurchaseVersion = App.Version;
    }

    public string GetPackageID() => AndroidPackageID;
}
