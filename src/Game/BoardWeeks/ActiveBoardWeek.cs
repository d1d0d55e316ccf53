namespace RibbonRoom;

/// <summary>
/// A running board week: the player's saved progress in the event, and the data of the event's board. The board may not be on the screen.
/// </summary>
public sealed record ActiveBoardWeek(BoardWeekEntity EventEntity, BoardData BoardData);
