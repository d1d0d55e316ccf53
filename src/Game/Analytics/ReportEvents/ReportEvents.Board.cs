namespace RibbonRoom;

// Events about the items of a board.
public static partial class ReportEvents
{
    public record struct BubblePopped(
        BoardItemData BoardItemData,
        string Reason,
        string? SpawnReason,
        int InitialSeconds,
        int RemainingSeconds,
        int InitialGemPrice,
        int CurrentGemPrice
    ) : IEvent;

    public record struct SpawnerInventoryChanged(ItemEntity Item, BoardEntity BoardEntity, bool RemovedFromInventory) : IEvent;

    public record struct PickBoxItemSelected(List<BoardItemData> OfferedItems, int SelectedIndex, BoardItemPickBox? PickBoxData) : IEvent;

    public record struct ScreenElementShown(ScreenElement Element) : IEvent;

    public record struct BoardActionDone(
        DraggableItem.BoardActionType BoardActionType,
        string FromCoordinate,
        string ToCoordinate,
        BoardItemData? Item,
        BoardItemData? Spawner
    ) : IEvent;

    /// <param name="BoardItemData">The new item.</param>
    /// <param name="IsFirstOfItsKind">True if the player sees this item for the first time.</param>
    /// <param name="Reason">The source of the item.</param>
    /// <param name="ScrollableFeatureParams">The player's progress in the event that the board belongs to.</param>
    public record struct BoardItemSpawn(
        BoardItemData BoardItemData,
        bool IsFirstOfItsKind,
        string Reason,
        string ScrollableFeatureParams = ""
    ) : IEvent;

    public record struct BoardItemsListed(BoardEntity BoardEntity, BoardData BoardData, string Reason) : IEvent;

    public record struct BubbleSpawned(
        BoardItemData BoardItemData,
        string Reason,
        int InitialSeconds,
        int RemainingSeconds,
        int InitialGemPrice,
        int CurrentGemPrice
    ) : IEvent;

    public record struct CurrencyItemCollected(ItemInfo ItemInfo) : IEvent;

    public record struct SpawnerBecameEmpty(BoardItemData Item) : IEvent;

    public record struct SpawnerRecharged(BoardItemData Item, string Reason) : IEvent;
}
