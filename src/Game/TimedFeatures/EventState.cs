namespace RibbonRoom;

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

/// <summary>An event that comes back again and again, in the turns that the calendar gives it.</summary>
public interface IRecurringEventHandler : IFeatureHandler
{
    EventState EventState { get; }

    /// <summary>From its teaser until it has been put away, an event keeps its turn.</summary>
    bool IsInProgress => EventState is EventState.Teaser or EventState.StartTime or EventState.Active or EventState.Finished;

    /// <summary>The next turns are known. Who has finished may now begin anew.</summary>
    void OnCalendarPartEnded() { }
}
