namespace RibbonRoom;

/// <summary>
/// A payment store, such as the store of a phone platform. The game calls all members on its own thread, and the store must raise the
/// events on that thread too. If a method throws, the game acts as if the store had not responded.
/// </summary>
public interface IPaymentStore
{
    /// <summary>
    /// Raised when a purchase is paid. Until the game confirms the order, the event is raised again after each
    /// <see cref="ConnectToStore"/>. The game does not check receipts, so the store must check them before it raises this event.
    /// </summary>
    event Action<StoreOrder>? Purchased;

    /// <summary>
    /// Raised when a purchase fails or is not paid yet. If the purchase is paid later, <see cref="Purchased"/> is raised as well.
    /// </summary>
    event Action<string, PurchaseFailureReason>? PurchaseFailed;

    /// <summary>True if products can be bought. If false, they are only shown.</summary>
    bool CanTakePayments { get; }

    bool IsReachable { get; }

    /// <summary>
    /// Connects to the store. The game calls this every few seconds until it returns true. When the game restarts in the same process, it
    /// calls this method again on the same object. The store must then raise <see cref="Purchased"/> again for all unconfirmed orders. Code
    /// that was waiting for a response before the restart never continues, because the restarted game has its own
    /// <see cref="SynchronizationContext"/>.
    /// </summary>
    Task<bool> ConnectToStore();

    /// <summary>Returns the products with the store's current prices, or null if the store does not respond.</summary>
    Task<List<StoreProduct>?> FetchProducts(IReadOnlyList<ProductDefinition> products);

    /// <summary>
    /// Returns the ids of the non-consumable products that the player has bought on any device, or null if the store does not respond.
    /// </summary>
    Task<List<string>?> FetchOwnedProductIds();

    /// <summary>
    /// Starts a purchase. The store must answer with <see cref="Purchased"/> or <see cref="PurchaseFailed"/>. Without an answer, the player
    /// sees the loading popup until they cancel.
    /// </summary>
    /// <param name="pendingPurchaseNumber">
    /// The number of the pending purchase, which is the game's own record of what was offered. The store must return this number unchanged
    /// with the order, on any device.
    /// </param>
    void Purchase(string productID, string? pendingPurchaseNumber);

    /// <summary>
    /// Confirms an order after the purchase was granted. If the confirmation does not reach the store's server, the store itself must send
    /// it again.
    /// </summary>
    void ConfirmOrder(StoreOrder order);
}

/// <summary>A product as the game describes it to the store.</summary>
/// <param name="Title">Returns the product's title in the current language.</param>
public sealed record ProductDefinition(string ID, bool IsNonConsumable, int ListPriceInCents, Func<string> Title);

/// <summary>Why a purchase failed or is not paid yet.</summary>
public enum PurchaseFailureReason
{
    Unknown,

    /// <summary>The payment is pending or its state is unknown.</summary>
    NotPaidYet,
    PurchasingUnavailable,
    ProductUnavailable,
    UserCancelled,
    DuplicateTransaction,
}
