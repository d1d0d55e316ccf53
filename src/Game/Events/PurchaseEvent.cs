namespace RibbonRoom;

/// <summary>Messages of the purchase flow.</summary>
public static partial class PurchaseEvent
{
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
        bool IsPrizeWheel = false,
        bool IsSeasonPass = false,
        string LocalPrice = "",
        string GlobalPrice = ""
    ) : IEvent;

    public record struct InsufficientGemOpenShopPopup(int GemAmountRequired, string Trigger, bool IsInventory = false) : IEvent;
}
