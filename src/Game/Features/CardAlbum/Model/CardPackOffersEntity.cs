namespace RibbonRoom;

/// <summary>The saved stock of the card sale for each stock period. The key is the end of the period.</summary>
public class CardPackOffersEntity
{
    public Dictionary<DateTime, ShelfStockPeriod> CardSales = [];
}
