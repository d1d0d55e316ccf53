namespace RibbonRoom;

public sealed partial class SavedMiniBoard
{
    /// <summary>Puts the next item of a crate on the nearest free cell. An empty crate disappears or leaves another item.</summary>
    public MiniBoardChange TakeItemFromCrate(MiniBoardPositionEntity cratePosition)
    {
        var crate = cratePosition.Item!;
        var target = GetFreePositionsNear(cratePosition.Index)[0];
        crate.CurrentCapacity = Math.Max(0, crate.CurrentCapacity - 1);
        List<NewMiniBoardItem> newItems = [];
        if (crate.CurrentCapacity <= 0)
        {
            cratePosition.Item = null;
            if (FindRemainsOfCrate(crate.SetID) is { } remains)
                newItems.Add(new(PutItem(cratePosition, new(remains)), cratePosition.Index));
        }
        if (PickItemFromCrate(crate.SetID, (int)crate.CurrentCapacity) is not { } picked)
            return new(newItems);
        var kind = ItemKeyConverter.ParseItemInfo(picked.SetIDLevel);
        var item = PutItem(target, new(kind, reward: picked.Reward) { IsJelly = picked.IsLocked });
        return new([.. newItems, new(item, cratePosition.Index)]) { ItemFromPlayerAction = item };
    }

    /// <summary>Picks the next item of a crate. remainingCapacity is the number of items left after this one.</summary>
    public SpawnableItemConfig? PickItemFromCrate(int crateSetID, int remainingCapacity)
    {
        var settings = FindCrateSettings(crateSetID);
        if (settings == null)
            return null;
        SpawnableItemConfig? picked;
        if (settings.UseIndexedSpawn)
            picked = settings.PickItemForCurrentTap(remainingCapacity);
        else if (settings.NonProbabilistic)
            picked = settings.GetNextItemInConfigOrder(remainingCapacity);
        else
            picked = settings.PickRandomItem();
        var canUsePicked = picked != null && IsKnownItem(picked);
        return canUsePicked ? picked : settings.SpawnedItems.Find(IsKnownItem);

        bool IsKnownItem(SpawnableItemConfig output) => board.GetItemData(ItemKeyConverter.ParseItemInfo(output.SetIDLevel)) != null;
    }

    private PerishableSpawnerEntity? FindCrateSettings(int crateSetID) =>
        save.PerishableSpawnerEntityList.Find(crate => crate.SetID == crateSetID);

    /// <summary>Returns the item that an empty crate turns into, or null if it disappears.</summary>
    private ItemInfo? FindRemainsOfCrate(int crateSetID)
    {
        var crateConfig = config.PerishableSpawnerList.Find(crate => ItemKeyConverter.ParseItemInfo(crate.SetIDLevel).SetID == crateSetID);
        var remains = ItemKeyConverter.ParseItemInfo(crateConfig?.PerishedSpawn);
        return board.GetItemData(remains.SetID, remains.Level, skipWarning: true) == null ? null : remains;
    }
}
