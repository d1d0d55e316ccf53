namespace RibbonRoom;

public partial class InventoryEntity
{
    /// <summary>The shelf takes one spawner of each retired link, whatever its level.</summary>
    public bool BelongsOnSpawnerShelf(BoardItemData itemData)
    {
        var chains = CurrentGame.ItemChains;
        if (!itemData.IsSpawnerExceptChest())
            return false;
        int archivedID = chains.GetArchivedSetID(itemData.SetID);
        return chains.GetShelfLinksByArchiveLevel().Exists(link => link.ContainsItemSet(itemData.SetID))
            && ItemChainManager.IsItemArchived(itemData.SetID)
            && !GetShelvedSpawners().Exists(shelved => shelved.SetID == archivedID);
    }

    /// <returns>Whether there was a place for it.</returns>
    public bool TryAddToSpawnerShelf(ItemEntity entity, ItemLinkModel itemLink, ItemChainManager itemChainManager)
    {
        int setID = ItemChainManager.GetSetIDFromArchivedID(entity.SetID);
        int index = itemChainManager.GetShelfLinksByArchiveLevel().FindLastIndex(link => link.ContainsItemSet(setID));
        if (index < 0 || (SpawnerItems ??= []).Exists(entry => entry.LinkID == itemLink.LinkID))
            return false;
        SpawnerItems.Add(
            new InventorySpawnerEntity
            {
                Index = index,
                LinkID = itemLink.LinkID,
                ItemEntity = entity,
            }
        );
        ReportShelfMove(entity, removed: false);
        return true;
    }

    public List<ItemEntity> GetShelvedSpawners() => [.. SpawnerItems?.Select(entry => entry.ItemEntity).OfType<ItemEntity>() ?? []];

    /// <summary>Takes off the shelf what an update has made something other than a spawner, or has left without a place.</summary>
    public List<ItemEntity> RemoveInvalidShelvedSpawners()
    {
        var places = CurrentGame.ItemChains.GetShelfLinksByArchiveLevel();
        var illegal = (SpawnerItems ?? []).FindAll(entry =>
            entry.ItemEntity is { } item
            && !(
                places.Exists(link => link.LinkID == entry.LinkID)
                && CurrentGame.MainBoardData.GetExactItemData(item.ToItemInfo())?.IsSpawnerExceptChest() == true
            )
        );
        SpawnerItems?.RemoveAll(illegal.Contains);
        return [.. illegal.Select(entry => entry.ItemEntity!).Reverse()];
    }

    /// <summary>One spawner on the shelf.</summary>
    public class InventorySpawnerEntity
    {
        /// <summary>Its place when it came, which was that of its link among all that retire. Another balance may have another order.</summary>
        public int Index;
        public int LinkID;
        public ItemEntity? ItemEntity;
    }
}
