namespace RibbonRoom;

/// <summary>The player has tapped a price.</summary>
/// <param name="OfferItemPackage">The very package of a special offer: several may sell the same product.</param>
/// <param name="Trigger">Why it is bought, as reports name it; by default the screen.</param>
public record struct PurchaseClick(
    string RequestedPackageID,
    bool IsInsideShopPopup = false,
    bool IsMeta = false,
    bool IsEndless = false,
    SpecialOfferPackage? OfferItemPackage = null,
    string Trigger = ""
);
