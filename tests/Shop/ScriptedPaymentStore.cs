/*
 * Stands in for a real payment store, with a test deciding when payments, failures and exceptions
 * happen. The game subscribes its handlers, connects and calls Purchase, which only notes the
 * pending number; the outcome comes later through ReportPurchase or ReportFailure. An order stays
 * unconfirmed until ConfirmOrder, and each connection reports the unconfirmed ones again. While
 * ExceptionToThrow is set, calls fail at once or through their task.
 */
namespace Tests.ShopTests;

/// <summary>A payment store that reports only what a test triggers.</summary>
public sealed class ScriptedPaymentStore : IPaymentStore
{
    /// <summary>
    /// Outlives a restart of the game if the test passes the same store on.
    /// </summary>
    private readonly List<StoreOrder> _unconfirmedOrders = [];
    private Action<StoreOrder>? _purchasedHandlers;
    private Action<string, PurchaseFailureReason>? _purchaseFailedHandlers;

    // Keeps only the last handler, because a test may start the game several times.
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

    /// <summary>All calls throw this exception, even the store's creation.</summary>
    public Exception? ExceptionToThrow { get; set; }

    /// <summary>True if the returned tasks fail later, instead of the call itself.</summary>
    public bool ThrowsAsynchronously { get; init; }

    public List<StoreOrder> PurchasesReportedOnConnect { get; init; } = [];

    public List<string>? OwnedProductIds { get; set; } = [];
    public Task<bool> ConnectResponse { get; set; } = Task.FromResult(true);

    /// <summary>
    /// Receives the number of the request, counted from 1. A refused request is answered with null
    /// instead of a list.
    /// </summary>
    public Predicate<int> ShouldRefuseNthProductRequest { get; init; } = _ => false;

    /// <summary>If null, the store has every product.</summary>
    public Task<List<StoreProduct>?>? ProductsResponse { get; set; }
    public List<(double Time, int Count)> ProductRequests { get; } = [];
    public List<StoreOrder> ConfirmedOrders { get; } = [];

    public string? LastPendingPurchaseNumber { get; private set; }

    /// <summary>
    /// The null is never returned, since ReturnTrueOrThrow either returns true or throws. If
    /// failures come asynchronously, creation succeeds.
    /// </summary>
    public IPaymentStore GetPaymentStoreOrThrow() => ThrowsAsynchronously || ReturnTrueOrThrow() ? this : null!;

    public void ReportPurchase(string product, string transaction, string? pendingPurchaseNumber = null)
    {
        // Added before the handler runs, because the handler may confirm the order at once and
        // ConfirmOrder must then find it in the list.
        _unconfirmedOrders.Add(new(product, transaction, pendingPurchaseNumber));
        _purchasedHandlers?.Invoke(_unconfirmedOrders[^1]);
    }

    public void ReportFailure(string product, PurchaseFailureReason reason) => _purchaseFailedHandlers?.Invoke(product, reason);

    public Task<bool> ConnectToStore()
    {
        // ToList takes a copy, since a handler that confirms its order changes the list during the
        // loop.
        PurchasesReportedOnConnect.Concat(_unconfirmedOrders).ToList().ForEach(order => _purchasedHandlers?.Invoke(order));
        return RespondOrThrow(ConnectResponse);
    }

    public Task<List<StoreProduct>?> FetchProducts(IReadOnlyList<ProductDefinition> products)
    {
        ProductRequests.Add((Time.GameSeconds, products.Count));
        return RespondOrThrow(
            ProductsResponse
                ?? Task.FromResult<List<StoreProduct>?>(
                    ShouldRefuseNthProductRequest(ProductRequests.Count)
                        ? null
                        : [.. products.Select(each => new StoreProduct(each.ID, "2,29 €"))]
                )
        );
    }

    public Task<List<string>?> FetchOwnedProductIds() => RespondOrThrow(Task.FromResult(OwnedProductIds));

    public void Purchase(string productID, string? pendingPurchaseNumber)
    {
        // Noted before the possible exception, so a test can read the number even if the call
        // fails.
        LastPendingPurchaseNumber = pendingPurchaseNumber;
        ReturnTrueOrThrow();
    }

    public void ConfirmOrder(StoreOrder order)
    {
        // Throws before anything changes, so an order whose confirmation fails stays unconfirmed
        // and is reported at the next connection.
        ReturnTrueOrThrow();
        ConfirmedOrders.Add(order);
        _unconfirmedOrders.Remove(order);
    }

    private bool ReturnTrueOrThrow() => ExceptionToThrow == null ? true : throw ExceptionToThrow;

    private async Task<T> ThrowAfterDelay<T>()
    {
        await Async.Delay(0.2f);
        throw ExceptionToThrow!;
    }

    private Task<T> RespondOrThrow<T>(Task<T> response)
    {
        // Only calls that return a task can fail later. The others throw directly, whatever
        // ThrowsAsynchronously says.
        if (ExceptionToThrow != null && ThrowsAsynchronously)
            return ThrowAfterDelay<T>();
        ReturnTrueOrThrow();
        return response;
    }
}
