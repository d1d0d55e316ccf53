using System.Globalization;
using Newtonsoft.Json.Linq;

namespace Workbench;

/// <summary>Finds what would be sold without a picture, a name or any contents.</summary>
internal static class ShopChecks
{
    /// <summary>By the first refill of the day.</summary>
    private const float GemsPerEnergy = 0.1f;

    /// <summary>What is bought beside a badge is compared with what the same money buys elsewhere in the shop.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindOfferErrors()
    {
        var catalogue = CatalogueReader.ReadCatalogue(Assets.ReadText(CatalogueReader.FileName));
        return ContentCheck.FindErrorsInEachProfile<SpecialOffersConfig>("offers", planned => FindOfferConfigErrors(planned, catalogue));
    }

    /// <summary>What has no words of its own is looked up in the texts, and those are checked there.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindOfferTextErrors() =>
        ContentCheck.FindErrorsInEachProfile<SpecialOffersConfig>(
            "offers",
            planned =>
                from offer in planned.SpecialOffers.Concat(planned.FeatureOffers)
                where offer.Active
                from fault in FindTextErrors(nameof(offer.Title), offer.Title)
                    .Concat(FindTextErrors(nameof(offer.Description), offer.Description))
                select $"Offer {offer.OfferID} has a {fault}",
            delivery => !delivery.HasCountryCondition
        );

    private static IEnumerable<string> FindTextErrors(string part, TranslatedText? localizedTexts)
    {
        if (localizedTexts == null)
            yield break;
        var texts = JObject
            .FromObject(localizedTexts)
            .Properties()
            .ToDictionary(language => language.Name, language => $"{language.Value}");
        var missing = texts.Keys.Where(language => string.IsNullOrWhiteSpace(texts[language])).ToList();
        if (missing.Count == texts.Count)
            yield return $"{part} without words, and players see none: fill it in, or leave it out";
        else if (missing.Count > 0)
            yield return $"{part} without {string.Join(", ", missing)}: there players read '{localizedTexts.GetLocalizedString()}'";
        foreach (var letter in texts.Values.SelectMany(TextChecks.FindMissingGlyphs).Distinct())
            yield return $"{part} with '{letter}', which the game's fonts lack";
    }

    private static IEnumerable<string> FindOfferConfigErrors(SpecialOffersConfig planned, IAPPackagesConfig catalogue)
    {
        var offers = planned.SpecialOffers.Concat(planned.FeatureOffers).ToList();
        foreach (var (same, count) in offers.Where(offer => offer.Active).CountBy(offer => (offer.OfferID, GetOfferVariant(offer))))
            if (count > 1)
                yield return $"Offer {same.OfferID} stands there {count} times, and only the first is ever sold: each needs an OfferID of its own";
        foreach (var offer in offers)
        {
            // One that is off may say no more.
            if (offer is { Active: false, Packages: [] })
                continue;
            if (offer.Packages.Count != offer.GetPackageCount())
                yield return $"Offer {offer.OfferID} has {offer.Packages.Count} packages, and its kind shows {offer.GetPackageCount()}";
            if (!offer.HasRequiredViews())
                yield return $"Offer {offer.OfferID} has no look '{offer.ContentLabel}'";
            if (offer.Title == null && LocalizedTexts.Find(offer.GetTitleKey()) == null)
                yield return $"Offer {offer.OfferID} has no Title, and there is no text {offer.GetTitleKey()}";
            if (offer.Description == null && LocalizedTexts.Find(offer.GetDescriptionKey()) == null)
                yield return $"Offer {offer.OfferID} has no Description, and there is no text {offer.GetDescriptionKey()}";
            ShopBasePackage? ProductOf(SpecialOfferPackage package) =>
                package.IsFree ? null : catalogue.Packages.Find(each => each.SerializedAndroidPackageID == package.SerializedPackageID);
            int PriceOf(SpecialOfferPackage package) => ProductOf(package)?.GetPriceCent() ?? 0;
            foreach (var package in offer.Packages)
            {
                int price = PriceOf(package);
                if (!package.IsFree && package.SerializedPackageID == "")
                    yield return $"Offer {offer.OfferID} has a package without a SerializedPackageID";
                else if (!package.IsFree && ProductOf(package) == null)
                    yield return $"Offer {offer.OfferID} has no price for {package.SerializedPackageID}, which is no product: a gift needs IsFree";
                if (ProductOf(package) is not (null or ShopSpecialOfferPackage))
                    yield return $"Offer {offer.OfferID} would hand over what {package.SerializedPackageID} holds elsewhere: it needs a product of the kind Offer";
                if (package.BadgeDiscount <= 0)
                    continue;
                int share = package.UseOffInsteadOfMore
                    ? 100 - 100 * price / Math.Max(1, offer.Packages.Where(other => other != package).Sum(PriceOf))
                    : catalogue.GetExtraGemPercent(GetValueInGems(package.Rewards.OwnContents), price);
                if (package.BadgeDiscount > share)
                    yield return $"Offer {offer.OfferID} claims {package.BadgeDiscount}% for {package.SerializedPackageID}, and the prices bear out {share}%";
            }
        }
    }

    /// <summary>Of the offers of these events a player gets those that fit her variant, and the others may be called the same.</summary>
    private static string GetOfferVariant(SpecialOfferConfig offer) =>
        offer.FeatureID == $"{FeatureIDs.DateNight}" ? $"{offer.UseFeatureTime}"
        : offer.FeatureID == $"{FeatureIDs.MiniBoardProgression}" ? offer.ContentLabel
        : "";

