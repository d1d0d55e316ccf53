using System.Globalization;

namespace RibbonRoom;

// What the player brings in.
public sealed partial class AttributionController
    : IEventReceiver<PurchaseEvent.PurchaseResult>,
        IEventReceiver<SDKEvents.RewardedAdShown>,
        IEventReceiver<SDKEvents.InterstitialShown>
{
    private const int CountedImpressions = 10;
    private const int CentsPerStep = 1000,
        LastStep = 10;

    /// <summary>Cents that all ads together have brought.</summary>
    private static readonly int[] AdRevenueLimits = [10, 25, 50, 100, 150, 200, 500];

    /// <summary>Notes what leads to a purchase: at the tap, and once it is paid with its transaction.</summary>
    public void RememberPurchase(string transactionID, string productID, string trigger, ReportedOffer? offer = null)
    {
        if (MayBeHeard)
            PurchaseTriggerStore.Put(transactionID, productID, trigger, CurrentGame.PlayerLevel, offer?.Type ?? "", offer?.Coating ?? "");
    }

    private static bool IsBuffered => RemoteFeatures.Main.Value.IsBufferedMediation;

    public void OnEvent(SDKEvents.RewardedAdShown e)
    {
        ReportAd(e.AdNetwork, e.Revenue, e.LifetimeRevenue, "rewarded", Analytics.SessionRewardedImpression);
        Analytics.RewardedRevenueUsd += e.Revenue;
        Analytics.Save();
    }

    public void OnEvent(SDKEvents.InterstitialShown e)
    {
        ReportAd(e.AdNetwork, e.Revenue, e.LifetimeRevenue, "interstitial", Analytics.SessionInterstitialImpression);
        Analytics.IntersitialRevenueUsd += e.Revenue;
        SendCustomSegmentEventIfNeeded();
        Analytics.Save();
    }

    public void OnEvent(PurchaseEvent.PurchaseResult e)
    {
        if (!e.IsSuccess)
            return;
        if (MayBeHeard)
            SendPurchase(e);
        SendCustomSegmentEventIfNeeded();
        if (IAPController.Instance?.FindPackage(e.PurchasedPackageID)?.NameSale(e.PurchasedPackageID) is { } sale)
            Send(sale);

        // In cents, whatever the member's name says.
        long before = Analytics.PurchaseRevenueUsd,
            after = before + (int.TryParse(e.GlobalPrice, CultureInfo.InvariantCulture, out int price) ? price : 0);
        Analytics.PurchaseRevenueUsd = after;
        for (long step = before / CentsPerStep + 1; step <= Math.Min(LastStep, after / CentsPerStep); step++)
            Send($"purchase_{10 * step}");
        Analytics.Save();
    }

    /// <summary>A payment may arrive after a restart, when only the store of triggers still knows where it began.</summary>
    private void SendPurchase(PurchaseEvent.PurchaseResult purchase)
    {
        var origin = PurchaseTriggerStore.Find(purchase.TransactionID, purchase.PurchasedPackageID);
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
        if (!MayBeHeard)
            return;
        if (string.IsNullOrWhiteSpace(network))
            LogManager.LogWarningToAll("AppsflyerController SendAllAdRevenue monetization network is empty");
        else
            Send(
                "af_ad_revenue",
                ("monetization_network", network),
                ("mediation_network", IsBuffered ? "AdMob" : "AppLovin"),
                ("currency", "USD"),
                ("revenue", revenue.ToString(CultureInfo.InvariantCulture)),
                ("af_quantity", "1")
            );

        var sent = Analytics.SentRevenueLimits ??= [];
        foreach (int cents in AdRevenueLimits.Where(cents => lifetimeRevenue * 100 >= cents && !sent.Contains(cents)).ToList())
        {
            sent.Add(cents);
            Analytics.AdTotalRevenueIndex = Array.IndexOf(AdRevenueLimits, cents);
            Send(
                $"ad_rev_{cents}",
                ("is_first_session", IsFirstSession),
                ("is_first_day", Age < DateUtils.OneDayInMilliSeconds ? "1" : "0")
            );
        }
        if (count <= CountedImpressions)
            Send($"{kind}_shown_{count}", ("is_first_session", IsFirstSession));
    }
}
