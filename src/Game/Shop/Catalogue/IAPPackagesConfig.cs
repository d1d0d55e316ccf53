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
        var catalogue = CatalogueReader.Read(Assets.Text(CatalogueReader.File));
        if (catalogue.FindFault() is { } fault)
            LogManager.LogWarningToAll(fault);
        return catalogue;
    }

    public string? FindFault()
    {
        HashSet<int> seen = [];
        foreach (var package in Packages)
        {
            if (!seen.Add(package.ID))
                return "DUPLICATE PACKAGE ID !!!!!";
            if (!string.Equals(package.SerializedAndroidPackageID, package.SerializedIOSPackageID, StringComparison.OrdinalIgnoreCase))
                return "IOS -ANDROID DIFFERENT PACKAGE ID !!!!!";
        }

        return null;
    }

    /// <param name="id">A store product, not a package's number.</param>
    public ShopBasePackage? GetPackageByID(string? id) =>
        Packages.Find(package => package.GetPlatformBasedPackageID() == id)
        ?? Packages.Find(package => package.IsNonConsumable && package.GetProductIDs().Contains(id!));

    public List<ShopGemPackage> GetShopGemPackages() =>
        [
            .. Packages
                .OfType<ShopGemPackage>()
                .Where(package => ShopGemPackageIDs.Contains(package.ID) && !package.Contents.IsEmpty)
                .OrderBy(package => package.GetPriceCent()),
        ];

    /// <summary>The gems that the plain packs give for that money, by which every other price is measured.</summary>
    public float GetPlainGems(int priceCent)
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
    public int GetShareAbovePlain(float gems, int priceCent) => (int)(100 * gems / MathF.Max(1, GetPlainGems(priceCent)) - 100 + 0.01f);

    public List<ShopTieredPackage> GetSegmentedDailyBundlesAll() => [.. Tagged(SegmentedDailyTag)];

    public List<ShopTieredPackage> GetSegmentedDailyBundles(int version) =>
        [.. Tagged(SegmentedDailyTag).Where(each => each.Version == version)];

    public ShopTieredPackage? GetStarterPackPackage() => Tagged(StarterPackTag).FirstOrDefault();

    /// <param name="packageID">The product, with or without the store's prefix.</param>
    public ShopTieredPackage? GetActiveBoardEventOfferPopupPackage(string packageID) =>
        Tagged(BoardEventOfferPopupTag)
            .FirstOrDefault(each => each.GetPlatformBasedPackageID() == packageID || each.SerializedAndroidPackageID == packageID);

    public ShopOutOfEnergyPackage? GetOutOfEnergyPackage() => Packages.OfType<ShopOutOfEnergyPackage>().FirstOrDefault();

    public ShopInventorySlotPackage? GetInventorySlotPackage() => Packages.OfType<ShopInventorySlotPackage>().FirstOrDefault();

    public ShopNoAdsPackage? GetShopNoAdsPackage() => Packages.Find(package => package.ID == NoAdsID) as ShopNoAdsPackage;

    public ShopGemPackage? GetNoAdsBundlePackage() => Packages.Find(package => package.ID == NoAdsBundleID) as ShopGemPackage;

    public List<ShopBasePackage> GetSpecialPopupOffers() => Packages.FindAll(IsStylistOrDesigner);

    public bool IsStylistOrDesigner(ShopBasePackage? package) =>
        package?.GetPlatformBasedPackageID() is { } id && (id == StylistRootPackageID || id == DesignerRootPackageID);

    /// <summary>One of equal slices of the catalogue; the last takes the remainder.</summary>
    public List<ShopBasePackage> GetBundleWithIndex(int bundleIndex, int totalBundleCount)
    {
        int size = Packages.Count / totalBundleCount,
            start = size * bundleIndex,
            end = bundleIndex + 1 == totalBundleCount ? Packages.Count : start + size;
        LogManager.LogToAll($"IAPController Total Package Count: {Packages.Count} GetBundleWithIndex start: {start} end: {end - 1}");
        return Packages[start..end];
    }

    private IEnumerable<ShopTieredPackage> Tagged(string tag) =>
        Packages.OfType<ShopTieredPackage>().Where(package => package.Tag == tag && !package.Contents.IsEmpty);
}
