namespace RibbonRoom;

/// <summary>How an item was placed on its cell.</summary>
public enum ItemPlacementType
{
    MOVE,
    SPAWN,
    BUBBLE,
    SWAP,
    PANEL_ANIMATION,
    REVERT_MOVE,
    MERGE,
}
