namespace RibbonRoom;

/// <summary>Answers a definition's questions about its numbers, whether they come from the balance or from the definition itself.</summary>
public abstract class AdaptorBase
{
    public (int SetID, int Level)? SetIDLevel;

    protected AdaptorBase(string setIDLevel) => SetIDLevel = StringUtils.ParseSetIDAndLevel(setIDLevel);

    protected AdaptorBase(int setID, int level = 0) => SetIDLevel = (setID, level);

    protected int SetID => SetIDLevel?.SetID ?? 0;

    /// <summary>The currency of events that waits to drop from this spawner, in place of its own item. Asking uses the drop up.</summary>
    protected List<SpawnedItem>? TakeEventDrops()
    {
        List<SpawnedItem>? drops = null;
        foreach (var handler in Live.Features?.GetHandlers<ISpawnerEnergyConsumeHandler>() ?? [])
        {
            if (!handler.Counts(ItemChainManager.GetDefaultSetIDFromArchivedID(SetID)) || !handler.IsCurrencyReadyForSpawn())
                continue;
            if ((handler as IBoardItemCurrencyHandler)?.GetCurrencySet().Items is { Count: > 0 } levels)
                (drops ??= []).Add(
                    new() { itemData = levels[Math.Clamp(handler.GetCurrencySpawnLevel(), 1, levels.Count) - 1], Probability = 1 }
                );
            handler.SetCurrencyReadyForSpawn(false);
        }
        return drops;
    }

    /// <summary>An output as it is called in this spawner's own generation of its chain.</summary>
    protected BoardItemData? InOwnLink(IBoardData boardData, ItemInfo output) =>
        boardData.GetExactItemData(Live.Chains.LookupSetIDInParentLink(output.SetID, SetID), output.Level);
}
