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
    private static IEnumerable<string> Offers()
    {
        var catalogue = CatalogueReader.Read(Assets.Text(CatalogueReader.File));
        return ContentCheck.InEachProfile<SpecialOffersConfig>("offers", planned => OfferFaults(planned, catalogue));
    }

    /// <summary>What has no words of its own is looked up in the texts, and those are checked there.</summary>
    [ContentCheck]
    private static IEnumerable<string> OfferWords() =>
        ContentCheck.InEachProfile<SpecialOffersConfig>(
            "offers",
            planned =>
                from offer in planned.SpecialOffers.Concat(planned.FeatureOffers)
                where offer.Active
                from fault in WordFaults(nameof(offer.Title), offer.Title).Concat(WordFaults(nameof(offer.Description), offer.Description))
                select $"Offer {offer.OfferID} has a {fault}",
            delivery => !delivery.IsForACountry
        );

    private static IEnumerable<string> WordFaults(string part, LanguageModel? words)
    {
        if (words == null)
            yield break;
        var texts = JObject.FromObject(words).Properties().ToDictionary(language => language.Name, language => $"{language.Value}");
        var missing = texts.Keys.Where(language => string.IsNullOrWhiteSpace(texts[language])).ToList();
        if (missing.Count == texts.Count)
            yield return $"{part} without words, and players see none: fill it in, or leave it out";
        else if (missing.Count > 0)
            yield return $"{part} without {string.Join(", ", missing)}: there players read '{words.GetLocalizedString()}'";
        foreach (var letter in texts.Values.SelectMany(TextChecks.FindLostLetters).Distinct())
            yield return $"{part} with '{letter}', which the game's fonts lack";
    }

    private static IEnumerable<string> OfferFaults(SpecialOffersConfig planned, IAPPackagesConfig catalogue)
    {
        var offers = planned.SpecialOffers.Concat(planned.FeatureOffers).ToList();
        foreach (var (same, count) in offers.Where(offer => offer.Active).CountBy(offer => (offer.OfferID, VariantOf(offer))))
            if (count > 1)
                yield return $"Offer {same.OfferID} stands there {count} times, and only the first is ever sold: each needs an OfferID of its own";
        foreach (var offer in offers)
        {
            // One that is off may say no more.
            if (offer is { Active: false, Packages: [] })
                continue;
            if (offer.Packages.Count != offer.GetPackageCount())
                yield return $"Offer {offer.OfferID} has {offer.Packages.Count} packages, and its kind shows {offer.GetPackageCount()}";
            if (!offer.HasLook())
                yield return $"Offer {offer.OfferID} has no look '{offer.ContentLabel}'";
            if (offer.Title == null && Texts.Find(offer.GetTitleKey()) == null)
                yield return $"Offer {offer.OfferID} has no Title, and there is no text {offer.GetTitleKey()}";
            if (offer.Description == null && Texts.Find(offer.GetDescriptionKey()) == null)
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
                if (ProductOf(package) is not (null or ShopTieredOfferPackage))
                    yield return $"Offer {offer.OfferID} would hand over what {package.SerializedPackageID} holds elsewhere: it needs a product of the kind Offer";
                if (package.BadgeDiscount <= 0)
                    continue;
                int share = package.UseOffInsteadOfMore
                    ? 100 - 100 * price / Math.Max(1, offer.Packages.Where(other => other != package).Sum(PriceOf))
                    : catalogue.GetShareAbovePlain(WorthOf(package.Rewards.Goods), price);
                if (package.BadgeDiscount > share)
                    yield return $"Offer {offer.OfferID} claims {package.BadgeDiscount}% for {package.SerializedPackageID}, and the prices bear out {share}%";
            }
        }
    }

    /// <summary>Of the offers of these events a player gets those that fit her variant, and the others may be called the same.</summary>
    private static string VariantOf(SpecialOfferConfig offer) =>
        offer.FeatureID == $"{FeatureIDs.DateNight}" ? $"{offer.UseFeatureTime}"
        : offer.FeatureID == $"{FeatureIDs.MiniBoardProgression}" ? offer.ContentLabel
        : "";

    /// <summary>A step with a price needs a package, and nothing may be promised that a sale cannot hand over.</summary>
    [ContentCheck]
    private static IEnumerable<string> Trail()
    {
        var packages = CatalogueReader.Read(Assets.Text(CatalogueReader.File)).Packages.OfType<ShopEndlessPackage>();
        return from trail in BalanceChecks.RecordsOf<BalanceEndlessConfigModel>()
            from step in (trail.Value.EndlessOfferDataList ?? []).Concat(trail.Value.FashionOfferDataList ?? [])
            where step.ProductId != EndlessLayout.FreePackageID && !packages.Any(package => $"{package.ID}" == step.ProductId)
            select $"{trail.Place}: step {step.Id} of the treasure trail sells the unknown package '{step.ProductId}'";
    }

    /// <summary>A slot that doesn't say how it is paid for would be free.</summary>
    [ContentCheck]
    private static IEnumerable<string> SlotTypes() =>
        from record in BalanceChecks.Records
        where record.Type == typeof(DailySuppliesConfig) || record.Type == typeof(CardCollectionConfig)
        from slot in record
            .Json.SelectTokens("$..DailySuppliesList[*]")
            .Concat(record.Json.SelectTokens("$..CardSaleList[*]"))
            .OfType<JObject>()
        where slot.GetValue(nameof(ShelfSlotConfig.Type), StringComparison.OrdinalIgnoreCase) == null
        select $"content/{record.Place}.json: {slot.Path} has no Type: 0 is free, 1 takes a clip, 2 takes gems";

    /// <summary>Only a special offer knows whose currency it sells.</summary>
    [ContentCheck]
    private static IEnumerable<string> EventCurrencies() =>
        from config in BalanceChecks.RecordsOf<BalanceShopConfigModel>()
        from entry in config.Value.Packages
        where entry.EventCurrency > 0
        select $"{config.Place}: package {entry.ID} sells an event's currency, which only special offers can";

    /// <summary>Whether a board week sells it, on its own board.</summary>
    public static bool IsOfAWeek(int packageID) =>
        CatalogueReader.Read(Assets.Text(CatalogueReader.File)).Packages.Find(package => package.ID == packageID)
            is ShopTieredPackage { Tag: IAPPackagesConfig.BoardEventOfferPopupTag };

    private static float WorthOf(PackageContents contents) => contents.Gems + contents.Energy * GemsPerEnergy;

    [ContentCheck]
    private static IEnumerable<string> Catalogue()
    {
        var catalogue = CatalogueReader.Read(Assets.Text(CatalogueReader.File));
        if (catalogue.FindFault() is { } fault)
            yield return $"{CatalogueReader.File}: {fault}";
        foreach (var package in catalogue.Packages)
        {
            string place = $"{CatalogueReader.File}: package {package.ID}";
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
                        or ShopTieredOfferPackage
                        or SafeGemOffer
                    )
            )
                yield return $"{place} holds nothing";
            foreach (var part in package.Contents.Parts())
                if (part.FindFault() is { } unknown && !(EventChecks.Owns(part) && IsOfAWeek(package.ID)))
                    yield return $"{place} holds {part.Describe()}: {unknown}";
            if (package.SerializedAndroidPackageID is null or "")
                yield return $"{place} has no Product, and nobody can buy it";
            if (package.Image == "" || package.Name == "")
                yield return $"{place} needs an Image and a Name";
            if (catalogue.Packages.Count(other => other.SerializedAndroidPackageID == package.SerializedAndroidPackageID) > 1)
                yield return $"{place} shares its product with another";
        }

        foreach (var offer in catalogue.Packages.Where(offer => offer.BadgeTextLine1.EndsWith('%')))
        {
            float gems = WorthOf(offer.Contents) + (offer.ExtraPackage is { } extra ? catalogue.GetPlainGems(extra.GetPriceCent()) : 0);
            int share = catalogue.GetShareAbovePlain(gems, offer.GetPriceCent());
            if (int.Parse(offer.BadgeTextLine1[..^1], CultureInfo.InvariantCulture) > share)
                yield return $"{CatalogueReader.File}: package {offer.ID} claims {offer.BadgeTextLine1}, and its price bears out {share}%";
        }

        var bundles = catalogue.GetSegmentedDailyBundlesAll();
        for (int tier = 1; tier <= DailyBundlesEntity.HighestTier; tier++)
        {
            foreach (int version in (int[])[1, 2])
            {
                if (bundles.Count(bundle => bundle.TierNo == tier && bundle.Version == version) < IAPController.DailyBundleCount)
                    yield return $"{CatalogueReader.File}: tier {tier}, version {version} has too few daily bundles";
            }
        }
    }
}
