/*
 * Brings the shop from startup to a usable state and keeps what the store returned. OnCreate
 * builds the configuration, offers, ledger and purchase process, then OnStart launches
 * ConnectToStore, which connects, fetches the products batch by batch and finally restores owned
 * purchases. FetchProducts is where each response ends up: it fills the product table that the
 * lookups read and records local prices in the ledger. Store events take a separate path, through
 * SubscribeToStoreEvents to PurchaseProcess. The waits in the startup sequence end with
 * DestroyToken.
 */
namespace RibbonRoom;

/// <summary>Connects the game to the payment store, and fetches the products with their prices.</summary>
public sealed partial class IAPController : GameComponent
{
    public const string PurchaseLedgerSaveKey = "IapPackageController";

    /// <summary>
    /// Holds only products that the store has returned, so a missing id means not fetched yet or
    /// not offered. A later fetch replaces the entry with the newer price.
    /// </summary>
    private readonly Dictionary<string, StoreProduct> _productsById = [];

    public static IAPController? Instance => GameRoot.Instance?.IAPController;

    /// <summary>True if the player can buy something for money.</summary>
    public static bool CanTakePayments => Instance != null && PaymentStore.CallPluginAndLogErrors(store => store.CanTakePayments);

    /// <summary>True if the store can be reached now. Also true if the store does not report whether it can be reached.</summary>
    public static bool IsStoreReachable =>
        Instance != null && (PaymentStore.CallPluginAndLogErrors(store => (bool?)store.IsReachable) ?? true);

    internal static PlatformPlugin<IPaymentStore> PaymentStore => PlatformServices.Current.PaymentStore;

    public IAPPackagesConfig IAPPackagesConfig { get; private set; } = null!;
    public ShopOfferManager ShopOfferManager { get; private set; } = null!;
    public PurchaseLedgerEntity PurchaseLedger { get; private set; } = null!;
    public PurchaseProcess PurchaseProcess { get; private set; } = null!;

    /// <summary>
    /// The handlers look up Instance when an event arrives, not when they are attached, so they
    /// reach the controller that exists at that moment. Without one, the event is dropped here.
    /// </summary>
    internal static void SubscribeToStoreEvents(IPaymentStore store)
    {
        store.Purchased += order => Instance?.PurchaseProcess.GrantAndConfirmPaidOrder(order).FireAndForget();
        store.PurchaseFailed += (productID, reason) => Instance?.PurchaseProcess.OnPurchaseFailed(productID, reason).FireAndForget();
    }

    public static IAPPackagesConfig GetPackagesConfig() => Instance!.IAPPackagesConfig;

    public bool IsProductFetched(string productId) => _productsById.ContainsKey(productId);

    public StoreProduct? FindProduct(string productId) => _productsById.GetValueOrDefault(productId);

    /// <summary>
    /// Requires a fetched product as well as a reachable store, and shows the same connection
    /// warning at the button if either is missing.
    /// </summary>
    public bool CanPurchaseOrShowWarning(string productId, Node button)
    {
        if (IsProductFetched(productId) && IsStoreReachable)
            return true;
        CurrentGame.WarningTexts.ShowConnectionWarning(button.WorldPosition);
        return false;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        IAPPackagesConfig = IAPPackagesConfig.Load();
        ShopOfferManager = Node.AddComponent<ShopOfferManager>();
        // The ledger must exist before the next line, because PurchaseProcess receives this same
        // object. A player without a save starts with an empty one.
        PurchaseLedger = StoredSaves.LoadSave<PurchaseLedgerEntity>(PurchaseLedgerSaveKey) ?? new();
        PurchaseProcess = new(this, PurchaseLedger);
    }

    protected override void OnStart() => ConnectToStore().FireAndForget();

    public const int MaxProductsPerFetch = 50;
    private const int MaxFetchRetryDelayDoublings = 7;
    private const float BaseFetchRetryDelaySeconds = 0.3f,
        ReconnectDelaySeconds = 5;

    /// <summary>
    /// Set once connecting succeeds and not cleared when the network drops, which is why
    /// RestorePurchases also checks IsStoreReachable.
    /// </summary>
    private bool _isConnectedToStore;
    /// <summary>
    /// Carries over between batches, so a later batch continues from the delay already reached.
    /// </summary>
    private int _fetchFailureCount;

    public bool IsConnectedToStore() => _isConnectedToStore;

    private async Task ConnectToStore()
    {
        // Waits until the remote features are active, because their balance values can change product ids.
        await Async.WaitUntil(() => CurrentGame.IsRemoteConfigActivated, DestroyToken);
        while (!await PaymentStore.CallPluginAndLogErrors(store => store.ConnectToStore()))
        {
            LogManager.Log("IAPController OnInitializeFailed");
            await Async.Delay(ReconnectDelaySeconds, DestroyToken);
        }

        // Set before the products arrive, so the player can already ask for a restore while
        // batches are still loading.
        _isConnectedToStore = true;
        LogManager.Log("IAPController OnInitialized Success: PASS");
        await FetchAllProducts();
        await FetchAndRestorePurchases("all product bundles fetched");
    }

