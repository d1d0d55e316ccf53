namespace RibbonRoom;

/// <summary>The one way to open, look for and close popups: docs/POPUPS.md.</summary>
public static partial class PopupManager
{
    private static MasterPopupService? _service;

    public static MasterPopupService Service => _service ?? throw new InvalidOperationException("The popup service does not exist.");

    public static bool IsGameplayActive => SceneController.Instance?.CameraController?.IsGameplayCameraActive() ?? false;

    internal static PopupFunnelHandler Funnel { get; private set; } = null!;

    public static void Initialize(MasterPopupService service)
    {
        _service = service;
        Funnel = new(service);
    }

    public static void Dispose()
    {
        _service = null;
        _later.Clear();
        _isPassDue = false;
    }

    public static void OnApplicationPause() => Funnel.TryPause();

    public static void HandleOnSceneTranssion(SceneData sceneData)
    {
        if (
            sceneData
            is { PreviousSceneIndex: GameScene.MainSceneIndex, SceneIndex: GameScene.EventSceneIndex }
                or { PreviousSceneIndex: GameScene.EventSceneIndex, SceneIndex: GameScene.MainSceneIndex }
        )
            Funnel.TryForceFinish();
    }

    public static bool IsAnyPopupActive() => GetActivePopupCount() > 0;

    public static bool IsMorePopupActive() => GetActivePopupCount() > 1;

    public static int GetActivePopupCount() => _service?.GetActivePopupCount() ?? 0;

    public static List<BasePopup> GetActivePopups() => Service.ActivePopups;

    public static BasePopup? GetActivePopup() => GetActivePopup<BasePopup>();

    public static T? GetActivePopup<T>()
        where T : class => _service?.GetActivePopup<T>();

    public static T? GetLastActivePopup<T>()
        where T : class => _service?.GetLastActivePopup<T>();

    public static bool IsPopupActive<T>()
        where T : class => GetActivePopup<T>() is not null;

    /// <summary>Since the game was started, and today: a desktop game may stay open for a week.</summary>
    public static bool IsSeenToday<T>(bool useUTC = false)
        where T : BasePopup =>
        Live.Session.PopupsShown.TryGetValue(typeof(T), out var at)
        && (useUTC ? at : DateUtils.ToLocal(at)).Date == DateUtils.GetDayStartTime(useUTC);

    public static void DismissPopup(BasePopup? basePopup, DismissPopupOptions? options = null) =>
        Service.DismissPopup(basePopup, options ?? new());

    public static void DismissPopupPreventAutoPopup(BasePopup? basePopup, DismissPopupOptions? options = null)
    {
        options ??= new();
        options.PreventAutoPopup = true;
        Service.DismissPopup(basePopup, options);
    }

    public static void DismissPopupPreventAutoPopupDontCloseBackground(BasePopup? basePopup) =>
        DismissPopupPreventAutoPopup(basePopup, new() { DontCloseBackground = true });

    public static void DismissLatestPopupPreventAutoPopup() => Service.DismissLatestPopupPreventAutoPopup();

    public static void DismissBackgroundClick() => Service.DismissBackgroundClick();

    public static void DismissPopupBackButton() => Service.DismissBackButton();

    public static bool TryForceDismissPopup<T>()
        where T : BasePopup => _service?.TryForceDismissPopup<T>() == true;

    public static bool TryForceDismissPopup<T>(DismissPopupOptions options)
        where T : BasePopup => Service.TryForceDismissPopup<T>(options);

    public static void DisablePopupsPrePurchasePopup() => Service.TryForceDismissPopups(p => p.ShouldDismissPopupWhenPurchaseSuccess());

    public static Sequence GetCommonOpeningAnimation(BasePopup basePopup) => Service.GetCommonOpeningAnimation(basePopup);

    public static Sequence GetFullScaledOpeningAnimation(BasePopup basePopup) => Service.GetFullScaledOpeningAnimation(basePopup);
}
