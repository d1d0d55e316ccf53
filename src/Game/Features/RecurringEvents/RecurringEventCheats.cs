/*
 * Forces an event into a chosen time, score, step or blank state. The cheats turn an event id into
 * a handler through FindEventHandler, or through FindHandlerOfStartedEvent if they need a saved
 * run, and both throw a CheatRefusedException instead of returning null. ForgetEvent is the
 * exception: with an id other than 0 it goes on without a handler. The changes then go to the
 * handler, its current run or the player's data, and SetEventTime also replaces the run in the
 * game's schedule.
 */
namespace RibbonRoom;

/// <summary>
/// Teaser and Start give a run new start and end times. LastMinute and End change only its end, so
/// SetEventTime accepts them only for a run that has a save.
/// </summary>
public enum EventPhase
{
    Teaser,
    Start,
    LastMinute,
    End,
}

/// <summary>Cheats that move an event to any point of its run. After a restart, the calendar sets the event's times again.</summary>
public static class RecurringEventCheats
{
    /// <summary>
    /// FindEventHandler picks an event itself when it gets this id.
    /// </summary>
    private const int AnyEventID = 0;

    [Cheat("Moves the current run of an event in time, or starts its next run")]
    public static void SetEventTime(int eventID, EventPhase moment)
    {
        var keepsStart = moment is EventPhase.LastMinute or EventPhase.End;
        var handler = keepsStart ? FindHandlerOfStartedEvent(eventID) : FindEventHandler(eventID);
        var eventRun = MoveEventRunToPhase(handler.CurrentRun.Schedule, moment);
        CurrentGame.Features!.RecurringEventSchedule.SetEventRun(handler.Config, eventRun);
        if (keepsStart)
        {
            // The save has its own copy of the end time, which is shown to the player.
            handler.CurrentRun.SavedEvent.EndUnix = eventRun.EndMs;
            handler.UpdateFeature();
        }
        else
            handler.Initialize();
    }

    /// <summary>
    /// Returns a copy with other times, in Unix milliseconds, and leaves the given run as it was.
    /// Teaser puts the start 60 minutes ahead and the end a week from now, so the event itself
    /// lasts 6 days and 23 hours. End uses now - 1, so that the end is already past within the same
    /// millisecond.
    /// </summary>
    private static ScheduledRecurringEvent MoveEventRunToPhase(ScheduledRecurringEvent eventRun, EventPhase phase)
    {
        const long Minute = DateUtils.MsPerMinute,
            Week = FeatureCalendar.MsPerWeek;
        var now = DateUtils.GetCurrentUnixMilliseconds();
        return phase switch
        {
            EventPhase.Teaser => eventRun with { TeaserStartMs = now, StartMs = now + 60 * Minute, EndMs = now + Week },
            EventPhase.Start => eventRun with { TeaserStartMs = now, StartMs = now, EndMs = now + Week },
            EventPhase.LastMinute => eventRun with { EndMs = now + Minute },
            _ => eventRun with { EndMs = now - 1 },
        };
    }

    [Cheat("Adds points to an active event")]
    public static void AddEventPoints(int eventID, int points)
    {
        var handler = FindEventHandler(eventID);
        if (!handler.IsActive)
            throw new CheatRefusedException($"Event {eventID} is not active now");
        handler.AddEventPoints(points);
        // Reads the points after the addition, so the icon shows the new number. Without an icon,
        // the points are still added.
        handler.TaskStripIcon?.PlayArrivalSoundAndShowPoints(handler.Progress.PointsInCurrentStep);
    }

    [Cheat("Replays the journey on the map of an event from this number of points, and grants its rewards again")]
    public static void SetSeenProgress(int eventID, int points = 0)
    {
        var handler = FindHandlerOfStartedEvent(eventID);
        if (handler is not IEventWithTravelingFigure traveler)
            throw new CheatRefusedException($"Event {eventID} has no journey to replay");
        // Both limits are allowed. With 30 points in the current step, 10 replays the way from 10
        // to 30, and 31 is refused.
        if (points < 0 || points > handler.Progress.PointsInCurrentStep)
            throw new CheatRefusedException($"The current step has only {handler.Progress.PointsInCurrentStep} points");
        traveler.LastSeenPoints = points;
    }

    [Cheat("Adds the currency of an event, such as sticks or hammers")]
    public static void AddEventCurrency(int eventID, int amount = 10)
    {
        if (FindHandlerOfStartedEvent(eventID) is not IEventWithOwnCurrency currency)
            throw new CheatRefusedException($"Event {eventID} has no currency of its own");
        currency.AddEventCurrency(amount, "cheat");
    }

