namespace RibbonRoom;

/// <summary>
/// The demo store of the desktop build. It charges no money. The orders are stored in a separate file and not in the save, because a real
/// store keeps them on its server. If the store is closed, it refuses all purchases.
/// </summary>
public sealed class LocalPaymentStore(bool isOpen) : IPaymentStore
{
    /// <summary>The name of the setting that selects the store. Its value is "demo" or "none".</summary>
    public const string PaymentStoreSettingName = "Store";

    private const string OrdersFileName = "store-orders.json";

    private readonly Dictionary<string, ProductDefinition> _productsById = [];
    private Orders _orders = new();
    private bool _areOrdersRead;

    public event Action<StoreOrder>? Purchased;
    public event Action<string, PurchaseFailureReason>? PurchaseFailed;

    public bool CanTakePayments => isOpen;

    public bool IsReachable => true;

    public Task<bool> ConnectToStore()
    {
        // A closed store has no orders to load, so it is connected immediately.
        if (!isOpen)
            return Task.FromResult(true);
        bool areOrdersRead = _areOrdersRead || TryReadOrders();
        if (!areOrdersRead)
            return Task.FromResult(false);
        foreach (var order in _orders.Unconfirmed.ToList())
            Purchased?.Invoke(order);
        return Task.FromResult(true);
    }

    private bool TryReadOrders()
    {
        try
        {
            _orders = ReadOrders();
            _areOrdersRead = true;
            return true;
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            // Refuses to connect if the earlier orders can't be read, because the next purchase would overwrite them.
            LogManager.LogWarningAlways($"The local store's orders cannot be opened: {failure.Message}");
            return false;
        }
    }

    // Returns products without a price text, so that the game formats the list price in its current language.
    public Task<List<StoreProduct>?> FetchProducts(IReadOnlyList<ProductDefinition> products)
    {
        foreach (var product in products)
            _productsById[product.ID] = product;
        return Task.FromResult<List<StoreProduct>?>([
            .. products.Select(each => new StoreProduct(each.ID, "", each.ListPriceInCents / 100m)),
        ]);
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
            PaymentStoreDialog.OpenDialog(product.Title(), NumberAndDateFormatter.FormatPrice(product.ListPriceInCents), isAccepted =>
            {
                if (isAccepted)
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
            return JsonConvert.DeserializeObject<Orders>(PlayerDataFiles.ReadText(OrdersFileName) ?? "") ?? new();
        }
        catch (JsonException failure)
        {
            LogManager.LogWarningAlways($"The local store's orders cannot be read: {failure.Message}");
            PlayerDataFiles.BackUpDamagedFile(OrdersFileName);
            return new();
        }
    }

    private void CreateOrder(ProductDefinition product, string? pendingPurchaseNumber)
    {
        // The transaction id also contains a counter, because a replayed test script creates the same random values again.
        _orders.Count++;
        var randomPart = $"{Rng.CreateGuid():N}"[..24];
        var order = new StoreOrder(product.ID, $"local-{randomPart}{_orders.Count:x8}", pendingPurchaseNumber);
        _orders.Unconfirmed.Add(order);
        if (product.IsNonConsumable)
            _orders.Owned.Add(product.ID);
        WriteOrders();
        Purchased?.Invoke(order);
    }

    // Writes the orders to their file. If this fails, they are kept only in memory.
    private void WriteOrders() =>
        PlayerDataFiles.TryFileActionOrLogError("The local store's orders cannot be written", () =>
            PlayerDataFiles.WriteText(OrdersFileName, JsonConvert.SerializeObject(_orders))
        );

    private sealed class Orders
    {
        public int Count;
        public List<StoreOrder> Unconfirmed = [];
        public List<string> Owned = [];
    }
}
