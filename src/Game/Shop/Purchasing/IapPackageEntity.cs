namespace RibbonRoom;

/// <summary>The ledger, kept on this device only: which transactions were granted, and the prices that the store last named.</summary>
public sealed class IapPackageEntity
{
    public const int GrantedTransactionIdsCapacity = 200;

    public bool LocalizedPricesSavedBefore;
    public List<SavedProductPrice?>? IapPackages;
    public List<string>? IosRestoredPurchasePackages;

    /// <summary>Oldest first.</summary>
    public List<string>? GrantedTransactionIds;

    /// <summary>By transaction, what was paid and not confirmed so far. A game that takes the place of this one meanwhile pays the same.</summary>
    public Dictionary<string, PendingPurchase> Unconfirmed = [];

    public bool IsTransactionGranted(string? transactionId) =>
        !string.IsNullOrEmpty(transactionId) && GrantedTransactionIds?.Contains(transactionId) == true;

    public PendingPurchase? FindPendingPurchase(StoreOrder order) => Unconfirmed.GetValueOrDefault(order.TransactionID ?? "");

    public void AddUnconfirmedPurchase(PendingPurchase pendingPurchase, string transactionId)
    {
        if (!string.IsNullOrEmpty(transactionId))
            Unconfirmed[transactionId] = pendingPurchase;
    }

    public bool TryMarkTransactionGranted(string? transactionId)
    {
        if (string.IsNullOrEmpty(transactionId) || IsTransactionGranted(transactionId))
            return false;
        (GrantedTransactionIds ??= []).Add(transactionId);
        Unconfirmed.Remove(transactionId);
        GrantedTransactionIds.RemoveRange(0, Math.Max(0, GrantedTransactionIds.Count - GrantedTransactionIdsCapacity));
        return true;
    }

    /// <summary>False when the ledger knew this very price already.</summary>
    public bool TrySaveLocalPrice(StoreProduct product)
    {
        if (FindLocalPrice(product.ID) == product.LocalPrice)
            return false;
        (IapPackages ??= []).RemoveAll(entry => entry?.PackageID == product.ID);
        IapPackages.Add(new(product.ID, product.LocalPrice));
        LocalizedPricesSavedBefore = true;
        return true;
    }

    public string? FindLocalPrice(string productId) => IapPackages?.Find(entry => entry?.PackageID == productId)?.LocalPrice;
}

/// <summary>The price that the store last named for a product.</summary>
public sealed class SavedProductPrice(string packageID, string localPrice)
{
    public string PackageID = packageID;
    public string LocalPrice = localPrice;

    public SavedProductPrice()
        : this("", "") { }
}
