/*
 * Tracks the stock and lifetime totals of one booster; using one notifies the running features,
 * updates both counters and requests a save.
 */
namespace RibbonRoom;

public class BoosterEntity
{
    public int ID;
    public int BoosterCount;
    public bool IsUnlocked;
    public int RequiredLevel;
    public int TotalUseCount;
    public int TotalPurchaseCount;

    public BoosterEntity() { }

    public BoosterEntity(int id, bool isUnlocked, int requiredLevel) => (ID, IsUnlocked, RequiredLevel) = (id, isUnlocked, requiredLevel);

    public void DecreaseBoosterCount()
    {
        // Keeps the count from going below 0, and skips the notification and the save request too.
        if (BoosterCount < 1)
            return;
        CurrentGame.RunningFeatures?.NotifyFeatures<IPlayerActionHandler>(nameof(IPlayerActionHandler.OnBoosterUsed), feature =>
            feature.OnBoosterUsed(1)
        );
        TotalUseCount++;
        BoosterCount--;
        EventRaiser.RequestPlayerDataSave();
    }
}
