namespace RibbonRoom;

// Opens popups immediately, or queues them until the player is idle.
public static partial class PopupManager
{
    /// <summary>Opens a popup immediately.</summary>
    /// <param name="viewName">The name of the view, if the popup class has several. Null to use the name of the class.</param>
    /// <param name="isAutomatic">
    /// True if the popup opens without a click of the player. It then ignores clicks from before it was visible.
    /// </param>
    public static void Open<T>(
        Action<T>? initialize = null,
        string? viewName = null,
        bool isAutomatic = false,
        PopupContainerType containerType = PopupContainerType.Default
    )
        where T : BasePopup
    {
        // The popup opens now, so queued requests for it are obsolete.
        if (!isAutomatic)
            RemoveFromQueue<T>();
        PopupStack.PopupFactory.OpenPopup(viewName ?? typeof(T).Name, popup => initialize?.Invoke((T)popup), !isAutomatic, containerType);
    }

    /// <summary>Opens a popup as soon as the player is idle. The request is dropped if the player changes the screen.</summary>
    public static void OpenWhenIdle<T>(Action<T> initialize, string? viewName = null)
        where T : BasePopup =>
        OpenWhenIdle(PopupRequest.Create(PopupPriority.RequestedByPlayer, initialize, viewName) with { RequiredScreen = CurrentScreen });

    /// <summary>Calls <paramref name="openPopup"/> as soon as the player is idle.</summary>
    public static void OpenWhenIdle<T>(Action openPopup)
        where T : BasePopup =>
        OpenWhenIdle(new PopupRequest(PopupPriority.RequestedByPlayer, openPopup) { PopupKey = typeof(T), RequiredScreen = CurrentScreen });

    /// <summary>Queues a popup. It opens as soon as the player is idle, even if the limit for automatic popups is reached.</summary>
    public static void OpenWhenIdle(PopupRequest request)
    {
        State.QueuedRequests.Add(request with { IsCausedByPlayer = true });
        RequestCheckForDuePopups();
    }

    public static bool IsQueued<T>() => State.QueuedRequests.Exists(IsRequestForPopup<T>);

    public static void RemoveFromQueue<T>() => State.QueuedRequests.RemoveAll(IsRequestForPopup<T>);

    private static bool IsRequestForPopup<T>(PopupRequest request) => request.PopupKey is Type popup && popup.IsAssignableTo(typeof(T));

    internal static void RemoveQueuedRequestsForOtherScreens() =>
        State.QueuedRequests.RemoveAll(request => request.RequiredScreen != CurrentScreen);
}
