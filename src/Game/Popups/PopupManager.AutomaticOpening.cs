namespace RibbonRoom;

public static partial class PopupManager
{
    private const float MaxIdleSecondsForAutomaticPopups = 120;

    /// <summary>
    /// True if the player has pressed a key or clicked within the last two minutes. Popups do not open automatically while the player is
    /// away, because an offer could end unseen.
    /// </summary>
    private static bool WasPlayerActiveRecently => Time.RealSeconds < Pointer.LastInputTime + MaxIdleSecondsForAutomaticPopups;

    private static ScreenType CurrentScreen => BoardSceneController.Instance?.ScreenNavigator?.CurrentScreen ?? ScreenType.Splash;

    public static void RequestCheckForDuePopups() => State.IsPopupCheckPending = true;

    public static bool WillPopupOpenNextFrame => State.IsPopupCheckPending && WasPlayerActiveRecently && WillPopupOpenWhenIdle();

    /// <summary>
    /// Opens the most urgent popup that is due, if the player is idle. Called in every frame, because an event can end at any time.
    /// </summary>
    public static bool TryOpenDuePopup()
    {
        if (!ScreenIdleCheck.IsScreenIdleWithoutPopup)
        {
            State.IsPopupCheckPending = true;
            return false;
        }
        var isCheckDue = WasPlayerActiveRecently && (State.IsPopupCheckPending || IsEventEndPopupDue);
        if (!isCheckDue)
            return false;
        var hasOpened = TryOpenMostUrgentPopup();
        // If the popup has closed immediately after opening, it has requested another check. This request is dropped, because the check
        // would otherwise be repeated in every frame.
        State.IsPopupCheckPending = false;
        IncrementPopupCheckCount(hasOpened);
        if (!hasOpened)
            EventBus<ScreenEvents.NoDuePopupFound>.Raise(new());
        else if (FindPopupInTopLayer<BasePopup>() is { } opened)
            AutoPopupSequenceReporter.StartTrackingFirstSequence(opened.GetNameForAnalytics());
        return hasOpened;
    }

    // Counts how often the game has searched for a popup. On the board, searches without a result are not counted.
    private static void IncrementPopupCheckCount(bool hasOpenedPopup)
    {
        if (hasOpenedPopup || CurrentScreen == ScreenType.Meta)
            CurrentGame.ProgramSession.AutoPopupCheckCount++;
    }

    /// <summary>
    /// True if a popup will open as soon as no other is open. Popups that were delayed or that need another screen do not count.
    /// </summary>
    public static bool WillPopupOpenWhenIdle() => GetAllowedPopupRequests(GetDuePopupRequests()).Count > 0 || IsEventEndPopupDue;

    public static bool WillPopupOpenWhenIdle<T>()
        where T : IAutoPopupHandler
    {
        var requestedKeys = GetDueRequestsFromHandlers(AutoPopupHandlers.Where(handler => handler is T))
            .ConvertAll(request => request.PopupKey);
        if (requestedKeys.Count == 0)
            return false;
        return GetAllowedPopupRequests(GetDuePopupRequests()).Exists(request => requestedKeys.Contains(request.PopupKey));
    }
}
