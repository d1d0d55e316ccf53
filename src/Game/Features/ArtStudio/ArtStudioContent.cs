namespace RibbonRoom;

/// <summary>The figures and pictures of the art studio.</summary>
public class ArtStudioContent : RecurringEventContentBase
{
    /// <summary>The figure of the studio. It has a clip for each step, and each clip starts where the one before ended.</summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string Studio = "";

    /// <summary>The picture of what each step adds.</summary>
    public List<Sprite> StepImages = [];

    public Sprite? PointImage;
}
