namespace RibbonRoom;

// Events about the items of a board.
public static partial class AnalyticsEvents
{
    public record struct BubblePopped(
        BoardItemData BoardItemData,
        string Reason,
        string? BubbleSpawnReason,
        int InitialLifetimeSeconds,
        int RemainingLifetimeSeconds,
        int InitialGemPrice,
        int CurrentGemPrice
    ) : IEvent;

    public record struct SpawnerMovedToOrFromInventory(ItemEntity Item, PlayerSave PlayerSave, bool WasRemovedFromInventory) : IEvent;

    public record struct PickBoxItemSelected(List<BoardItemData> OfferedItems, int SelectedIndex, PickBoxBoardItem? PickBox) : IEvent;

    public record struct ScreenElementShown(ScreenElement Element) : IEvent;

    public record struct BoardActionDone(
        ItemPointerInput.BoardActionType BoardActionType,
        string StartCoordinateText,
        string EndCoordinateText,
        BoardItemData? Item,
        BoardItemData? Spawner
    ) : IEvent;

    /// <param name="BoardItemData">The new item.</param>
    /// <param name="IsFirstOfItsKind">True if the player sees this item for the first time.</param>
    /// <param name="Reason">The source of the item.</param>
    /// <param name="MiniBoardProgressText">The player's progress in the event that the board belongs to.</param>
    public record struct BoardItemSpawn(
        BoardItemData BoardItemData,
        bool IsFirstOfItsKind,
        string Reason,
        string MiniBoardProgressText = ""
    ) : IEvent;

    public record struct ReportBoardContents(PlayerSave PlayerSave, BoardData BoardData, string Reason) : IEvent;

    public record struct BubbleSpawned(
        BoardItemData BoardItemData,
        string Reason,
        int InitialLifetimeSeconds,
        int RemainingLifetimeSeconds,
        int InitialGemPrice,
        int CurrentGemPrice
    ) : IEvent;

    public record struct CurrencyItemCollected(ItemInfo ItemInfo) : IEvent;

    public record struct SpawnerBecameEmpty(BoardItemData Item) : IEvent;

    public record struct SpawnerRecharged(BoardItemData Item, string Reason) : IEvent;
}
