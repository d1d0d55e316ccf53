/*
 * Defines the analytics rows for received cards, received and spent stars, and card pack offers.
 * The constructor registers one report for each event type together with functions that read its
 * columns from the event. The two offer reports share their columns through
 * AddCardPackOfferColumns.
 */
using RibbonRoom.AnalyticsEvents;

namespace RibbonRoom;

internal sealed class CardAlbumReports : AnalyticsReportGroup
{
    public CardAlbumReports()
    {
        // The texts are the column names of the sent data, so renaming an event's property is
        // harmless here, but changing a text changes the report.
        AddReport<AlbumCardReceived>("card_get")
            .AddPlayerValues(PlayerReportValues.FeatureReportValueNames)
            .AddWholeNumber("album_id", e => e.AlbumID)
            .AddWholeNumber("category_id", e => e.CategoryID)
            .AddWholeNumber("card_id", e => e.CardID)
            .AddText("card_pack_id", e => e.CardPackID)
            .AddText("get_type", e => e.NewOrDuplicate)
            .AddText("trigger", e => e.Reason)
            .AddWholeNumber("stars", e => e.StarCount)
            .AddText("card_type", e => $"{e.CardType}");
        AddReport<CardStarsReceived>("card_star_get")
            .AddPlayerValues(PlayerReportValues.FeatureReportValueNames)
            .AddWholeNumber("amount", e => e.Amount)
            .AddWholeNumber("album_id", e => e.AlbumID)
            .AddWholeNumber("category_id", e => e.CategoryID)
            .AddWholeNumber("card_id", e => e.CardID)
            .AddText("trigger", e => e.Reason)
            .AddWholeNumber("card_star_balance", e => e.CardStarBalance);
        // Has no album, page or card columns, unlike the report for received stars; only the
        // amount, the reason and the balance are sent.
        AddReport<CardStarsSpent>("card_star_spend")
            .AddPlayerValues(PlayerReportValues.FeatureReportValueNames)
            .AddWholeNumber("amount", e => e.Amount)
            .AddText("trigger", e => e.Reason)
            .AddWholeNumber("card_star_balance", e => e.CardStarBalance);
        // Shown and bought offers get the same columns, so that the two reports can be compared.
        AddCardPackOfferColumns(AddReport<CardPackOfferShown>("card_sales_shown"), e => e.OfferSlot);
        AddCardPackOfferColumns(AddReport<CardPackOfferBought>("card_sales_get"), e => e.OfferSlot);
    }

    /// <summary>
    /// T is only known to be an event struct, so the slot cannot be read from it directly. The
    /// caller passes getSlot for that, and each column calls it anew for the event being reported.
    /// </summary>
    private static void AddCardPackOfferColumns<T>(AnalyticsReport<T> row, Func<T, CardPackOfferSlot> getSlot)
        where T : struct, IBusEvent =>
        row.AddPlayerValues(PlayerReportValues.FeatureReportValueNames)
            .AddText("item_id", e => getSlot(e).OfferedCardPack.SetIDLevel)
            .AddWholeNumber("remaining_stock", e => getSlot(e).RemainingStock)
            .AddWholeNumber("total_stock", e => getSlot(e).InitialStock)
            .AddWholeNumber("position_in_list", e => getSlot(e).SlotID)
            .AddWholeNumber("card_sales_price", e => getSlot(e).GemPrice)
            .AddText("card_sales_type", e => $"{getSlot(e).PriceType}");
}
