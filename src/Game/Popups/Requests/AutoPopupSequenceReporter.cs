/*
 * Raises an analytics event when tracking of the first automatic popup sequence starts, pauses or
 * finishes. StartTrackingFirstSequence leaves Idle once, for Tracking or NotTracked, and nothing
 * here returns to Idle. Pausing and finishing work only from Tracking, so one instance reports at
 * most one start and one end. Opened popups are counted in every state, and each event carries the
 * count and the latest popup name.
 */
namespace RibbonRoom;

/// <summary>Shows whether the popups that open automatically at the start of a session are currently tracked for a report.</summary>
public enum PopupSequenceState
{
    Idle,
    NotTracked,
    Tracking,
    Paused,
    Finished,
}

/// <summary>Reports the first sequence of popups that open automatically in a session.</summary>
public sealed class AutoPopupSequenceReporter(PopupStack popupStack)
{
    private PopupSequenceState _sequenceState;
    private int _openedPopupCount;
    private string _currentPopupName = "";

    public void StartTrackingFirstSequence(string popupName)
    {
        if (_sequenceState != PopupSequenceState.Idle)
            return;
        // A count of 1 still belongs to the first sequence. With 2 checks or 2 opened popups, the
        // sequence is skipped and no event is raised.
        var hadEarlierCheck = CurrentGame.ProgramSession.AutoPopupCheckCount > 1;
        var hadEarlierPopup = _openedPopupCount > 1;
        if (hadEarlierCheck || hadEarlierPopup)
        {
            _sequenceState = PopupSequenceState.NotTracked;
            return;
        }
        _currentPopupName = popupName;
        SetStateAndReport(PopupSequenceState.Tracking);
    }

    public void CountOpenedPopup(string popupName)
    {
        _currentPopupName = popupName;
        _openedPopupCount++;
    }

    public void FinishTrackingIfNoPopupFollows(string popupName) => FinishTrackingAfterDelay(popupName).FireAndForget();

    public void PauseTracking()
    {
        if (_sequenceState == PopupSequenceState.Tracking)
            SetStateAndReport(PopupSequenceState.Paused);
    }

    public void FinishTracking()
    {
        if (_sequenceState == PopupSequenceState.Tracking)
            SetStateAndReport(PopupSequenceState.Finished);
    }

    private async Task FinishTrackingAfterDelay(string popupName)
    {
        // The next popup of the sequence may need two frames to open.
        await Async.WaitForNextFrame(popupStack.DestroyToken);
        await Async.WaitForNextFrame(popupStack.DestroyToken);
        // The state is tested again because tracking may have been paused or finished during the
        // two frames. An open or waiting popup means that the sequence goes on.
        if (_sequenceState != PopupSequenceState.Tracking || popupStack.IsAnyPopupActive() || PopupManager.WillPopupOpenWhenIdle())
            return;
        _currentPopupName = popupName;
        SetStateAndReport(PopupSequenceState.Finished);
    }

    private void SetStateAndReport(PopupSequenceState state)
    {
        // Set before the event, so that a subscriber calling back meets the new state.
        _sequenceState = state;
        EventBus<AnalyticsEvents.PopupSequenceStateChanged>.Raise(new(state, _openedPopupCount, _currentPopupName));
    }
}
