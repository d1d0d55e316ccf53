/*
 * Follows the first chain of automatic popups and raises a report event at its start and at its
 * end. TryStart decides once whether the chain is measured, and MoveToNextRequest keeps its length
 * and latest name up to date. The chain ends through TryPause, TryForceFinish or the delayed check
 * of TryFinish, whichever comes first, because each of them requires Tracking.
 */
namespace RibbonRoom;

/// <summary>How far the measured chain of popups has come.</summary>
public enum PopupFunnelState
{
    Idle,
    NoPopup,
    Tracking,
    Paused,
    Finished,
}

/// <summary>Reports, once a run, the chain of popups that the first automatic pass opens.</summary>
public sealed class PopupFunnelHandler(MasterPopupService popupService)
{
    private PopupFunnelState _state;
    private int _length;
    private string _currentPopup = "";

    public void TryStart(string popupName)
    {
        if (_state != PopupFunnelState.Idle)
            return;
        // The first pass and the first popup may already be counted here, so 1 is accepted and 2
        // of either rules the chain out.
        if (CurrentGame.Session.PopupPasses > 1 || _length > 1)
        {
            _state = PopupFunnelState.NoPopup;
            return;
        }
        _currentPopup = popupName;
        Report(PopupFunnelState.Tracking);
    }

    public void MoveToNextRequest(string popupName)
    {
        _currentPopup = popupName;
        _length++;
    }

    public void TryFinish(string popupName) => TryFinishInner(popupName).Forget();

    public void TryPause()
    {
        if (_state == PopupFunnelState.Tracking)
            Report(PopupFunnelState.Paused);
    }

    public void TryForceFinish()
    {
        if (_state == PopupFunnelState.Tracking)
            Report(PopupFunnelState.Finished);
    }

    private async Task TryFinishInner(string popupName)
    {
        // The popup that follows may take a frame to arrive.
        await Async.NextFrame(popupService.Life);
        await Async.NextFrame(popupService.Life);
        // Evaluated after both frames, so a popup that arrived meanwhile keeps the chain in
        // Tracking.
        if (_state != PopupFunnelState.Tracking || popupService.IsAnyPopupActive() || PopupManager.WillPopupOpen())
            return;
        _currentPopup = popupName;
        Report(PopupFunnelState.Finished);
    }

    private void Report(PopupFunnelState state)
    {
        _state = state;
        EventBus<ReportEvent.PopupFunnel>.Raise(new(state, _length, _currentPopup));
    }
}
