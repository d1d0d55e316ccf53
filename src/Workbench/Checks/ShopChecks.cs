/*
 * Checks what the game sells: the packages of the shop catalogue, special offers, treasure trail
 * steps and shelf slots. The catalogue is the common reference, and the checks that need it parse
 * it from its asset file; the offer checks then hand the parsed object down from config to offer
 * to package. Offers are matched with products by their serialized package ID. The inner methods
 * return sentence fragments such as "has no price", and their callers put the offer, package or
 * file in front. Discounts on badges are recalculated from prices in cents and from contents
 * converted to gems.
 */
using System.Globalization;
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Finds packages without a picture, a name or any contents.</summary>
internal static class ShopChecks
{
    /// <summary>The price of one energy point in the first refill of the day.</summary>
    private const float GemsPerEnergy = 0.1f;

    /// <summary>Finds errors in offers. The discount on a badge is compared with the usual prices in the shop.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindOfferErrors()
    {
        // Parsed once here, before the profiles are visited, so that the offers of each profile
        // are compared with the same catalogue.
        var catalogue = ShopCatalogueReader.ParseCatalogue(Assets.ReadText(ShopCatalogueReader.FileName));
        return ContentCheckRunner.FindErrorsInEachConfigProfile<SpecialOffersConfig>("offers", planned =>
            FindOfferConfigErrors(planned, catalogue)
        );
    }

    /// <summary>Checks the texts that an offer contains.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindOfferTextErrors() =>
        ContentCheckRunner.FindErrorsInEachConfigProfile<SpecialOffersConfig>(
            "offers",
            planned =>
                from offer in planned.SpecialOffers.Concat(planned.FeatureOffers)
                where offer.Active
                from fault in FindMissingTranslations(nameof(offer.Title), offer.Title)
                    .Concat(FindMissingTranslations(nameof(offer.Description), offer.Description))
                select $"Offer {offer.OfferID} has a {fault}",
            filter: delivery => !delivery.HasCountryCondition
        );

    /// <summary>
    /// Returns fragments that FindOfferTextErrors completes with the offer's ID. Null is accepted,
    /// because the offer then uses its default text, but an object whose texts are all blank is an
    /// error.
    /// </summary>
    private static IEnumerable<string> FindMissingTranslations(string memberName, ConfigTextInAllLanguages? localizedTexts)
    {
        if (localizedTexts == null)
            yield break;
        // Goes through JSON to get one entry per language without naming the languages here. A
        // language with a null value becomes an empty string and so counts as missing below.
        var texts = JObject
            .FromObject(localizedTexts)
            .Properties()
            .ToDictionary(language => language.Name, language => $"{language.Value}");
        var missing = texts.Keys.Where(language => string.IsNullOrWhiteSpace(texts[language])).ToList();
        // An object without any languages also ends up here, since both counts are 0.
        if (missing.Count == texts.Count)
            yield return $"{memberName} without any text: fill it in, or leave it out to use the default";
        else if (missing.Count > 0)
            yield return $"{memberName} without {string.Join(", ", missing)}: players with these languages see '{localizedTexts.GetTextInCurrentLanguage()}'";
        // Distinct works across the languages, so a character that is missing from the fonts is
        // reported once for a text, even if several translations use it.
        foreach (var letter in texts.Values.SelectMany(TextChecks.FindMissingGlyphs).Distinct())
            yield return $"{memberName} with the character '{letter}', which the game's fonts do not have";
    }

    /// <summary>
    /// Looks for duplicates across both offer lists first, then checks each offer by itself.
    /// </summary>
    private static IEnumerable<string> FindOfferConfigErrors(SpecialOffersConfig offersConfig, IAPPackagesConfig catalogue)
    {
        var offers = offersConfig.SpecialOffers.Concat(offersConfig.FeatureOffers).ToList();
        // The key joins the ID with the variant name, so variants may share an ID. Inactive offers
        // do not count: one active and one inactive offer with the same ID pass, while two active
        // ones of the same variant give one error with the count 2.
        foreach (var (offer, count) in offers.Where(offer => offer.Active).CountBy(offer => (offer.OfferID, GetOfferVariantName(offer))))
            if (count > 1)
                yield return $"Offer {offer.OfferID} is listed {count} times, but only the first is sold: each offer needs its own OfferID";
        // Inactive offers are checked too as soon as they have a package.
        foreach (var offer in offers)
        {
            // An inactive offer may be incomplete.
            if (offer is { Active: false, Packages: [] })
                continue;
            foreach (var error in FindOfferErrors(offer, catalogue))
                yield return $"Offer {offer.OfferID} {error}";
        }
    }

