// Events of the board, and requests that items and screens send to it.
namespace RibbonRoom.BoardEvents;

/// <summary>A board is complete, and the player can use it. Receivers that belong to the board can keep it.</summary>
public record struct BoardInitialized(BoardController Board, LevelTableRow CurrentLevelRow) : IBusEvent
{
    public readonly PlayerSave PlayerSave => Board.PlayerSave;

    /// <summary>The save of the board week; null on the main board.</summary>
    public readonly BoardWeekEntity? EventEntity => Board.EventEntity;

    public readonly BoardData BoardData => Board.BoardData;

    public readonly bool IsEventBoard => Board.IsEventBoard;
}

/// <summary>The player wants to retry the download on the splash screen.</summary>
public record struct RetryContentDownload : IBusEvent;

public record struct AppPauseChanged(bool IsPaused, bool IsAdOpen, long PauseMilliseconds) : IBusEvent;

public record struct SpawnerStateChanged(bool IsChargingSkipped) : IBusEvent;

public record struct ItemDragStarted : IBusEvent;

public record struct ItemDragged : IBusEvent;

public record struct ItemDragStopped : IBusEvent;

/// <summary>Raised before two items merge, while both items still exist.</summary>
public record struct ItemsAboutToMerge(ItemController DraggedItem, ItemController TargetItem, BoardItemData MergedItemData) : IBusEvent;

public record struct MergeCompleted(ItemController? NewItem = null) : IBusEvent;

public record struct BubbleDestroyed : IBusEvent;

public record struct JellyDestroyed : IBusEvent;

/// <summary>Raised before a spawner, chest or box gives an item, because that may use it up.</summary>
public record struct SpawnStarted(ItemController Spawner) : IBusEvent;

public record struct CurrencyItemCollected(CollectableBoardItem CollectableItem) : IBusEvent;

public record struct CheckMarkAddedToItem(ItemController Item) : IBusEvent;

public record struct ItemRemovalStarted(ItemController Item, bool IsStoredInInventory, bool IsSold) : IBusEvent;

public record struct ItemRemovalFinished : IBusEvent;

public record struct ItemPlacementStarted(ItemController Item, ItemPlacementType PlacementType) : IBusEvent;

public record struct ItemPlacementFinished(ItemController Item, ItemPlacementType PlacementType) : IBusEvent;

/// <summary>An item was sold. Its view is still disappearing, and the player can undo the sale.</summary>
public record struct ItemSold : IBusEvent;

public record struct PutRewardOnBoard(ItemEntity ItemEntity, BoardItemData ItemData) : IBusEvent;

public record struct CloudClicked(bool IsOpening) : IBusEvent;

public record struct BoosterTargetingChanged(
    BoosterButton? BoosterButton,
    List<BoardPositionEntity>? TargetPositions,
    bool IsChoosingTarget,
    BoosterEntity? BoosterEntity = null
) : IBusEvent;

/// <summary>The system clock was corrected, and everything that had expired too early was restored.</summary>
public record struct ExpiredTasksAndOffersRestored : IBusEvent;

public record struct BoosterRewardArrived(int BoosterId) : IBusEvent;

public record struct UpdateTopItemInRewardsArea : IBusEvent;

public record struct SelectedItemChanged : IBusEvent;
