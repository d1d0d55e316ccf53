namespace RibbonRoom;

/// <summary>
/// The desktop has no store that takes money. This one shows list prices and charges nothing: on its <see cref="PaymentStoreDialog"/> the
/// player takes what she likes. It keeps its orders in a file of its own, as a real store would on its server. Closed, it refuses.
/// </summary>
public sealed class LocalPaymentStore(bool isOpen) : IPaymentStore
{
    /// <summary>"demo" or "none".</summary>
    public const string SettingName = "Store";

    private const string OrdersFile = "store-orders.json";

    private readonly Dictionary<string, ProductDefinition> _productsById = [];
    private Orders _orders = new();
    private bool _areOrdersRead;

    public event Action<StoreOrder>? Purchased;
    public event Action<string, PurchaseFailureReason>? PurchaseFailed;

    public bool CanTakePayments => isOpen;

    public bool IsReachable => true;

    public Task<bool> Connect()
    {
        try
        {
            if (isOpen && !_areOrdersRead)
            {
                _orders = ReadOrders();
                _areOrdersRead = true;
            }
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // Who sold without the earlier orders would write over them.
            LogManager.LogWarningAlways($"The local store's orders cannot be opened: {failure.Message}");
            return Task.FromResult(false);
        }
        foreach (var order in _orders.Unconfirmed.ToList())
            Purchased?.Invoke(order);
        return Task.FromResult(true);
    }

    // No price as a text: the game writes the list price, in whatever language it is set to.
    public Task<List<StoreProduct>?> FetchProducts(IReadOnlyList<ProductDefinition> products)
    {
        foreach (var product in products)
            _productsById[product.ID] = product;
        return Task.FromResult<List<StoreProduct>?>([.. products.Select(each => new StoreProduct(each.ID, "", each.ListPriceCent / 100m))]);
    }

    public Task<List<string>?> FetchOwnedProductIds() => Task.FromResult<List<string>?>([.. _orders.Owned]);

    public void Purchase(string productID, string? pendingPurchaseNumber)
    {
        if (!isOpen)
            PurchaseFailed?.Invoke(productID, PurchaseFailureReason.PurchasingUnavailable);
        else if (!_productsById.TryGetValue(productID, out var product))
            PurchaseFailed?.Invoke(productID, PurchaseFailureReason.ProductUnavailable);
        else if (_orders.Owned.Contains(productID))
            PurchaseFailed?.Invoke(productID, PurchaseFailureReason.DuplicateTransaction);
        else
        {
            PaymentStoreDialog.OpenDialog(product.Title(), Written.FormatPrice(product.ListPriceCent), isTaken =>
            {
                if (isTaken)
                    CreateOrder(product, pendingPurchaseNumber);
                else
                    PurchaseFailed?.Invoke(productID, PurchaseFailureReason.UserCancelled);
            });
        }
    }

    public void ConfirmOrder(StoreOrder order)
    {
        if (_orders.Unconfirmed.Remove(order))
            WriteOrders();
    }

    private static Orders ReadOrders()
    {
        try
        {
            return JsonConvert.DeserializeObject<Orders>(DataFiles.ReadText(OrdersFile) ?? "") ?? new();
        }
        catch (JsonException failure)
        {
            LogManager.LogWarningAlways($"The local store's orders cannot be read: {failure.Message}");
            DataFiles.BackUpDamagedFile(OrdersFile);
            return new();
        }
    }

    private void CreateOrder(ProductDefinition product, string? pendingPurchaseNumber)
    {
        // A script that is played again draws the same ID again, so its end counts the orders.
        _orders.Count++;
        var randomPart = $"{Rng.CreateId():N}"[..24];
        var order = new StoreOrder(product.ID, $"local-{randomPart}{_orders.Count:x8}", pendingPurchaseNumber);
        _orders.Unconfirmed.Add(order);
        if (product.IsNonConsumable)
            _orders.Owned.Add(product.ID);
        WriteOrders();
        Purchased?.Invoke(order);
    }

    // On a full disk the orders live on in memory, as a real store's would on its server.
    private void WriteOrders() =>
        DataFiles.TryAndLogError("The local store's orders cannot be written", () =>
            DataFiles.WriteText(OrdersFile, JsonConvert.SerializeObject(_orders))
        );

    private sealed class Orders
    {
        public int Count;
        public List<StoreOrder> Unconfirmed = [];
        public List<string> Owned = [];
    }
}
