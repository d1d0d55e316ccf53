namespace RibbonRoom;

/// <summary>The stock of the card sale, by the end of each of its periods.</summary>
public class CardSalesEntity
{
    public Dictionary<DateTime, CardSalesItemEntity> CardSales = [];
}

/// <summary>One period of the card sale.</summary>
public class CardSalesItemEntity : StockPeriod<CardSalesSlotEntity>;

/// <summary>What is left in one slot.</summary>
public class CardSalesSlotEntity : SlotStock;
