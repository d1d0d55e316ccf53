namespace RibbonRoom;

// The three roads to a popup: now, later, or by itself (IPopupHandler).
public static partial class PopupManager
{
    private static readonly List<PopupRequest> _later = [];

    /// <summary>Now: she asked for it.</summary>
    /// <param name="view">For a class with several views.</param>
    /// <param name="byItself">No tap led there, as reports tell.</param>
    public static void Open<T>(
        Action<T>? initialize = null,
        string? view = null,
        bool byItself = false,
        PopupParentType parent = PopupParentType.Default
    )
        where T : BasePopup
    {
        // She has what was to come.
        if (!byItself)
            Forget<T>();
        Service.PopupFactory.Show(view ?? typeof(T).Name, popup => initialize?.Invoke((T)popup), !byItself, parent);
    }

    /// <summary>As soon as she is free: back from the shop, the next spin. It ends with the screen.</summary>
    public static void OpenLater<T>(Action<T> initialize, string? view = null)
        where T : BasePopup => OpenLater(PopupRequest.For(PopupPriority.Hers, initialize, view) with { Screen = CurrentScreen });

    /// <summary>For one that opens in a way of its own.</summary>
    public static void OpenLater<T>(Action open)
        where T : BasePopup => OpenLater(new PopupRequest(PopupPriority.Hers, open) { Key = typeof(T), Screen = CurrentScreen });

    /// <summary>It is never held back, and takes its turn by its rank.</summary>
    public static void OpenLater(PopupRequest request)
    {
        _later.Add(request with { IsHers = true });
        LookAgain();
    }

    /// <summary>Whether one of these is to come when what is open has gone.</summary>
    public static bool IsWaiting<T>() => _later.Exists(IsOf<T>);

    /// <summary>None of these is wanted any more.</summary>
    public static void Forget<T>() => _later.RemoveAll(IsOf<T>);

    private static bool IsOf<T>(PopupRequest request) => request.Key is Type popup && popup.IsAssignableTo(typeof(T));

    internal static void ForgetOtherScreens() => _later.RemoveAll(request => request.Screen != CurrentScreen);
}
