/*
 * Keeps one saved entry per root package, with a flag for the root and a list of product IDs for
 * its variants. Callers ask CanPackagePopupOpenAutomatically before opening a popup and call
 * MarkPackagePopupAsOpened once it opens. Both first look up the root's product ID, and a null
 * there means that the package has no limit and nothing is recorded.
 */
namespace RibbonRoom;

/// <summary>Saves which offers have already opened automatically, for offers that may do so only once.</summary>
public static class OpenedOfferPopups
{
    extension(InstallationSave saved)
    {
        /// <summary>Returns false if the package may open automatically only once and has done so.</summary>
        public bool CanPackagePopupOpenAutomatically(ShopPackage? package)
        {
            if (package == null)
                return false;
            var rootId = FindProductIdWithOneTimePopup(package);
            if (rootId == null)
                return true;
            saved.PackageDetails ??= [];
            var details = saved.PackageDetails.Find(entry => entry.PackageID == rootId);
            if (details == null)
                return true;
            // The root and its variants are limited separately: after the root has opened, a
            // variant whose ID is not yet listed may still open.
            var isRootPackage = package.RootPackage == null;
            var wasOpenedBefore = isRootPackage ? details.AutoPopupPreventRootPackage : details.WasPopupOpened(package.GetProductId());
            return !wasOpenedBefore;
        }

        public void MarkPackagePopupAsOpened(ShopPackage package)
        {
            var rootId = FindProductIdWithOneTimePopup(package);
            if (rootId == null)
                return;
            var details = saved.GetOrAddAutoPopupEntity(rootId);
            var isFirstPopupOfAnyVariant = !details.AutoPopupPreventRootPackage;
            // Set for variants too, so the root can no longer open by itself once one of its
            // variants has been shown.
            details.AutoPopupPreventRootPackage = true;
            // A root package stops at the null check, so its own ID never enters the list of
            // variants. Repeated openings change neither value and skip the save.
            var isFirstPopupOfThisVariant = package.RootPackage != null && details.TryMarkPopupAsOpened(package.GetProductId());
            if (isFirstPopupOfAnyVariant || isFirstPopupOfThisVariant)
                saved.Save();
        }

        private PackageAutoPopupEntity GetOrAddAutoPopupEntity(string rootPackageId)
        {
            saved.PackageDetails ??= [];
            var details = saved.PackageDetails.Find(entry => entry.PackageID == rootPackageId);
            if (details == null)
            {
                details = new PackageAutoPopupEntity(rootPackageId);
                saved.PackageDetails.Add(details);
            }
            return details;
        }
    }

    private static string? FindProductIdWithOneTimePopup(ShopPackage package)
    {
        // Variants share the entry of their root, so the limit is decided by the root's type and
        // stored under the root's ID.
        var rootPackage = package.RootPackage ?? package;
        return IAPController.Instance?.IAPPackagesConfig.IsStylistOrDesignerPackage(rootPackage) == true
            ? rootPackage.GetProductId()
            : null;
    }
}
