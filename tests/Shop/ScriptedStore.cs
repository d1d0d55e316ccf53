namespace Tests.ShopTests;

/// <summary>A store whose answers a test gives, and which gives none by itself. Like one behind a network it may also break down.</summary>
public sealed class ScriptedStore : IPaymentStore
{
    private readonly List<StoreOrder> _unconfirmed = [];
    private Action<StoreOrder>? _purchased;
    private Action<string, PurchaseFailureReason>? _failed;

    // A test may give one store to several processes, of which only the last is there.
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

    public bool CanTakePayments => Works();
    public bool IsReachable => Works() && Device.IsOnline;

    /// <summary>
    /// While there is one, whatever the store is asked ends so: at once, and then it can't be made either, or later where the game waits for an
    /// answer.
    /// </summary>
    public Exception? Breakdown { get; set; }
    public bool BreaksLater { get; init; }

    public List<StoreOrder> PaidEarlier { get; init; } = [];
    public List<string>? Owned { get; set; } = [];
    public Task<bool> Connection { get; set; } = Task.FromResult(true);
    public Predicate<int> RefusesFetch { get; init; } = _ => false;

    /// <summary>In place of every product that is asked for.</summary>
    public Task<List<StoreProduct>?>? Products { get; set; }
    public List<(double Time, int Count)> Fetches { get; } = [];
    public List<StoreOrder> Confirmed { get; } = [];

    /// <summary>The slip of the price that was pressed last.</summary>
    public string? Slip { get; private set; }

    public IPaymentStore Make() => BreaksLater || Works() ? this : null!;

    public void Report(string product, string transaction, string? slip = null)
    {
        _unconfirmed.Add(new(product, transaction, slip));
        _purchased?.Invoke(_unconfirmed[^1]);
    }

    public void Fail(string product, PurchaseFailureReason reason) => _failed?.Invoke(product, reason);

    public Task<bool> Connect()
    {
        PaidEarlier.Concat(_unconfirmed).ToList().ForEach(order => _purchased?.Invoke(order));
        return Answer(Connection);
    }

    public Task<List<StoreProduct>?> FetchProducts(IReadOnlyList<ProductDefinition> products)
    {
        Fetches.Add((Time.GameSeconds, products.Count));
        return Answer(
            Products
                ?? Task.FromResult<List<StoreProduct>?>(
                    RefusesFetch(Fetches.Count) ? null : [.. products.Select(each => new StoreProduct(each.ID, "2,29 €"))]
                )
        );
    }

    public Task<List<string>?> FetchOwnedProductIds() => Answer(Task.FromResult(Owned));

    public void Purchase(string productID, string? pendingPurchaseNumber)
    {
        Slip = pendingPurchaseNumber;
        Works();
    }

    public void ConfirmOrder(StoreOrder order)
    {
        Works();
        Confirmed.Add(order);
        _unconfirmed.Remove(order);
    }

    private bool Works() => Breakdown == null ? true : throw Breakdown;

    private async Task<T> AnswerLater<T>()
    {
        await Async.Delay(0.2f);
        throw Breakdown!;
    }

    private Task<T> Answer<T>(Task<T> answer)
    {
        if (Breakdown != null && BreaksLater)
            return AnswerLater<T>();
        Works();
        return answer;
    }
}
