/*
 * Moves one recurring event through its phases and takes pictures of its popups in each. Visit
 * calls OfEvent for each ID given with --events, once the home screen is open.
 */
namespace Workbench;

// The popups of an event, from its announcement to its end.
internal sealed partial class Gallery
{
    private void OfEvent(int id)
    {
        if (Handler() is null)
        {
            Console.WriteLine($"There is no event {id}");
            return;
        }
        foreach (var moment in (EventPhase[])[EventPhase.Teaser, EventPhase.Start, EventPhase.LastMinute])
        {
            // Not filtered by name, so these phases are set even if their pictures are not wanted.
            Try($"Event{id}-{moment}", () => RecurringEventCheats.SetEventTime(id, moment));
            Settle();
            // Closes what the new phase opened by itself, so that the next picture shows the
            // requested popup.
            CloseAll();
            if (moment == EventPhase.Start)
                Show($"Event{id}-Info", () =>
                    PopupManager.Open<RecurringEventInfoPopup>(popup => popup.Initialize(Handler()), Handler().Content.InfoPopup)
                );
            Show($"Event{id}-{moment}", () => Handler().ShowGenericPopup());
            if (moment == EventPhase.Start)
                Show($"Event{id}-Lesson", () => Handler().ShowGenericPopup(isTutorial: true));
        }
        // The farewell comes by itself.
        Show($"Event{id}-End", () => RecurringEventCheats.SetEventTime(id, EventPhase.End));

        // Looked up at each call, so no handler is kept across a phase change.
        RecurringEventHandlerBase Handler() => CurrentGame.Features!.GetHandlerWithoutCheck<RecurringEventHandlerBase>(id)!;
    }
}
