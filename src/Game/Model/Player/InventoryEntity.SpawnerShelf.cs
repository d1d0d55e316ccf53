namespace RibbonRoom;

public partial class InventoryEntity
{
    /// <summary>
    /// True if the spawner can be placed on the shelf. For each archived generation of an item chain, the shelf has room for one spawner of
    /// any level.
    /// </summary>
    public bool BelongsOnSpawnerShelf(BoardItemData itemData)
    {
        if (!itemData.IsSpawnerExceptChest())
            return false;
        var chains = CurrentGame.ItemChains;
        var hasPlace = chains.GetSpawnerShelfGenerations().Exists(link => link.ContainsItemSet(itemData.SetID));
        if (!hasPlace || !ItemChainManager.IsItemSetArchived(itemData.SetID))
            return false;
        int archivedID = chains.GetArchivedSetID(itemData.SetID);
        return !GetShelvedSpawners().Exists(shelved => shelved.SetID == archivedID);
    }

    /// <returns>True if there was a place for the spawner.</returns>
    public bool TryAddToSpawnerShelf(ItemEntity entity, ItemChainGeneration itemGeneration, ItemChainManager itemChainManager)
    {
        int setID = ItemChainManager.GetUnarchivedSetId(entity.SetID);
        int shelfIndex = itemChainManager.GetSpawnerShelfGenerations().FindLastIndex(link => link.ContainsItemSet(setID));
        bool hasPlaceOnShelf = shelfIndex >= 0;
        if (!hasPlaceOnShelf)
            return false;
        SpawnerItems ??= [];
        if (SpawnerItems.Exists(entry => entry.LinkID == itemGeneration.GenerationId))
            return false;
        SpawnerItems.Add(
            new ShelvedSpawnerEntity
            {
                Index = shelfIndex,
                LinkID = itemGeneration.GenerationId,
                ItemEntity = entity,
            }
        );
        ReportSpawnerShelfChange(entity, isRemoved: false);
        return true;
    }

    public List<ItemEntity> GetShelvedSpawners() => [.. SpawnerItems?.Select(entry => entry.ItemEntity).OfType<ItemEntity>() ?? []];

    /// <summary>
    /// Removes items from the shelf that are no longer spawners after an update, or for which the shelf no longer has a place.
    /// </summary>
    public List<ItemEntity> RemoveInvalidShelvedSpawners()
    {
        var shelfLinks = CurrentGame.ItemChains.GetSpawnerShelfGenerations();
        var invalidEntries = (SpawnerItems ?? []).FindAll(entry => entry.ItemEntity != null && !(HasPlace(entry) && IsSpawner(entry)));
        SpawnerItems?.RemoveAll(invalidEntries.Contains);
        return [.. invalidEntries.Select(entry => entry.ItemEntity!).Reverse()];

        bool HasPlace(ShelvedSpawnerEntity entry) => shelfLinks.Exists(link => link.GenerationId == entry.LinkID);

        static bool IsSpawner(ShelvedSpawnerEntity entry) =>
            CurrentGame.MainBoardData.GetItemDataWithExactSetId(entry.ItemEntity.ToItemInfo())?.IsSpawnerExceptChest() == true;
    }

    /// <summary>A spawner on the shelf.</summary>
    public class ShelvedSpawnerEntity
    {
        /// <summary>
        /// The position on the shelf when the spawner was added. It may differ from the current position, because the config determines the
        /// order.
        /// </summary>
        public int Index;
        public int LinkID;
        public ItemEntity? ItemEntity;
    }
}
