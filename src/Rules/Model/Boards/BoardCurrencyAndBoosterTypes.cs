namespace RibbonRoom;

/// <summary>The main board, or the board of an event.</summary>
public enum BoardType
{
    DEFAULT,
    EVENT,
}

/// <summary>The currencies. Each number is also the ID of the currency's item set on the main board.</summary>
public enum CollectableType
{
    Energy = 61,
    Gem = 62,
    Coin = 63,
    XP = 64,
}

/// <summary>The boosters, with the numbers used in rewards and in the player's save.</summary>
public enum BoosterType
{
    None,
    Axe,
    Wand,
    Charger,
    Dart,
}
