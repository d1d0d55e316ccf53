/*
 * Queues the popup that announces a race's next sprint and hands over the callback that shows it
 * for the given handler.
 */
using VevazAzovaz.RecurringEvents.RaceEvent;

namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    /// <summary>Announces the next sprint of a race.</summary>
    public static void EnqueueNewRace(RaceHandler handler, PopupOpenValidationAction isDue)
    {
        // The check goes by popup type alone, so a waiting announcement of one race also keeps out
        // another's.
        if (HasPopupRequest(PopupType.RecurringEventNewRace))
            return;
        var request = Request(handler, PopupType.RecurringEventNewRace, PopupOpeningType.AutoPopup, Open, isDue);
        // The player's own win leads there.
        request.ComesByItself = false;
        Enqueue(request);

        void Open() =>
            Factory.Show<RaceNewRacePopup>(false, popup => popup.Initialize(handler, false), template: handler.Content.NewRacePopup);
    }
}