    private async Task FetchAllProducts()
    {
        int count = IAPPackagesConfig.Packages.Count;
        // Integer division plus one keeps the average slice below the limit: 120 packages give 120
        // / 50 + 1 = 3 slices, 100 also give 3, and 50 or fewer give 1.
        int sliceCount = count > MaxProductsPerFetch ? count / MaxProductsPerFetch + 1 : 1;
        for (int index = 0; index < sliceCount; index++)
            await FetchProductBatch(index, sliceCount);
    }

    private async Task FetchProductBatch(int batchIndex, int batchCount)
    {
        var definitions = CreateProductDefinitions(IAPPackagesConfig.GetPackagesOfFetchBatch(batchIndex, batchCount));
        // The discounted products are not tied to a slice, so they go along with the first batch
        // only and are requested once.
        if (batchIndex == 0)
            definitions.AddRange(CreateDiscountedProductDefinitions());
        // Repeats until the store responds. Batches run one after another, so a failing one holds
        // back those behind it and the restore that follows.
        while (!await FetchProducts(definitions))
        {
            await WaitBeforeFetchRetry();
            LogManager.Log($"IAPController FetchProducts bundle {batchIndex} failed. Retrying");
        }
        // Raised after each batch, so listeners can be called several times, with only part of the
        // products present at first.
        EventBus<HomeScreenEvents.PaymentStoreConnected>.Raise(new());
        LogManager.Log($"IAPController FetchProducts bundle {batchIndex} success");
    }

    private async Task WaitBeforeFetchRetry()
    {
        _fetchFailureCount = Math.Min(_fetchFailureCount + 1, MaxFetchRetryDelayDoublings);
        // The delay doubles with each failure: 0.3 × 2 = 0.6 seconds after the first, 1.2 after
        // the second, and at most 0.3 × 128 = 38.4 once the count reaches 7.
        await Async.Delay(BaseFetchRetryDelaySeconds * (1 << _fetchFailureCount), DestroyToken);
    }

    internal Task<bool> FetchProduct(string productId) => FetchProducts([CreateProductDefinition(productId)]);

    private ProductDefinition CreateProductDefinition(string productId) =>
        CreateProductDefinition(productId, IAPPackagesConfig.FindPackageByFullPriceOrDiscountedProductId(productId));

    /// <summary>
    /// Without a package, the product counts as consumable, costs 0 cents and uses its id as title.
    /// The title is a function, so it is read when asked for and follows a change of language.
    /// </summary>
    private static ProductDefinition CreateProductDefinition(string id, ShopPackage? package) =>
        new(id, package?.IsNonConsumable == true, package?.GetPriceInCents() ?? 0, () => package?.Title ?? id);

    private static List<ProductDefinition> CreateProductDefinitions(List<ShopPackage> packages)
    {
        List<ProductDefinition> definitions = [];
        foreach (var package in packages)
        {
            foreach (string productId in package.GetAllProductIds())
                definitions.Add(CreateProductDefinition(productId, package));
        }
        return definitions;
    }

    /// <summary>
    /// Marks these products as non-consumable whatever the package found for them says.
    /// </summary>
    private IEnumerable<ProductDefinition> CreateDiscountedProductDefinitions()
    {
        foreach (string productId in IAPPackagesConfig.CheapNoadsPackages.Keys)
            yield return CreateProductDefinition(productId) with
            {
                IsNonConsumable = true,
            };
    }

    /// <summary>
    /// Returns false only when the store gives no response, which makes FetchProductBatch retry. An
    /// empty list counts as success, and products missing from the response are not requested
    /// again.
    /// </summary>
    private async Task<bool> FetchProducts(List<ProductDefinition> definitions)
    {
        var products = await PaymentStore.CallPluginAndLogErrors(store => store.FetchProducts(definitions));
        if (products is null)
            return false;
        LogManager.Log($"IAPController ArrangeLocalPrices count: {products.Count}");
        bool pricesChanged = false;
        foreach (var product in products)
        {
            _productsById[product.ID] = product;
            bool isNewPrice = PurchaseLedger.TrySavePriceInLocalCurrency(product);
            if (isNewPrice)
                pricesChanged = true;
        }

        // Saves once after the loop rather than for each product, and not at all if the prices
        // were already known.
        if (pricesChanged)
            QueuedSaveWriter.Instance?.QueueSave(PurchaseLedgerSaveKey, PurchaseLedger);
        return true;
    }
}
