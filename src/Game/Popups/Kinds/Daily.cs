namespace VevazAzovaz.Popups;

// The album and the calendar.
public static partial class PopupManager
{
    public static void ShowItemCollection()
    {
        if (Live.Features?.GetItemCollectionHandler() is not { } album)
            return;
        ShowNow(PopupType.ItemCollection, () => Factory.Show<ItemCollectionPopup>(true, popup => popup.Initialize(album)));
    }

    public static void ShowCalendarPopup(bool isUserClick) => ShowNow(PopupType.Calendar, () => OpenCalendar(isUserClick));

    /// <summary>Until its first gift is taken the calendar only waves its badge, and it never breaks into a lesson.</summary>
    public static void EnqueueCalendar()
    {
        var calendar = Live.Features!.DailyCalendarHandler;
        if (calendar.Record.TotalProgress == 0 || IsPopupActive<CalendarPopup>())
            return;
        RemoveRequest(PopupType.Calendar);
        EnqueueAuto(
            PopupType.Calendar,
            () => OpenCalendar(false),
            () => calendar.IsEnabled && !TutorialController.Instance.IsActiveTutorialExists()
        );
    }

    private static void OpenCalendar(bool isUserClick) => Factory.Show<CalendarPopup>(isUserClick, popup => popup.Initialize());
}
