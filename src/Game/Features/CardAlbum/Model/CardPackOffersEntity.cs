namespace RibbonRoom;

/// <summary>The saved stock of the card packs on sale. The key is the end of the stock's period.</summary>
public class CardPackOffersEntity
{
    public Dictionary<DateTime, ShelfStockPeriod> CardSales = [];
}
