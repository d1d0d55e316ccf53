namespace RibbonRoom;

public static partial class AnalyticsEvents
{
    public record struct SplashScreenOpened : IEvent;

    public record struct PopupOpenedOrClosed(
        bool IsClosed,
        string PopupName,
        long OpenDurationMs,
        int MaxScrollPercent,
        string OpenReason,
        string PopupDetail = ""
    ) : IEvent;

    public record struct PopupQuestionAnswered(string PopUpName, string Response) : IEvent;

    public record struct PopupSequenceStateChanged(PopupSequenceState NewState, int OpenedPopupCount, string CurrentPopupName) : IEvent;

    public record struct BoardEntered(string BoardType) : IEvent;

    public record struct ScreenLoadFinished(long DurationMs) : IEvent;

    public record struct ScreenViewed(string ScreenName) : IEvent;

    public record struct ScreenTapped(string TappedElementType, int ItemSetId) : IEvent;

    public record struct LongInputBlockStartedOrEnded(string Reason, bool IsInputBlocked) : IEvent;
}
