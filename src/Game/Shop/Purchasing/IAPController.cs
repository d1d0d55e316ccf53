namespace RibbonRoom;

/// <summary>The game's one door to the store. This part starts it and learns the prices.</summary>
public sealed partial class IAPController : BaseSubscriber
{
    public const string IAPPACKAGE_LABEL = "IapPackageController";
    public const int BundleIAPPackageMaxCount = 50;
    private const int BundleFetchRetryMaxCount = 7;
    private const float BundleRetrySeconds = 0.3f,
        ReconnectSeconds = 5;

    private static PlatformPlugin<IPaymentStore>? _seller;

    private readonly Dictionary<string, StoreProduct> _products = [];
    private bool _isConnected;
    private int _bundleFetchFailCount;

    /// <summary>A build for a platform that has a store sets this before the game starts.</summary>
    public static Func<IPaymentStore>? PlatformStore { get; set; }

    public static IAPController? Instance => MasterController.Instance?.IAPController;

    /// <summary>Where this is false, no offer opens by itself: it could only disappoint.</summary>
    public static bool TakesPayments => Instance != null && Seller.Ask(store => store.TakesPayments);

    /// <summary>The demo store needs no line, and one that doesn't say whether it has any is tried.</summary>
    public static bool IsReachable => Instance != null && (Seller.Ask(store => (bool?)store.IsReachable) ?? true);

    /// <summary>It lives for the whole run, in which several games may follow each other.</summary>
    private static PlatformPlugin<IPaymentStore> Seller =>
        _seller ??= new(
            () => PlatformStore?.Invoke() ?? new LocalPaymentStore(Settings.Get(LocalPaymentStore.Setting) != "none"),
            store =>
            {
                store.Purchased += order => Instance?.Deliver(order).Forget();
                store.PurchaseFailed += (productID, reason) => Instance?.OnPurchaseFailed(productID, reason).Forget();
            }
        );

    public IAPPackagesConfig IAPPackagesConfig { get; private set; } = null!;
    public IAPPackageManager IAPPackageManager { get; private set; } = null!;
    public IapPackageEntity Ledger { get; private set; } = new();

    public static IAPPackagesConfig GetIAPConfig() => Instance!.IAPPackagesConfig;

    public bool IsIAPLibraryInitialized() => _isConnected;

    public bool IsPackageInitialized(string platformPackageID) => _products.ContainsKey(platformPackageID);

    public StoreProduct? GetProductWithId(string productId) => _products.GetValueOrDefault(productId);

    public bool IsPurchasableThrowWarning(string platformPackageID, Node button)
    {
        if (IsPackageInitialized(platformPackageID) && IsReachable)
            return true;
        MasterController.Instance.CommonFactoryService.WarningTextFactory.ThrowInternetWarning(button.WorldPosition);
        return false;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        IAPPackagesConfig = IAPPackagesConfig.Load();
        IAPPackageManager = Node.Add<IAPPackageManager>();
        Ledger = JsonUtils.Load<IapPackageEntity>(IAPPACKAGE_LABEL) ?? new();
    }

    protected override void OnStart() => InitializePurchasing().Forget();

    private static ProductDefinition Define(string id, ShopBasePackage? package) =>
        new(id, package?.IsNonConsumable == true, package?.GetPriceCent() ?? 0, () => package?.Title ?? id);

    private async Task InitializePurchasing()
    {
        // The balance may rename products.
        await Async.Until(() => ConfigClient.FeaturesActivated, Life);
        while (!await Seller.Ask(store => store.Connect()))
        {
            LogManager.Log("IAPController OnInitializeFailed");
            await Async.Delay(ReconnectSeconds, Life);
        }

        _isConnected = true;
        LogManager.Log("IAPController OnInitialized Success: PASS");
        await LearnProducts();
        await RefetchOwnedPurchases("all product bundles fetched");
    }

    /// <summary>Asks the store for all that the configuration in force names.</summary>
    private async Task LearnProducts()
    {
        int count = IAPPackagesConfig.Packages.Count;
        int totalBundleCount = count > BundleIAPPackageMaxCount ? count / BundleIAPPackageMaxCount + 1 : 1;
        for (int index = 0; index < totalBundleCount; index++)
            await FetchProductsWithBundleIndex(index, totalBundleCount);
    }

    private async Task FetchProductsWithBundleIndex(int index, int totalBundleCount)
    {
        List<ProductDefinition> definitions =
        [
            .. IAPPackagesConfig
                .GetBundleWithIndex(index, totalBundleCount)
                .SelectMany(package => package.GetProductIDs().Select(id => Define(id, package))),
        ];
        if (index == 0)
        {
            definitions.AddRange(
                IAPPackagesConfig.CheapNoadsPackages.Keys.Select(id => Define(id, FindPackage(id)) with { IsNonConsumable = true })
            );
        }

        while (!await FetchProducts(definitions))
        {
            _bundleFetchFailCount = Math.Min(_bundleFetchFailCount + 1, BundleFetchRetryMaxCount);
            await Async.Delay(BundleRetrySeconds * (1 << _bundleFetchFailCount), Life);
            LogManager.Log($"IAPController FetchProducts bundle {index} failed. Retrying");
        }

        EventBus<MetaEvent.ShopConnectionInitialized>.Raise(new());
        LogManager.Log($"IAPController FetchProducts bundle {index} success");
    }

    private async Task<bool> FetchProducts(List<ProductDefinition> definitions)
    {
        if (await Seller.Ask(store => store.FetchProducts(definitions)) is not { } products)
            return false;
        LogManager.Log($"IAPController ArrangeLocalPrices count: {products.Count}");
        bool pricesChanged = false;
        foreach (var product in products)
        {
            _products[product.ID] = product;
            pricesChanged |= Ledger.AddNewLocalPrice(product);
        }

        if (pricesChanged)
            SaveWorker.Instance?.Save(IAPPACKAGE_LABEL, Ledger);
        return true;
    }
}
