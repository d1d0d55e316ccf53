/*
 * Defines the analytics reports that are sent for finished purchases. The constructor registers
 * them on the same PurchaseFinished event, and their conditions decide which are sent: a failure
 * sends one, and a successful purchase of an offer with AllPrices sends two. They share the values
 * added by AddPurchaseFinishedReport, which splits the transaction id with GetTransactionIdPart.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class PurchaseReports : AnalyticsReportGroup
{
    /// <summary>
    /// The number of parts only sets the limit for the warning. The transaction_id values are
    /// listed one by one below, so both must change together.
    /// </summary>
    private const int MaxReportValueLength = 100,
        MaxReportedPartsOfTransactionId = 3;

    public PurchaseReports()
    {
        AddPurchaseFinishedReport("purchase").SendOnlyIf(e => e.IsSuccess);
        AddPurchaseFinishedReport("purchase_fail").SendOnlyIf(e => !e.IsSuccess);
        AddPurchaseFinishedReport("multi_choice_purchase")
            .SendOnlyIf(e => e.IsSuccess && e.Offer is { AllPrices: not null })
            .AddTextOrZero("all_options_prices", e => e.Offer?.AllPrices);
    }

    /// <summary>Returns one part of a transaction id. The whole id may be too long for a single report value.</summary>
    public static string GetTransactionIdPart(string transactionId, int partIndex) =>
        string.Concat(transactionId.Skip(partIndex * MaxReportValueLength).Take(MaxReportValueLength));

    /// <summary>
    /// An id of 250 characters is reported as parts of 100, 100 and 50. With 80 characters, the
    /// second and third parts are empty.
    /// </summary>
    private AnalyticsReport<PurchaseFinished> AddPurchaseFinishedReport(string name) =>
        AddReport<PurchaseFinished>(name)
            .AddText("trigger", e => e.Reason)
            .AddWholeNumber("amount", e => e.GemAmount)
            .AddText("purchase_id", e => e.PackageID)
            .AddPlayerValues("level meta_level level_balance total_level_balance coin_balance")
            .AddPlayerValues("gem_balance booster_balance energy_balance meta_task_max item_task_max shop_tier")
            .AddText("transaction_id_1", e => GetTransactionIdPart(e.TransactionID, 0))
            .AddText("transaction_id_2", e => GetTransactionIdPart(e.TransactionID, 1))
            .AddText("transaction_id_3", e => GetTransactionIdPart(e.TransactionID, 2))
            .AddText("price", e => JsonConvert.SerializeObject(new { Local = e.LocalPrice, Global = e.PriceInCents }))
            .AddTextOrZero("offer_type", e => e.Offer?.Type)
            .AddTextOrZero("offer_coating", e => e.Offer?.Coating)
            .AddTextOrZero("content", e => e.Offer?.Content)
            .AddTextOrZero("content_others", e => e.Offer?.OtherContent)
            .CallAfterSending(e =>
            {
                // An id of exactly 300 characters still fits. From 301 on, the report has been
                // sent with the first 300 only.
                if (e.TransactionID.Length > MaxReportedPartsOfTransactionId * MaxReportValueLength)
                    LogManager.LogWarning("Transaction id string exceeded 300 characters, can't split further.");
            });
}
