namespace RibbonRoom;

/// <summary>Connects the game with the payment store. All communication with the store goes through this class.</summary>
public sealed partial class IAPController : GameComponent
{
    public const string PurchaseLedgerSaveKey = "IapPackageController";

    private static PlatformPlugin<IPaymentStore>? _paymentStore;

    private readonly Dictionary<string, StoreProduct> _productsById = [];

    /// <summary>Creates the payment store. Builds for other platforms set this before the game starts.</summary>
    public static Func<IPaymentStore>? PlatformPaymentStoreFactory { get; set; }

    public static IAPController? Instance => GameRoot.Instance?.IAPController;

    /// <summary>True if the player can buy something for money.</summary>
    public static bool CanTakePayments => Instance != null && PaymentStore.CallPluginAndLogErrors(store => store.CanTakePayments);

    /// <summary>True if the store can be reached now. Also true if the store does not report whether it can be reached.</summary>
    public static bool IsStoreReachable =>
        Instance != null && (PaymentStore.CallPluginAndLogErrors(store => (bool?)store.IsReachable) ?? true);

    /// <summary>The payment store. The same object is used again when the game restarts in the same process.</summary>
    private static PlatformPlugin<IPaymentStore> PaymentStore =>
        _paymentStore ??= new(
            () =>
                PlatformPaymentStoreFactory?.Invoke()
                ?? new LocalPaymentStore(AppSettings.Get(LocalPaymentStore.PaymentStoreSettingName) != "none"),
            store =>
            {
                store.Purchased += order => Instance?.GrantAndConfirmPaidOrder(order).FireAndForget();
                store.PurchaseFailed += (productID, reason) => Instance?.OnPurchaseFailed(productID, reason).FireAndForget();
            }
        );

    public IAPPackagesConfig IAPPackagesConfig { get; private set; } = null!;
    public ShopOfferManager ShopOfferManager { get; private set; } = null!;
    public PurchaseLedgerEntity PurchaseLedger { get; private set; } = new();

    public static IAPPackagesConfig GetPackagesConfig() => Instance!.IAPPackagesConfig;

    public bool IsProductFetched(string productId) => _productsById.ContainsKey(productId);

    public StoreProduct? FindProduct(string productId) => _productsById.GetValueOrDefault(productId);

    public bool CanPurchaseOrShowWarning(string productId, Node button)
    {
        if (IsProductFetched(productId) && IsStoreReachable)
            return true;
        GameRoot.Instance.CrossSceneViewPool.WarningTextFactory.ShowConnectionWarning(button.WorldPosition);
        return false;
    }

    protected override void OnCreate()
    {
        base.OnCreate();
        IAPPackagesConfig = IAPPackagesConfig.Load();
        ShopOfferManager = Node.AddComponent<ShopOfferManager>();
        PurchaseLedger = JsonUtils.LoadSave<PurchaseLedgerEntity>(PurchaseLedgerSaveKey) ?? new();
    }

    protected override void OnStart() => ConnectToStore().FireAndForget();
}
