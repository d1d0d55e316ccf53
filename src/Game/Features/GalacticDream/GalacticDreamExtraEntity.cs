namespace RibbonRoom;

/// <summary>How far the player has seen the dream, and how long she has been tapping for the next star.</summary>
public class GalacticDreamExtraEntity
{
    /// <summary>The points towards the station that was the next one then.</summary>
    public int LastSeenProgress;

    /// <summary>The energy of the counted taps.</summary>
    public int SpawnerEnergyConsumeAmount;
    public int SpawnerTapCount;

    /// <summary>The next tap gives a star for nothing.</summary>
    public bool IsCurrencyReadyForSpawn;
    public int CurrencySpawnLevel = 1;

    /// <summary>The heroine has not yet been seen to fall asleep.</summary>
    public bool FirstSessionCycle;
}
