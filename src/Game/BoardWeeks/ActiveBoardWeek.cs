namespace RibbonRoom;

/// <summary>A running board week: the saved progress and the event's board, which may not be on the screen.</summary>
public sealed record ActiveBoardWeek(BoardWeekEntity EventEntity, BoardData BoardData);
