/*
 * Keeps stored items in slots and archived spawners on a separate shelf, and moves items between
 * them and the board. Moves change the lists first and then send counters, analytics and update
 * events through Log.RunAndLogErrors, so that an error there does not interrupt the move.
 * RaiseInventoryUpdated is the common end of these paths.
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

    /// <summary>
    /// A missing list counts as not full, because comparing null with a number gives false.
    /// </summary>
    public bool IsFull()
    {
        if (InventoryItems == null)
            LogManager.LogWarning("Inventory Items is null");
        return InventoryItems?.Count >= InventorySize;
    }

    /// <param name="oldPosition">The position on the board that the item leaves in the same step.</param>
    public void AddToInventory(ItemEntity entity, BoardPositionEntity? oldPosition = null)
    {
        // The item leaves its old position before it is added, so it is not in both places. Free
        // space is not checked here, so callers need IsFull first.
        oldPosition?.RemoveItemAndItemUnderCloud();
        InventoryItems.Add(entity);
        // Counts only the moment when the last slot is filled: with 5 slots, the fifth item
        // counts, but a sixth would not.
        if (InventoryItems.Count == InventorySize)
            Log.RunAndLogErrors(IncreaseFullInventoryCountOfSession);
        Log.RunAndLogErrors(RaiseInventoryUpdated);
    }

    /// <summary>Moves an item from its slot or from the spawner shelf to a free position of the board.</summary>
    public void MoveToBoard(ItemEntity entity, BoardPositionEntity newPosition)
    {
        BoardPositionEntity.SetItems((newPosition, entity));
        var wasInSlot = InventoryItems.Remove(entity);
        // The shelf is searched only if no slot held the item. Entries are matched by their item,
        // since the shelf wraps each spawner in an entry of its own.
        if (!wasInSlot)
            SpawnerItems?.RemoveAll(entry => entry.ItemEntity == entity);
        Log.RunAndLogErrors(() => ReportSpawnerShelfChange(entity, isRemoved: true));
    }

    public void RemoveItemsOfSet(int itemSetId)
    {
        InventoryItems.RemoveAll(item => item.SetID == itemSetId);
        RaiseInventoryUpdated();
    }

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
        // TryAddToSpawnerShelf relies on this call, as it does not raise the update itself.
        RaiseInventoryUpdated();
    }
}
