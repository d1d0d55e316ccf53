namespace RibbonRoom;

/// <summary>
/// The saved data that only the Guess Who event needs. The number of the current wall is saved in the data of all events, as the event's
/// step.
/// </summary>
public class GuessWhoExtraEntity
{
    public GuessWhoWallEntity TileAreaEntity = new();

    /// <summary>The energy that the player has spent since receiving the last hammer.</summary>
    public int SpawnerEnergyConsumeAmount;
}

/// <summary>
/// The broken tiles of the current wall, in the order in which they broke. An item behind the wall counts as found if all its tiles are in
/// this list.
/// </summary>
public class GuessWhoWallEntity
{
    public List<Coordinate> DestroyedTilePositions = [];

    /// <summary>The config of the wall, as it was when its first tile broke.</summary>
    public GuessWhoWallConfig? Wall;
}
