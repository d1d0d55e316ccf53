using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>What was bought for money, and out of which offer.</summary>
internal sealed class PurchaseReports : ReportTable
{
    // No value of a report may be longer.
    private const int PieceLength = 100,
        Pieces = 3;

    public PurchaseReports()
    {
        Purchase("purchase").If(e => e.IsSuccess);
        Purchase("purchase_fail").If(e => !e.IsSuccess);
        Purchase("multi_choice_purchase")
            .If(e => e.IsSuccess && e.Offer is { AllPrices: not null })
            .TextOrZero("all_options_prices", e => e.Offer?.AllPrices);
    }

    /// <summary>A store's number may be longer than one value.</summary>
    public static string TransactionPiece(string transaction, int piece) =>
        string.Concat(transaction.Skip(piece * PieceLength).Take(PieceLength));

    private Report<PurchaseFinish> Purchase(string name) =>
        Row<PurchaseFinish>(name)
            .Of(e => e.BoardEntity)
            .Text("trigger", e => e.Trigger)
            .Whole("amount", e => e.Amount)
            .Text("purchase_id", e => e.PackageID)
            .Player("level meta_level level_balance total_level_balance coin_balance")
            .Player("gem_balance booster_balance energy_balance meta_task_max item_task_max shop_tier")
            .Text("transaction_id_1", e => TransactionPiece(e.TransactionID, 0))
            .Text("transaction_id_2", e => TransactionPiece(e.TransactionID, 1))
            .Text("transaction_id_3", e => TransactionPiece(e.TransactionID, 2))
            .Text("price", e => JsonConvert.SerializeObject(new { Local = e.LocalPrice, Global = e.GlobalPrice }))
            .TextOrZero("offer_type", e => e.Offer?.Type)
            .TextOrZero("offer_coating", e => e.Offer?.Coating)
            .TextOrZero("content", e => e.Offer?.Content)
            .TextOrZero("content_others", e => e.Offer?.OtherContent)
            .Then(e =>
            {
                if (e.TransactionID.Length > Pieces * PieceLength)
                    LogManager.LogWarning("Transaction id string exceeded 300 characters, can't split further.");
            });
}

/// <summary>The offer that a package belongs to, as reports describe it.</summary>
/// <param name="Type">Its kind.</param>
/// <param name="Coating">What it was dressed up as.</param>
/// <param name="Content">The currencies and boosters in the package.</param>
/// <param name="OtherContent">The items in it.</param>
/// <param name="AllPrices">What each choice costs, where the player could choose between several.</param>
public sealed record ReportedOffer(
    string Type,
    string Coating,
    string? Content = null,
    string? OtherContent = null,
    string? AllPrices = null
);
