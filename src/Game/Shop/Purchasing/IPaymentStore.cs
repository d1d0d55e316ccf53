namespace RibbonRoom;

/// <summary>
/// A payment store. All members are called on the game's thread, and the events must be raised there too. An exception counts as no
/// response.
/// </summary>
public interface IPaymentStore
{
    /// <summary>
    /// Raised when a purchase is paid, and again after each <see cref="Connect"/> until it is confirmed. The game trusts this event, so the
    /// implementation must check receipts first.
    /// </summary>
    event Action<StoreOrder>? Purchased;

    /// <summary>Raised when a purchase fails or is not paid yet. If it is paid later, <see cref="Purchased"/> is raised.</summary>
    event Action<string, PurchaseFailureReason>? PurchaseFailed;

    /// <summary>False if products can be shown but not bought.</summary>
    bool CanTakePayments { get; }

    /// <summary>True if a purchase is possible at this moment.</summary>
    bool IsReachable { get; }

    /// <summary>
    /// Connects to the store. Called every few seconds until it returns true. The game can restart within the same process, for example
    /// after a login. It then calls this method again on the same object, and the store must raise <see cref="Purchased"/> again for all
    /// unconfirmed orders. The restarted game has its own <see cref="SynchronizationContext"/>, and calls that the previous game awaited
    /// never continue.
    /// </summary>
    Task<bool> Connect();

    /// <summary>Returns the products as the store sells them, or null if the store does not respond.</summary>
    Task<List<StoreProduct>?> FetchProducts(IReadOnlyList<ProductDefinition> products);

    /// <summary>
    /// Returns the non-consumable products that the player owns, bought on any device, or null if the store does not respond.
    /// </summary>
    Task<List<string>?> FetchOwnedProductIds();

    /// <summary>
    /// Starts a purchase. The store must raise <see cref="Purchased"/> or <see cref="PurchaseFailed"/>. Otherwise the player waits until
    /// they cancel.
    /// </summary>
    /// <param name="productID">The product to buy.</param>
    /// <param name="pendingPurchaseNumber">
    /// The number of the pending purchase. The store must return it unchanged with the order, on any device.
    /// </param>
    void Purchase(string productID, string? pendingPurchaseNumber);

    /// <summary>
    /// Confirms an order after its purchase was granted. Called once each time the order is reported, and again only if it throws. So the
    /// store itself must repeat a confirmation that does not reach its server.
    /// </summary>
    void ConfirmOrder(StoreOrder order);
}

/// <summary>A product as the game describes it to the store.</summary>
/// <param name="Title">Returns the title in the current language.</param>
public sealed record ProductDefinition(string ID, bool IsNonConsumable, int ListPriceCent, Func<string> Title);

/// <summary>A product with its price in the player's currency, as text and as a number.</summary>
public sealed record StoreProduct(string ID, string LocalPriceText, decimal Price = 0);

/// <summary>One paid purchase.</summary>
/// <param name="Slip">The number of the pending purchase, or null if the store does not keep it.</param>
public sealed record StoreOrder(string ProductID, string TransactionID, string? Slip = null);

/// <summary>Why a purchase failed or is not paid yet.</summary>
public enum PurchaseFailureReason
{
    Unknown,

    /// <summary>The payment is pending or its state is unknown. The player can continue to play.</summary>
    NotPaidYet,
    PurchasingUnavailable,
    ProductUnavailable,
    UserCancelled,
    DuplicateTransaction,
}
