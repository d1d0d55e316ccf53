namespace Tests.ShopTests;

/// <summary>A store whose answers a test gives.</summary>
public sealed class ScriptedStore : IStore
{
    public event Action<StoreOrder>? Purchased;
    public event Action<string, PurchaseFailureReason>? PurchaseFailed;

    public bool TakesPayments => true;
    public bool IsReachable => Device.IsOnline;
    public bool BreaksOnPurchase { get; init; }
    public List<StoreOrder> PaidEarlier { get; init; } = [];
    public List<string> Owned { get; init; } = [];
    public Task<bool> Connection { get; set; } = Task.FromResult(true);
    public Predicate<int> RefusesFetch { get; init; } = _ => false;
    public List<(double Time, int Count)> Fetches { get; } = [];
    public List<StoreOrder> Confirmed { get; } = [];

    /// <summary>The slip of the price that was pressed last.</summary>
    public string? Slip { get; private set; }

    public void Report(string product, string transaction, string? slip = null) => Purchased?.Invoke(new(product, transaction, slip));

    public void Fail(string product, PurchaseFailureReason reason) => PurchaseFailed?.Invoke(product, reason);

    public Task<bool> Connect()
    {
        PaidEarlier.ForEach(order => Purchased?.Invoke(order));
        return Connection;
    }

    public Task<List<StoreProduct>?> FetchProducts(IReadOnlyList<ProductDefinition> products)
    {
        Fetches.Add((Time.Now, products.Count));
        return Task.FromResult<List<StoreProduct>?>(
            RefusesFetch(Fetches.Count) ? null : [.. products.Select(each => new StoreProduct(each.ID, "2,29 €"))]
        );
    }

    public Task<List<string>> FetchOwned() => Task.FromResult(Owned);

    public void Purchase(string productID, string? slip)
    {
        Slip = slip;
        if (BreaksOnPurchase)
            throw new InvalidOperationException("The store is broken");
    }

    public void Confirm(StoreOrder order) => Confirmed.Add(order);
}
