using VevazAzovaz.RecurringEvents;

namespace VevazAzovaz.Popups;

// What is said between the rooms of a small board. Both end when the player goes on.
public static partial class PopupManager
{
    public static Task ShowMiniBoardNotice(MiniBoardProgressionHandler handler, CancellationToken life)
    {
        ShowNow(() => Factory.Show<MiniBoardProgressionBoardNoticePopup>(false, popup => popup.Initialize(handler)));
        return Async.Until(() => !IsPopupActive<MiniBoardProgressionBoardNoticePopup>(), life);
    }

    public static Task ShowMiniBoardCongrats(MiniBoardProgressionHandler handler, CancellationToken life)
    {
        ShowNow(() => Factory.Show<MiniBoardProgressionBoardCongratsPopup>(false, popup => popup.Initialize(handler)));
        return Async.Until(() => !IsPopupActive<MiniBoardProgressionBoardCongratsPopup>(), life);
    }
}
