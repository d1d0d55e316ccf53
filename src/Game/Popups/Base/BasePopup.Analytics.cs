namespace RibbonRoom;

public abstract partial class BasePopup
{
    private const long ShortestReportedMilliseconds = 500;

    /// <summary>The deepest the player scrolled inside the popup.</summary>
    protected int ScrollRate;

    private string _trigger = "";
    private long? _shownAt;

    public string Detail { get; set; } = "";

    /// <summary>No tap of the player led to it.</summary>
    public bool CameByItself { get; internal set; }

    /// <summary>What led to it, once it is initialised.</summary>
    public virtual void SetTrigger(bool isUserClick, bool isGameplay) =>
        _trigger = (isUserClick ? "click_" : "auto_") + (isGameplay ? "gameplay" : "meta");

    public void SetTrigger(string trigger) => _trigger = trigger;

    public string GetTrigger() => _trigger;

    public void SendShowEvent()
    {
        _shownAt = DateUtils.CurrentMillisecond();
        SendPopupEvent(isDismiss: false, 0, 0);
    }

    /// <summary>Reports how long the popup was open, once for each showing.</summary>
    public void SendDismissEvent()
    {
        if (_shownAt is not { } shownAt)
            return;
        _shownAt = null;
        SendPopupEvent(isDismiss: true, Math.Max(DateUtils.CurrentMillisecond() - shownAt, ShortestReportedMilliseconds), ScrollRate);
    }

    private void SendPopupEvent(bool isDismiss, long duration, int scrollRate)
    {
        string name = GetName();
        if (string.IsNullOrWhiteSpace(name))
            return;
        EventBus<ReportEvent.ScreenStatus>.Raise(new(isDismiss, name, duration, scrollRate, _trigger, Detail));
    }
}
