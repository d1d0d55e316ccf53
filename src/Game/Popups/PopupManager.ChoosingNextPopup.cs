namespace RibbonRoom;

public static partial class PopupManager
{
    internal static AutoPopupRules AutoPopupRules => CurrentGame.Session.AutoPopupRules;

    /// <summary>Who may have something to say by itself. Not all of them are features.</summary>
    private static IEnumerable<IPopupHandler> AutoPopupHandlers
    {
        get
        {
            if (CurrentGame.Features is not { } features)
                return [];
            return
            [
                .. features.GetHandlers<IPopupHandler>(),
                MasterController.Instance,
                new ArchiveOffer(),
                features.DailyCalendarHandler,
                MasterController.Instance.IAPController.ShopOfferManager,
            ];
        }
    }

    private static bool IsEventEndPopupDue => AutoPopupRules.CanInterruptPlayer && CurrentGame.Features?.IsEndPopupDue == true;

    /// <summary>First what follows from what she did or was told, then the goodbyes, then the rest.</summary>
    private static bool TryOpenMostUrgentPopup()
    {
        var queuedRequest = FindQueuedPlayerRequest();
        while (queuedRequest != null)
        {
            var hasOpened = TryOpenRequest(queuedRequest);
            if (hasOpened)
                return true;
            queuedRequest = FindQueuedPlayerRequest();
        }

        if (AutoPopupRules.CanInterruptPlayer)
        {
            var hasOpenedEndPopup = CurrentGame.Features?.EndFinishedEvents() == true;
            if (hasOpenedEndPopup)
            {
                AutoPopupRules.OnEventEndPopupOpened();
                return true;
            }
        }

        // A pass asks once: whatever fails to open would else be due for ever.
        var dueRequests = GetDueRequests();
        var nextRequest = FindMostUrgentRequest(dueRequests);
        while (nextRequest != null)
        {
            dueRequests.Remove(nextRequest);
            var hasOpened = TryOpenRequest(nextRequest);
            if (hasOpened)
                return true;
            nextRequest = FindMostUrgentRequest(dueRequests);
        }
        return false;
    }

    private static PopupRequest? FindQueuedPlayerRequest() =>
        _queuedRequests.Find(request => request.Priority == PopupPriority.Hers && request.RequiredScreen == CurrentScreen);

    private static PopupRequest? FindMostUrgentRequest(List<PopupRequest> dueRequests) =>
        GetAllowedRequests(dueRequests).MinBy(request => (request.Priority, request.OrderWithinPriority));

    /// <summary>At home the player is not to be beset, and on the board not disturbed in a lesson.</summary>
    private static List<PopupRequest> GetAllowedRequests(List<PopupRequest> requests)
    {
        if (CurrentScreen == ScreenType.Meta)
            return AutoPopupRules.GetAllowedRequests(requests);
        return TutorialController.Instance.HasActiveStep() ? requests.FindAll(request => request.IsCausedByPlayer) : requests;
    }

    /// <summary>All that could open now on this screen.</summary>
    private static List<PopupRequest> GetDueRequests() =>
        [.. _queuedRequests.Where(request => request.RequiredScreen == CurrentScreen), .. GetRequestsFromHandlers(AutoPopupHandlers)];

    private static List<PopupRequest> GetRequestsFromHandlers(IEnumerable<IPopupHandler> handlers)
    {
        List<PopupRequest> due = [];
        foreach (var handler in handlers)
            Log.RunAndLogErrors(() =>
            {
                if (handler.GetDuePopup() is { } request && request.RequiredScreen == CurrentScreen)
                    due.Add(request);
            });
        return due;
    }

    private static bool TryOpenRequest(PopupRequest request)
    {
        AutoPopupRules.OnPopupOpened(request);
        _queuedRequests.Remove(request);
        try
        {
            request.OpenPopup();
        }
        catch (Exception failure)
        {
            Log.Exception(failure);
            return false;
        }
        // One that found nothing to show has closed again. A lesson is only asked for.
        if (PlayerActivity.IsIdleWithoutPopup && !TutorialController.Instance.IsStepRequested(request.Tutorial))
            return false;
        // Popups note in the record that they were shown.
        if (request.Priority != PopupPriority.Hers)
            EventBusRaiser.SaveBoard();
        return true;
    }
}
