namespace RibbonRoom;

public static partial class PopupManager
{
    private const float SecondsOfWatching = 120;

    private static bool _isPassDue;

    /// <summary>What came up in a window that was left open would be gone when she returns after hours.</summary>
    private static bool IsPlayerThere => Time.RealNow < Pointer.LastUsed + SecondsOfWatching;

    private static ScreenType CurrentScreen => SceneController.Instance?.ScreenNavigator?.CurrentScreen ?? ScreenType.Splash;

    /// <summary>Something has become due while she was free.</summary>
    public static void LookAgain() => _isPassDue = true;

    /// <summary>She has just become free, and the next frame opens one.</summary>
    public static bool IsAboutToOpen => _isPassDue && IsPlayerThere && WillPopupOpen();

    /// <summary>
    /// Looked at in each frame: once she has become free, the most urgent popup that is due opens. And time may run out while nothing happens.
    /// </summary>
    public static bool Watch()
    {
        _isPassDue |= !PlayerActivity.IsFree;
        if (!IsPlayerThere || !PlayerActivity.IsFree || !(_isPassDue || IsGoodbyeDue))
            return false;
        var hasOpened = OpenNext();
        // Not before: what closes as it opens asks for another look, and would do so in every frame.
        _isPassDue = false;
        // On the board she becomes free with each merge.
        if (hasOpened || CurrentScreen == ScreenType.Meta)
            CurrentGame.Session.PopupPasses++;
        if (!hasOpened)
        {
            EventBus<EnergyMultiplierEvents.CheckMultiplierPopups>.Raise(new());
            return false;
        }
        if (GetLastActivePopup<BasePopup>() is { } opened)
            Funnel.TryStart(opened.GetName());
        return true;
    }

    /// <summary>
    /// Whether a popup will open now, as soon as no other is in its way. What is held back for another visit, or waits for another screen,
    /// is nothing to wait for.
    /// </summary>
    public static bool WillPopupOpen() => Admit(GetDue()).Count > 0 || IsGoodbyeDue;

    /// <summary>Whether one of these features is among those that have something to say now.</summary>
    public static bool WillPopupOpen<T>()
        where T : IPopupHandler
    {
        var theirs = Ask(Handlers.Where(handler => handler is T)).ConvertAll(request => request.Key);
        return theirs.Count > 0 && Admit(GetDue()).Exists(request => theirs.Contains(request.Key));
    }
}
