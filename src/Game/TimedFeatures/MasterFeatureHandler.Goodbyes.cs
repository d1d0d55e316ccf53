namespace RibbonRoom;

// The one place where turns end. Nothing is queued for it, so nothing can be held back, withdrawn or forgotten.
public partial class MasterFeatureHandler
{
    /// <summary>Whether a turn is over and has yet to be settled.</summary>
    public bool IsGoodbyeDue
    {
        get
        {
            foreach (var (_, handler) in _processingHandlers)
                if (IsOver(handler))
                    return true;
            return false;
        }
    }

    /// <summary>Settles what is over and tells of it, until a popup has opened.</summary>
    public bool SayGoodbyes()
    {
        foreach (var handler in _processingHandlers.Values.Where(IsOver).ToList())
        {
            SayGoodbye((IEventRunHandler)handler);
            if (PopupManager.IsAnyPopupActive())
                return true;
        }
        // What comes next may have something to say in the same pass.
        WatchCalendar();
        return false;
    }

    /// <summary>At once: the player has asked for it, or is looking on.</summary>
    public void SayGoodbye(IEventRunHandler over) => Guarded(over.GetType().Name, nameof(SayGoodbye), () =>
        {
            var paid = over.Settle();
            EventBusRaiser.SaveBoard();
            over.SayGoodbye(paid);
        });

    // One that fails is not asked again: it would be in every frame.
    private bool IsOver(FeatureHandlerBase handler) =>
        handler is IEventRunHandler { Turn.IsGoodbyeDue: true, CanSayGoodbye: true }
        && !_failed.Contains((handler.GetType().Name, nameof(IEventRunHandler.SayGoodbye)));
}
