namespace RibbonRoom;

/// <summary>The saved data that only Guess Who has. The number of the current wall is saved as the event's step.</summary>
public class GuessWhoExtraEntity
{
    public TileAreaEntity TileAreaEntity = new();

    /// <summary>The energy that was spent since the last hammer.</summary>
    public int SpawnerEnergyConsumeAmount;
}

/// <summary>The broken tiles of the current wall, in the order in which they broke. They also define which items were found.</summary>
public class TileAreaEntity
{
    public List<Coordinate> DestroyedTilePositions = [];

    /// <summary>The config of the wall, as it was when its first tile broke.</summary>
    public GuessWhoTileAreaConfigItem? Wall;
}
