/*
 * Declares the messages that the board, its items and the screens exchange over the event bus. A
 * class gets one by implementing IEventReceiver for its type and registering, as BaseSubscriber
 * does for its own two. The parameters are the whole payload, and a type without them only marks a
 * moment. Several belong to a sequence, such as the start, course and stop of a drag.
 */
namespace RibbonRoom;

/// <summary>What happens on the board, and what items and screens ask of it.</summary>
public static partial class BoardEvent
{
    /// <summary>
    /// EventEntity may be null, so receivers check it before use; IsEventBoard gives the kind of
    /// board as a flag of its own.
    /// </summary>
    public record struct InitializeBoard(
        BoardEntity BoardEntity,
        EventEntity? EventEntity,
        BoardData BoardData,
        MetaData MetaData,
        LevelItem LevelData,
        bool IsEventBoard
    ) : IEvent;

    public record struct InitializeInventory(
        BoardEntity BoardEntity,
        EventEntity? EventEntity,
        bool IsInventoryDisabled,
        BoardParticleFactory BoardParticleFactory
    ) : IEvent;

    /// <summary>The player wants the content of the splash to be fetched again.</summary>
    public record struct RetryContentDownload : IEvent;

    public record struct ApplicationPause(bool PauseStatus, bool IsAdsOpened, long ElapsedTimeInPause) : IEvent;

    public record struct SpawnerStateChanged(bool IsBought) : IEvent;

    /// <summary>
    /// The drag events do not say which item is moved, so a receiver that needs it must get it
    /// elsewhere.
    /// </summary>
    public record struct ItemDragStarted : IEvent;

    public record struct ItemDragging : IEvent;

    public record struct ItemDragStopped : IEvent;

    public record struct RevertMove : IEvent;

    public record struct MergeStart(ItemController Item1, ItemController Item2, BoardItemData SpawnedItem) : IEvent;

    /// <summary>Both items are still there.</summary>
    public record struct Merge(ItemController Item1, ItemController Item2, BoardItemData SpawnedItem) : IEvent;

    /// <summary>
    /// NewItem is null if the sender names none, so receivers cannot count on an item.
    /// </summary>
    public record struct MergeCompleted(ItemController? NewItem = null) : IEvent;

    public record struct InventoryParticleActive(bool IsActive) : IEvent;

    public record struct BubbleDestroyed : IEvent;

    public record struct JellyDestroyed : IEvent;

    /// <summary>A tapped spawner, chest or box is about to give something, and may be used up by that.</summary>
    public record struct Spawning(ItemController Spawner) : IEvent;

    public record struct Collecting(BoardItemCollectable Kind) : IEvent;

    /// <summary>Energy was bought or won at the board, and flies to its counter.</summary>
    public record struct EnergyRefillSuccess(int SetID, int Amount, Vector2 Position) : IEvent;

    public record struct ItemBecomeTick(ItemController Item) : IEvent;

    /// <summary>
    /// Storing and selling have a flag each; with both false, the removal is neither of them.
    /// </summary>
    public record struct BoardItemRemoved(ItemController Item, bool IsStored, bool IsItemSell) : IEvent;

    /// <summary>
    /// Has no payload, so a receiver that needs the item must remember it from BoardItemRemoved.
    /// </summary>
    public record struct BoardItemRemoveFinished : IEvent;

    public record struct BoardItemPositionUpdateStart(ItemController Item, ItemController.PositionUpdateType Type) : IEvent;

    public record struct BoardItemPositionUpdate(ItemController Item, ItemController.PositionUpdateType Type) : IEvent;

    public record struct SellItemTrial(ItemController Item) : IEvent;

    public record struct RemoveItemViaSellComplete : IEvent;

    public record struct UndoItemSell(ItemEntity ItemEntity) : IEvent;

    /// <summary>
    /// Receivers check IsDone, because the event's type alone does not tell whether the step is
    /// finished.
    /// </summary>
    public record struct AddToInventory(ItemController Item, BoardItemData ItemData, bool IsDone) : IEvent;

    public record struct RemoveFromInventory(ItemEntity ItemEntity, BoardItemData ItemData, bool IsDone, bool IsFromShelf = false) : IEvent;

    public record struct RemoveFromRewardUI(ItemEntity ItemEntity, BoardItemData ItemData) : IEvent;

    public record struct CloudClicked : IEvent;

    /// <summary>
    /// OnItemsSet runs only if a receiver calls it, so one that ignores it leaves the sender
    /// without an answer.
    /// </summary>
    public record struct CloudDestroy(Action OnItemsSet, int Level) : IEvent;

    /// <summary>
    /// The item controller, the positions and the entity can each be null. With three arguments,
    /// WaitForBoosterAnimation is false and BoosterEntity is null. The list is shared, not copied,
    /// so a receiver that changes it changes it for the others too.
    /// </summary>
    public record struct BoosterPanelStatusChange(
        BoosterItemController? BoosterItemController,
        List<BoardPositionEntity>? AvailablePositionsToBoost,
        bool BoosterActive,
        bool WaitForBoosterAnimation = false,
        BoosterEntity? BoosterEntity = null
    ) : IEvent;

    public record struct BoosterUsed(BoosterItemController BoosterItemController, BoardItemData BoardItemData) : IEvent;

    public record struct BoosterAnimationCompleted : IEvent;

    public record struct UpdateUIBooster : IEvent;

    public record struct RemoveArchiveTask(int LinkID) : IEvent;

    /// <summary>The clock is right again, and what it had ended goes on.</summary>
    public record struct RunOutBroughtBack : IEvent;

    public record struct TutorialLevelUpEvent : IEvent;

    public record struct ActiveRewardAdded(int SetID, int Level) : IEvent;

    public record struct RewardBoosterArrived(int ID) : IEvent;

    public record struct UpdateScrollableUI : IEvent;

    public record struct UpdateLastRewardUIFromRewardArea : IEvent;

    public record struct FillUpcomingTasksAfterXPRollout : IEvent;

    public record struct ScrollableItemDestroy(ScrollableItem ScrollableItem) : IEvent;

    public record struct UpdateScrollableAreaScrollStatus(bool Scrollable) : IEvent;

    public record struct ActiveInfoItemChange : IEvent;
}
