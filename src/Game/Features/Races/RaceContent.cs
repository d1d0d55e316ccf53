namespace RibbonRoom;

/// <summary>What a race is made of.</summary>
public class RaceContent : RecurringEventContentBase
{
    /// <summary>The view that announces the next sprint.</summary>
    [ContentReference(ContentReferenceKind.View)]
    public string NewRacePopup = "";

    /// <summary>The figure of the chests, with the skins "gold", "silver" and "bronze".</summary>
    [ContentReference(ContentReferenceKind.Figure)]
    public string Chest = "";

    /// <summary>For ranks 1 to 3, worn in the farewell.</summary>
    public List<Sprite> Badges = [];

    /// <summary>Seconds from the opening to the first move, between two racers, and after the last landing.</summary>
    public float InitialDelay = 0.5f,
        JumpDelayNextPin = 0.35f,
        AfterJumpAnimationsDelay = 0.6f;

    /// <summary>Of one hop.</summary>
    public float JumpSeconds = 0.42f;
}