    private static IEnumerable<string> FindOfferErrors(SpecialOfferConfig offer, IAPPackagesConfig catalogue)
    {
        if (offer.Packages.Count != offer.GetPackageCount())
            yield return $"must have {offer.GetPackageCount()} packages, as its Type says, not {offer.Packages.Count}";
        if (!offer.HasPopupAndIconViews())
            yield return $"has the unknown AddressableLabel '{offer.ContentLabel}'";
        // A missing title is an error only if the fallback text is missing as well. Titles that
        // exist but lack translations are left to FindOfferTextErrors. The description below
        // follows the same rule.
        if (offer.Title == null && LocalizedTexts.Find(offer.GetTitleTextKey()) == null)
            yield return $"has no Title, and there is no text {offer.GetTitleTextKey()}";
        if (offer.Description == null && LocalizedTexts.Find(offer.GetDescriptionTextKey()) == null)
            yield return $"has no Description, and there is no text {offer.GetDescriptionTextKey()}";
        foreach (var error in offer.Packages.SelectMany(package => FindOfferPackageErrors(offer, package, catalogue)))
            yield return error;
    }

    /// <summary>
    /// Checks the product first and the badge last, because the badge check ends the iterator early
    /// for packages without a discount.
    /// </summary>
    private static IEnumerable<string> FindOfferPackageErrors(
        SpecialOfferConfig offer,
        SpecialOfferPackageConfig package,
        IAPPackagesConfig catalogue
    )
    {
        // Null means either a free package or an ID that the catalogue lacks, so the conditions
        // below also look at IsFree to tell them apart.
        var product = FindPackageInCatalogue(package, catalogue);
        if (!package.IsFree && package.SerializedPackageID == "")
            yield return "has a package without a SerializedPackageID";
        else if (!package.IsFree && product == null)
            yield return $"sells {package.SerializedPackageID}, which is not a product. If it is a gift, set IsFree";
        // Null is let through here, as the branches above have dealt with it.
        if (product is not (null or ShopSpecialOfferPackage))
            yield return $"sells {package.SerializedPackageID}, which has other contents in the shop: use a product of the Kind Offer";
        if (package.BadgeDiscount <= 0)
            yield break;
        var discount = CalculateDiscount(offer, package, catalogue);
        // A badge may promise less than the calculated discount or exactly as much, but not more.
        if (package.BadgeDiscount > discount)
            yield return $"shows a discount of {package.BadgeDiscount}% for {package.SerializedPackageID}, but the prices give only {discount}%";
    }

    private static ShopPackage? FindPackageInCatalogue(SpecialOfferPackageConfig package, IAPPackagesConfig catalogue) =>
        package.IsFree ? null : catalogue.Packages.Find(product => product.SerializedAndroidPackageID == package.SerializedPackageID);

    /// <summary>
    /// Returns a percentage in one of two senses, chosen by UseOffInsteadOfMore: how much cheaper
    /// the package is than the offer's other packages together, or how many more gems it gives than
    /// its price usually buys.
    /// </summary>
    private static int CalculateDiscount(SpecialOfferConfig offer, SpecialOfferPackageConfig package, IAPPackagesConfig catalogue)
    {
        // Free packages have no product and so count as 0 cents.
        int GetPrice(SpecialOfferPackageConfig sold) => FindPackageInCatalogue(sold, catalogue)?.GetPriceInCents() ?? 0;

        var isComparedWithOtherPackages = package.UseOffInsteadOfMore;
        if (!isComparedWithOtherPackages)
            return catalogue.GetExtraGemPercent(GetValueInGems(package.Rewards.ConfiguredContents), GetPrice(package));
        int priceOfOthers = offer.Packages.Where(other => other != package).Sum(GetPrice);
        // A package for 600 cents beside others for 1000 gives 100 - 60000 / 1000 = 40. The
        // integer division rounds down, so the discount rounds up: 667 cents give 34. Math.Max
        // prevents a division by zero if the others cost nothing; the result is then far below 0
        // for a package with a price, and any badge on it is reported.
        return 100 - 100 * GetPrice(package) / Math.Max(1, priceOfOthers);
    }

