using static RibbonRoom.ReportEvent;

namespace RibbonRoom;

/// <summary>Cards and stars that come and go.</summary>
internal sealed class CardAlbumReports : ReportTable
{
    public CardAlbumReports()
    {
        Row<CardCollectionCardGet>("card_get")
            .Player(PlayerReportValues.Balances)
            .Whole("album_id", e => e.AlbumID)
            .Whole("category_id", e => e.CategoryID)
            .Whole("card_id", e => e.CardID)
            .Text("card_pack_id", e => e.CardPackID)
            .Text("get_type", e => e.GetTypeParam)
            .Text("trigger", e => e.Trigger)
            .Whole("stars", e => e.StarCount)
            .Text("card_type", e => $"{e.CardType}");
        Row<CardCollectionCardStarGet>("card_star_get")
            .Player(PlayerReportValues.Balances)
            .Whole("amount", e => e.Amount)
            .Whole("album_id", e => e.AlbumID)
            .Whole("category_id", e => e.CategoryID)
            .Whole("card_id", e => e.CardID)
            .Text("trigger", e => e.Trigger)
            .Whole("card_star_balance", e => e.CardStarBalance);
        Row<CardCollectionCardStarSpend>("card_star_spend")
            .Player(PlayerReportValues.Balances)
            .Whole("amount", e => e.Amount)
            .Text("trigger", e => e.Trigger)
            .Whole("card_star_balance", e => e.CardStarBalance);
        Sale(Row<CardCollectionCardSalesShown>("card_sales_shown"), e => e.CardSaleSlot);
        Sale(Row<CardCollectionCardSalesGet>("card_sales_get"), e => e.CardSaleSlot);
    }

    private static void Sale<T>(Report<T> row, Func<T, CardSaleSlot> slot)
        where T : struct, IEvent =>
        row.Player(PlayerReportValues.Balances)
            .Text("item_id", e => slot(e).Reward.SetIDLevel)
            .Whole("remaining_stock", e => slot(e).RemainingCount)
            .Whole("total_stock", e => slot(e).InitialStock)
            .Whole("position_in_list", e => slot(e).SlotID)
            .Whole("card_sales_price", e => slot(e).GemCost)
            .Text("card_sales_type", e => $"{slot(e).SlotType}");
}
