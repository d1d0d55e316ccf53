namespace RibbonRoom;

/// <summary>The saved stock of the card packs on sale, by the end of its period.</summary>
public class CardPackOffersEntity
{
    public Dictionary<DateTime, ShelfStockPeriod> CardSales = [];
}
