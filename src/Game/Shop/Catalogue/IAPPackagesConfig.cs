namespace RibbonRoom;

/// <summary>The catalogue: every package, and which of them the shop's sections and the offers sell.</summary>
public sealed partial class IAPPackagesConfig
{
    public const string SegmentedDailyTag = "segmented_daily";
    public const string StarterPackTag = "starter_pack";
    public const string BoardEventOfferPopupTag = "board_event_offer_popup";
    public const string SpecialOfferTag = "special_offer";

    public List<ShopBasePackage> Packages = [];

    [ContentReference(ContentReferenceKind.Product)]
    public List<string> NoAdsPackageIDs = [];
    public List<int> ShopGemPackageIDs = [];

    /// <summary>From a discounted store product to the one it stands for.</summary>
    public Dictionary<string, string> CheapNoadsPackages = [];

    public int NoAdsID;
    public int NoAdsBundleID;

    [ContentReference(ContentReferenceKind.Product)]
    public string StylistRootPackageID = "";

    [ContentReference(ContentReferenceKind.Product)]
    public string DesignerRootPackageID = "";

    public static IAPPackagesConfig Load()
    {
        var catalogue = CatalogueReader.ReadCatalogue(Assets.ReadText(CatalogueReader.FileName));
        if (catalogue.FindError() is { } fault)
            LogManager.LogWarningAlways(fault);
        return catalogue;
    }

    public string? FindError()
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

    /// <param name="productId">A store product, not a package's number.</param>
    public ShopBasePackage? FindPackageByProductId(string? productId) =>
        Packages.Find(package => package.GetProductId() == productId)
        ?? Packages.Find(package => package.IsNonConsumable && package.GetAllProductIds().Contains(productId!));

    public List<ShopGemPackage> GetShopGemPackages() =>
        [
            .. Packages
                .OfType<ShopGemPackage>()
                .Where(package => ShopGemPackageIDs.Contains(package.ID) && !package.Contents.IsEmpty)
                .OrderBy(package => package.GetPriceCent()),
        ];

    /// <summary>The gems that the plain packs give for that money, by which every other price is measured.</summary>
    public float GetStandardGemsForPrice(int priceCent)
    {
        var (price, gems) = (0, 0);
        float rate = 0;
        foreach (var pack in GetShopGemPackages())
        {
            rate = (float)(pack.Contents.Gems - gems) / Math.Max(1, pack.GetPriceCent() - price);
            if (pack.GetPriceCent() >= priceCent)
                break;
            (price, gems) = (pack.GetPriceCent(), pack.Contents.Gems);
        }

        return gems + rate * (priceCent - price);
    }

    /// <summary>By how many percent this is more than the plain packs give for the money; never more than is true.</summary>
    public int GetExtraGemPercent(float gems, int priceCent) =>
        (int)(100 * gems / MathF.Max(1, GetStandardGemsForPrice(priceCent)) - 100 + 0.01f);

    public List<ShopTieredPackage> GetAllSegmentedDailyBundles() => [.. GetPackagesWithTag(SegmentedDailyTag)];

    public List<ShopTieredPackage> GetSegmentedDailyBundles(int version) =>
        [.. GetPackagesWithTag(SegmentedDailyTag).Where(each => each.Version == version)];

    public ShopTieredPackage? FindStarterPack() => GetPackagesWithTag(StarterPackTag).FirstOrDefault();

    /// <param name="productId">The product, with or without the store's prefix.</param>
    public ShopTieredPackage? FindBoardEventOfferPackage(string productId) =>
        GetPackagesWithTag(BoardEventOfferPopupTag)
            .FirstOrDefault(each => each.GetProductId() == productId || each.SerializedAndroidPackageID == productId);

    public ShopOutOfEnergyPackage? GetOutOfEnergyPackage() => Packages.OfType<ShopOutOfEnergyPackage>().FirstOrDefault();

    public ShopInventorySlotPackage? GetInventorySlotPackage() => Packages.OfType<ShopInventorySlotPackage>().FirstOrDefault();

    public ShopNoAdsPackage? GetShopNoAdsPackage() => Packages.Find(package => package.ID == NoAdsID) as ShopNoAdsPackage;

    public ShopGemPackage? GetNoAdsBundlePackage() => Packages.Find(package => package.ID == NoAdsBundleID) as ShopGemPackage;

    public List<ShopBasePackage> GetSpecialPopupOffers() => Packages.FindAll(IsStylistOrDesignerPackage);

    public bool IsStylistOrDesignerPackage(ShopBasePackage? package) =>
        package?.GetProductId() is { } id && (id == StylistRootPackageID || id == DesignerRootPackageID);

    /// <summary>One of equal slices of the catalogue; the last takes the remainder.</summary>
    public List<ShopBasePackage> GetSliceOfPackages(int sliceIndex, int sliceCount)
    {
        int size = Packages.Count / sliceCount,
            start = size * sliceIndex,
            end = sliceIndex + 1 == sliceCount ? Packages.Count : start + size;
        LogManager.LogAlways($"IAPController Total Package Count: {Packages.Count} GetBundleWithIndex start: {start} end: {end - 1}");
        return Packages[start..end];
    }

    private IEnumerable<ShopTieredPackage> GetPackagesWithTag(string tag) =>
        Packages.OfType<ShopTieredPackage>().Where(package => package.Tag == tag && !package.Contents.IsEmpty);
}
