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
