namespace RibbonRoom;

/// <summary>What the dream is made of.</summary>
public class GalacticDreamContent : RecurringEventContentBase
{
    /// <summary>The pieces of the sky from the ground up. The middle one repeats as often as the stations fill it, if it carries any.</summary>
    public DreamSkyPiece StationBottom = new(),
        StationMid = new(),
        StationTop = new();
}

/// <summary>A piece of the sky, as wide as the screen.</summary>
public class DreamSkyPiece
{
    public Sprite? Picture;

    public float Height;

    /// <summary>How many stations it carries.</summary>
    public int Stations;
}
