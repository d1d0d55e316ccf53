namespace RibbonRoom;

public partial class InventoryEntity
{
    /// <summary>True if the spawner can be placed on the shelf. The shelf has room for one spawner of each archived version.</summary>
    public bool CanAddToSpawnerShelf(BoardItemData itemData)
    {
        if (!itemData.IsNonChestSpawner())
            return false;
        var chains = CurrentGame.ItemChains;
        var hasPlace = chains.GetChainVersionsAllowedOnSpawnerShelf().Exists(link => link.ContainsItemSet(itemData.SetID));
        if (!hasPlace || !chains.IsItemSetArchived(itemData.SetID))
            return false;
        int archivedID = chains.GetSetIdAfterArchiving(itemData.SetID);
        return !GetSpawnersOnShelf().Exists(shelved => shelved.SetID == archivedID);
    }

    /// <param name="oldPosition">The position on the board that the spawner leaves in the same step.</param>
    /// <returns>True if there was a place for the spawner.</returns>
    public bool TryAddToSpawnerShelf(
        ItemEntity entity,
        ItemChainVersion chainVersion,
        ItemChainManager itemChainManager,
        BoardPositionEntity? oldPosition = null
    )
    {
        int shelfIndex = itemChainManager.GetChainVersionsAllowedOnSpawnerShelf().IndexOf(chainVersion);
        bool hasPlaceOnShelf = shelfIndex >= 0;
        if (!hasPlaceOnShelf)
            return false;
        SpawnerItems ??= [];
        if (SpawnerItems.Exists(entry => entry.LinkID == chainVersion.VersionId))
            return false;
        oldPosition?.RemoveItemAndItemUnderCloud();
        SpawnerItems.Add(
            new ShelvedSpawnerEntity
            {
                Index = shelfIndex,
                LinkID = chainVersion.VersionId,
                ItemEntity = entity,
            }
        );
        Log.RunAndLogErrors(() => ReportSpawnerShelfChange(entity, isRemoved: false));
        return true;
    }

    public List<ItemEntity> GetSpawnersOnShelf() => [.. SpawnerItems?.Select(entry => entry.ItemEntity).OfType<ItemEntity>() ?? []];

    /// <summary>Removes and returns the items that no longer have a place on the shelf, for example after an update.</summary>
    public List<ItemEntity> RemoveSpawnersNoLongerAllowedOnShelf()
    {
        var shelfLinks = CurrentGame.ItemChains.GetChainVersionsAllowedOnSpawnerShelf();
        var invalidEntries = (SpawnerItems ?? []).FindAll(entry => entry.ItemEntity != null && !(HasPlace(entry) && IsSpawner(entry)));
        SpawnerItems?.RemoveAll(invalidEntries.Contains);
        return [.. invalidEntries.Select(entry => entry.ItemEntity!).Reverse()];

        bool HasPlace(ShelvedSpawnerEntity entry) => shelfLinks.Exists(link => link.VersionId == entry.LinkID);

        static bool IsSpawner(ShelvedSpawnerEntity entry) =>
            CurrentGame.MainBoardData.GetItemData(entry.ItemEntity.ToItemInfo())?.IsNonChestSpawner() == true;
    }

    public class ShelvedSpawnerEntity
    {
        /// <summary>The position on the shelf when the spawner was added. The config determines the current position.</summary>
        public int Index;
        public int LinkID;
        public ItemEntity? ItemEntity;
    }
}
