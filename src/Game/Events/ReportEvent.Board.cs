namespace RibbonRoom;

// What happens to the items of a board.
public static partial class ReportEvent
{
    public record struct BubbleItemPop(
        BoardItemData BoardItemData,
        string Trigger,
        string? SpawnTrigger,
        int InitialTime,
        int RemainingTime,
        int SpawnGemCost,
        int PopGemCost
    ) : IEvent;

    public record struct SpawnerInventoryMove(ItemEntity Item, BoardEntity BoardEntity, bool RemovedFromInventory) : IEvent;

    public record struct PickBoxItemSelect(List<BoardItemData> BoardItemDataList, int SelectedIndex, BoardItemPickBox? PickBoxData)
        : IEvent;

    public record struct ElementShown(ElementShownObjects Element) : IEvent;

    public record struct BoardAction(
        DraggableItem.BoardActionType BoardActionType,
        string FromCoordinate,
        string ToCoordinate,
        BoardItemData? Item,
        BoardItemData? Spawner
    ) : IEvent;

    /// <param name="BoardItemData">What has come.</param>
    /// <param name="IsFirstItemSeen">The player sees it for the first time.</param>
    /// <param name="Trigger">Where it came from.</param>
    /// <param name="ScrollableFeatureParams">How far the player is in the event on whose board it lies.</param>
    public record struct BoardItemSpawn(
        BoardItemData BoardItemData,
        bool IsFirstItemSeen,
        string Trigger,
        string ScrollableFeatureParams = ""
    ) : IEvent;

    public record struct BoardItems(BoardEntity BoardEntity, BoardData BoardData, string EventType) : IEvent;

    public record struct BubbleItemSpawn(
        BoardItemData BoardItemData,
        string Trigger,
        int InitialTime,
        int RemainingTime,
        int SpawnGemCost,
        int PopGemCost
    ) : IEvent;

    public record struct ItemClaim(ItemInfo ItemInfo) : IEvent;

    public record struct SpawnerOutOfEnergy(BoardItemData Item) : IEvent;

    public record struct SpawnerRecharge(BoardItemData Item, string Trigger) : IEvent;
}
