namespace RibbonRoom;

/// <summary>Counts the out-of-energy packs bought since local midnight.</summary>
public partial class OutOfEnergyPackEntity
{
    public int DailyPacksPurchased;

    public void Reset()
    {
        DailyPacksPurchased = 0;
        EventBusRaiser.SaveBoard();
    }

    public void PackPurchased()
    {
        DailyPacksPurchased++;
        EventBusRaiser.SaveBoard();
    }
}
