namespace RibbonRoom;

// Ends event runs that are over. They are found by their saved state instead of a queue, so that no end popup can be lost.
public partial class FeatureManager
{
    private const int MaxAttemptsToEndEvent = 3;

    private readonly Dictionary<string, int> _failedEndCountsByFeature = [];

    /// <summary>True if an event run is over and its end popup can be shown now.</summary>
    public bool IsAnyEndPopupDue
    {
        get
        {
            foreach (var (_, handler) in _activeHandlers)
                if (CanEndEvent(handler))
                    return true;
            return false;
        }
    }

    /// <summary>
    /// Claims the remaining rewards of finished event runs and shows their end popups. Returns true as soon as a popup has opened.
    /// </summary>
    public bool EndFinishedEventsAndTryOpenEndPopup()
    {
        foreach (var handler in _activeHandlers.Values.Where(CanEndEvent).ToList())
        {
            EndEvent((IEventRunHandler)handler);
            if (PopupManager.IsAnyPopupActive())
                return true;
        }
        // Updates the calendar before the next popup is chosen, so that the next event can already open its popup.
        UpdateEventScheduleIfDue();
        return false;
    }

    /// <summary>Claims the remaining rewards of an event run and shows its end popup.</summary>
    public void EndEvent(IEventRunHandler eventHandler)
    {
        var featureName = eventHandler.GetType().Name;
        var hasEnded = false;
        RunAndLogFailure(featureName, nameof(EndEvent), () =>
        {
            var remainingRewards = eventHandler.ClaimRemainingRewards();
            EventRaiser.RequestPlayerDataSave();
            eventHandler.ShowEndPopup(remainingRewards);
            hasEnded = true;
        });
        if (!hasEnded)
            _failedEndCountsByFeature[featureName] = _failedEndCountsByFeature.GetValueOrDefault(featureName) + 1;
    }

    // Returns true if the event run can end now. A handler that fails repeatedly is skipped, because it would fail again in every frame.
    private bool CanEndEvent(FeatureHandlerBase handler) =>
        handler is IEventRunHandler { EventRun.IsEndPopupDue: true, CanShowEndPopup: true }
        && _failedEndCountsByFeature.GetValueOrDefault(handler.GetType().Name) < MaxAttemptsToEndEvent;
}
