namespace RibbonRoom;

/// <summary>The prices and contents of the shop's packages.</summary>
public class BalanceShopConfigModel : RemoteConfig<BalanceShopConfigModel>
{
    protected override string ConfigName => "default_shop_config";

    public bool NewShopActive;
    public bool DesignerAndStylistActive;
    public int OutOfEnergyPackDailyCap;
    public int OutOfEnergyPackLevel;

    // One list would be enough, but older configs use all of these names. An entry works in any of the lists.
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

    /// <summary>All entries. If a package has several entries, the first one has priority. The general list comes last.</summary>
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
