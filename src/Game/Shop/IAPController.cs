namespace VevazAzovaz.Shop;

/// <summary>The door to the store. The desktop has none, so its catalogue is empty and no offer runs.</summary>
public partial class IAPController
{
    private const string DailyJackpotProduct = "daily_spin3_1.99";

    public IAPPackagesConfig IAPPackagesConfig { get; } = new();
    public IAPPackageManager IAPPackageManager { get; } = new();

    /// <summary>The packages that may open by themselves only once.</summary>
    public List<string> GetLimitedAutoPopupRootPackages() => [];

    public bool IsDailyJackpotTodayPurchased(bool isTimeParallel) =>
        MasterController.Instance.BoardEntity.Meta.GetTodayPurchaseItemEntities(isTimeParallel)
            .Exists(purchase => purchase.GetPackageID().Contains(DailyJackpotProduct));
}

/// <summary>The catalogue of packages.</summary>
public partial class IAPPackagesConfig
{
    public List<ShopBasePackage> GetAllPackageData() => [];
}

/// <summary>Decides which offers are running.</summary>
public partial class IAPPackageManager
{
    public bool StarterPackActive() => false;

    public bool OutOfEnergyPackActive() => false;
}
