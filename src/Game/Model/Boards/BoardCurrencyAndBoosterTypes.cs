namespace RibbonRoom;

/// <summary>The main board, or the board of an event.</summary>
public enum BoardType
{
    DEFAULT,
    EVENT,
}

/// <summary>The currencies, numbered as the item sets that stand for them on the main board.</summary>
public enum CollectableType
{
    Energy = 61,
    Gem = 62,
    Coin = 63,
    XP = 64,
}

/// <summary>The boosters, numbered as in rewards and in the player's record.</summary>
public enum BoosterType
{
    None,
    Axe,
    Wand,
    Charger,
    Dart,
}
