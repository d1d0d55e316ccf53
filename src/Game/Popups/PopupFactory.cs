namespace VevazAzovaz.Popups;

/// <summary>Brings popups on screen. What each kind is given as it opens is in <c>Kinds/</c>.</summary>
public sealed partial class PopupFactory(MasterPopupService service)
{
    private static BoardController Board => SceneController.Instance?.BoardController!;

    private static bool IsMeta => !PopupManager.IsGameplayActive;

    /// <summary>The order of the layer of the popup that brings the open ones to <paramref name="popupCount"/>.</summary>
    public static int GetStartSortingOrder(int popupCount) => popupCount is >= 2 and <= 5 ? 100 * popupCount : 100;

    public static void SendShowFirebaseEvents(BasePopup popup, bool isUserClick)
    {
        popup.SetTrigger(isUserClick, PopupManager.IsGameplayActive);
        popup.SendShowEvent();
    }

    /// <summary>Opens the view named like <typeparamref name="T"/>, a popup or the presenter beside it.</summary>
    public BasePopup? Show<T>(
        bool isUserClick,
        Action<T>? initialize = null,
        PopupParentType parent = PopupParentType.Default,
        ShowPopupOptions? options = null,
        string? template = null
    )
        where T : Component
    {
        options ??= new();
        options.InitializeAction += popup =>
        {
            if (popup.Node.Get<T>() is { } target)
                initialize?.Invoke(target);
        };
        return Show(template ?? typeof(T).Name, parent, isUserClick, options);
    }

    /// <summary>The opening sequence of every popup. Nothing opens without a template or a popup screen.</summary>
    public BasePopup? Show(string template, PopupParentType parent, bool isUserClick, ShowPopupOptions options)
    {
        if (!service.HasPopupScreen || !Views.Exists(template))
        {
            LogManager.LogWarning($"The popup {template} has no view or no screen to open on.");
            return null;
        }
        BasePopup? popup = null;
        try
        {
            popup = Create(template, parent);
            if (!Start(popup, isUserClick, options))
                return null;
        }
        catch (Exception failure)
        {
            // Left open unseen, it would stop the board and all other popups.
            Log.Exception(failure);
            service.DismissPopup(popup, new() { PlayButtonSound = false });
            return null;
        }

        if (options.PlayShopOpenSound)
            SoundHapticRaiser.RaiseShopOpen();
        else if (isUserClick && options.UseSoundHapticOnClick)
            SoundHapticRaiser.RaiseButtonPress();

        // Events share popups, so only the name and the trigger say whose this one is.
        LogManager.LogAll($"Popup {template}: {popup.GetName()} ({popup.GetTrigger()})");
        service.ArrangeActivePopups(true);
        Log.Guard(() => options.FinishAction?.Invoke(popup));
        PopupManager.Funnel.MoveToNextRequest(popup.GetName());
        return popup;
    }

    /// <summary>False when the popup found that it has nothing to show, and closed as it initialised.</summary>
    private bool Start(BasePopup popup, bool isUserClick, ShowPopupOptions options)
    {
        // Set a first time for the popups that send their show record as they initialise.
        if (!popup.ManuelTrigger())
            popup.SetTrigger(isUserClick, PopupManager.IsGameplayActive);
        options.InitializeAction?.Invoke(popup);
        if (!service.ActivePopups.Contains(popup))
            return false;

        if (!popup.ManuelTrigger())
            popup.SetTrigger(isUserClick, PopupManager.IsGameplayActive);
        if (!popup.ManualCustomPopupShownEvent())
            popup.SendShowEvent();
        if (!popup.ManualOpeningAnimation())
            Open(popup, options.IsOpenImmediate);
        return true;
    }

    private static void Open(BasePopup popup, bool immediate)
    {
        popup.AddBackground();
        if (immediate)
            popup.OpenImmediate();
        else
            popup.PlayOpeningAnimation();
    }

    private BasePopup Create(string template, PopupParentType parent)
    {
        int order = GetStartSortingOrder(service.GetActivePopupCount() + 1);
        var layer = service.AddLayer(parent);
        var popup = Views.Create<BasePopup>(template, layer.Node);
        service.LastShown[popup.GetType()] = DateUtils.ReturnCurrentDate();
        layer.Inject(popup);
        layer.SetSortingLayer((PopupSortingOrder)order);
        layer.SetPopupSortingLayer(popup);
        service.AddToActivePopups(popup);
        popup.Node.Scale = Vector2.Zero;
        return popup;
    }
}
