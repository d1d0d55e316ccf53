namespace RibbonRoom;

public static partial class PopupManager
{
    private const float SecondsOfWatching = 120;

    private static bool _isPassDue;

    /// <summary>What came up in a window that was left open would be gone when she returns after hours.</summary>
    private static bool IsPlayerThere => Time.RealNow < Pointer.LastUsed + SecondsOfWatching;

    private static ScreenType CurrentScreen => SceneController.Instance?.ScreenNavigator?.CurrentScreen ?? ScreenType.Splash;

    /// <summary>The automatic pass: opens the most urgent popup that is due, now or as soon as the player is free.</summary>
    public static bool InvokePopups()
    {
        _isPassDue = true;
        return Watch();
    }

    /// <summary>Makes the pass that had to wait. And time may run out while nothing happens.</summary>
    public static bool Watch()
    {
        if (!IsPlayerThere || !Moment.IsFree || !(_isPassDue || IsGoodbyeDue))
            return false;
        _isPassDue = false;
        Live.Session.PopupPasses++;
        if (!OpenNext())
            return false;
        if (GetLastActivePopup<BasePopup>() is { } opened)
            Funnel.TryStart(opened.GetName());
        return true;
    }

    /// <summary>
    /// A pass where something may be waiting for this moment. Where nothing is, this is none: the first pass is the one that is measured.
    /// </summary>
    public static void InvokeDuePopups()
    {
        if (!IsAnyPopupActive() && WillPopupOpen())
            InvokePopups();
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
