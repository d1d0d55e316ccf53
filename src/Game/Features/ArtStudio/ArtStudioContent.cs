namespace RibbonRoom;

/// <summary>What the studio is made of.</summary>
public class ArtStudioContent : RecurringEventContentBase
{
    /// <summary>The figure, with a clip for each step that begins as the one before has ended.</summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string Studio = "";

    /// <summary>What each step brings.</summary>
    public List<Sprite> StepImages = [];

    public Sprite? PointImage;
}
