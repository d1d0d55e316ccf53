/*
 * Handles revenue events from ads and purchases: each one is reported, added to a total in
 * Analytics and compared with fixed limits. ReportAd serves both ad types, and
 * SendReachedAdRevenueLimits finds the limits passed by the lifetime revenue. Purchases are
 * matched with the reason that SavePurchaseReason stored before. Totals and sent limits are only
 * changed in memory until the handler calls Analytics.Save at its end.
 */
using System.Globalization;

namespace RibbonRoom;

// What the player brings in.
public sealed partial class AttributionController
    : IEventReceiver<PurchaseEvents.PurchaseFinished>,
        IEventReceiver<SDKEvents.RewardedAdShown>,
        IEventReceiver<SDKEvents.InterstitialShown>
{
    private const int MaxReportedImpressions = 10;
    private const int CentsPerRevenueStep = 1000,
        MaxRevenueStep = 10;

    /// <summary>Cents that all ads together have brought.</summary>
    private static readonly int[] AdRevenueLimitsInCents = [10, 25, 50, 100, 150, 200, 500];

    /// <summary>Notes what leads to a purchase: at the tap, and once it is paid with its transaction.</summary>
    public void SavePurchaseReason(string transactionID, string productID, string trigger, ReportedOffer? offer = null)
    {
        // Records the player's level at this moment. SendPurchase later reports this stored level,
        // not the one at the time of payment.
        if (CanSendReports)
            PurchaseReasonStore.SaveReason(
                transactionID,
                productID,
                trigger,
                CurrentGame.PlayerLevel,
                offer?.Type ?? "",
                offer?.Coating ?? ""
            );
    }

    private static bool UsesAdMob => RemoteFeatures.MainSwitches.Value.IsBufferedMediation;

    /// <summary>
    /// The session's impression count is only read here, not raised. The lifetime revenue comes
    /// with the event and is independent of the total added below.
    /// </summary>
    public void OnEvent(SDKEvents.RewardedAdShown e)
    {
        ReportAd(e.AdNetwork, e.Revenue, e.LifetimeRevenue, "rewarded", Analytics.SessionRewardedImpression);
        Analytics.RewardedRevenueUsd += e.Revenue;
        Analytics.Save();
    }

    public void OnEvent(SDKEvents.InterstitialShown e)
    {
        ReportAd(e.AdNetwork, e.Revenue, e.LifetimeRevenue, "interstitial", Analytics.SessionInterstitialImpression);
        // Has to come before ReportReachedSegments, so that the check can see the revenue of this
        // ad.
        Analytics.IntersitialRevenueUsd += e.Revenue;
        ReportReachedSegments();
        Analytics.Save();
    }

    public void OnEvent(PurchaseEvents.PurchaseFinished e)
    {
        // A failed purchase changes nothing: no report, no segment check and no addition to the
        // total.
        if (!e.IsSuccess)
            return;
        if (CanSendReports)
            SendPurchase(e);
        ReportReachedSegments();
        var saleEventName = IAPController.Instance?.FindPackage(e.PurchasedPackageID)?.GetSaleEventName(e.PurchasedPackageID);
        // Null if the controller or package is missing, or if the package names no sale event.
        if (saleEventName != null)
            Send(saleEventName);

        // 0 if the price is no number.
        _ = int.TryParse(e.GlobalPrice, CultureInfo.InvariantCulture, out int priceInCents);
        // In cents, whatever the member's name says.
        long oldRevenue = Analytics.PurchaseRevenueUsd;
        long newRevenue = oldRevenue + priceInCents;
        Analytics.PurchaseRevenueUsd = newRevenue;
        // The first step not yet covered by the old total. From 1500 to 3200 cents the loop runs
        // from 2 to 3 and sends purchase_20 and purchase_30. A price of 0 leaves firstStep above
        // lastStep, so nothing is sent.
        long firstStep = oldRevenue / CentsPerRevenueStep + 1;
        // At most step 10 is reported, so the last name is purchase_100, for a total of 10000
        // cents.
        long lastStep = Math.Min(MaxRevenueStep, newRevenue / CentsPerRevenueStep);
        for (long step = firstStep; step <= lastStep; step++)
            Send($"purchase_{10 * step}");
        Analytics.Save();
    }

    /// <summary>A payment may arrive after a restart, when only the store of triggers still knows where it began.</summary>
    private void SendPurchase(PurchaseEvents.PurchaseFinished purchase)
    {
        // The result may be null. The question marks below then give the trigger pc_unresolved and
        // empty texts, so the purchase is not lost from the reports.
        var origin = PurchaseReasonStore.FindReason(purchase.TransactionID, purchase.PurchasedPackageID);
        Send(
            "af_purchase",
            ("af_content_id", purchase.PurchasedPackageID),
            ("af_order_id", purchase.TransactionID),
            ("cents", purchase.GlobalPrice),
            ("trigger", origin?.trigger ?? "pc_unresolved"),
            ("offer_type", origin?.offerType ?? ""),
            ("offer_coating", origin?.offerCoating ?? ""),
            ("af_level", $"{origin?.level}")
        );
    }

    private void ReportAd(string network, double revenue, double lifetimeRevenue, string kind, int count)
    {
        // Stops before any limit is recorded as sent, so limits passed now can still be reported
        // with a later ad.
        if (!CanSendReports)
            return;
        // Only the revenue report needs the network's name, so an empty one does not hold back the
        // limits and the count below.
        if (string.IsNullOrWhiteSpace(network))
            LogManager.LogWarningAlways("AppsflyerController SendAllAdRevenue monetization network is empty");
        else
            Send(
                "af_ad_revenue",
                ("monetization_network", network),
                ("mediation_network", UsesAdMob ? "AdMob" : "AppLovin"),
                ("currency", "USD"),
                ("revenue", revenue.ToString(CultureInfo.InvariantCulture)),
                ("af_quantity", "1")
            );
        SendReachedAdRevenueLimits(lifetimeRevenue);
        // Sends names such as interstitial_shown_1 up to interstitial_shown_10, and nothing for
        // later ads of the session.
        if (count <= MaxReportedImpressions)
            Send($"{kind}_shown_{count}", ("is_first_session", FirstSessionFlag));
    }

    private void SendReachedAdRevenueLimits(double lifetimeRevenue)
    {
        // A save without this list gets an empty one, so all limits count as unsent.
        var sentLimits = Analytics.SentRevenueLimits ??= [];
        for (int i = 0; i < AdRevenueLimitsInCents.Length; i++)
        {
            int cents = AdRevenueLimitsInCents[i];
            // Compares in cents and includes the limit itself. At a lifetime revenue of 0.60 the
            // limits 10, 25 and 50 are reached, and those already in the list are skipped. The
            // saved list, not AdTotalRevenueIndex, decides what is sent.
            if (lifetimeRevenue * 100 < cents || sentLimits.Contains(cents))
                continue;
            sentLimits.Add(cents);
            Analytics.AdTotalRevenueIndex = i;
            Send(
                $"ad_rev_{cents}",
                ("is_first_session", FirstSessionFlag),
                ("is_first_day", MsSinceFirstSession < DateUtils.OneDayInMilliSeconds ? "1" : "0")
            );
        }
    }
}
