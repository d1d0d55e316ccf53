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

    public static void ShowCalendarPopup(bool isUserClick) => ShowNow(PopupType.Calendar, () => Factory.ShowCalendarPopup(isUserClick));

    /// <summary>The calendar comes whenever something waits in it, but never into a lesson.</summary>
    public static void EnqueueCalendar()
    {
        var calendar = Live.Features!.DailyCalendarHandler;
        if (IsPopupActive<CalendarPopup>() || !MayComeByItself(calendar.Record))
            return;
        RemoveRequest(PopupType.Calendar);
        EnqueueAuto(
            PopupType.Calendar,
            () => Factory.ShowCalendarPopup(false),
            () => calendar.IsEnabled && calendar.IsDue && !TutorialController.Instance.IsActiveTutorialExists()
        );
    }

    /// <summary>A lesson that begins at home goes before the first gift.</summary>
    private static bool MayComeByItself(UserEntity.DailyRewardEntity calendar) =>
        calendar.TotalProgress > 0
        || !Live.Features!.GetHandlers<IHomeLessonHandler>()
            .Exists(feature =>
                feature.IsActive
                && !BoardEntity.IsTutorialStepCompleted(feature.HomeLesson)
                && !TutorialController.Instance.MustWait(feature.HomeLesson)
            );
}

public sealed partial class PopupFactory
{
    public void ShowCalendarPopup(bool isUserClick) => Show<CalendarPopup>(isUserClick, popup => popup.Initialize());
}
