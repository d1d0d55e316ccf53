namespace Workbench;

// The popups of an event, from its announcement to its end.
internal sealed partial class PopupGallery
{
    private void CaptureEventPopups(int id)
    {
        if (Handler() is null)
        {
            Console.WriteLine($"There is no event {id}");
            return;
        }
        foreach (var moment in (EventPhase[])[EventPhase.Teaser, EventPhase.Start, EventPhase.LastMinute])
        {
            RunAndLogErrors($"Event{id}-{moment}", () => RecurringEventCheats.SetEventTime(id, moment));
            WaitUntilIdle();
            CloseAllPopups();
            if (moment == EventPhase.Start)
                CapturePopup($"Event{id}-Info", () =>
                    PopupManager.Open<RecurringEventInfoPopup>(popup => popup.Initialize(Handler()), Handler().Content.InfoPopup)
                );
            CapturePopup($"Event{id}-{moment}", () => Handler().OpenPopup());
            if (moment == EventPhase.Start)
                CapturePopup($"Event{id}-Lesson", () => Handler().OpenPopup(isTutorial: true));
        }
        // The farewell comes by itself.
        CapturePopup($"Event{id}-End", () => RecurringEventCheats.SetEventTime(id, EventPhase.End));

        RecurringEventHandlerBase Handler() => CurrentGame.Features!.GetHandlerEvenIfUninitialized<RecurringEventHandlerBase>(id)!;
    }
}
