namespace RibbonRoom;

/// <summary>
/// Where money changes hands. Its events have to come on the game's thread, on which it is called and goes on after each <c>await</c>.
/// What it throws counts as no answer.
/// </summary>
public interface IPaymentStore
{
    /// <summary>
    /// A purchase has been paid, for which the game takes the store's word: whoever needs a proof of it, such as a receipt, checks that
    /// before. Reported again after each <see cref="Connect"/> until it is confirmed.
    /// </summary>
    event Action<StoreOrder>? Purchased;

    /// <summary>A purchase was not paid, or not yet. What is paid later all the same is reported as <see cref="Purchased"/>.</summary>
    event Action<string, PurchaseFailureReason>? PurchaseFailed;

    /// <summary>False where products can be looked at but not bought.</summary>
    bool CanTakePayments { get; }

    /// <summary>Whether a purchase could be made at this moment.</summary>
    bool IsReachable { get; }

    /// <summary>
    /// Asked again every few seconds until it answers yes. Whoever comes back after hours, or logs in, plays on in a new game, which asks this same store
    /// anew: it has to report what is unconfirmed once more. The game's <see cref="SynchronizationContext"/> is another one then, and what was
    /// awaited before never goes on.
    /// </summary>
    Task<bool> Connect();

    /// <summary>The products as the store sells them; none when it does not answer.</summary>
    Task<List<StoreProduct>?> FetchProducts(IReadOnlyList<ProductDefinition> products);

    /// <summary>The products that the player has bought for good, on whatever device; none when the store does not answer.</summary>
    Task<List<string>?> FetchOwnedProductIds();

    /// <summary>Answered by one of the two events, or the player waits until she leaves.</summary>
    /// <param name="productID">What is bought.</param>
    /// <param name="pendingPurchaseNumber">
    /// The number of the slip that tells what was promised. It comes back with the order, letter for letter, on whatever device.
    /// </param>
    void Purchase(string productID, string? pendingPurchaseNumber);

    /// <summary>
    /// The player has got what was paid for. Said once for each time that the order was reported, and again only if it throws: to carry it to
    /// the end is the store's task.
    /// </summary>
    void ConfirmOrder(StoreOrder order);
}

/// <summary>A product as the game names it to the store.</summary>
/// <param name="Title">What it is called in the language of the moment.</param>
public sealed record ProductDefinition(string ID, bool IsNonConsumable, int ListPriceCent, Func<string> Title);

/// <summary>A product with its price in the player's currency, as a text and as a number.</summary>
public sealed record StoreProduct(string ID, string LocalPrice, decimal Price = 0);

/// <summary>One paid purchase.</summary>
/// <param name="Slip">The number that it was asked for with; none from a store that keeps no such thing.</param>
public sealed record StoreOrder(string ProductID, string TransactionID, string? Slip = null);

/// <summary>Why a purchase did not happen, or not yet.</summary>
public enum PurchaseFailureReason
{
    Unknown,

    /// <summary>The money is on its way, or nobody knows. The player goes on playing.</summary>
    NotPaidYet,
    PurchasingUnavailable,
    ProductUnavailable,
    UserCancelled,
    DuplicateTransaction,
}
