namespace RibbonRoom;

/// <summary>Prices and contents of the store packages.</summary>
public class BalanceShopConfigModel : RemoteConfig<BalanceShopConfigModel>
{
    protected override string ConfigName => "default_shop_config";

    public bool NewShopActive;
    public bool DesignerAndStylistActive;
    public int OutOfEnergyPackDailyCap;
    public int OutOfEnergyPackLevel;

    // One list would do. There are several as older records name them, and an entry counts in whichever it stands.
    public List<PackageEntry> BalanceShopPackageList = [];
    public List<PackageEntry> BundlePackageList = [];
    public List<PackageEntry> EnergyPopupPackageList = [];
    public List<PackageEntry> GemEnergyBundleList = [];
    public List<PackageEntry> GemEnergyBoosterList = [];
    public List<PackageEntry> GemPackageList = [];
    public List<PackageEntry> InventorySlotPackageList = [];
    public List<PackageEntry> OutOfEnergyPackageList = [];
    public List<PackageEntry> TieredPackageList = [];
    public List<PackageEntry> BoardEventPackageList = [];

    /// <summary>All entries; of two for the same package the first counts more. The list for any kind comes last.</summary>
    [JsonIgnore]
    public IEnumerable<PackageEntry> Packages =>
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