    /// <summary>A step with a price needs a package, and nothing may be promised that a sale cannot hand over.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindUnknownTrailPackages()
    {
        var packages = CatalogueReader.ReadCatalogue(Assets.ReadText(CatalogueReader.FileName)).Packages.OfType<ShopEndlessPackage>();
        return from trail in BalanceChecks.GetConfigsOfType<EndlessTreasureConfig>()
            from step in (trail.Value.EndlessOfferDataList ?? []).Concat(trail.Value.FashionOfferDataList ?? [])
            where step.ProductId != EndlessTreasureLayout.FreePackageID && !packages.Any(package => $"{package.ID}" == step.ProductId)
            select $"{trail.Place}: step {step.Id} of the treasure trail sells the unknown package '{step.ProductId}'";
    }

    /// <summary>A slot that doesn't say how it is paid for would be free.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindSlotsWithoutType() =>
        from record in BalanceChecks.AllConfigs
        where record.Type == typeof(DailySuppliesConfig) || record.Type == typeof(CardCollectionConfig)
        from slot in record
            .Json.SelectTokens("$..DailySuppliesList[*]")
            .Concat(record.Json.SelectTokens("$..CardSaleList[*]"))
            .OfType<JObject>()
        where slot.GetValue(nameof(ShelfSlotConfig.Type), StringComparison.OrdinalIgnoreCase) == null
        select $"content/{record.Place}.json: {slot.Path} has no Type: 0 is free, 1 takes a clip, 2 takes gems";

    /// <summary>Only a special offer knows whose currency it sells.</summary>
    [ContentCheck]
    private static IEnumerable<string> FindPackagesWithEventCurrency() =>
        from config in BalanceChecks.GetConfigsOfType<BalanceShopConfigModel>()
        from entry in config.Value.Packages
        where entry.EventCurrency > 0
        select $"{config.Place}: package {entry.ID} sells an event's currency, which only special offers can";

    /// <summary>Whether a board week sells it, on its own board.</summary>
    public static bool IsBoardWeekPackage(int packageID) =>
        CatalogueReader.ReadCatalogue(Assets.ReadText(CatalogueReader.FileName)).Packages.Find(package => package.ID == packageID)
            is ShopTieredPackage { Tag: IAPPackagesConfig.BoardEventOfferPopupTag };

    private static float GetValueInGems(PackageContents contents) => contents.Gems + contents.Energy * GemsPerEnergy;

    [ContentCheck]
    private static IEnumerable<string> FindCatalogueErrors()
    {
        var catalogue = CatalogueReader.ReadCatalogue(Assets.ReadText(CatalogueReader.FileName));
        if (catalogue.FindError() is { } fault)
            yield return $"{CatalogueReader.FileName}: {fault}";
        foreach (var package in catalogue.Packages)
        {
            string place = $"{CatalogueReader.FileName}: package {package.ID}";
            if (package.GetPriceCent() <= 0)
                yield return $"{place} has no price";
            if (
                package.Contents.IsEmpty
                // What these bring is no goods, or stands elsewhere.
                && package
                    is not (
                        ShopNoAdsPackage
                        or ShopPrizeWheelPackage
                        or ShopSeasonPassPackage
                        or ShopEndlessPackage
                        or ShopSpecialOfferPackage
                        or SafePackage
                    )
            )
                yield return $"{place} holds nothing";
            foreach (var part in package.Contents.GetUncheckedEntries())
                if (part.FindError() is { } unknown && !(EventChecks.IsBoardWeekItem(part) && IsBoardWeekPackage(package.ID)))
                    yield return $"{place} holds {part.GetDescription()}: {unknown}";
            if (package.SerializedAndroidPackageID is null or "")
                yield return $"{place} has no Product, and nobody can buy it";
            if (package.Image == "" || package.Name == "")
                yield return $"{place} needs an Image and a Name";
            if (catalogue.Packages.Count(other => other.SerializedAndroidPackageID == package.SerializedAndroidPackageID) > 1)
                yield return $"{place} shares its product with another";
        }

        foreach (var offer in catalogue.Packages.Where(offer => offer.BadgeTextLine1.EndsWith('%')))
        {
            float gems =
                GetValueInGems(offer.Contents)
                + (offer.ExtraPackage is { } extra ? catalogue.GetStandardGemsForPrice(extra.GetPriceCent()) : 0);
            int extraPercent = catalogue.GetExtraGemPercent(gems, offer.GetPriceCent());
            if (int.Parse(offer.BadgeTextLine1[..^1], CultureInfo.InvariantCulture) > extraPercent)
                yield return $"{CatalogueReader.FileName}: package {offer.ID} claims {offer.BadgeTextLine1}, and its price bears out {extraPercent}%";
        }

        var bundles = catalogue.GetAllSegmentedDailyBundles();
        for (int tier = 1; tier <= DailyBundlesEntity.MaxTier; tier++)
        {
            foreach (int version in (int[])[1, 2])
            {
                if (bundles.Count(bundle => bundle.TierNo == tier && bundle.Version == version) < IAPController.DailyBundleCount)
                    yield return $"{CatalogueReader.FileName}: tier {tier}, version {version} has too few daily bundles";
            }
        }
    }
}
