namespace RibbonRoom;

/// <summary>What stands in the middle of a rewards show.</summary>
public enum MainAnimationType
{
    Empty,
    LevelUpChest,
    GiftBox,
    Calendar,
    BoardEventLevelUp,
    PoolRace,
    GuessWho,
    CardCollectionStarChest,
    CardCollectionCategoryComplete,
    CardCollectionAlbumComplete,
    AirRace,
}

/// <summary>The colour of a title ribbon.</summary>
public enum HeaderAnimationType
{
    None,
    Blue,
    Red,
    Green,
    Pink,
    Purple,
    Turquoise,
    Red2,
}
