namespace RibbonRoom;

/// <summary>The stock of the card sale in each stock period, by the end of the period.</summary>
public class CardSalesEntity
{
    public Dictionary<DateTime, StockPeriod> CardSales = [];
}