    /// <summary>Date Night and the mini board have several variants of an offer with the same ID.</summary>
    private static string GetOfferVariantName(SpecialOfferConfig offer) =>
        offer.FeatureID == $"{FeatureIDs.DateNight}" ? $"{offer.UseFeatureTime}"
        : offer.FeatureID == $"{FeatureIDs.MiniBoardProgression}" ? offer.ContentLabel
        : "";

    /// <summary>Finds steps of the treasure trail that have a price but no existing package.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindTreasureTrailStepsWithUnknownPackage()
    {
        // Narrowed to treasure packages, so a step that names a product of another kind is
        // reported as unknown too.
        var packages = ShopCatalogueReader
            .ParseCatalogue(Assets.ReadText(ShopCatalogueReader.FileName))
            .Packages.OfType<ShopEndlessTreasurePackage>();
        // Either list may be null and then counts as empty. Package IDs are turned into text to
        // compare them with ProductId.
        return from trail in BalanceChecks.GetConfigsOfType<EndlessTreasureConfig>()
            from step in (trail.Value.EndlessOfferDataList ?? []).Concat(trail.Value.FashionOfferDataList ?? [])
            where step.ProductId != EndlessTreasureTrail.FreeStepProductId && !packages.Any(package => $"{package.ID}" == step.ProductId)
            select $"{trail.Place}: step {step.Id} of the treasure trail sells the unknown package '{step.ProductId}'";
    }

    /// <summary>Finds slots without a payment type. Their items would be free.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindShopShelfSlotsWithoutPaymentType() =>
        from record in BalanceChecks.AllConfigs
        where record.Type == typeof(DailySuppliesConfig) || record.Type == typeof(CardCollectionConfig)
        from slot in record
            .Json.SelectTokens("$..DailySuppliesList[*]")
            .Concat(record.Json.SelectTokens("$..CardSaleList[*]"))
            .OfType<JObject>()
        where slot.GetValue(nameof(ShelfSlotConfig.Type), StringComparison.OrdinalIgnoreCase) == null
        select $"content/{record.Place}.json: {slot.Path} has no Type: write 0 for free, 1 for watching an ad, 2 for gems";

    /// <summary>Finds packages with the currency of an event, which only special offers may contain.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindPackagesWithEventCurrency() =>
        from config in BalanceChecks.GetConfigsOfType<ShopPackagesConfig>()
        from entry in config.Value.Packages
        where entry.EventCurrency > 0
        select $"{config.Place}: package {entry.ID} sells the currency of an event, but only special offers can do that";

    /// <summary>True if the package is sold on the board of a board week.</summary>
    public static bool IsBoardWeekPackage(int packageID) =>
        ShopCatalogueReader.ParseCatalogue(Assets.ReadText(ShopCatalogueReader.FileName)).Packages.Find(package => package.ID == packageID)
            is ShopTieredPackage { Tag: IAPPackagesConfig.BoardEventOfferPopupTag };

    /// <summary>
    /// Puts gems and energy on one scale for the discount checks: 50 gems and 200 energy are worth
    /// 50 + 200 * 0.1 = 70 gems. Other contents add nothing to the value.
    /// </summary>
    private static float GetValueInGems(PackageContents contents) => contents.Gems + contents.Energy * GemsPerEnergy;

