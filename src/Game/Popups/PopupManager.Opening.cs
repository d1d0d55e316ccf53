namespace VevazAzovaz.Popups;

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
        where T : Component =>
        Service.PopupFactory.Show(view ?? typeof(T).Name, popup => initialize?.Invoke(popup.Node.Get<T>()!), !byItself, parent);

    /// <summary>When what is open has gone: back from the shop, the next spin. It ends with the screen.</summary>
    public static void OpenLater<T>(Action<T> initialize, string? view = null)
        where T : BasePopup => _later.Add(PopupRequest.For(Rank.Hers, initialize, view) with { Screen = CurrentScreen });

    /// <inheritdoc cref="OpenLater{T}(Action{T}, string?)"/>
    public static void OpenLater(Action open) => _later.Add(new(Rank.Hers, open) { Screen = CurrentScreen });

    /// <summary>Whether one of these is to come when what is open has gone.</summary>
    public static bool IsWaiting<T>() => _later.Exists(IsOf<T>);

    /// <summary>None of these is wanted any more.</summary>
    public static void Forget<T>() => _later.RemoveAll(IsOf<T>);

    private static bool IsOf<T>(PopupRequest request) => request.Key is Type popup && popup.IsAssignableTo(typeof(T));

    internal static void ForgetOtherScreens() => _later.RemoveAll(request => request.Screen != CurrentScreen);
}
