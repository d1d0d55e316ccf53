namespace RibbonRoom;

public static partial class PopupManager
{
    internal static AutoPopupRules Manners => CurrentGame.Session.PopupManners;

    /// <summary>Who may have something to say by itself. Not all of them are features.</summary>
    private static IEnumerable<IPopupHandler> Handlers =>
        CurrentGame.Features is { } features
            ? features
                .GetHandlers<IPopupHandler>()
                .Concat([
                    MasterController.Instance,
                    new TradeInOffer(),
                    features.DailyCalendarHandler,
                    MasterController.Instance.IAPController.IAPPackageManager,
                ])
            : [];

    private static bool IsGoodbyeDue => Manners.IsCalm && CurrentGame.Features?.IsGoodbyeDue == true;

    /// <summary>First what follows from what she did or was told, then the goodbyes, then the rest.</summary>
    private static bool OpenNext()
    {
        while (_later.Find(request => request.Rank == PopupPriority.Hers && request.Screen == CurrentScreen) is { } next)
            if (TryOpen(next))
                return true;
        if (Manners.IsCalm && CurrentGame.Features?.SayGoodbyes() == true)
        {
            Manners.SaidGoodbye();
            return true;
        }
        // A pass asks once: whatever fails to open would else be due for ever.
        var due = GetDue();
        while (Admit(due).MinBy(request => (request.Rank, request.Order)) is { } next)
        {
            due.Remove(next);
            if (TryOpen(next))
                return true;
        }
        return false;
    }

    /// <summary>At home the player is not to be beset, and on the board not disturbed in a lesson.</summary>
    private static List<PopupRequest> Admit(List<PopupRequest> due) =>
        CurrentScreen == ScreenType.Meta ? Manners.Admit(due)
        : TutorialController.Instance.IsActiveTutorialExists() ? due.FindAll(request => request.IsHers)
        : due;

    /// <summary>All that could open now on this screen.</summary>
    private static List<PopupRequest> GetDue() => [.. _later.Where(request => request.Screen == CurrentScreen), .. Ask(Handlers)];

    private static List<PopupRequest> Ask(IEnumerable<IPopupHandler> handlers)
    {
        List<PopupRequest> due = [];
        foreach (var handler in handlers)
            Log.Guard(() =>
            {
                if (handler.GetPopup() is { } request && request.Screen == CurrentScreen)
                    due.Add(request);
            });
        return due;
    }

    private static bool TryOpen(PopupRequest request)
    {
        Manners.Opened(request);
        _later.Remove(request);
        try
        {
            request.Open();
        }
        catch (Exception failure)
        {
            Log.Exception(failure);
            return false;
        }
        // One that found nothing to show has closed again. A lesson is only asked for.
        if (PlayerActivity.IsFree && !TutorialController.Instance.IsAskedFor(request.Lesson))
            return false;
        // Popups note in the record that they were shown.
        if (request.Rank != PopupPriority.Hers)
            EventBusRaiser.SaveBoard();
        return true;
    }
}
