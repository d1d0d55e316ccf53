using static RibbonRoom.LevelBasedChestSpawnerConfig;

namespace RibbonRoom;

/// <summary>The numbers of one kind of chest.</summary>
public class ChestSpawnerConfigAdaptor(string setIDLevel, ChestSpawnerConfig config) : AdaptorBase(setIDLevel)
{
    public ChestSpawnerConfigAdaptor(BoardItemChestSpawner data)
        : this(data.GetStringValue(), data.SpawnerConfig) { }

    public bool GetUsesEnergy() => config.UsesEnergy;

    public int GetChargeTime() => config.ChargeTime;

    public int GetGemSkipAmount() => config.GemSkipAmount;

    public int GetGemDecreaseCount() => config.GemDecreaseCount;

    public bool GetNonProbabilistic() => config.NonProbabilistic;

    public int GetCapacity() => config.Capacity;

    public List<SpawnedItem> GetSpawnedItems() => config.SpawnedItems.AsGiven();

    /// <summary>The table for a spawn that happens now.</summary>
    public List<SpawnedItem> TakeSpawnedItems() => TakeEventDrops() ?? GetSpawnedItems();
}

/// <summary>The numbers of one kind of chest whose contents follow the player's level.</summary>
public class LevelBasedChestSpawnerConfigAdaptor(string setIDLevel, ChestSpawnerConfig config, List<LevelBasedChestSpawn> spawns)
    : ChestSpawnerConfigAdaptor(setIDLevel, config)
{
    public LevelBasedChestSpawnerConfigAdaptor(LevelBasedChestSpawner data)
        : this(data.GetStringValue(), data.SpawnerConfig, data.LevelBasedSpawnerConfig.LevelBasedChestSpawnList) { }

    public List<LevelBasedChestSpawn> GetLevelBasedChestSpawns() => spawns;
}
