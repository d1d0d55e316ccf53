namespace RibbonRoom;

/// <summary>A product with its price in the player's currency, as text and as a number.</summary>
public sealed record StoreProduct(string ID, string LocalPriceText, decimal Price = 0);

/// <summary>One paid purchase.</summary>
/// <param name="PurchaseNumber">
/// The number of the pending purchase that the game passed to the store, or null if the store does not keep it.
/// </param>
public sealed record StoreOrder(string ProductID, string TransactionID, [property: JsonProperty("Slip")] string? PurchaseNumber = null);
