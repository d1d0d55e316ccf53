namespace RibbonRoom;

// The items that an item can spawn. The config's tables name them by text, and are read on each use.
public abstract partial class BoardItemData
{
    /// <summary>Returns everything that the item can spawn, or null if it spawns nothing from a table.</summary>
    public virtual List<SpawnableItem>? GetSpawnableItems() => null;

    /// <summary>Returns the config of this kind of item, or an empty one if there is none.</summary>
    protected T FindItemConfig<T>()
        where T : class, new() => ItemConfigRegistry.Instance.FindConfig<T>(SetID, Level) ?? new();

    /// <summary>
    /// Creates the spawned items of a table. Entries with an invalid name are skipped, and the others share their probability.
    /// </summary>
    protected List<SpawnableItem> CreateSpawnableItems(List<SpawnableItemConfig>? table)
    {
        List<SpawnableItem> items = [];
        float totalProbability = 0,
            validProbability = 0;
        foreach (var output in table ?? [])
        {
            totalProbability += output.Probability;
            var data = FindSpawnableItemData(output.SetIDLevel);
            if (data == null)
                continue;
            validProbability += output.Probability;
            items.Add(
                new()
                {
                    Item = data,
                    Probability = output.Probability,
                    IsInJelly = output.IsLocked,
                    Reward = output.Reward,
                }
            );
        }
        if (validProbability < totalProbability && validProbability > 0)
            items.ForEach(item => item.Probability *= totalProbability / validProbability);
        return items;
    }

    /// <summary>Looks on the shown board first, because an event's items exist only there.</summary>
    protected BoardItemData? FindSpawnableItemData(string name)
    {
        var kind = ItemKeyParser.ParseItemInfo(name);
        if (kind.SetID < 1)
            return null;
        kind = kind.ToItemInfoSpawnedBy(SetID);
        return CurrentGame.ShownBoardData.GetItemDataWithoutReplacement(kind, skipWarning: true)
            ?? CurrentGame.MainBoardData.GetItemDataWithoutReplacement(kind);
    }

    /// <summary>
    /// Returns the picked item, or an event's currency if one is due from this spawner. The caller always picks an item, so that the
    /// sequence of random numbers stays the same.
    /// </summary>
    protected SpawnableItem? ReplaceWithDueEventCurrency(SpawnableItem? pickedItem)
    {
        SpawnableItem? eventCurrency = null;
        foreach (var handler in CurrentGame.Features?.GetHandlers<IEventWithSpawnedCurrency>() ?? [])
        {
            var isDue = handler.IsSpawnerCounted(ItemChainManager.GetFirstGenerationSetId(SetID)) && handler.IsCurrencyReadyForSpawn();
            if (!isDue)
                continue;
            // Only one item can be spawned. The currency of all other events is no longer due either.
            eventCurrency ??= CreateEventCurrency(handler);
            handler.SetCurrencyReadyForSpawn(false);
        }
        return eventCurrency ?? pickedItem;
    }

    private static SpawnableItem? CreateEventCurrency(IEventWithSpawnedCurrency handler)
    {
        var levels = (handler as IEventWithCurrencyItems)?.GetCurrencyItemSet().Items;
        if (levels is not { Count: > 0 })
            return null;
        var level = Math.Clamp(handler.GetLevelOfSpawnedCurrencyItem(), 1, levels.Count);
        return new() { Item = levels[level - 1], Probability = 1 };
    }
}
