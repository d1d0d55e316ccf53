namespace RibbonRoom;

/// <summary>Events of the board, and requests that items and screens send to it.</summary>
public static partial class BoardEvents
{
    public record struct BoardInitialized(
        PlayerSave PlayerSave,
        BoardWeekEntity? EventEntity,
        BoardData BoardData,
        MakeoverData MakeoverData,
        LevelTableRow CurrentLevelRow,
        bool IsEventBoard
    ) : IEvent;

    public record struct InventoryInitialized(
        PlayerSave PlayerSave,
        BoardWeekEntity? EventEntity,
        bool IsInventoryDisabled,
        BoardParticleFactory BoardParticleFactory
    ) : IEvent;

    /// <summary>The player wants to retry the download on the splash screen.</summary>
    public record struct RetryContentDownload : IEvent;

    public record struct AppPauseChanged(bool IsPaused, bool IsAdOpen, long PauseMilliseconds) : IEvent;

    public record struct SpawnerStateChanged(bool IsChargingSkipped) : IEvent;

    public record struct ItemDragStarted : IEvent;

    public record struct ItemDragged : IEvent;

    public record struct ItemDragStopped : IEvent;

    public record struct ItemReturnToCellStarted : IEvent;

    public record struct MergeAnimationStarted(ItemController DraggedItem, ItemController TargetItem, BoardItemData MergedItemData)
        : IEvent;

    /// <summary>Raised before two items merge, while both items still exist.</summary>
    public record struct ItemsAboutToMerge(ItemController DraggedItem, ItemController TargetItem, BoardItemData MergedItemData) : IEvent;

    public record struct MergeCompleted(ItemController? NewItem = null) : IEvent;

    public record struct InventoryHighlightChanged(bool IsHighlighted) : IEvent;

    public record struct BubbleDestroyed : IEvent;

    public record struct JellyDestroyed : IEvent;

    /// <summary>Raised before a spawner, chest or box gives an item, because that may use it up.</summary>
    public record struct SpawnStarted(ItemController Spawner) : IEvent;

    public record struct CurrencyItemCollected(CollectableBoardItem CollectableItem) : IEvent;

    /// <summary>Energy was bought or won on the board and now flies to its counter.</summary>
    public record struct EnergyRefilled(int EnergyItemSetId, int EnergyAmount, Vector2 Position) : IEvent;

    public record struct CheckMarkAddedToItem(ItemController Item) : IEvent;

    public record struct ItemRemovalStarted(ItemController Item, bool IsStoredInInventory, bool IsSold) : IEvent;

    public record struct ItemRemovalFinished : IEvent;

    public record struct ItemPlacementStarted(ItemController Item, ItemController.PlacementType PlacementType) : IEvent;

    public record struct ItemPlacementFinished(ItemController Item, ItemController.PlacementType PlacementType) : IEvent;

    public record struct SellItem(ItemController Item) : IEvent;

    public record struct ItemSold : IEvent;

    public record struct UndoItemSale(ItemEntity ItemEntity) : IEvent;

    public record struct AddItemToInventory(ItemController Item, BoardItemData ItemData, bool IsInventoryAlreadyUpdated) : IEvent;

    public record struct RemoveItemFromInventory(
        ItemEntity ItemEntity,
        BoardItemData ItemData,
        bool IsInventoryAlreadyUpdated,
        bool IsFromSpawnerShelf = false
    ) : IEvent;

    public record struct PutRewardOnBoard(ItemEntity ItemEntity, BoardItemData ItemData) : IEvent;

    public record struct CloudClicked : IEvent;

    public record struct OpenCloud(Action CellsUnlockedCallback, int UnlockLevel) : IEvent;

    public record struct BoosterTargetingChanged(
        BoosterButton? BoosterButton,
        List<BoardPositionEntity>? TargetPositions,
        bool IsChoosingTarget,
        bool IsBoosterUsed = false,
        BoosterEntity? BoosterEntity = null
    ) : IEvent;

    public record struct BoosterUsed(BoosterButton BoosterButton, BoardItemData TargetItemData) : IEvent;

    public record struct BoosterAnimationCompleted : IEvent;

    public record struct UpdateBoosterButtons : IEvent;

    public record struct RemoveArchiveTaskIcon(int ItemChainVersionId) : IEvent;

    /// <summary>The system clock was corrected, and everything that had expired too early was restored.</summary>
    public record struct ExpiredTasksAndOffersRestored : IEvent;

    public record struct LevelUpPopupOpening : IEvent;

    public record struct RewardsAreaItemAdded(int ItemSetId, int ItemLevel) : IEvent;

    public record struct BoosterRewardArrived(int BoosterId) : IEvent;

    public record struct UpdateTaskStrip : IEvent;

    public record struct UpdateTopItemInRewardsArea : IEvent;

    public record struct RefillTasksAfterXpConfigChange : IEvent;

    public record struct TaskStripEntryDestroyed(TaskStripEntry Entry) : IEvent;

    public record struct SetTaskStripScrollable(bool IsScrollable) : IEvent;

    public record struct SelectedItemChanged : IEvent;
}
