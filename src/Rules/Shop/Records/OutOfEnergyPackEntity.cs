/*
 * Keeps one counter in the player's save; both methods change it first and then request a save, so
 * the request follows the new value.
 */
namespace RibbonRoom;

/// <summary>Counts the out-of-energy packs bought since local midnight.</summary>
public partial class OutOfEnergyPackEntity
{
    public int DailyPacksPurchased;

    public void ResetPurchasedPackCount()
    {
        DailyPacksPurchased = 0;
        EventRaiser.RequestPlayerDataSave();
    }

    public void IncrementPurchasedPackCount()
    {
        DailyPacksPurchased++;
        EventRaiser.RequestPlayerDataSave();
    }
}
