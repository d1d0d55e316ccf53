// Events about the items of a board.
namespace RibbonRoom.AnalyticsEvents;

public record struct BubblePopped(
    BoardItemData BoardItemData,
    string Reason,
    string? BubbleSpawnReason,
    int InitialLifetimeSeconds,
    int RemainingLifetimeSeconds,
    int InitialGemPrice,
    int CurrentGemPrice
) : IBusEvent;

public record struct PickBoxItemSelected(List<BoardItemData> OfferedItems, int SelectedIndex, PickBoxBoardItem? PickBox) : IBusEvent;

public record struct BoardActionDone(
    ItemPointerInput.BoardActionType BoardActionType,
    string StartCoordinateText,
    string EndCoordinateText,
    BoardItemData? Item,
    BoardItemData? Spawner
) : IBusEvent;

/// <param name="BoardItemData">The new item.</param>
/// <param name="IsFirstOfItsKind">True if the player sees this item for the first time.</param>
/// <param name="Reason">The source of the item.</param>
/// <param name="MiniBoardProgressText">The player's progress in the event that the board belongs to.</param>
public record struct BoardItemSpawn(BoardItemData BoardItemData, bool IsFirstOfItsKind, string Reason, string MiniBoardProgressText = "")
    : IBusEvent;

public record struct BoardContentsReported(PlayerSave PlayerSave, BoardData BoardData, string Reason) : IPlayerEvent;

public record struct BubbleSpawned(
    BoardItemData BoardItemData,
    string Reason,
    int InitialLifetimeSeconds,
    int RemainingLifetimeSeconds,
    int InitialGemPrice,
    int CurrentGemPrice
) : IBusEvent;

public record struct CurrencyItemCollected(ItemInfo ItemInfo) : IBusEvent;

public record struct SpawnerBecameEmpty(BoardItemData Item) : IBusEvent;

public record struct SpawnerRecharged(BoardItemData Item, string Reason) : IBusEvent;
