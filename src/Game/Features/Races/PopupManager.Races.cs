using VevazAzovaz.RecurringEvents.RaceEvent;

namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    /// <summary>Announces the next sprint of a race.</summary>
    public static void EnqueueNewRace(RaceHandler handler, PopupOpenValidationAction isDue)
    {
        if (!HasPopupRequest(PopupType.RecurringEventNewRace))
            Enqueue(Request(handler, PopupType.RecurringEventNewRace, PopupOpeningType.AutoPopup, Open, isDue));

        void Open() =>
            Factory.Show<RaceNewRacePopup>(false, popup => popup.Initialize(handler, false), template: handler.Content.NewRacePopup);
    }
}
