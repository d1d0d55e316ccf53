namespace RibbonRoom;

/// <summary>Copies values of an offer's config to the save.</summary>
public static class SpecialOfferEntityExtensions
{
    public static SpecialOfferEntity CreateSavedOffer(this SpecialOfferConfig offer, OfferTimeWindow window, long endMs)
    {
        var saved = new SpecialOfferEntity
        {
            OfferID = offer.OfferID,
            FeatureID = offer.FeatureID,
            IsSpecialOffer = offer.IsSpecial,
            UseFeatureTime = offer.UseFeatureTime,
            UsesNonWeeklySchedule = !window.IsWeekly && !offer.UseFeatureTime,
            CalculatedEndTimeMillis = endMs,
        };
        saved.WeekOfYear = saved.GetCurrentWeekOfYear();
        saved.SetOfferTypeAndResetClaimedPackages(offer);
        saved.SetTimeWindow(window);
        return saved;
    }

    public static PackageContents GetPackageContents(this SpecialOfferEntity saved, SpecialOfferConfig offer, int packageIndex) =>
        saved.FindSavedGift(packageIndex) ?? ShopSpecialOfferPackage.GetPackageContents(offer, packageIndex);

    /// <summary>
    /// Sets the type and resets the packages. Must not be called after a purchase, because bought packages would count as not bought.
    /// </summary>
    public static void SetOfferTypeAndResetClaimedPackages(this SpecialOfferEntity saved, SpecialOfferConfig offer)
    {
        saved.Type = offer.Type;
        saved.PackageClaimed = [.. Enumerable.Repeat(false, offer.GetPackageCount())];
    }

    /// <summary>Updates the time window. The end that was shown to the player stays the same.</summary>
    public static void SetTimeWindow(this SpecialOfferEntity saved, OfferTimeWindow window)
    {
        (saved.TimeStart, saved.TimeEnd) = window.SavedTimes;
        saved.Cap = window.Config.Cap;
        if (long.TryParse(saved.TimeEnd, out long absolute))
            saved.TimeEndNonWeekly = absolute;
    }

    /// <summary>Returns the shop's package with this product id, or null for a gift.</summary>
    public static ShopPackage? FindShopPackage(this SpecialOfferPackageConfig package) =>
        IAPController.GetPackagesConfig().FindPackageByProductId(package.PackageID);
}
