namespace RibbonRoom;

/// <summary>Saves which variants of a limited offer have already been shown in a popup that opens automatically.</summary>
public class PackageAutoPopupEntity
{
    public string PackageID = "";
    public bool AutoPopupPreventRootPackage;
    public List<string>? AutoPopupPreventedPurchaserPackages;

    public PackageAutoPopupEntity() { }

    public PackageAutoPopupEntity(string packageID) => PackageID = packageID;

    public bool WasPopupOpened(string packageId) => AutoPopupPreventedPurchaserPackages?.Contains(packageId) ?? false;

    public bool TryMarkPopupAsOpened(string packageId)
    {
        if (WasPopupOpened(packageId))
            return false;
        (AutoPopupPreventedPurchaserPackages ??= []).Add(packageId);
        return true;
    }
}
