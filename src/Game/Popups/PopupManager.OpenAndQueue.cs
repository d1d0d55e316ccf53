namespace RibbonRoom;

// The three roads to a popup: now, later, or by itself (IPopupHandler).
public static partial class PopupManager
{
    private static readonly List<PopupRequest> _queuedRequests = [];

    /// <summary>Now: she asked for it.</summary>
    /// <param name="viewName">For a class with several views.</param>
    /// <param name="isAutomatic">No tap led there, as reports tell.</param>
    public static void Open<T>(
        Action<T>? initialize = null,
        string? viewName = null,
        bool isAutomatic = false,
        PopupScreenType screenType = PopupScreenType.Default
    )
        where T : BasePopup
    {
        // She has what was to come.
        if (!isAutomatic)
            RemoveFromQueue<T>();
        PopupService.PopupFactory.OpenPopup(viewName ?? typeof(T).Name, popup => initialize?.Invoke((T)popup), !isAutomatic, screenType);
    }

    /// <summary>As soon as she is free: back from the shop, the next spin. It ends with the screen.</summary>
    public static void OpenWhenIdle<T>(Action<T> initialize, string? viewName = null)
        where T : BasePopup =>
        OpenWhenIdle(PopupRequest.Create(PopupPriority.Hers, initialize, viewName) with { RequiredScreen = CurrentScreen });

    /// <summary>For one that opens in a way of its own.</summary>
    public static void OpenWhenIdle<T>(Action openPopup)
        where T : BasePopup =>
        OpenWhenIdle(new PopupRequest(PopupPriority.Hers, openPopup) { PopupKey = typeof(T), RequiredScreen = CurrentScreen });

    /// <summary>It is never held back, and takes its turn by its rank.</summary>
    public static void OpenWhenIdle(PopupRequest request)
    {
        _queuedRequests.Add(request with { IsCausedByPlayer = true });
        RequestPopupCheck();
    }

    /// <summary>Whether one of these is to come when what is open has gone.</summary>
    public static bool IsQueued<T>() => _queuedRequests.Exists(IsRequestFor<T>);

    /// <summary>None of these is wanted any more.</summary>
    public static void RemoveFromQueue<T>() => _queuedRequests.RemoveAll(IsRequestFor<T>);

    private static bool IsRequestFor<T>(PopupRequest request) => request.PopupKey is Type popup && popup.IsAssignableTo(typeof(T));

    internal static void RemoveQueuedForOtherScreens() => _queuedRequests.RemoveAll(request => request.RequiredScreen != CurrentScreen);
}
