namespace RibbonRoom;

/// <summary>A running board week: the saved progress and the event's board, even if another board is on the screen.</summary>
public sealed record ActiveBoardWeek(BoardWeekEntity EventEntity, BoardData BoardData);
