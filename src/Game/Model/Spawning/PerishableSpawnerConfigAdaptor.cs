namespace RibbonRoom;

/// <summary>The numbers of one kind of spawner that runs out.</summary>
public class PerishableSpawnerConfigAdaptor : AdaptorBase
{
    private readonly PerishableSpawnerConfig _config;
    private readonly int _chargedCapacity;
    private readonly bool _showItemPercentages;
    private readonly bool _hasProgressText;
    private readonly BoardItemData? _perishedSpawn;

    public PerishableSpawnerConfigAdaptor(string setIDLevel, BalancePerishableConfigModelItem model, IBoardData boardData)
        : base(setIDLevel)
    {
        _config = model.FromBalance(boardData);
        _config.SetID = SetID;
        _config.SpawnedItems = SpawnTable.Map(_config.SpawnedItems, output => InOwnLink(boardData, output));
        foreach (var group in _config.IndexedSpawnedItemGroups)
            group.SpawnedItems = SpawnTable.Map(group.SpawnedItems, output => InOwnLink(boardData, output), keepRewards: true);
        if (StringUtils.ParseSetIDAndLevel(model.PerishedSpawn) is var (setID, level))
            _perishedSpawn = InOwnLink(boardData, new(setID, level));
        (_chargedCapacity, _showItemPercentages, _hasProgressText) = (
            model.ChargedCapacity,
            model.ShowItemPercentages,
            model.HasProgressText
        );
    }

    public PerishableSpawnerConfigAdaptor(BoardItemPerishableSpawner data)
        : base(data.SetID, data.Level)
    {
        (_config, _perishedSpawn) = (data.SpawnerConfig, data.PerishedSpawn);
        (_chargedCapacity, _showItemPercentages, _hasProgressText) = (data.ChargedCapacity, data.ShowItemPercentages, data.HasProgressText);
    }

    public bool GetUsesEnergy() => _config.UsesEnergy;

    /// <summary>Whether the items come in the table's order. A use with a table of its own draws from that.</summary>
    public bool GetNonProbabilistic() => _config is { NonProbabilistic: true, UseIndexedSpawn: false };

    public int GetCapacity() => _config.Capacity;

    public List<SpawnedItem> GetSpawnedItems(bool useOriginalSetID = false) => _config.GetSpawnedItems(useOriginalSetID);

    /// <summary>The table for a spawn that happens now.</summary>
    /// <param name="left">How often it can still be used after that.</param>
    public List<SpawnedItem> TakeSpawnedItems(int left) => TakeEventDrops() ?? _config.GetSpawnedItemsOfUse(left);

    /// <summary>What is left in its cell when the spawner has run out.</summary>
    public BoardItemData? GetPerishedSpawn() => _perishedSpawn;

    public int GetChargedCapacity() => _chargedCapacity;

    public bool GetShowItemPercentages() => _showItemPercentages;

    public bool GetHasProgressText() => _hasProgressText;
}
