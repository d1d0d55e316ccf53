namespace RibbonRoom;

// The one place where turns end. Nothing is queued for it, so nothing can be held back, withdrawn or forgotten.
public partial class MasterFeatureHandler
{
    /// <summary>Whether a turn is over and has yet to be settled.</summary>
    public bool IsEndPopupDue
    {
        get
        {
            foreach (var (_, handler) in _activeHandlers)
                if (CanEndEvent(handler))
                    return true;
            return false;
        }
    }

    /// <summary>Settles what is over and tells of it, until a popup has opened.</summary>
    public bool EndFinishedEvents()
    {
        foreach (var handler in _activeHandlers.Values.Where(CanEndEvent).ToList())
        {
            EndEvent((IEventRunHandler)handler);
            if (PopupManager.IsAnyPopupActive())
                return true;
        }
        // What comes next may have something to say in the same pass.
        UpdateCalendarIfDue();
        return false;
    }

    /// <summary>At once: the player has asked for it, or is looking on.</summary>
    public void EndEvent(IEventRunHandler eventHandler) => RunAndLogFailure(eventHandler.GetType().Name, nameof(EndEvent), () =>
        {
            var paid = eventHandler.ClaimRemainingRewards();
            EventBusRaiser.SaveBoard();
            eventHandler.ShowEndPopup(paid);
        });

    // One that fails is not asked again: it would be in every frame.
    private bool CanEndEvent(FeatureHandlerBase handler) =>
        handler is IEventRunHandler { EventRun.IsEndPopupDue: true, CanShowEndPopup: true }
        && !_failedCalls.Contains((handler.GetType().Name, nameof(EndEvent)));
}