    /// <summary>
    /// Gathers the errors of the whole catalogue, its packages, badges and daily bundles in one
    /// list, so that the file name is added in a single place. An error in one step does not stop
    /// the later ones.
    /// </summary>
    [ContentCheck]
    private static IEnumerable<string> FindShopCatalogueErrors()
    {
        var catalogue = ShopCatalogueReader.ParseCatalogue(Assets.ReadText(ShopCatalogueReader.FileName));
        List<string> errors = [];
        if (catalogue.FindConfigError() is { } catalogueError)
            errors.Add(catalogueError);
        foreach (var package in catalogue.Packages)
            errors.AddRange(FindPackageErrors(package, catalogue).Select(error => $"package {package.ID} {error}"));
        errors.AddRange(FindPackageBadgeErrors(catalogue));
        errors.AddRange(FindDailyBundleErrors(catalogue));
        return errors.Select(error => $"content/{ShopCatalogueReader.FileName}: {error}");
    }

    /// <summary>
    /// Returns fragments without the package's ID, which the caller adds. One package can yield
    /// several.
    /// </summary>
    private static IEnumerable<string> FindPackageErrors(ShopPackage package, IAPPackagesConfig catalogue)
    {
        if (package.GetPriceInCents() <= 0)
            yield return "has no price";
        // These packages unlock something, or their contents are defined elsewhere.
        var hasOtherContents =
            package
            is ShopNoAdsPackage
                or ShopPrizeWheelPackage
                or ShopSeasonPassPackage
                or ShopEndlessTreasurePackage
                or ShopSpecialOfferPackage
                or GemSafePackage;
        if (package.Contents.IsEmpty && !hasOtherContents)
            yield return "is empty";
        foreach (var entry in package.Contents.GetAllRewards())
        {
            var error = entry.FindError();
            // An item of a board week is tolerated in a package sold on that week's board; both
            // conditions must hold. IsBoardWeekPackage parses the catalogue again, so it stands
            // last and runs just for faulty entries that are board week items.
            if (error != null && !(BoardWeekAndEventChecks.IsBoardWeekItem(entry) && IsBoardWeekPackage(package.ID)))
                yield return $"contains {entry.GetDebugDescription()}: {error}";
        }
        if (package.SerializedAndroidPackageID is null or "")
            yield return "has no Product, so players cannot buy it";
        if (package.Image == "" || package.Name == "")
            yield return "needs an Image and a Name";
        // The count includes the package itself, so 2 is the first number that means a duplicate.
        // Each package that shares the ID gets its own error.
        if (catalogue.Packages.Count(other => other.SerializedAndroidPackageID == package.SerializedAndroidPackageID) > 1)
            yield return "has the same Product as another package";
    }

    private static IEnumerable<string> FindPackageBadgeErrors(IAPPackagesConfig catalogue)
    {
        // Badges with other texts make no claim that could be calculated.
        foreach (var package in catalogue.Packages.Where(package => package.BadgeTextLine1.EndsWith('%')))
        {
            float gems = GetValueInGems(package.Contents);
            // The extra package is valued by its price, as the gems that a pack for that price
            // would contain, and not by its own contents.
            if (package.ExtraPackage != null)
                gems += catalogue.EstimateGemsInPackWithPrice(package.ExtraPackage.GetPriceInCents());
            int extraPercent = catalogue.GetExtraGemPercent(gems, package.GetPriceInCents());
            // Cuts off the percent sign, so "25%" becomes 25 and passes if the price gives 25% or
            // more. The rest of the text must be a whole number, or int.Parse throws.
            if (int.Parse(package.BadgeTextLine1[..^1], CultureInfo.InvariantCulture) > extraPercent)
                yield return $"package {package.ID} shows {package.BadgeTextLine1} on its badge, but its price gives only {extraPercent}%";
        }
    }

    private static IEnumerable<string> FindDailyBundleErrors(IAPPackagesConfig catalogue)
    {
        var bundles = catalogue.GetAllDailyBundles();
        // Tiers count from 1 up to and including MaxPriceTier, and each needs enough bundles in
        // version 1 and in version 2 separately. More than the required number is accepted.
        for (int tier = 1; tier <= DailyBundlesEntity.MaxPriceTier; tier++)
            foreach (int version in (int[])[1, 2])
                if (bundles.Count(bundle => bundle.TierNo == tier && bundle.Version == version) < ShopOfferManager.DailyBundleCount)
                    yield return $"tier {tier}, version {version} needs {ShopOfferManager.DailyBundleCount} daily bundles";
    }
}
