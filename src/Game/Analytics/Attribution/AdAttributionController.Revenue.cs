/*
 * Reports each ad's revenue and each successful purchase, and keeps running totals in
 * AnalyticsSave from which milestones are derived. The ad handlers share
 * ReportAdRevenueAndMilestones, then add to their own total and save. Purchases are joined with
 * the reason stored earlier by SavePurchaseReason, then added to the purchase total. The helpers
 * change AnalyticsSave without saving it, so the event handlers must call Save as their last step.
 */
using System.Globalization;

namespace RibbonRoom;

// Reports the revenue from ads and purchases.
public sealed partial class AdAttributionController
    : IEventReceiver<PurchaseEvents.PurchaseFinished>,
        IEventReceiver<SessionAndAdEvents.RewardedAdRevenueReceived>,
        IEventReceiver<SessionAndAdEvents.InterstitialRevenueReceived>
{
    private const int MaxReportedAdImpressions = 10;
    private const int PurchaseRevenueCentsPerReport = 1000,
        MaxPurchaseRevenueReports = 10;

    /// <summary>The totals of ad revenue, in cents, that are reported when the player reaches them.</summary>
    private static readonly int[] AdRevenueMilestonesInCents = [10, 25, 50, 100, 150, 200, 500];

    /// <summary>
    /// Saves what led the player to a purchase. Called when the player taps the price, and again with the transaction id when the purchase
    /// is paid.
    /// </summary>
    public void SavePurchaseReason(string transactionID, string productID, string reason, OfferReportValues? offer = null)
    {
        // Uses the same condition as the purchase report, so reasons are stored only while reports
        // can be sent or queued. The level is taken now, because it may have risen by the time the
        // payment is confirmed.
        if (CanSendReports)
            PurchaseReasonHistory.SaveReason(
                transactionID,
                productID,
                reason,
                CurrentGame.PlayerLevel,
                offer?.Type ?? "",
                offer?.Coating ?? ""
            );
    }

    private static bool UsesAdMob => RemoteFeatures.MainSwitches.Value.UsesAdMobMediation;

    public void OnEvent(SessionAndAdEvents.RewardedAdRevenueReceived e)
    {
        ReportAdRevenueAndMilestones(e.AdNetwork, e.RevenueUsd, e.LifetimeRevenueUsd, "rewarded", AnalyticsSave.SessionRewardedImpression);
        AnalyticsSave.RewardedRevenueUsd += e.RevenueUsd;
        AnalyticsSave.Save();
    }

    /// <summary>
    /// The revenue is added before the segments are checked, so the ad that lifts the total above a
    /// segment's minimum already counts.
    /// </summary>
    public void OnEvent(SessionAndAdEvents.InterstitialRevenueReceived e)
    {
        ReportAdRevenueAndMilestones(
            e.AdNetwork,
            e.RevenueUsd,
            e.LifetimeRevenueUsd,
            "interstitial",
            AnalyticsSave.SessionInterstitialImpression
        );
        AnalyticsSave.IntersitialRevenueUsd += e.RevenueUsd;
        ReportReachedPlayerSegments();
        AnalyticsSave.Save();
    }

    public void OnEvent(PurchaseEvents.PurchaseFinished e)
    {
        if (!e.IsSuccess)
            return;
        if (CanSendReports)
            ReportPurchase(e);
        // Outside the check of CanSendReports, because segments are also raised on the event bus
        // for other receivers.
        ReportReachedPlayerSegments();
        var saleEventName = IAPController
            .Instance?.IAPPackagesConfig.FindPackageByFullPriceOrDiscountedProductId(e.PurchasedPackageID)
            ?.FindNameOfExtraReportAfterPurchase(e.PurchasedPackageID);
        // The name is null if the controller or the package is not found, or if the package has no
        // extra report for this product. The regular purchase report does not depend on it.
        if (saleEventName != null)
            SendOrQueueReport(saleEventName);

        // The price is 0 if the text is not a number.
        _ = int.TryParse(e.PriceInCents, CultureInfo.InvariantCulture, out int priceInCents);
        AddAndReportPurchaseRevenue(priceInCents);
        AnalyticsSave.Save();
    }

    /// <summary>
    /// Reports a purchase. The payment may only be confirmed after a restart, so the reason for the purchase is read from
    /// <see cref="PurchaseReasonHistory"/>.
    /// </summary>
    private void ReportPurchase(PurchaseEvents.PurchaseFinished purchase)
    {
        // Without a stored reason the purchase is still reported, with the trigger pc_unresolved
        // and empty offer and level texts.
        var origin = PurchaseReasonHistory.FindReason(purchase.TransactionID, purchase.PurchasedPackageID);
        SendOrQueueReport(
            "af_purchase",
            ("af_content_id", purchase.PurchasedPackageID),
            ("af_order_id", purchase.TransactionID),
            ("cents", purchase.PriceInCents),
            ("trigger", origin?.trigger ?? "pc_unresolved"),
            ("offer_type", origin?.offerType ?? ""),
            ("offer_coating", origin?.offerCoating ?? ""),
            ("af_level", $"{origin?.level}")
        );
    }

    private void AddAndReportPurchaseRevenue(int priceInCents)
    {
        // This value is in cents, although the field's name says USD.
        long oldRevenue = AnalyticsSave.PurchaseRevenueUsd;
        // The steps between the old and the new total are reported, so one large purchase can send
        // several. From 900 to 2100 cents, firstStep is 1 and lastStep is 2, which sends
        // purchase_10 and purchase_20. From 2100 to 2500, firstStep is 3 and lastStep is 2, so
        // nothing is sent.
        long newRevenue = oldRevenue + priceInCents;
        AnalyticsSave.PurchaseRevenueUsd = newRevenue;
        long firstStep = oldRevenue / PurchaseRevenueCentsPerReport + 1;
        // The cap ends these reports at purchase_100. Once the old total is 10000 cents or more,
        // firstStep is at least 11 and the loop does not run. The total itself keeps growing.
        long lastStep = Math.Min(MaxPurchaseRevenueReports, newRevenue / PurchaseRevenueCentsPerReport);
        for (long step = firstStep; step <= lastStep; step++)
            SendOrQueueReport($"purchase_{10 * step}");
    }

    /// <summary>
    /// Leaves without marking milestones when reports can neither be sent nor queued, so they stay
    /// open for a later ad.
    /// </summary>
    private void ReportAdRevenueAndMilestones(string adNetwork, double revenue, double lifetimeRevenue, string adType, int impressionCount)
    {
        if (!CanSendReports)
            return;
        // A missing network name only skips the report that needs it. Milestones and the
        // impression count are still handled.
        if (string.IsNullOrWhiteSpace(adNetwork))
            LogManager.LogWarningAlways("AppsflyerController SendAllAdRevenue monetization network is empty");
        else
            ReportAdNetworkRevenue(adNetwork, revenue);
        ReportReachedAdRevenueMilestones(lifetimeRevenue);
        // The count becomes part of the name, such as rewarded_shown_3, and the limit keeps the
        // number of different names small.
        if (impressionCount <= MaxReportedAdImpressions)
            SendOrQueueReport($"{adType}_shown_{impressionCount}", ("is_first_session", IsFirstSessionAsText));
    }

    /// <summary>
    /// The revenue is written with the invariant culture, so the decimal separator is a point
    /// whatever the device's language.
    /// </summary>
    private void ReportAdNetworkRevenue(string adNetwork, double revenue) =>
        SendOrQueueReport(
            "af_ad_revenue",
            ("monetization_network", adNetwork),
            ("mediation_network", UsesAdMob ? "AdMob" : "AppLovin"),
            ("currency", "USD"),
            ("revenue", revenue.ToString(CultureInfo.InvariantCulture)),
            ("af_quantity", "1")
        );

    /// <summary>
    /// Goes through the whole list, because one ad can pass several limits. With a lifetime revenue
    /// of 0.30, that is 30 cents, both ad_rev_10 and ad_rev_25 are sent if they are not in the
    /// saved list yet.
    /// </summary>
    private void ReportReachedAdRevenueMilestones(double lifetimeRevenue)
    {
        var sentLimits = AnalyticsSave.SentRevenueLimits ??= [];
        for (int i = 0; i < AdRevenueMilestonesInCents.Length; i++)
        {
            int cents = AdRevenueMilestonesInCents[i];
            if (lifetimeRevenue * 100 < cents || sentLimits.Contains(cents))
                continue;
            // Marked as sent even if the report is only queued for now. AdTotalRevenueIndex ends
            // up as the position of the last limit sent, which is 1 in the example of 25 cents.
            sentLimits.Add(cents);
            AnalyticsSave.AdTotalRevenueIndex = i;
            SendOrQueueReport(
                $"ad_rev_{cents}",
                ("is_first_session", IsFirstSessionAsText),
                ("is_first_day", MsSinceFirstSession < DateUtils.MsPerDay ? "1" : "0")
            );
        }
    }
}