    [Cheat("Restarts the current run of an event")]
    public static void ResetEvent(int eventID) => RestartEventRun(FindHandlerOfStartedEvent(eventID));

    /// <summary>
    /// Initialize comes last, so that it runs with the new save and the repeated invitation.
    /// </summary>
    private static void RestartEventRun(RecurringEventHandlerBase handler)
    {
        handler.CurrentRun.StartNewSave();
        handler.Invitation.Repeat();
        handler.Initialize();
    }

    [Cheat("Jumps to a step of an event, without points", NeedsRestart = true)]
    public static void SetEventStep(int eventID, int step)
    {
        var handler = FindHandlerOfStartedEvent(eventID);
        if (step < 1)
            throw new CheatRefusedException($"There is no step {step}");
        // A step beyond the end becomes the last one: with 8 steps, 20 jumps to step 8.
        handler.Progress.JumpToStep(Math.Min(step, handler.Progress.Steps.Count), points: 0);
        EventRaiser.RequestPlayerDataSave();
    }

    [Cheat("Deletes all saved data of an event, with its tutorials and items", NeedsRestart = true)]
    public static void ForgetEvent(int eventID)
    {
        var player = CurrentGame.Player!;
        // Only id 0 must lead to a handler. For any other id the handler may be null, and the
        // saved data is then removed by the given id.
        var handler =
            eventID == AnyEventID
                ? FindEventHandler(AnyEventID)
                : CurrentGame.Features?.FindRecurringEvent<RecurringEventHandlerBase>(eventID);
        player.FeatureEntity.RemoveRecurringEvent(handler?.ID ?? eventID);
        // Without the event's content, it is unknown which tutorial and items belong to the event.
        if (handler?.EnsureContentLoaded() == true)
        {
            // Tutorial and items are only reset with loaded content. Otherwise they stay, although
            // the saved event is gone.
            player.ResetTutorialStep(handler.TutorialId);
            foreach (var set in GetItemSetIds(handler))
                player.RemoveAllItemsOfSet(set);
        }
        EventRaiser.RequestPlayerDataSave();
    }

    /// <summary>Returns the item set whose items are worth points, or else the first of the event's own sets.</summary>
    internal static int GetFirstItemSetId(int eventID) =>
        GetItemSetIds(FindEventHandler(eventID)).Cast<int?>().FirstOrDefault() ?? throw new CheatRefusedException("The event has no items");

    /// <summary>
    /// The order of the cases matters: a handler that fits both interfaces yields only its currency
    /// set, so ForgetEvent removes only the items of that set. Other handlers yield an empty
    /// sequence, which GetFirstItemSetId turns into a refusal.
    /// </summary>
    private static IEnumerable<int> GetItemSetIds(RecurringEventHandlerBase handler) =>
        handler switch
        {
            IEventWithCurrencyItems currency => [currency.GetCurrencyItemSetId()],
            IFeatureWithItemSets items => items.GetItemSetsById().Keys.ToList(),
            _ => [],
        };

    /// <summary>
    /// With id 0 the event is chosen before its save is checked, so the cheat is refused if the
    /// chosen one has no save.
    /// </summary>
    internal static RecurringEventHandlerBase FindHandlerOfStartedEvent(int eventID) =>
        FindEventHandler(eventID) is { CurrentRun.IsSaved: true } handler
            ? handler
            : throw new CheatRefusedException($"Event {eventID} has not started: start it with SetEventTime");

    /// <param name="eventID">The event's id, or 0 for an active event or, if there is none, any event.</param>
    private static RecurringEventHandlerBase FindEventHandler(int eventID)
    {
        var handler =
            eventID == AnyEventID ? FindAnyEventHandler() : CurrentGame.Features?.FindRecurringEvent<RecurringEventHandlerBase>(eventID);
        return handler ?? throw new CheatRefusedException($"There is no event {eventID}");
    }

    /// <summary>
    /// Returns null if the features are missing or contain no recurring event. FindEventHandler
    /// then refuses the cheat.
    /// </summary>
    private static RecurringEventHandlerBase? FindAnyEventHandler()
    {
        var handlers = CurrentGame.Features?.GetHandlers<RecurringEventHandlerBase>();
        return handlers?.Find(handler => handler.IsActive) ?? handlers?.FirstOrDefault();
    }
}
