namespace Tests.ShopTests;

/// <summary>A payment store that reports only the purchases and failures that a test triggers. It can also throw exceptions.</summary>
public sealed class ScriptedPaymentStore : IPaymentStore
{
    private readonly List<StoreOrder> _unconfirmedOrders = [];
    private Action<StoreOrder>? _purchasedHandlers;
    private Action<string, PurchaseFailureReason>? _purchaseFailedHandlers;

    // Keeps only the handler that was added last. A test may use one store for several starts of the game, and only the game that was
    // started last is still running.
    public event Action<StoreOrder>? Purchased
    {
        add => _purchasedHandlers = value;
        remove => _purchasedHandlers = null;
    }

    public event Action<string, PurchaseFailureReason>? PurchaseFailed
    {
        add => _purchaseFailedHandlers = value;
        remove => _purchaseFailedHandlers = null;
    }

    public bool CanTakePayments => ReturnTrueOrThrow();
    public bool IsReachable => ReturnTrueOrThrow() && Device.IsOnline;

    /// <summary>The exception that all calls of the store throw, including its creation. Null if the store works.</summary>
    public Exception? ThrownException { get; set; }

    /// <summary>True if the tasks that the store returns fail later, instead of an exception in the call itself.</summary>
    public bool ThrowsInsideTasks { get; init; }

    /// <summary>Purchases that the store reports as soon as the game connects.</summary>
    public List<StoreOrder> PurchasesReportedOnConnect { get; init; } = [];

    /// <summary>The ids of products that the player owns forever.</summary>
    public List<string>? OwnedProductIds { get; set; } = [];
    public Task<bool> ConnectResponse { get; set; } = Task.FromResult(true);

    /// <summary>Returns whether the nth request for products fails.</summary>
    public Predicate<int> ShouldRefuseProductRequest { get; init; } = _ => false;

    /// <summary>The response to requests for products. If null, the store has every product.</summary>
    public Task<List<StoreProduct>?>? ProductsResponse { get; set; }
    public List<(double Time, int Count)> ProductRequests { get; } = [];
    public List<StoreOrder> ConfirmedOrders { get; } = [];

    /// <summary>The number of the pending purchase that was started last.</summary>
    public string? LastPendingPurchaseNumber { get; private set; }

    public IPaymentStore Create() => ThrowsInsideTasks || ReturnTrueOrThrow() ? this : null!;

    public void ReportPurchase(string product, string transaction, string? pendingPurchaseNumber = null)
    {
        _unconfirmedOrders.Add(new(product, transaction, pendingPurchaseNumber));
        _purchasedHandlers?.Invoke(_unconfirmedOrders[^1]);
    }

    public void ReportFailure(string product, PurchaseFailureReason reason) => _purchaseFailedHandlers?.Invoke(product, reason);

    public Task<bool> Connect()
    {
        PurchasesReportedOnConnect.Concat(_unconfirmedOrders).ToList().ForEach(order => _purchasedHandlers?.Invoke(order));
        return RespondOrThrow(ConnectResponse);
    }

    public Task<List<StoreProduct>?> FetchProducts(IReadOnlyList<ProductDefinition> products)
    {
        ProductRequests.Add((Time.GameSeconds, products.Count));
        return RespondOrThrow(
            ProductsResponse
                ?? Task.FromResult<List<StoreProduct>?>(
                    ShouldRefuseProductRequest(ProductRequests.Count)
                        ? null
                        : [.. products.Select(each => new StoreProduct(each.ID, "2,29 €"))]
                )
        );
    }

    public Task<List<string>?> FetchOwnedProductIds() => RespondOrThrow(Task.FromResult(OwnedProductIds));

    public void Purchase(string productID, string? pendingPurchaseNumber)
    {
        LastPendingPurchaseNumber = pendingPurchaseNumber;
        ReturnTrueOrThrow();
    }

    public void ConfirmOrder(StoreOrder order)
    {
        ReturnTrueOrThrow();
        ConfirmedOrders.Add(order);
        _unconfirmedOrders.Remove(order);
    }

    /// <summary>Returns true or throws <see cref="ThrownException"/>.</summary>
    private bool ReturnTrueOrThrow() => ThrownException == null ? true : throw ThrownException;

    private async Task<T> ThrowAfterDelay<T>()
    {
        await Async.Delay(0.2f);
        throw ThrownException!;
    }

    private Task<T> RespondOrThrow<T>(Task<T> response)
    {
        if (ThrownException != null && ThrowsInsideTasks)
            return ThrowAfterDelay<T>();
        ReturnTrueOrThrow();
        return response;
    }
}
