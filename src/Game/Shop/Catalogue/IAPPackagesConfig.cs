namespace RibbonRoom;

/// <summary>The catalogue of all packages that are sold for money.</summary>
public sealed partial class IAPPackagesConfig
{
    public const string DailyBundleTag = "segmented_daily";
    public const string StarterPackTag = "starter_pack";
    public const string BoardEventOfferPopupTag = "board_event_offer_popup";
    public const string SpecialOfferTag = "special_offer";
    private const string ProductIdSuffixFor25PercentDiscount = "_25discount_";

    public List<ShopPackage> Packages = [];

    [ContentReference(ContentReferenceKind.Product)]
    public List<string> NoAdsPackageIDs = [];
    public List<int> ShopGemPackageIDs = [];

    /// <summary>The product ids of full-price packages, by the product id of their discounted variant.</summary>
    public Dictionary<string, string> CheapNoadsPackages = [];

    public int NoAdsID;
    public int NoAdsBundleID;

    [ContentReference(ContentReferenceKind.Product)]
    public string StylistRootPackageID = "";

    [ContentReference(ContentReferenceKind.Product)]
    public string DesignerRootPackageID = "";

    public static IAPPackagesConfig Load()
    {
        var catalogue = Assets.Parse(ShopCatalogueReader.FileName, ShopCatalogueReader.ParseCatalogue);
        if (catalogue.FindConfigError() is { } fault)
            LogManager.LogWarningAlways(fault);
        return catalogue;
    }

    public string? FindConfigError()
    {
        HashSet<int> seen = [];
        foreach (var package in Packages)
        {
            if (!seen.Add(package.ID))
                return $"two packages have the ID {package.ID}";
            if (!string.Equals(package.SerializedAndroidPackageID, package.SerializedIOSPackageID, StringComparison.OrdinalIgnoreCase))
                return $"package {package.ID} has different product IDs for iOS and Android";
        }

        return null;
    }

    /// <param name="productId">A store product id, not a package id.</param>
    public ShopPackage? FindPackageByProductId(string? productId) =>
        Packages.Find(package => package.GetProductId() == productId)
        ?? Packages.Find(package => package.IsNonConsumable && package.GetAllProductIds().Contains(productId!));

    /// <summary>Like <see cref="FindPackageByProductId"/>, but also finds the package of a discounted product.</summary>
    public ShopPackage? FindPackageByFullPriceOrDiscountedProductId(string productId) =>
        FindPackageByProductId(GetFullPriceProductId(productId));

    public bool IsNoAdsProduct(string productId) =>
        NoAdsPackageIDs.Contains(productId)
        || NoAdsPackageIDs.Contains(GetFullPriceProductId(productId))
        || FindPackageByFullPriceOrDiscountedProductId(productId)?.EndsAds == true;

    /// <summary>Returns the id of the full-price product that belongs to a discounted product.</summary>
    private string GetFullPriceProductId(string productId) =>
        CheapNoadsPackages.GetValueOrDefault(productId) ?? productId.Split(ProductIdSuffixFor25PercentDiscount)[0];

    public List<ShopGemPackage> GetShopGemPackagesSortedByPrice() =>
        [
            .. Packages
                .OfType<ShopGemPackage>()
                .Where(package => ShopGemPackageIDs.Contains(package.ID) && !package.Contents.IsEmpty)
                .OrderBy(package => package.GetPriceInCents()),
        ];

    /// <summary>
    /// Returns how many gems the player would get for this price in normal gem packs. For a price between those of two packs, the amount is
    /// interpolated. For a price above the most expensive pack, it is extrapolated.
    /// </summary>
    public float EstimateGemsInPackWithPrice(int priceCent)
    {
        int previousPrice = 0;
        int previousGems = 0;
        float gemsPerAdditionalCent = 0;
        foreach (var pack in GetShopGemPackagesSortedByPrice())
        {
            int price = pack.GetPriceInCents();
            int gems = pack.Contents.Gems;
            gemsPerAdditionalCent = (float)(gems - previousGems) / Math.Max(1, price - previousPrice);
            if (price >= priceCent)
                break;
            previousPrice = price;
            previousGems = gems;
        }
        return previousGems + gemsPerAdditionalCent * (priceCent - previousPrice);
    }

    /// <summary>Returns how many percent more gems a package gives than normal gem packs of the same price, rounded down.</summary>
    public int GetExtraGemPercent(float gems, int priceCent)
    {
        const float RoundingTolerance = 0.01f;
        float standardGems = MathF.Max(1, EstimateGemsInPackWithPrice(priceCent));
        return (int)(100 * gems / standardGems - 100 + RoundingTolerance);
    }

    public List<ShopTieredPackage> GetAllDailyBundles() => [.. GetPackagesWithTag(DailyBundleTag)];

    public List<ShopTieredPackage> GetDailyBundlesOfVersion(int bundleVersion) =>
        [.. GetPackagesWithTag(DailyBundleTag).Where(each => each.Version == bundleVersion)];

    public ShopTieredPackage? FindStarterPack() => GetPackagesWithTag(StarterPackTag).FirstOrDefault();

    /// <param name="productId">The product id, with or without the store's prefix.</param>
    public ShopTieredPackage? FindBoardEventOfferPackage(string productId) =>
        GetPackagesWithTag(BoardEventOfferPopupTag)
            .FirstOrDefault(each => each.GetProductId() == productId || each.SerializedAndroidPackageID == productId);

    public OutOfEnergyPackage? GetOutOfEnergyPackage() => Packages.OfType<OutOfEnergyPackage>().FirstOrDefault();

    public ShopInventorySlotPackage? GetInventorySlotPackage() => Packages.OfType<ShopInventorySlotPackage>().FirstOrDefault();

    public ShopNoAdsPackage? GetShopNoAdsPackage() => Packages.Find(package => package.ID == NoAdsID) as ShopNoAdsPackage;

    public ShopGemPackage? GetNoAdsBundlePackage() => Packages.Find(package => package.ID == NoAdsBundleID) as ShopGemPackage;

    public List<ShopPackage> GetStylistAndDesignerPackages() => Packages.FindAll(IsStylistOrDesignerPackage);

    public bool IsStylistOrDesignerPackage(ShopPackage? package) =>
        package?.GetProductId() is { } id && (id == StylistRootPackageID || id == DesignerRootPackageID);

    /// <summary>Divides the catalogue into equal slices and returns one of them. The last slice also gets the remainder.</summary>
    public List<ShopPackage> GetPackagesOfFetchBatch(int batchIndex, int batchCount)
    {
        int size = Packages.Count / batchCount;
        int start = size * batchIndex;
        bool isLastSlice = batchIndex + 1 == batchCount;
        int end = isLastSlice ? Packages.Count : start + size;
        LogManager.LogAlways($"IAPController Total Package Count: {Packages.Count} GetBundleWithIndex start: {start} end: {end - 1}");
        return Packages[start..end];
    }

    private IEnumerable<ShopTieredPackage> GetPackagesWithTag(string tag) =>
        Packages.OfType<ShopTieredPackage>().Where(package => package.Tag == tag && !package.Contents.IsEmpty);
}
