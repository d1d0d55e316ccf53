/*
 * Carries a purchase's outcome and the request to open the shop when gems are short.
 */
namespace RibbonRoom;

/// <summary>Messages of the purchase flow.</summary>
public static partial class PurchaseEvent
{
    /// <summary>
    /// IsSuccess is false unless passed.
    /// </summary>
    public record struct PurchaseResult(
        string PurchasedPackageID,
        string TransactionID = "",
        bool IsSuccess = false,
        string GlobalPrice = ""
    ) : IEvent;

    public record struct InsufficientGemOpenShopPopup(int GemAmountRequired, string Trigger, bool IsInventory = false) : IEvent;
}
