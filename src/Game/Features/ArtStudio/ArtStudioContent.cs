namespace RibbonRoom;

public class ArtStudioContent : RecurringEventContentBase
{
    /// <summary>
    /// The animated figure of the studio, with one clip for each renovation step. Each clip starts where the previous one ended.
    /// </summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string Studio = "";

    /// <summary>One picture for each step, showing what the step adds to the studio.</summary>
    public List<Sprite> StepImages = [];

    public Sprite? PointImage;
}
