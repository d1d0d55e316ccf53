namespace RibbonRoom;

/// <summary>The state of a recurring event. Saves contain the numbers, so they must not change.</summary>
public enum RecurringEventState
{
    None,
    NonEligible,
    Disable,
    EligibleOnlyTeaser,
    BeforeTeaser,
    Teaser,
    StartTime,
    Active,
    Finished,
}
