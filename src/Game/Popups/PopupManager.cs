namespace RibbonRoom;

/// <summary>Opens, finds and closes popups. See docs/POPUPS.md.</summary>
public static partial class PopupManager
{
    private static PopupStack? _popupService;

    public static PopupStack PopupService => _popupService ?? throw new InvalidOperationException("The popup service does not exist.");

    internal static FirstPopupSequenceReporter FirstPopupSequenceReporter { get; private set; } = null!;

    public static void Initialize(PopupStack service)
    {
        _popupService = service;
        FirstPopupSequenceReporter = new(service);
    }

    public static void Dispose()
    {
        _popupService = null;
        _queuedRequests.Clear();
        _isDuePopupCheckPending = false;
    }

    public static void OnApplicationPause() => FirstPopupSequenceReporter.PauseTracking();

    public static void OnSceneChanged(SceneData sceneData)
    {
        if (
            sceneData
            is { PreviousSceneIndex: GameScenes.MainSceneIndex, SceneIndex: GameScenes.EventSceneIndex }
                or { PreviousSceneIndex: GameScenes.EventSceneIndex, SceneIndex: GameScenes.MainSceneIndex }
        )
            FirstPopupSequenceReporter.FinishTracking();
    }

    public static bool IsAnyPopupActive() => GetActivePopupCount() > 0;

    public static int GetActivePopupCount() => _popupService?.GetActivePopupCount() ?? 0;

    public static List<BasePopup> GetActivePopups() => PopupService.ActivePopups;

    public static BasePopup? FindActivePopup() => FindActivePopup<BasePopup>();

    public static T? FindActivePopup<T>()
        where T : class => _popupService?.FindActivePopup<T>();

    public static T? FindTopLayerPopup<T>()
        where T : class => _popupService?.FindTopLayerPopup<T>();

    public static bool IsPopupActive<T>()
        where T : class => FindActivePopup<T>() is not null;

    /// <summary>True if the popup has already been opened today in this session, which can last several days.</summary>
    public static bool WasOpenedToday<T>(bool useUTC = false)
        where T : BasePopup
    {
        if (!CurrentGame.Session.LastShownTimesByPopup.TryGetValue(typeof(T), out var utcTime))
            return false;
        var time = useUTC ? utcTime : DateUtils.ToLocalTime(utcTime);
        return time.Date == DateUtils.GetStartOfToday(useUTC);
    }

    /// <summary>Closes the popup of this type, if one is open.</summary>
    /// <returns>True if a popup was open.</returns>
    public static bool Close<T>(bool isSilent = false)
        where T : BasePopup
    {
        var popup = FindActivePopup<T>();
        popup?.Close(isSilent);
        return popup is not null;
    }

    public static TweenSequence StartDefaultOpeningAnimation(BasePopup popup) => PopupService.StartDefaultOpeningAnimation(popup);

    public static TweenSequence StartFullScreenOpeningAnimation(BasePopup popup) => PopupService.StartFullScreenOpeningAnimation(popup);
}
