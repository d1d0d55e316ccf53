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
}
