namespace RibbonRoom;

/// <summary>Counts the out-of-energy packs bought since local midnight.</summary>
public partial class OutOfEnergyPackEntity
{
    public int DailyPacksPurchased;

    public void ResetPurchasedPacks()
    {
        DailyPacksPurchased = 0;
        EventBusRaiser.SavePlayerData();
    }

    public void AddPurchasedPack()
    {
        DailyPacksPurchased++;
        EventBusRaiser.SavePlayerData();
    }
}
