namespace RibbonRoom;

/// <summary>Determines the player's shop offers from the purchase history.</summary>
public static class OffersByPurchaseHistory
{
    extension(MetaEntity meta)
    {
        /// <summary>Adds a purchase and its extra package to the history, with the current names and prices.</summary>
        public CompletedPurchaseEntity AddPurchase(ShopPackage package)
        {
            var purchase = package.CreateCompletedPurchase();
            meta.PurchasedItemEntities ??= [];
            meta.PurchasedItemEntities.Add(purchase);
            if (package.ExtraPackage is { } extra)
                meta.PurchasedItemEntities.Add(extra.CreateCompletedPurchase());
            return purchase;
        }

        public bool HasPurchasedPackage(ShopPackage? package) =>
            meta.PurchasedItemEntities?.Exists(purchase => purchase.ID == package?.ID) == true;

        /// <summary>
        /// Returns the variant of an offer that matches the player's earlier purchases, or null if there is none for this player.
        /// </summary>
        /// <param name="original">The offer in the catalogue, or null if the catalogue does not contain it.</param>
        public ShopPackage? FindOfferForPlayer(ShopPackage? original)
        {
            if (original is null)
                return null;
            if (!meta.HasAnyPurchase())
                return original.IsPurchaserPackage ? null : original;
            bool hasVariants = original.PurchaserPackage != null || original.PurchaserTierPackages.Count > 0;
            return hasVariants ? original.FindNextOfferVariantForPayingPlayer(meta) : original;
        }

        public bool IsPackageOfferUnavailable(ShopPackage package)
        {
            if (!package.IsOfferActiveNow())
                return true;
            if (package.ExcludeFromPurchaserLogic)
                return false;
            var root = package.RootPackage ?? package;
            if (root.PurchaserTierPackages.Count > 0)
                return root.FindNextOfferVariantForPayingPlayer(meta) is null || meta.WasAnyPriceTierPurchasedInOfferPeriod(root);
            return meta.HasPurchasedPackage(root)
                || meta.HasPurchasedPackage(root.PurchaserPackage)
                || meta.HasPurchasedPackage(root.RootPackage);
        }

        public bool WasAnyPriceTierPurchasedInOfferPeriod(ShopPackage rootPackage)
        {
            if (rootPackage is not { OfferStart: > 0, PurchaserTierPackages.Count: > 0 })
                return false;
            var (start, end) = rootPackage.GetOfferPeriod(DateUtils.GetCurrentUnixMilliseconds());
            var purchasesInPeriod = meta.PurchasedItemEntities?.FindAll(purchase =>
                purchase.PurchaseTime > start && purchase.PurchaseTime < end
            ) ?? [];
            return purchasesInPeriod.Exists(purchase =>
                purchase.ID == rootPackage.ID || rootPackage.PurchaserTierPackages.Exists(tier => tier?.ID == purchase.ID)
            );
        }
    }
}
