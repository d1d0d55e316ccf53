namespace RibbonRoom;

/// <summary>
/// The purchase ledger of this device: the transactions that were granted on it, and the last known prices of the store. It is stored
/// separately from the player's save.
/// </summary>
public sealed class PurchaseLedgerEntity
{
    public const int MaxGrantedTransactionIds = 200;

    public bool LocalizedPricesSavedBefore;
    public List<SavedProductPrice?>? IapPackages;
    public List<string>? IosRestoredPurchasePackages;

    /// <summary>The ids of the granted transactions, the oldest first.</summary>
    public List<string>? GrantedTransactionIds;

    /// <summary>
    /// Purchases that were granted but not yet confirmed to the store, by transaction id. If another save replaces the current one before
    /// the confirmation, the same contents are granted to the new save.
    /// </summary>
    public Dictionary<string, PendingPurchase> Unconfirmed = [];

    public bool IsTransactionGranted(string? transactionId) =>
        !string.IsNullOrEmpty(transactionId) && GrantedTransactionIds?.Contains(transactionId) == true;

    public PendingPurchase? FindPendingPurchase(StoreOrder order) => Unconfirmed.GetValueOrDefault(order.TransactionID ?? "");

    public void AddUnconfirmedPurchase(PendingPurchase pendingPurchase, string transactionId)
    {
        if (!string.IsNullOrEmpty(transactionId))
            Unconfirmed[transactionId] = pendingPurchase;
    }

    public bool TryMarkTransactionAsGranted(string? transactionId)
    {
        if (string.IsNullOrEmpty(transactionId) || IsTransactionGranted(transactionId))
            return false;
        (GrantedTransactionIds ??= []).Add(transactionId);
        Unconfirmed.Remove(transactionId);
        GrantedTransactionIds.RemoveRange(0, Math.Max(0, GrantedTransactionIds.Count - MaxGrantedTransactionIds));
        return true;
    }

    /// <summary>Saves the price that the store reports for a product. Returns false if the same price was already saved.</summary>
    public bool TrySavePriceInLocalCurrency(StoreProduct product)
    {
        if (FindPriceInLocalCurrency(product.ID) == product.LocalPriceText)
            return false;
        (IapPackages ??= []).RemoveAll(entry => entry?.PackageID == product.ID);
        IapPackages.Add(new(product.ID, product.LocalPriceText));
        LocalizedPricesSavedBefore = true;
        return true;
    }

    public string? FindPriceInLocalCurrency(string productId) => IapPackages?.Find(entry => entry?.PackageID == productId)?.LocalPrice;
}

/// <summary>The last price that the store reported for a product.</summary>
public sealed class SavedProductPrice(string packageID, string localPrice)
{
    public string PackageID = packageID;
    public string LocalPrice = localPrice;

    public SavedProductPrice()
        : this("", "") { }
}
