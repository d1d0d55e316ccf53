namespace RibbonRoom;

/// <summary>Saves which variants of a limited offer have already opened automatically.</summary>
public class PackageAutoPopupEntity
{
    public string PackageID = "";
    public bool AutoPopupPreventRootPackage;
    public List<string>? AutoPopupPreventedPurchaserPackages;

    public PackageAutoPopupEntity() { }

    public PackageAutoPopupEntity(string packageID) => PackageID = packageID;

    public bool IsAutoPopupPrevented(string package) => AutoPopupPreventedPurchaserPackages?.Contains(package) ?? false;

    public bool TryPreventAutoPopup(string package)
    {
        if (IsAutoPopupPrevented(package))
            return false;
        (AutoPopupPreventedPurchaserPackages ??= []).Add(package);
        return true;
    }
}
