namespace RibbonRoom;

public class RaceContent : RecurringEventContentBase
{
    /// <summary>The view of the popup that announces the next sprint.</summary>
    [ContentReference(ContentReferenceKind.View)]
    public string NewRacePopup = "";

    /// <summary>The figure of the chests, with the skins "gold", "silver" and "bronze".</summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string Chest = "";

    /// <summary>The badges for ranks 1 to 3 in the end popup.</summary>
    public List<Sprite> Badges = [];

    /// <summary>
    /// Seconds from the opening of the popup to the first move, between the moves of two racers, and after the last landing.
    /// </summary>
    public float InitialDelay = 0.5f,
        JumpDelayNextPin = 0.35f,
        AfterJumpAnimationsDelay = 0.6f;

    public float JumpSeconds = 0.42f;
}
