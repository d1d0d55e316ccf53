namespace Tests.ShopTests;

/// <summary>A payment store that reports only the purchases and failures that a test reports through it. It can also throw exceptions.</summary>
public sealed class ScriptedPaymentStore : IPaymentStore
{
    private readonly List<StoreOrder> _unconfirmed = [];
    private Action<StoreOrder>? _purchased;
    private Action<string, PurchaseFailureReason>? _failed;

    // A test may use one store for several starts of the game. Only the game that was started last is still running.
    public event Action<StoreOrder>? Purchased
    {
        add => _purchased = value;
        remove => _purchased = null;
    }

    public event Action<string, PurchaseFailureReason>? PurchaseFailed
    {
        add => _failed = value;
        remove => _failed = null;
    }

    public bool CanTakePayments => ThrowIfBroken();
    public bool IsReachable => ThrowIfBroken() && Device.IsOnline;

    /// <summary>The exception that all calls of the store throw, including its creation. Null if the store works.</summary>
    public Exception? ThrownException { get; set; }

    /// <summary>True if the tasks that the store returns fail later, instead of an exception in the call itself.</summary>
    public bool ThrowsFromTasks { get; init; }

    /// <summary>Purchases that the store reports as soon as the game connects.</summary>
    public List<StoreOrder> EarlierPurchases { get; init; } = [];

    /// <summary>The ids of products that the player owns forever.</summary>
    public List<string>? OwnedProductIds { get; set; } = [];
    public Task<bool> ConnectResult { get; set; } = Task.FromResult(true);

    /// <summary>Returns whether the nth request for products fails.</summary>
    public Predicate<int> IsFetchRefused { get; init; } = _ => false;

    /// <summary>The response to requests for products. If null, the store has every product.</summary>
    public Task<List<StoreProduct>?>? ProductsResponse { get; set; }
    public List<(double Time, int Count)> ProductRequests { get; } = [];
    public List<StoreOrder> ConfirmedOrders { get; } = [];

    /// <summary>The number of the pending purchase that was started last.</summary>
    public string? LastPendingPurchaseNumber { get; private set; }

    public IPaymentStore Create() => ThrowsFromTasks || ThrowIfBroken() ? this : null!;

    public void ReportPurchase(string product, string transaction, string? pendingPurchaseNumber = null)
    {
        _unconfirmed.Add(new(product, transaction, pendingPurchaseNumber));
        _purchased?.Invoke(_unconfirmed[^1]);
    }

    public void ReportFailure(string product, PurchaseFailureReason reason) => _failed?.Invoke(product, reason);

    public Task<bool> Connect()
    {
        EarlierPurchases.Concat(_unconfirmed).ToList().ForEach(order => _purchased?.Invoke(order));
        return Respond(ConnectResult);
    }

    public Task<List<StoreProduct>?> FetchProducts(IReadOnlyList<ProductDefinition> products)
    {
        ProductRequests.Add((Time.GameSeconds, products.Count));
        return Respond(
            ProductsResponse
                ?? Task.FromResult<List<StoreProduct>?>(
                    IsFetchRefused(ProductRequests.Count) ? null : [.. products.Select(each => new StoreProduct(each.ID, "2,29 €"))]
                )
        );
    }

    public Task<List<string>?> FetchOwnedProductIds() => Respond(Task.FromResult(OwnedProductIds));

    public void Purchase(string productID, string? pendingPurchaseNumber)
    {
        LastPendingPurchaseNumber = pendingPurchaseNumber;
        ThrowIfBroken();
    }

    public void ConfirmOrder(StoreOrder order)
    {
        ThrowIfBroken();
        ConfirmedOrders.Add(order);
        _unconfirmed.Remove(order);
    }

    /// <summary>Returns true or throws <see cref="ThrownException"/>.</summary>
    private bool ThrowIfBroken() => ThrownException == null ? true : throw ThrownException;

    private async Task<T> ThrowLater<T>()
    {
        await Async.Delay(0.2f);
        throw ThrownException!;
    }

    private Task<T> Respond<T>(Task<T> answer)
    {
        if (ThrownException != null && ThrowsFromTasks)
            return ThrowLater<T>();
        ThrowIfBroken();
        return answer;
    }
}
