namespace RibbonRoom;

/// <summary>A board week that runs: the player's turn of it, and its board, which need not be on screen.</summary>
public sealed record ActiveBoardWeek(EventEntity EventEntity, BoardData BoardData);
