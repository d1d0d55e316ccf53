/*
 * Turns the JSON catalogue into an IAPPackagesConfig whose packages refer to each other as
 * objects. ParseCatalogue takes the package entries out of the root, lets Json.NET fill the
 * remaining fields, and then builds the packages one by one, because the class of each depends on
 * the Kind in its entry. Links between packages are written as IDs, so SetRelatedPackages resolves
 * them in a second pass, once all packages exist.
 */
using Newtonsoft.Json.Linq;

namespace RibbonRoom;

/// <summary>Reads the package catalogue from its file.</summary>
public static class ShopCatalogueReader
{
    public const string FileName = "shop/packages.json";

    /// <summary>
    /// These fields hold IDs in the file but package objects in the class, so ParsePackage leaves
    /// them out and SetRelatedPackages fills them. A new field of this sort must be added in both
    /// places.
    /// </summary>
    private static readonly string[] PackageReferenceFieldNames =
    [
        nameof(ShopPackage.ExtraPackage),
        nameof(ShopPackage.PurchaserPackage),
        nameof(ShopPackage.RootPackage),
        nameof(ShopPackage.PurchaserTierPackages),
    ];

    public static IAPPackagesConfig ParseCatalogue(string json)
    {
        var root = JObject.Parse(json);
        var entries = root[nameof(IAPPackagesConfig.Packages)]!.Children<JObject>().ToList();
        // ShopPackage is abstract, so ToObject could not create the elements of this list itself.
        root.Remove(nameof(IAPPackagesConfig.Packages));
        var catalogue = root.ToObject<IAPPackagesConfig>()!;
        catalogue.Packages = entries.ConvertAll(ParsePackage);
        // Adds the prefix of the current store to these two product ids. The file contains all product ids without a prefix.
        var prefix = BuildConfig.Instance.GetShopPackageIdPrefix(GeneralUtils.GetPlatformName());
        catalogue.StylistRootPackageID = prefix + catalogue.StylistRootPackageID;
        catalogue.DesignerRootPackageID = prefix + catalogue.DesignerRootPackageID;
        SetRelatedPackages(catalogue.Packages, entries);
        return catalogue;
    }

    private static void SetRelatedPackages(List<ShopPackage> packages, List<JObject> entries)
    {
        // Pairs by position, which works because ConvertAll keeps the order of the entries.
        foreach (var (entry, package) in entries.Zip(packages))
        {
            package.ExtraPackage = Find(entry[nameof(package.ExtraPackage)]);
            package.PurchaserPackage = Find(entry[nameof(package.PurchaserPackage)]);
            package.RootPackage = Find(entry[nameof(package.RootPackage)]);
            package.PurchaserTierPackages = [.. entry[nameof(package.PurchaserTierPackages)]?.Select(Find) ?? []];
        }

        // A missing field gives a null ID, which equals no package's ID, so the link stays null.
        // An ID that is not in the catalogue also gives null.
        ShopPackage? Find(JToken? id) => packages.Find(package => package.ID == (int?)id);
    }

    private static ShopPackage ParsePackage(JObject entry)
    {
        var package = CreatePackage((string?)entry["Kind"] ?? "");
        // Uses the same product id for both phone stores.
        string productId = (string?)entry["Product"] ?? "";
        package.SerializedIOSPackageID = productId;
        package.SerializedAndroidPackageID = productId;
        var ownFields = entry.Properties().Where(member => !PackageReferenceFieldNames.Contains(member.Name));
        using var reader = new JObject(ownFields).CreateReader();
        // Runs after the product IDs are set, so an entry that has one of those serialized fields
        // itself replaces the shared ID.
        JsonSerializer.Create().Populate(reader, package);
        return package;
    }

    private static ShopPackage CreatePackage(string kind) =>
        kind switch
        {
            "Gem" => new ShopGemPackage(),
            "Tiered" => new ShopTieredPackage(),
            "Bundle" or "GemEnergyBundle" => new ShopBundlePackage(),
            "GemEnergyBooster" => new ShopGemEnergyBoosterPackage(),
            "InventorySlot" => new ShopInventorySlotPackage(),
            "OutOfEnergy" => new OutOfEnergyPackage(),
            "EnergyPopupOffer" => new EnergyPopupOfferPackage(),
            "NoAds" => new ShopNoAdsPackage(),
            _ => CreatePackageOfFeature(kind),
        };

    /// <summary>
    /// Asks the features in list order and takes the first package offered. A kind that none of
    /// them knows stops the loading of the whole catalogue.
    /// </summary>
    private static ShopPackage CreatePackageOfFeature(string kind)
    {
        foreach (var feature in FeatureList.AllFeatures)
        {
            var package = feature.CreateShopPackage(kind);
            if (package != null)
                return package;
        }
        throw new JsonException($"There is no kind of package called '{kind}'");
    }
}
