namespace RibbonRoom;

public class ArtStudioContent : RecurringEventContentBase
{
    /// <summary>
    /// The animated figure of the studio. It has one animation clip for each renovation step, which starts where the previous clip ended.
    /// </summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string Studio = "";

    /// <summary>One picture for each step, showing what the step adds to the studio.</summary>
    public List<Sprite> StepImages = [];

    public Sprite? PointImage;
}
