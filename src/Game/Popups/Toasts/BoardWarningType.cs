namespace RibbonRoom;

/// <summary>The short warnings that the board shows.</summary>
public enum BoardWarningType
{
    RECHARGING,
    BOARD_FULL,
    FULL,
    BUBBLE,
    LOCKED,
    ONLY1CHEST,
    FULLY_CHARGED,
    CANNOT_MERGE,
    CAN_NOT_STORE_INVENTORY,
    NEW_ITEM_FOUND,
    KEEP_PLAYING_UNLOCKED,
    COMMON_JOKER_CARD,
}
