/*
 * Tells whether an offer's popup may open by itself, and records when it has. Both public methods
 * first look up the root's product id, which is null for offers without the one-time limit; those
 * may open again and leave no record. Each limited root has one PackageAutoPopupEntity, with a
 * flag for the whole family and a list of the variants shown.
 */
namespace RibbonRoom;

// Saves which offers have already opened automatically, for offers that may do so only once.
public partial class AnalyticsSaveData
{
    /// <summary>Returns false if the package may open automatically only once and has done so.</summary>
    public bool CanPackagePopupOpenAutomatically(ShopPackage? package)
    {
        if (package == null)
            return false;
        var rootId = FindProductIdWithOneTimePopup(package);
        if (rootId == null)
            return true;
        PackageDetails ??= [];
        var details = PackageDetails.Find(entry => entry.PackageID == rootId);
        if (details == null)
            return true;
        var isRootPackage = package.RootPackage == null;
        // The root is blocked as soon as it or one of its variants has been shown, a variant only
        // by its own showing. After variant A has opened, the root may not open any more, but
        // variant B still may.
        var wasOpenedBefore = isRootPackage ? details.AutoPopupPreventRootPackage : details.WasPopupOpened(package.GetProductId());
        return !wasOpenedBefore;
    }

    /// <summary>
    /// Asking CanPackagePopupOpenAutomatically records no showing, so this has to be called for the
    /// limit to take effect.
    /// </summary>
    public void MarkPackagePopupAsOpened(ShopPackage package)
    {
        var rootId = FindProductIdWithOneTimePopup(package);
        if (rootId == null)
            return;
        var details = GetOrAddAutoPopupEntity(rootId);
        // Read before the next line sets the flag; otherwise the first showing of a root would not
        // be saved.
        var isFirstPopupOfAnyVariant = !details.AutoPopupPreventRootPackage;
        details.AutoPopupPreventRootPackage = true;
        var isFirstPopupOfThisVariant = package.RootPackage != null && details.TryMarkPopupAsOpened(package.GetProductId());
        if (isFirstPopupOfAnyVariant || isFirstPopupOfThisVariant)
            Save();
    }

    /// <summary>
    /// A new entry is added in memory only. Its flag is still false, which makes the caller save
    /// it.
    /// </summary>
    private PackageAutoPopupEntity GetOrAddAutoPopupEntity(string rootPackageId)
    {
        PackageDetails ??= [];
        var details = PackageDetails.Find(entry => entry.PackageID == rootPackageId);
        if (details == null)
        {
            details = new PackageAutoPopupEntity(rootPackageId);
            PackageDetails.Add(details);
        }
        return details;
    }

    private static string? FindProductIdWithOneTimePopup(ShopPackage package)
    {
        string rootID = (package.RootPackage ?? package).GetProductId();
        // Without a game root or a controller the result is null, so the offer is treated as
        // unlimited.
        return GameRoot.Instance?.IAPController?.GetProductIdsWithOneTimePopup().Contains(rootID) == true ? rootID : null;
    }
}

/// <summary>Saves which variants of a limited offer have already been shown in a popup that opens automatically.</summary>
public class PackageAutoPopupEntity
{
    public string PackageID = "";
    public bool AutoPopupPreventRootPackage;
    /// <summary>
    /// Null until the first variant is recorded; the root's own id is not put in here.
    /// </summary>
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
