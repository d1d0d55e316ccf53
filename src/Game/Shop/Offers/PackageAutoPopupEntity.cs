namespace RibbonRoom;

/// <summary>Saves which variants of a limited offer have already been shown in a popup that opens automatically.</summary>
public class PackageAutoPopupEntity
{
    public string PackageID = "";
    public bool AutoPopupPreventRootPackage;
    public List<string>? AutoPopupPreventedPurchaserPackages;

    public PackageAutoPopupEntity() { }

    public PackageAutoPopupEntity(string packageID) => PackageID = packageID;

    public bool IsAutoPopupPrevented(string packageId) => AutoPopupPreventedPurchaserPackages?.Contains(packageId) ?? false;

    public bool TryPreventAutoPopup(string packageId)
    {
        if (IsAutoPopupPrevented(packageId))
            return false;
        (AutoPopupPreventedPurchaserPackages ??= []).Add(packageId);
        return true;
    }
}
