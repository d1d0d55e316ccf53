namespace RibbonRoom.Shop;

/// <summary>Where money changes hands.</summary>
public interface IStore
{
    /// <summary>A purchase has been paid. It is reported again at every start until it is confirmed.</summary>
    event Action<StoreOrder>? Purchased;

    event Action<string, PurchaseFailureReason>? PurchaseFailed;

    /// <summary>False where products can be looked at but not bought.</summary>
    bool TakesPayments { get; }

    /// <summary>Whether a purchase could be made at this moment.</summary>
    bool IsReachable { get; }

    Task<bool> Connect();

    /// <summary>The products as the store sells them; none when it does not answer.</summary>
    Task<List<StoreProduct>?> FetchProducts(IReadOnlyList<ProductDefinition> products);

    /// <summary>The products that the player has bought for good, on whatever device.</summary>
    Task<List<string>> FetchOwned();

    /// <param name="productID">What is bought.</param>
    /// <param name="slip">The number of the slip that tells what was promised. It comes back with the order, on whatever device.</param>
    void Purchase(string productID, string? slip);

    /// <summary>The player has got what was paid for.</summary>
    void Confirm(StoreOrder order);
}

/// <summary>A product as the game names it to the store.</summary>
/// <param name="Title">What it is called in the language of the moment.</param>
public sealed record ProductDefinition(string ID, bool IsNonConsumable, int ListPriceCent, Func<string> Title);

/// <summary>A product with its price in the player's currency, as a text and as a number.</summary>
public sealed record StoreProduct(string ID, string LocalPrice, decimal Price = 0);

/// <summary>One paid purchase.</summary>
/// <param name="Slip">The number that it was asked for with; none from a store that keeps no such thing.</param>
public sealed record StoreOrder(string ProductID, string TransactionID, string? Slip = null);

/// <summary>Why a purchase did not happen.</summary>
public enum PurchaseFailureReason
{
    Unknown,
    PurchasingUnavailable,
    ProductUnavailable,
    UserCancelled,
    DuplicateTransaction,
}
