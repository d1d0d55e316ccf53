namespace RibbonRoom;

public abstract partial class BasePopup
{
    private const long MinReportedMilliseconds = 500;

    /// <summary>The deepest the player scrolled inside the popup.</summary>
    protected int MaxScrollPercent;

    private string _openReason = "";
    private long? _shownAtMs;

    public string ReportDetail { get; set; } = "";

    /// <summary>No tap of the player led to it.</summary>
    public bool IsOpenedAutomatically { get; internal set; }

    /// <summary>What led to it, once it is initialised.</summary>
    public virtual void SetOpenReason(bool isOpenedByPlayer, bool isBoardShown) =>
        _openReason = (isOpenedByPlayer ? "click_" : "auto_") + (isBoardShown ? "gameplay" : "meta");

    public void SetOpenReason(string reason) => _openReason = reason;

    public string GetOpenReason() => _openReason;

    public void ReportOpened()
    {
        _shownAtMs = DateUtils.GetCurrentMilliseconds();
        ReportOpenOrClose(isClosing: false, 0, 0);
    }

    /// <summary>Reports how long the popup was open, once for each showing.</summary>
    public void ReportClosed()
    {
        if (_shownAtMs is not { } shownAt)
            return;
        _shownAtMs = null;
        ReportOpenOrClose(
            isClosing: true,
            Math.Max(DateUtils.GetCurrentMilliseconds() - shownAt, MinReportedMilliseconds),
            MaxScrollPercent
        );
    }

    private void ReportOpenOrClose(bool isClosing, long durationMs, int maxScrollPercent)
    {
        string name = GetReportedName();
        if (string.IsNullOrWhiteSpace(name))
            return;
        EventBus<ReportEvents.PopupStatusChanged>.Raise(new(isClosing, name, durationMs, maxScrollPercent, _openReason, ReportDetail));
    }
}
