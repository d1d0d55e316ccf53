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
        float whole = 0,
            known = 0;
        foreach (var output in table ?? [])
        {
            whole += output.Probability;
            if (FindOutputItem(output.SetIDLevel) is not { } data)
                continue;
            known += output.Probability;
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
        if (known < whole && known > 0)
            items.ForEach(item => item.Probability *= whole / known);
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
        SpawnedItem? drop = null;
        foreach (var handler in CurrentGame.Features?.GetHandlers<ISpawnedCurrencyHandler>() ?? [])
        {
            if (!handler.CountsSpawner(ItemChainManager.GetDefaultSetIDFromArchivedID(SetID)) || !handler.IsCurrencyReadyForSpawn())
                continue;
            if ((handler as IItemCurrencyHandler)?.GetCurrencyItemSet().Items is { Count: > 0 } levels)
                drop ??= new() { itemData = levels[Math.Clamp(handler.GetCurrencySpawnLevel(), 1, levels.Count) - 1], Probability = 1 };
            handler.SetCurrencyReadyForSpawn(false);
        }
        return drop ?? pickedItem;
    }
}
