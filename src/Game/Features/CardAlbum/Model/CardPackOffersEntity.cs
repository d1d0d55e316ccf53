namespace RibbonRoom;

/// <summary>The saved stock of the card packs on sale. The stock is renewed after each period. The key is the end of the period.</summary>
public class CardPackOffersEntity
{
    public Dictionary<DateTime, ShelfStockPeriod> CardSales = [];
}
