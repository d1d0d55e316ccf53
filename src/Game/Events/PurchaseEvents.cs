/*
 * Defines the purchase outcome message; IsSuccess stays false unless passed.
 */
namespace RibbonRoom.PurchaseEvents;

public record struct PurchaseFinished(
    string PurchasedPackageID,
    string TransactionID = "",
    bool IsSuccess = false,
    string PriceInCents = ""
) : IBusEvent;
