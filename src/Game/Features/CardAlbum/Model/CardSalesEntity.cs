namespace RibbonRoom;

/// <summary>The stock of the card sale, by the end of each of its periods.</summary>
public class CardSalesEntity
{
    public Dictionary<DateTime, StockPeriod> CardSales = [];
}
