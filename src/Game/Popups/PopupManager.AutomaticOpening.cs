namespace RibbonRoom;

public static partial class PopupManager
{
    private const float MaxPlayerIdleSeconds = 120;

    private static bool _isCheckPending;

    /// <summary>What came up in a window that was left open would be gone when she returns after hours.</summary>
    private static bool IsPlayerPresent => Time.RealSeconds < Pointer.LastInputTime + MaxPlayerIdleSeconds;

    private static ScreenType CurrentScreen => SceneController.Instance?.ScreenNavigator?.CurrentScreen ?? ScreenType.Splash;

    /// <summary>Something has become due while she was free.</summary>
    public static void RequestPopupCheck() => _isCheckPending = true;

    /// <summary>She has just become free, and the next frame opens one.</summary>
    public static bool WillPopupOpenNextFrame => _isCheckPending && IsPlayerPresent && WillPopupOpen();

    /// <summary>
    /// Looked at in each frame: once she has become free, the most urgent popup that is due opens. And time may run out while nothing happens.
    /// </summary>
    public static bool TryOpenDuePopup()
    {
        if (!PlayerActivity.IsIdleWithoutPopup)
        {
            _isCheckPending = true;
            return false;
        }
        if (!IsPlayerPresent)
            return false;
        var isCheckDue = _isCheckPending || IsEventEndPopupDue;
        if (!isCheckDue)
            return false;
        var hasOpened = TryOpenMostUrgentPopup();
        // Not before: what closes as it opens asks for another look, and would do so in every frame.
        _isCheckPending = false;
        // On the board she becomes free with each merge.
        if (hasOpened || CurrentScreen == ScreenType.Meta)
            CurrentGame.Session.PopupRoundCount++;
        if (!hasOpened)
        {
            EventBus<EnergyMultiplierEvents.OpenPendingMultiplierPopups>.Raise(new());
            return false;
        }
        if (FindTopLayerPopup<BasePopup>() is { } opened)
            PopupFunnel.StartIfIdle(opened.GetReportedName());
        return true;
    }

    /// <summary>
    /// Whether a popup will open now, as soon as no other is in its way. What is held back for another visit, or waits for another screen,
    /// is nothing to wait for.
    /// </summary>
    public static bool WillPopupOpen() => GetAllowedRequests(GetDueRequests()).Count > 0 || IsEventEndPopupDue;

    /// <summary>Whether one of these features is among those that have something to say now.</summary>
    public static bool WillPopupOpen<T>()
        where T : IPopupHandler
    {
        var requestedKeys = GetRequestsFromHandlers(AutoPopupHandlers.Where(handler => handler is T))
            .ConvertAll(request => request.PopupKey);
        if (requestedKeys.Count == 0)
            return false;
        return GetAllowedRequests(GetDueRequests()).Exists(request => requestedKeys.Contains(request.PopupKey));
    }
}
