namespace RibbonRoom;

/// <summary>The saved stock of the card packs on sale. The key is the end of the period for which the stock is sold.</summary>
public class CardPackOffersEntity
{
    [SavedTime(SavedTimeKind.Date)]
    public Dictionary<DateTime, ShelfStockPeriod> CardSales = [];
}
