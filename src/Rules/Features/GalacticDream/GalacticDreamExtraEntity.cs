namespace RibbonRoom;

/// <summary>What the player has seen of the event, and the progress towards the next star.</summary>
public class GalacticDreamExtraEntity
{
    /// <summary>The points towards the next station, as the player last saw them.</summary>
    public int LastSeenProgress;

    /// <summary>The energy that was spent on the taps in <see cref="SpawnerTapCount"/>.</summary>
    public int SpawnerEnergyConsumeAmount;
    public int SpawnerTapCount;

    /// <summary>True if the next tap on a spawner gives a free star.</summary>
    public bool IsCurrencyReadyForSpawn;
    public int CurrencySpawnLevel = 1;

    /// <summary>True until the player has seen how the heroine falls asleep.</summary>
    public bool FirstSessionCycle;
}
