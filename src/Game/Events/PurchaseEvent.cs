namespace Tavrel;

/// <summary>Messages of the purchase flow.</summary>
public static partial class PurchaseEvent
{
    /// <param name="OfferItemPackage">The very package of a special offer: several may sell the same product.</param>
    /// <param name="Trigger">Why it is bought, as reports name it; by default the screen.</param>
    public record struct PurchasePackageClick(
        string RequestedPackageID,
        bool IsInsideShopPopup = false,
        bool IsMeta = false,
        bool IsEndless = false,
        bool IsSeasonPass = false,
        AddressableOfferItemPackage? OfferItemPackage = null,
        string Trigger = ""
    ) : IEvent;

    public record struct PurchaseResult(
        string PurchasedPackageID,
        string TransactionID = "",
        string RealPackageID = "",
        bool IsInsideShopPopup = false,
        bool IsSuccess = false,
        bool IsNoAds = false,
        bool IsEndless = false,
        bool IsSpecificOffer = false,
        bool IsPopupOffer = false,
        int PackageGemAmount = 0,
        bool IsDailyJackpot = false,
        bool IsSeasonPass = false,
        string LocalPrice = "",
        string GlobalPrice = ""
    ) : IEvent;

    public record struct InsufficientGemOpenShopPopup(
        BasePopup? LatestPopup,
        bool IsMeta,
        int GemAmountRequired,
        string Trigger,
        bool IsInventory = false
    ) : IEvent;
}
