/*
 * Sends one event when the session's first automatic popup sequence begins and one when it pauses
 * or finishes. The state only moves forward, from Idle to NoPopup or Tracking, and from Tracking
 * to Paused or Finished. CountOpenedPopup works independently of the state, and its count and name
 * go into the next event.
 */
namespace RibbonRoom;

/// <summary>The state of the reported popup sequence.</summary>
public enum PopupFunnelState
{
    Idle,
    NoPopup,
    Tracking,
    Paused,
    Finished,
}

/// <summary>Reports the first sequence of automatic popups, once per session.</summary>
public sealed class PopupFunnelReporter(PopupService popupService)
{
    private PopupFunnelState _state;
    private int _openedPopupCount;
    private string _currentPopupName = "";

    public void StartTrackingIfIdle(string popupName)
    {
        if (_state != PopupFunnelState.Idle)
            return;
        // Both counts may be 0 or 1. For example, round 1 with 1 opened popup starts tracking,
        // while round 2 does not.
        var isFirstPopupOfSession = CurrentGame.Session.PopupRoundCount <= 1 && _openedPopupCount <= 1;
        if (!isFirstPopupOfSession)
        {
            // Being a final state, this also blocks later attempts in the session, and it raises
            // no event.
            _state = PopupFunnelState.NoPopup;
            return;
        }
        _currentPopupName = popupName;
        SetStateAndReport(PopupFunnelState.Tracking);
    }

    public void CountOpenedPopup(string popupName)
    {
        _currentPopupName = popupName;
        _openedPopupCount++;
    }

    public void FinishTrackingIfNoPopupFollows(string popupName) => WaitAndFinish(popupName).FireAndForget();

    public void PauseTracking()
    {
        if (_state == PopupFunnelState.Tracking)
            SetStateAndReport(PopupFunnelState.Paused);
    }

    public void FinishTracking()
    {
        if (_state == PopupFunnelState.Tracking)
            SetStateAndReport(PopupFunnelState.Finished);
    }

    private async Task WaitAndFinish(string popupName)
    {
        // The next popup may need a frame to open.
        await Async.WaitForNextFrame(popupService.DestroyToken);
        await Async.WaitForNextFrame(popupService.DestroyToken);
        // A pause during the wait has already reported the end, so this check prevents a second
        // report.
        if (_state != PopupFunnelState.Tracking || popupService.IsAnyPopupActive() || PopupManager.WillPopupOpen())
            return;
        _currentPopupName = popupName;
        SetStateAndReport(PopupFunnelState.Finished);
    }

    private void SetStateAndReport(PopupFunnelState state)
    {
        _state = state;
        EventBus<ReportEvents.PopupStepReached>.Raise(new(state, _openedPopupCount, _currentPopupName));
    }
}
