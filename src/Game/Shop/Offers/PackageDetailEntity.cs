/*
 * Holds the record for one root package: a flag for the root itself and a list of variant IDs,
 * which stays null until the first variant is added.
 */
namespace RibbonRoom;

/// <summary>Saves which variants of a limited offer have already opened automatically.</summary>
public class PackageDetailEntity
{
    public string PackageID = "";
    public bool AutoPopupPreventRootPackage;
    public List<string>? AutoPopupPreventedPurchaserPackages;

    public PackageDetailEntity() { }

    public PackageDetailEntity(string packageID) => PackageID = packageID;

    public bool IsAutoPopupPrevented(string package) => AutoPopupPreventedPurchaserPackages?.Contains(package) ?? false;

    /// <summary>
    /// Returns true only if the ID was new, which tells the caller that the record changed.
    /// </summary>
    public bool TryPreventAutoPopup(string package)
    {
        if (IsAutoPopupPrevented(package))
            return false;
        (AutoPopupPreventedPurchaserPackages ??= []).Add(package);
        return true;
    }
}
