/*
 * Turns a clicked package into a pending purchase and words the reason that reports give for it.
 * The creating method fills the common fields from the click, the package and the shown event run,
 * then lets the package add its offer details to the same object. The private overload decides the
 * reason from the shown board's event tag, while the public one looks at the click alone.
 */
using Prefix = RibbonRoom.AnalyticsEvents.AnalyticsReasonPrefix;

namespace RibbonRoom;

public static class PendingPurchaseExtensions
{
    extension(PendingPurchase)
    {
        /// <summary>
        /// Creates a pending purchase from the current state of the game. Also used for orders that are already paid but have no pending
        /// purchase.
        /// </summary>
        public static PendingPurchase CreatePendingPurchase(ShopPackage package, PurchaseClick click)
        {
            // Without a shown event run, index and start are both saved as 0, and FindBoardWeek
            // returns null for such an index.
            var eventRun = CurrentGame.ShownEventRun;
            var pendingPurchase = new PendingPurchase
            {
                Number = $"{Rng.CreateGuid():N}",
                ProductID = click.ProductId,
                PackageID = package.ID,
                PriceCent = package.GetPriceInCents(),
                Time = DateUtils.GetCurrentUnixMilliseconds(),
                IsInsideShopPopup = click.IsInsideShopPopup,
                IsMeta = click.IsOnHomeScreen,
                IsEndless = click.IsFromEndlessOffer,
                EventIndex = eventRun?.Index ?? 0,
                EventStart = eventRun?.EventStartUnix ?? 0,
                Trigger = GetPurchaseReasonForAnalytics(package, click),
            };
            package.AddOfferDetailsToPurchase(pendingPurchase, click);
            return pendingPurchase;
        }

        // The first match wins, so a click in the shop popup on the home screen reports the shop.
        public static string GetPurchaseReasonForAnalytics(PurchaseClick click) =>
            click.PurchaseReasonForAnalytics != "" ? click.PurchaseReasonForAnalytics
            : click.IsInsideShopPopup ? Prefix.Shop.Text
            : click.IsOnHomeScreen ? Prefix.HomeScreen.Text
            : Prefix.Board.Text;
    }

    private static string GetPurchaseReasonForAnalytics(ShopPackage package, PurchaseClick click)
    {
        string? eventTag = CurrentGame.ShownBoardData.EventData?.EventTag;
        if (eventTag == null)
            return package.GetPurchaseReasonForAnalytics(click, "");
        if (click.IsInsideShopPopup)
            return package.GetPurchaseReasonForAnalytics(click, $"{eventTag}_");
        // Outside the shop popup, a tag "spring" gives "spring_offer"; only the board event offer
        // can replace that with the click's own reason.
        bool isBoardEventOffer = package is ShopTieredPackage { Tag: IAPPackagesConfig.BoardEventOfferPopupTag };
        return isBoardEventOffer && click.PurchaseReasonForAnalytics != "" ? click.PurchaseReasonForAnalytics : $"{eventTag}_offer";
    }
}
