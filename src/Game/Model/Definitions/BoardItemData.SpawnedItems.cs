namespace RibbonRoom;

// What an item gives. The balance's tables name things by text, and are read when somebody asks.
public abstract partial class BoardItemData
{
    /// <summary>Everything the item can give, for whoever wants to look; none for a kind that gives nothing by a table.</summary>
    public virtual List<SpawnedItem>? GetSpawnedItems() => null;

    /// <summary>What the balance says of this kind; an empty record where it is silent.</summary>
    protected T FindConfig<T>()
        where T : class, new() => ItemConfigRegistry.Instance.FindConfig<T>(SetID, Level) ?? new();

    /// <summary>An output that names nothing costs only itself: the others share its chance.</summary>
    protected List<SpawnedItem> CreateSpawnedItems(List<SpawnOutput>? table)
    {
        List<SpawnedItem> items = [];
        float totalProbability = 0,
            knownProbability = 0;
        foreach (var output in table ?? [])
        {
            totalProbability += output.Probability;
            var data = FindOutputItem(output.SetIDLevel);
            if (data == null)
                continue;
            knownProbability += output.Probability;
            items.Add(
                new()
                {
                    itemData = data,
                    Probability = output.Probability,
                    IsLocked = output.IsLocked,
                    Reward = output.Reward,
                }
            );
        }
        if (knownProbability < totalProbability && knownProbability > 0)
            items.ForEach(item => item.Probability *= totalProbability / knownProbability);
        return items;
    }

    /// <summary>An event's things are on its own board.</summary>
    protected BoardItemData? FindOutputItem(string name)
    {
        var kind = ItemKeyParser.ParseItemInfo(name);
        if (kind.SetID < 1)
            return null;
        kind = kind.ToItemInfoSpawnedBy(SetID);
        return CurrentGame.ShownBoardData.GetExactItemData(kind, skipWarning: true) ?? CurrentGame.MainBoardData.GetExactItemData(kind);
    }

    /// <summary>
    /// What was drawn, unless an event's currency waits to drop from this spawner, which this uses up. It is drawn either way, so that chance
    /// runs on the same.
    /// </summary>
    protected SpawnedItem? ReplaceByWaitingEventCurrency(SpawnedItem? pickedItem)
    {
        SpawnedItem? eventCurrency = null;
        foreach (var handler in CurrentGame.Features?.GetHandlers<ISpawnedCurrencyHandler>() ?? [])
        {
            var countsThisSpawner = handler.CountsSpawner(ItemChainManager.GetDefaultSetIDFromArchivedID(SetID));
            if (!countsThisSpawner || !handler.IsCurrencyReadyForSpawn())
                continue;
            eventCurrency ??= CreateEventCurrency(handler);
            handler.SetCurrencyReadyForSpawn(false);
        }
        return eventCurrency ?? pickedItem;
    }

    private static SpawnedItem? CreateEventCurrency(ISpawnedCurrencyHandler handler)
    {
        var levels = (handler as IItemCurrencyHandler)?.GetCurrencyItemSet().Items;
        if (levels is not { Count: > 0 })
            return null;
        var level = Math.Clamp(handler.GetCurrencySpawnLevel(), 1, levels.Count);
        return new() { itemData = levels[level - 1], Probability = 1 };
    }
}
