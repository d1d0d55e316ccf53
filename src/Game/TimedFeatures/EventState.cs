namespace VevazAzovaz.TimedFeatures;

/// <summary>Where a recurring event stands. The numbers are saved.</summary>
public enum EventState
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
