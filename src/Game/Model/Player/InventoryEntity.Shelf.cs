namespace RibbonRoom;

public partial class InventoryEntity
{
    /// <summary>The shelf takes one spawner of each retired link, whatever its level.</summary>
    public bool GoesOnShelf(BoardItemData itemData)
    {
        var chains = Live.Chains;
        if (!itemData.CanSpawnWithoutChest() || chains.GetItemLinkWithItemSet(itemData.SetID) is not { } link)
            return false;
        int archivedID = chains.GetArchivedSetIDFromSetID(itemData.SetID);
        return !link.ExcludeFromInventory
            && ItemChainManager.IsItemArchived(itemData.SetID)
            && !GetSpawnerInventoryItemEntities().Exists(shelved => shelved.SetID == archivedID);
    }

    /// <returns>Whether there was a place for it.</returns>
    public bool AddToSpawnerInventory(ItemEntity entity, ItemLinkModel itemLink, ItemChainManager itemChainManager)
    {
        int setID = ItemChainManager.GetSetIDFromArchivedID(entity.SetID);
        int index = itemChainManager.GetAllLinksOrderedByArchiveLevel().FindLastIndex(link => link.ContainsItemSet(setID));
        if (index < 0 || (SpawnerItems ??= []).Exists(entry => entry.Index == index))
            return false;
        SpawnerItems.Add(
            new InventorySpawnerEntity
            {
                Index = index,
                LinkID = itemLink.LinkID,
                ItemEntity = entity,
            }
        );
        ReportMove(entity, removed: false);
        return true;
    }

    public List<ItemEntity> GetSpawnerInventoryItemEntities() =>
        [.. SpawnerItems?.Select(entry => entry.ItemEntity).OfType<ItemEntity>() ?? []];

    /// <summary>Takes off the shelf what an update has made something other than a spawner.</summary>
    public List<ItemEntity> PopIllegalSpawnerItems()
    {
        var illegal = GetSpawnerInventoryItemEntities()
            .FindAll(item => Live.MainBoard.GetExactItemData(item.ToItemInfo())?.CanSpawnWithoutChest() != true);
        illegal.Reverse();
        SpawnerItems?.RemoveAll(entry => illegal.Contains(entry.ItemEntity!));
        return illegal;
    }

    /// <summary>One spawner on the shelf.</summary>
    public class InventorySpawnerEntity
    {
        /// <summary>Its place, which is that of its link among all that retire.</summary>
        public int Index;
        public int LinkID;
        public ItemEntity? ItemEntity;
    }
}
