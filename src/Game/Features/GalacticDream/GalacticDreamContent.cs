namespace RibbonRoom;

public class GalacticDreamContent : RecurringEventContentBase
{
    /// <summary>
    /// The pieces of the sky, from the bottom up. The middle piece is repeated for all stations, or left out if it carries none.
    /// </summary>
    public GalacticDreamSkyPiece StationBottom = new(),
        StationMid = new(),
        StationTop = new();
}

/// <summary>A piece of the sky, as wide as the screen.</summary>
public class GalacticDreamSkyPiece
{
    public Sprite? Picture;

    public float Height;

    /// <summary>The number of stations that the piece carries.</summary>
    public int Stations;
}
