/*
 * Takes an event through its phases in order and captures the popups of each. CaptureAllPopups
 * calls this for each ID given with --events, and CapturePopup does the opening, saving and
 * closing.
 */
namespace Workbench;

// Takes pictures of the popups of an event, from the teaser to the end.
internal sealed partial class PopupGallery
{
    private void CaptureEventPopups(int eventId)
    {
        // An unknown ID is only reported, so the remaining events still get their pictures.
        if (FindCurrentHandler() == null)
        {
            Console.WriteLine($"There is no event {eventId}");
            return;
        }
        foreach (var phase in (EventPhase[])[EventPhase.Teaser, EventPhase.Start, EventPhase.LastMinute])
        {
            // The name filter does not apply here, so the event reaches these phases even if their
            // pictures are skipped.
            RunAndLogErrors($"Event{eventId}-{phase}", () => RecurringEventCheats.SetEventTime(eventId, phase));
            WaitUntilIdle();
            // Removes popups that the phase change opened, because CapturePopup photographs the
            // newest one.
            CloseAllPopups();
            if (phase == EventPhase.Start)
                CapturePopup($"Event{eventId}-Info", () =>
                    PopupManager.Open<RecurringEventInfoPopup>(
                        popup => popup.Initialize(FindCurrentHandler()!),
                        FindCurrentHandler()!.Content.InfoPopup
                    )
                );
            CapturePopup($"Event{eventId}-{phase}", () => FindCurrentHandler()!.OpenEventPopup());
            if (phase == EventPhase.Start)
                CapturePopup($"Event{eventId}-Lesson", () => FindCurrentHandler()!.OpenEventPopup(isTutorial: true));
        }
        // The end popup opens automatically.
        CapturePopup($"Event{eventId}-End", () => RecurringEventCheats.SetEventTime(eventId, EventPhase.End));

        // Finds the handler anew at each use instead of keeping one across phase changes.
        RecurringEventHandlerBase? FindCurrentHandler() => CurrentGame.Features!.FindRecurringEvent<RecurringEventHandlerBase>(eventId);
    }
}
