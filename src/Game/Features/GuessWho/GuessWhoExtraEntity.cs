namespace RibbonRoom;

/// <summary>What Guess Who saves beside the common record, whose step is the wall.</summary>
public class GuessWhoExtraEntity
{
    public TileAreaEntity TileAreaEntity = new();

    /// <summary>The energy spent since the last hammer.</summary>
    public int SpawnerEnergyConsumeAmount;
}

/// <summary>The broken tiles of the present wall, in the order in which they broke. What was found follows from them.</summary>
public class TileAreaEntity
{
    public List<Coordinate> DestroyedTilePositions = [];

    /// <summary>The wall as it was when its first tile broke.</summary>
    public GuessWhoTileAreaConfigItem? Wall;
}
