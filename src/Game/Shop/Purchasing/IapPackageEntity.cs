namespace RibbonRoom;

/// <summary>The ledger, kept on this device only: which transactions were granted, and the prices that the store last named.</summary>
public sealed class IapPackageEntity
{
    public const int GrantedTransactionIdsCapacity = 200;

    public bool LocalizedPricesSavedBefore;
    public List<IapPackage?>? IapPackages;
    public List<string>? IosRestoredPurchasePackages;

    /// <summary>Oldest first.</summary>
    public List<string>? GrantedTransactionIds;

    /// <summary>By transaction, what was paid and not confirmed so far. A game that takes the place of this one meanwhile pays the same.</summary>
    public Dictionary<string, PendingPurchase> Unconfirmed = [];

    public bool IsTransactionGranted(string? transactionId) =>
        !string.IsNullOrEmpty(transactionId) && GrantedTransactionIds?.Contains(transactionId) == true;

    public PendingPurchase? FindSlip(StoreOrder order) => Unconfirmed.GetValueOrDefault(order.TransactionID ?? "");

    public void Keep(PendingPurchase slip, string transactionId)
    {
        if (!string.IsNullOrEmpty(transactionId))
            Unconfirmed[transactionId] = slip;
    }

    public bool MarkTransactionGranted(string? transactionId)
    {
        if (string.IsNullOrEmpty(transactionId) || IsTransactionGranted(transactionId))
            return false;
        (GrantedTransactionIds ??= []).Add(transactionId);
        Unconfirmed.Remove(transactionId);
        GrantedTransactionIds.RemoveRange(0, Math.Max(0, GrantedTransactionIds.Count - GrantedTransactionIdsCapacity));
        return true;
    }

    /// <summary>False when the ledger knew this very price already.</summary>
    public bool AddNewLocalPrice(StoreProduct product)
    {
        if (GetLocalPriceWithId(product.ID) == product.LocalPrice)
            return false;
        (IapPackages ??= []).RemoveAll(entry => entry?.PackageID == product.ID);
        IapPackages.Add(new(product.ID, product.LocalPrice));
        LocalizedPricesSavedBefore = true;
        return true;
    }

    public string? GetLocalPriceWithId(string id) => IapPackages?.Find(entry => entry?.PackageID == id)?.LocalPrice;
}

/// <summary>The price that the store last named for a product.</summary>
public sealed class IapPackage(string packageID, string localPrice)
{
    public string PackageID = packageID;
    public string LocalPrice = localPrice;

    public IapPackage()
        : this("", "") { }
}
