namespace RibbonRoom;

public class GalacticDreamContent : RecurringEventContentBase
{
    /// <summary>
    /// The pieces of the sky, from the bottom up. The middle piece is repeated until there is room for all stations. If it carries no
    /// stations, it is left out.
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
