namespace RibbonRoom.BoardEvents;

/// <summary>A board event that runs: the player's turn of it, and its board, which need not be on screen.</summary>
public sealed record EventBoard(EventEntity Turn, BoardData Data);
