namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    private static PopupManners _manners = new();

    internal static PopupManners Manners => _manners;

    /// <summary>At home the player is not to be beset, and the most useful comes first. A goodbye waits for none of the others.</summary>
    private static bool OpenNext()
    {
        if (_manners.IsCalm && Live.Features?.SayGoodbyes() == true)
        {
            _manners.SaidGoodbye();
            return true;
        }
        if (CurrentScreen != ScreenType.Meta)
            return _queue.TryPop(out _, IsWelcome);
        for (var turn = 0; turn <= PopupManners.LastTurn; turn++)
        {
            if (!_queue.TryPop(out var opened, request => _manners.TurnOf(request) == turn && IsWelcome(request)))
                continue;
            _manners.Opened(opened);
            return true;
        }
        return false;
    }

    private static bool IsWelcome(PopupRequest request) =>
        (CurrentScreen != ScreenType.Meta || _manners.Allow(request)) && request.CanBeOpened(CurrentScreen) && request.IsValid();
}

public sealed partial class PopupManagerRouter : IEventReceiver<PurchaseEvent.PurchaseResult>, IEventReceiver<BoardEvent.ApplicationPause>
{
    /// <summary>The features see first what has changed meanwhile.</summary>
    private const float WelcomeDelay = 1;

    public void OnEvent(PurchaseEvent.PurchaseResult e)
    {
        if (e.IsSuccess)
            PopupManager.Manners.Purchased();
    }

    public void OnEvent(BoardEvent.ApplicationPause e)
    {
        if (e.PauseStatus || e.ElapsedTimeInPause < PopupManners.SittingBreakMs)
            return;
        PopupManager.Manners.EndSitting();
        Tween.After(WelcomeDelay, WelcomeBack, Node);
    }

    /// <summary>A window that was only put away comes home as well, though it never left the screen.</summary>
    private static void WelcomeBack()
    {
        if (Live.IsHomeShown && !Pointer.Blocked)
            PopupManager.InvokePopups();
    }
}
