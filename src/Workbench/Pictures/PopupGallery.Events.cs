namespace Workbench;

// Takes pictures of the popups of an event, from the teaser to the end.
internal sealed partial class PopupGallery
{
    private void CaptureEventPopups(int id)
    {
        if (GetHandler() is null)
        {
            Console.WriteLine($"There is no event {id}");
            return;
        }
        foreach (var phase in (EventPhase[])[EventPhase.Teaser, EventPhase.Start, EventPhase.LastMinute])
        {
            RunAndLogErrors($"Event{id}-{phase}", () => RecurringEventCheats.SetEventTime(id, phase));
            WaitUntilIdle();
            CloseAllPopups();
            if (phase == EventPhase.Start)
                CapturePopup($"Event{id}-Info", () =>
                    PopupManager.Open<RecurringEventInfoPopup>(popup => popup.Initialize(GetHandler()), GetHandler().Content.InfoPopup)
                );
            CapturePopup($"Event{id}-{phase}", () => GetHandler().OpenPopup());
            if (phase == EventPhase.Start)
                CapturePopup($"Event{id}-Lesson", () => GetHandler().OpenPopup(isTutorial: true));
        }
        // The last popup opens automatically.
        CapturePopup($"Event{id}-End", () => RecurringEventCheats.SetEventTime(id, EventPhase.End));

        RecurringEventHandlerBase GetHandler() => CurrentGame.Features!.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(id)!;
    }
}
