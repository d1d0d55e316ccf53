namespace RibbonRoom;

// What happens to the items of a board.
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

    public record struct ElementShown(ScreenElement Element) : IEvent;

    public record struct BoardActionDone(
        DraggableItem.BoardActionType BoardActionType,
        string FromCoordinate,
        string ToCoordinate,
        BoardItemData? Item,
        BoardItemData? Spawner
    ) : IEvent;

    /// <param name="BoardItemData">What has come.</param>
    /// <param name="IsFirstOfItsKind">The player sees it for the first time.</param>
    /// <param name="Reason">Where it came from.</param>
    /// <param name="ScrollableFeatureParams">How far the player is in the event on whose board it lies.</param>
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

    public record struct ItemClaimed(ItemInfo ItemInfo) : IEvent;

    public record struct SpawnerRanDry(BoardItemData Item) : IEvent;

    public record struct SpawnerRecharged(BoardItemData Item, string Reason) : IEvent;
}
