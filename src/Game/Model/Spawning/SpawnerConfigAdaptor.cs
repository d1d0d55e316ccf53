/*
 * Answers for the capacities, times, gem costs and output table of a recharging spawner, from a
 * balance record or from the board item's own data. Only TakeSpawnedItems has a side effect,
 * because it uses up waiting event drops, so code that merely shows the outputs should call
 * GetSpawnedItems.
 */
namespace RibbonRoom;

/// <summary>The numbers of one kind of recharging spawner.</summary>
public class SpawnerConfigAdaptor : AdaptorBase
{
    private readonly SpawnerConfig _config;

    /// <summary>
    /// The mapped table goes into a copy, so the record passed in keeps its own outputs.
    /// TutorialItems are not mapped to this spawner's link.
    /// </summary>
    public SpawnerConfigAdaptor(string setIDLevel, SpawnerConfig config, BoardData boardData)
        : base(setIDLevel) =>
        _config = config with { SpawnedItems = SpawnTable.Map(config.SpawnedItems, output => InOwnLink(boardData, output)) };

    public SpawnerConfigAdaptor(BoardItemSpawnerData data)
        : base(data.GetStringValue()) => _config = data.SpawnerConfig;

    public bool GetUsesEnergy() => _config.UsesEnergy;

    public int GetSmallCapacity() => _config.SmallCapacity;

    public int GetBigCapacity() => _config.BigCapacity;

    public int GetChargeTime() => _config.ChargeTime;

    public int GetGemSkipAmount() => _config.GemSkipAmount;

    public int GetGemDecreaseCount() => _config.GemDecreaseCount;

    public int GetRewardedCapacity() => _config.RewardedCapacity;

    public List<SpawnedItem> GetTutorialItems() => _config.TutorialItems;

    public SpawnerState GetSpawnerStartState() => _config.SpawnerStartState;

    public SpawnerState GetSpawnerSkippedState() => _config.SpawnerSkippedState;

    public List<SpawnedItem> GetSpawnedItems() => _config.SpawnedItems;

    /// <summary>The table for a spawn that happens now.</summary>
    public List<SpawnedItem> TakeSpawnedItems() => TakeEventDrops() ?? GetSpawnedItems();
}
