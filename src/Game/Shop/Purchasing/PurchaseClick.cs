namespace RibbonRoom;

/// <summary>Which package the player clicked to buy, and where.</summary>
/// <param name="SpecialOfferPackage">
/// The clicked package, if it belongs to a special offer. The product id is not enough, because several packages of such an offer may sell
/// the same product.
/// </param>
/// <param name="PurchaseReasonForAnalytics">The reported reason for the purchase. If empty, the current screen is reported.</param>
public record struct PurchaseClick(
    string ProductId,
    bool IsInsideShopPopup = false,
    bool IsOnHomeScreen = false,
    bool IsFromEndlessOffer = false,
    SpecialOfferPackageConfig? SpecialOfferPackage = null,
    string PurchaseReasonForAnalytics = ""
);
