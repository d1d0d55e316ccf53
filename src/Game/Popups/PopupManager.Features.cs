namespace VevazAzovaz.Popups;

// The three roads to a popup: now, later, or by itself (IPopupHandler).
public static partial class PopupManager
{
    private static readonly List<PopupRequest> _later = [];

    /// <summary>Now: she asked for it.</summary>
    /// <param name="view">For a class with several views.</param>
    /// <param name="byItself">No tap led there, as reports tell.</param>
    public static void Open<T>(Action<T> initialize, string? view = null, bool byItself = false)
        where T : BasePopup => Factory.Show(!byItself, initialize, template: view);

    /// <summary>When what is open has gone: back from the shop, the next spin. It ends with the screen.</summary>
    public static void OpenLater<T>(Action<T> initialize, string? view = null)
        where T : BasePopup => OpenLater(() => Open(initialize, view, byItself: true));

    /// <inheritdoc cref="OpenLater{T}(Action{T}, string?)"/>
    public static void OpenLater(Action open) => _later.Add(new(Rank.Hers, open) { Screen = CurrentScreen });

    internal static void ForgetOtherScreens() => _later.RemoveAll(request => request.Screen != CurrentScreen);
}
