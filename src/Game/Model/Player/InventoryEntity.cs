/*
 * Holds the items in a board's bag and on its spawner shelf, and announces changes to them. The
 * bag is InventoryItems, limited by InventorySize; the shelf is SpawnerItems, a list of its own
 * that does not count towards that size. Most changes end in RaiseInventoryUpdated, which saves
 * and tells listeners, and a filled bag is also counted in the player's session summary.
 */
namespace RibbonRoom;

/// <summary>The saved inventory of a board, with the shelf of archived spawners and the tasks to exchange archived items.</summary>
public partial class InventoryEntity
{
    public List<ItemEntity> InventoryItems = null!;
    public List<ShelvedSpawnerEntity> SpawnerItems = null!;
    public List<ArchiveTaskEntity> ArchiveTaskItems = null!;
    public int InventorySize;
    public bool InventoryUnlocked;
    public bool IsRemoveInventoryItem;

    /// <summary>
    /// Leaves the lists null and the size 0 until they are filled from elsewhere; the other
    /// constructors start with empty lists.
    /// </summary>
    public InventoryEntity() { }

    public InventoryEntity(BoardData boardData)
        : this(boardData.InitInventorySize) { }

    public InventoryEntity(int size)
    {
        InventoryItems = [];
        SpawnerItems = [];
        ArchiveTaskItems = [];
        InventorySize = size;
    }

    public bool IsFull()
    {
        if (InventoryItems == null)
            LogManager.LogWarning("Inventory Items is null");
        // A null list compares as false, so a bag without a list is reported as not full.
        return InventoryItems?.Count >= InventorySize;
    }

    /// <summary>
    /// Does not check for room: a caller that must keep to the size asks IsFull first.
    /// </summary>
    public void AddToInventory(ItemEntity entity)
    {
        InventoryItems.Add(entity);
        // Equality counts only the addition that takes the last place: with size 5, the fifth item
        // counts and a sixth does not.
        if (InventoryItems.Count == InventorySize)
            IncreaseFullInventoryCountOfSession();
        RaiseInventoryUpdated();
    }

    public void RemoveFromInventory(ItemEntity entity, bool fromShelf)
    {
        // The bag gives up the entity itself, while the shelf is searched by SetID, so there
        // another entity of the same set will do.
        if (!fromShelf)
            InventoryItems.Remove(entity);
        else if (SpawnerItems?.Find(entry => entry.ItemEntity?.SetID == entity.SetID) is { } shelved)
            SpawnerItems.Remove(shelved);
        ReportSpawnerShelfChange(entity, isRemoved: true);
    }

    public void RemoveItemsOfSet(int itemSetId)
    {
        InventoryItems.RemoveAll(item => item.SetID == itemSetId);
        RaiseInventoryUpdated();
    }

    /// <summary>
    /// Empties the bag only and raises no update, so saving and refreshing are up to the caller.
    /// </summary>
    public void ClearItems() => InventoryItems.Clear();

    public void IncreaseInventorySize(int addedSlotCount)
    {
        InventorySize += addedSlotCount;
        RaiseInventoryUpdated();
    }

    public void IncreaseFullInventoryCountOfSession() =>
        CurrentGame
            .Player?.GetSessionSummary()
            .IncrementTimesBoardOrInventoryWasFull(
                FullBoardAndInventoryCounters.BoardKind.Main,
                FullBoardOrInventoryCounter.BoardOrInventory.Inventory
            );

    public void RaiseInventoryUpdated() => EventRaiser.SaveAndRaiseInventoryUpdated();

    private void ReportSpawnerShelfChange(ItemEntity entity, bool isRemoved)
    {
        EventBus<AnalyticsEvents.SpawnerMovedToOrFromInventory>.Raise(
            new()
            {
                Item = entity,
                PlayerSave = CurrentGame.Player!,
                WasRemovedFromInventory = isRemoved,
            }
        );
        RaiseInventoryUpdated();
    }
}
