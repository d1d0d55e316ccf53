namespace RibbonRoom;

/// <summary>The one way to open, look for and close popups: docs/POPUPS.md.</summary>
public static partial class PopupManager
{
    private static MasterPopupService? _service;

    public static MasterPopupService Service => _service ?? throw new InvalidOperationException("The popup service does not exist.");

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
        CurrentGame.Session.PopupsShown.TryGetValue(typeof(T), out var at)
        && (useUTC ? at : DateUtils.ToLocal(at)).Date == DateUtils.GetDayStartTime(useUTC);

    /// <summary>If one is open.</summary>
    /// <returns>Whether one was.</returns>
    public static bool Close<T>(bool isSilent = false)
        where T : BasePopup
    {
        var popup = GetActivePopup<T>();
        popup?.Close(isSilent);
        return popup is not null;
    }

    public static Sequence GetCommonOpeningAnimation(BasePopup basePopup) => Service.GetCommonOpeningAnimation(basePopup);

    public static Sequence GetFullScaledOpeningAnimation(BasePopup basePopup) => Service.GetFullScaledOpeningAnimation(basePopup);
}
