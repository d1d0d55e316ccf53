namespace RibbonRoom;

// Determines which items an item can spawn. The config is read on each use, so its changes take effect at once.
public abstract partial class BoardItemData
{
    /// <summary>Returns all items that this item can spawn, or null if it has no table of spawned items.</summary>
    public virtual List<SpawnableItem>? GetSpawnableItems() => null;

    /// <summary>Returns the item's config, or an empty one if there is none.</summary>
    protected T FindItemConfig<T>()
        where T : class, new() => ItemConfigRegistry.Instance.FindConfig<T>(SetID, Level) ?? new();

    /// <summary>
    /// Converts a table in the config to a list of items. Entries with an invalid name are skipped, and their probability is distributed
    /// among the others.
    /// </summary>
    protected List<SpawnableItem> CreateSpawnableItems(List<SpawnableItemConfig>? itemConfigs)
    {
        List<SpawnableItem> items = [];
        float totalProbability = 0,
            validProbability = 0;
        foreach (var output in itemConfigs ?? [])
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
        var areItemsMissing = validProbability < totalProbability;
        if (areItemsMissing && validProbability > 0)
            items.ForEach(item => item.Probability *= totalProbability / validProbability);
        return items;
    }

    /// <summary>
    /// Finds an item by its name. The item's own board is searched before the main board, because the items of an event exist only on its
    /// board.
    /// </summary>
    protected BoardItemData? FindSpawnableItemData(string itemKey)
    {
        var kind = ItemKeyConverter.ParseItemInfo(itemKey);
        if (kind.SetID < 1)
            return null;
        kind = kind.ToVersionMadeBySpawner(SetID);
        return Board.GetItemData(kind, skipWarning: true) ?? CurrentGame.MainBoardData.GetItemData(kind);
    }

    /// <summary>
    /// Returns the currency of an event if this spawner must give it now, and otherwise the item that was picked. The caller always picks
    /// an item first, so that events do not change the sequence of random numbers.
    /// </summary>
    protected SpawnableItem? ReplacePickedItemIfEventCurrencyIsDue(SpawnableItem? pickedItem)
    {
        var events = CurrentGame.RunningFeatures?.GetHandlers<IEventWithSpawnedCurrency>() ?? [];
        var dueEvents = events.FindAll(handler => handler.IsCurrencyNextFrom(SetID));
        // A tap spawns only one item, so only the first event's currency appears. The others must become due again.
        var onlySpawnedCurrency = dueEvents.Select(CreateEventCurrencyItem).FirstOrDefault(currency => currency != null);
        foreach (var spawnedOrSkippedEvent in dueEvents)
            spawnedOrSkippedEvent.SetCurrencyReadyToSpawn(false);
        return onlySpawnedCurrency ?? pickedItem;
    }

    private static SpawnableItem? CreateEventCurrencyItem(IEventWithSpawnedCurrency handler)
    {
        var levels = (handler as IEventWithCurrencyItems)?.GetCurrencyItemSet().Items;
        if (levels is not { Count: > 0 })
            return null;
        var level = Math.Clamp(handler.GetLevelOfNextCurrencyItem(), 1, levels.Count);
        return new() { Item = levels[level - 1], Probability = 1 };
    }
}
