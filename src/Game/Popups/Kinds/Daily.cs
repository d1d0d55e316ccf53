namespace VevazAzovaz.Popups;

// The album, the calendar and the prize wheel.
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

    public static void ShowDailyJackpotClick(bool isUserClick) =>
        ShowNow(PopupType.DailyJackpot, () => OpenDailyJackpot(isUserClick), IsValidDailyJackpot);

    public static void EnqueueDailyJackpot() => EnqueueForced(PopupType.DailyJackpot, () => OpenDailyJackpot(false), IsValidDailyJackpot);

    private static bool IsValidDailyJackpot() => !IsGameplayActive && Live.Features?.DailyJackpotHandler.GetOffer() != null;

    private static void OpenCalendar(bool isUserClick) => Factory.Show<CalendarPopup>(isUserClick, popup => popup.Initialize());

    private static void OpenDailyJackpot(bool iconClicked)
    {
        if (Live.Features!.DailyJackpotHandler.GetOffer() is not { } offer)
            return;
        var wheel = Factory.Show<DailyJackpot>(iconClicked, popup => popup.Initialize(offer));
        if (wheel != null && iconClicked && Lessons.IsPending(TutorialIndex.Tutorial_125))
            Lessons.Start(TutorialIndex.Tutorial_125, [wheel]);
    }
}
