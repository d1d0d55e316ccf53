namespace RibbonRoom;

public abstract partial class BasePopup
{
    private const long MinReportedOpenDurationMs = 500;

    /// <summary>The furthest position to which the player has scrolled, in percent.</summary>
    protected int FurthestScrollPercent;

    private string _openReason = "";
    private long? _shownAtMs;

    public string PopupDetailForAnalytics { get; set; } = "";

    /// <summary>True if the popup was not opened by a click of the player.</summary>
    public bool IsOpenedAutomatically { get; internal set; }

    public virtual void SetOpenReason(bool isOpenedByPlayer, bool isBoardShown) =>
        _openReason = (isOpenedByPlayer ? "click_" : "auto_") + (isBoardShown ? "gameplay" : "meta");

    public void SetOpenReason(string reason) => _openReason = reason;

    public string GetOpenReason() => _openReason;

    public void ReportOpened()
    {
        _shownAtMs = DateUtils.GetCurrentUnixMilliseconds();
        ReportOpenOrClose(isClosing: false, 0, 0);
    }

    /// <summary>Reports how long the popup was open, once for each time that it was shown.</summary>
    public void ReportClosed()
    {
        if (_shownAtMs is not { } shownAt)
            return;
        _shownAtMs = null;
        ReportOpenOrClose(
            isClosing: true,
            Math.Max(DateUtils.GetCurrentUnixMilliseconds() - shownAt, MinReportedOpenDurationMs),
            FurthestScrollPercent
        );
    }

    private void ReportOpenOrClose(bool isClosing, long durationMs, int maxScrollPercent)
    {
        string name = GetNameForAnalytics();
        if (string.IsNullOrWhiteSpace(name))
            return;
        EventBus<AnalyticsEvents.PopupOpenedOrClosed>.Raise(
            new(isClosing, name, durationMs, maxScrollPercent, _openReason, PopupDetailForAnalytics)
        );
    }
}
