namespace RibbonRoom;

/// <summary>The player has tapped a price.</summary>
/// <param name="SpecialOfferPackage">The very package of a special offer: several may sell the same product.</param>
/// <param name="PurchaseReason">Why it is bought, as reports name it; by default the screen.</param>
public record struct PurchaseClick(
    string ProductId,
    bool IsInsideShopPopup = false,
    bool IsOnHomeScreen = false,
    bool IsFromEndlessOffer = false,
    SpecialOfferPackage? SpecialOfferPackage = null,
    string PurchaseReason = ""
);
