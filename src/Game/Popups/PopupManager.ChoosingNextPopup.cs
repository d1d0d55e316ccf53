namespace RibbonRoom;

public static partial class PopupManager
{
    internal static AutoPopupRules AutoPopupRules => CurrentGame.ProgramSession.PlayerSession.AutoPopupRules;

    /// <summary>All objects that can open popups automatically. Not all of them are features.</summary>
    private static IEnumerable<IAutoPopupHandler> AutoPopupHandlers
    {
        get
        {
            if (CurrentGame.Features is not { } features)
                return [];
            return
            [
                .. features.GetHandlers<IAutoPopupHandler>(),
                GameRoot.Instance.NewsPopups,
                new ArchiveItemsPopupHandler(),
                new CalendarPopupHandler(features.DailyCalendar),
                IAPController.Instance!.ShopOfferManager,
            ];
        }
    }

    /// <summary>Call this when a discovery box opens automatically.</summary>
    internal static void OnDiscoveryBoxOpened() => AutoPopupRules.OnDiscoveryBoxOpened(GetDuePopupRequests());

    private static bool IsEventEndPopupDue => AutoPopupRules.CanInterruptPlayer && CurrentGame.Features?.IsAnyEndPopupDue == true;

    /// <summary>Opens the most urgent popup: first those that the player caused, then the end popups of events, then the others.</summary>
    private static bool TryOpenMostUrgentPopup() =>
        TryOpenPopupRequestedByPlayer() || TryOpenEventEndPopup() || TryOpenPopupFromQueueOrHandlers();

    private static bool TryOpenPopupRequestedByPlayer()
    {
        while (FindPopupRequestedByPlayer() is { } request)
        {
            if (RemoveFromQueueAndTryOpen(request))
                return true;
        }
        return false;
    }

    private static bool TryOpenEventEndPopup()
    {
        var hasOpened = AutoPopupRules.CanInterruptPlayer && CurrentGame.Features?.EndFinishedEventsAndTryOpenEndPopup() == true;
        if (hasOpened)
            AutoPopupRules.CountPopupOpenedWithoutRequest();
        return hasOpened;
    }

    private static bool TryOpenPopupFromQueueOrHandlers()
    {
        // The due popups are determined before the loop, because a popup that fails to open would otherwise be tried again and again.
        var untriedRequests = GetDuePopupRequests();
        while (FindMostUrgentRequest(untriedRequests) is { } request)
        {
            untriedRequests.Remove(request);
            if (RemoveFromQueueAndTryOpen(request))
                return true;
        }
        return false;
    }

    private static PopupRequest? FindPopupRequestedByPlayer() =>
        State.QueuedRequests.Find(request =>
            request.Priority == PopupPriority.RequestedByPlayer && request.RequiredScreen == CurrentScreen
        );

    private static PopupRequest? FindMostUrgentRequest(List<PopupRequest> dueRequests) =>
        GetAllowedPopupRequests(dueRequests).MinBy(request => (request.Priority, request.OrderWithinPriority));

    /// <summary>
    /// Returns the requests whose popups may open now. On the home screen, the number of automatic popups is limited. On the board, a
    /// tutorial blocks all popups except those that the player has caused.
    /// </summary>
    private static List<PopupRequest> GetAllowedPopupRequests(List<PopupRequest> requests)
    {
        if (CurrentScreen == ScreenType.Meta)
            return AutoPopupRules.GetAllowedRequests(requests);
        return Tutorials.ActiveStep != null ? requests.FindAll(request => request.IsCausedByPlayer) : requests;
    }

    /// <summary>Returns all popups that could open on the current screen.</summary>
    private static List<PopupRequest> GetDuePopupRequests() =>
        [
            .. State.QueuedRequests.Where(request => request.RequiredScreen == CurrentScreen),
            .. GetDueRequestsFromHandlers(AutoPopupHandlers),
        ];

    private static List<PopupRequest> GetDueRequestsFromHandlers(IEnumerable<IAutoPopupHandler> handlers)
    {
        List<PopupRequest> due = [];
        foreach (var handler in handlers)
            Log.RunAndLogErrors(() =>
            {
                if (handler.GetDuePopupRequest() is { } request && request.RequiredScreen == CurrentScreen)
                    due.Add(request);
            });
        return due;
    }

    private static bool RemoveFromQueueAndTryOpen(PopupRequest request)
    {
        AutoPopupRules.CountPopupAndMarkSeen(request);
        State.QueuedRequests.Remove(request);
        var errorCount = Log.ErrorCount;
        var hasOpened = TryOpen(request);
        // Tries again after an error, because the popup may contain a reward that the player would otherwise only get at a later visit.
        if (!hasOpened && Log.ErrorCount > errorCount)
            hasOpened = TryOpen(request);
        if (!hasOpened)
            return false;
        // If the player did not request the popup, the player's data now contains that the popup was shown, so the data must be saved.
        var mustSaveThatPopupWasShown = request.Priority != PopupPriority.RequestedByPlayer;
        if (mustSaveThatPopupWasShown)
            EventRaiser.RequestPlayerDataSave();
        return true;
    }

    /// <summary>Returns false if the popup has failed to open, or if it had nothing to show and has already closed again.</summary>
    private static bool TryOpen(PopupRequest request)
    {
        try
        {
            request.OpenPopup();
        }
        catch (Exception failure)
        {
            Log.Exception(failure);
            return false;
        }
        return !ScreenIdleCheck.IsScreenIdleWithoutPopup || Tutorials.IsStepRequested(request.TutorialAfterPopup);
    }
}
