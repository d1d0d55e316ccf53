using System.Globalization;

namespace VevazAzovaz.Analytics;

// What the player brings in.
public sealed partial class AppsflyerController : IEventReceiver<PurchaseEvent.PurchaseResult>
{
    private const int CentsPerStep = 1000,
        LastStep = 10;

    private static readonly string[] NamedByProduct =
    [
        "special_offer",
        "endless",
        "season",
        "gold_pass",
        "super_pass",
        "upgrade_pass",
        "last_chance",
    ];

    /// <summary>Notes what leads to a purchase: at the tap, and once it is paid with its transaction.</summary>
    public void RememberPurchase(string transactionID, string productID, string trigger, ReportedOffer? offer = null)
    {
        if (_service != null)
            PurchaseTriggerStore.Put(transactionID, productID, trigger, Live.PlayerLevel, offer?.Type ?? "", offer?.Coating ?? "");
    }

    public void OnEvent(PurchaseEvent.PurchaseResult e)
    {
        if (!e.IsSuccess)
            return;
        // A payment may arrive after a restart, when only the store still knows where it began.
        if (_service != null && PurchaseTriggerStore.Find(e.TransactionID, e.PurchasedPackageID) is var origin)
            Send(
                "af_purchase",
                ("af_content_id", e.PurchasedPackageID),
                ("af_order_id", e.TransactionID),
                ("cents", e.GlobalPrice),
                ("trigger", origin?.trigger ?? "pc_unresolved"),
                ("offer_type", origin?.offerType ?? ""),
                ("offer_coating", origin?.offerCoating ?? ""),
                ("af_level", $"{origin?.level}")
            );
        SendCustomSegmentEventIfNeeded();
        if (Array.Exists(NamedByProduct, e.PurchasedPackageID.Contains))
            Send($"purchase_{e.PurchasedPackageID}");

        // In cents, whatever the member's name says.
        long before = Analytics.PurchaseRevenueUsd,
            after = before + (int.TryParse(e.GlobalPrice, CultureInfo.InvariantCulture, out int price) ? price : 0);
        Analytics.PurchaseRevenueUsd = after;
        for (long step = before / CentsPerStep + 1; step <= Math.Min(LastStep, after / CentsPerStep); step++)
            Send($"purchase_{10 * step}");
        Analytics.Save();
    }
}
