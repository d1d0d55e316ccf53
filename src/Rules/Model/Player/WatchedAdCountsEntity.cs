namespace RibbonRoom;

/// <summary>The rewarded ads that were watched today.</summary>
public class WatchedAdCountsEntity
{
    public int EnergyRefillAdCount;
    public int SpawnerRechargeAdCount;
    public int BubblePopAdCount;

    /// <summary>The number of the game's own ad clips that the player has seen. It determines the next clip.</summary>
    public int ClipsSeen;

    public void ResetAdCounts() => EnergyRefillAdCount = SpawnerRechargeAdCount = BubblePopAdCount = 0;

    public void CountEnergyRefillAd() => IncreaseAndSaveAdCount(ref EnergyRefillAdCount, nameof(EnergyRefillAdCount));

    public void CountSpawnerRechargeAd() => IncreaseAndSaveAdCount(ref SpawnerRechargeAdCount, nameof(SpawnerRechargeAdCount));

    public void CountBubblePopAd() => IncreaseAndSaveAdCount(ref BubblePopAdCount, nameof(BubblePopAdCount));

    private static void IncreaseAndSaveAdCount(ref int counter, string counterName)
    {
        counter++;
        LogManager.Log($"{counterName}: {counter}");
        EventRaiser.RequestPlayerDataSave();
    }
}
