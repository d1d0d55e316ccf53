namespace RibbonRoom;

public interface IRecurringEventHandler : IFeatureHandler
{
    RecurringEventState EventState { get; }

    /// <summary>True from the teaser until the end popup was shown. During this time the calendar does not change the event run.</summary>
    bool IsInProgress =>
        EventState
            is RecurringEventState.Teaser
                or RecurringEventState.StartTime
                or RecurringEventState.Active
                or RecurringEventState.Finished;

    /// <summary>Called when a part of the calendar's week has ended. An event that the player has finished can then start again.</summary>
    void OnCalendarWeekPartEnded() { }
}
