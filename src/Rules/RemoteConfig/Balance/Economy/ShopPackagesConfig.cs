namespace RibbonRoom;

/// <summary>The prices and contents of the shop's packages.</summary>
public class ShopPackagesConfig : RemoteConfig<ShopPackagesConfig>
{
    protected override string ConfigName => "default_shop_config";

    public bool NewShopActive;
    public bool DesignerAndStylistActive;
    public int OutOfEnergyPackDailyCap;
    public int OutOfEnergyPackLevel;

    // The packages. They can be in any of these lists, whose names come from older versions of the game.
    public List<PackageConfig> BalanceShopPackageList = [];
    public List<PackageConfig> BundlePackageList = [];
    public List<PackageConfig> EnergyPopupPackageList = [];
    public List<PackageConfig> GemEnergyBundleList = [];
    public List<PackageConfig> GemEnergyBoosterList = [];
    public List<PackageConfig> GemPackageList = [];
    public List<PackageConfig> InventorySlotPackageList = [];
    public List<PackageConfig> OutOfEnergyPackageList = [];
    public List<PackageConfig> TieredPackageList = [];
    public List<PackageConfig> BoardEventPackageList = [];

    /// <summary>The entries of all lists. If a package has several entries, the first one has priority.</summary>
    [JsonIgnore]
    public IEnumerable<PackageConfig> Packages =>
        [
            .. BundlePackageList,
            .. EnergyPopupPackageList,
            .. GemEnergyBundleList,
            .. GemEnergyBoosterList,
            .. GemPackageList,
            .. InventorySlotPackageList,
            .. OutOfEnergyPackageList,
            .. TieredPackageList,
            .. BoardEventPackageList,
            .. BalanceShopPackageList,
        ];
}
