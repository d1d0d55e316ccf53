/*
 * Keeps the popup state of the current game and passes calls on to its popup stack. Initialize
 * must run before a popup can open, because opening goes through the PopupStack property, which
 * throws while there is no stack. Most lookups read the nullable field instead and answer null or
 * zero. Popups that have to wait are held as requests in the same state until a check, made in
 * every frame, finds the player idle.
 */
namespace RibbonRoom;

/// <summary>Opens, finds and closes popups. See docs/POPUPS.md.</summary>
public static partial class PopupManager
{
    private static readonly PerGame<PopupManagerState> GameState = new(static () => new());

    private static PopupManagerState State => GameState.Value;

    public static PopupStack PopupStack => State.PopupStack ?? throw new InvalidOperationException("The popup service does not exist.");

    internal static AutoPopupSequenceReporter AutoPopupSequenceReporter => State.AutoPopupSequenceReporter;

    public static void Initialize(PopupStack popupStack)
    {
        State.PopupStack = popupStack;
        State.AutoPopupSequenceReporter = new(popupStack);
    }

    /// <summary>
    /// Clears only the stack. Queued requests, the pending check and the reporter stay in the
    /// state.
    /// </summary>
    public static void Dispose() => State.PopupStack = null;

    public static void OnApplicationPause() => AutoPopupSequenceReporter.PauseTracking();

    public static void OnSceneChanged(SceneData sceneData)
    {
        // Moves between the main and the event scene, in either direction, end the tracking; other
        // scene changes leave it running.
        if (
            sceneData
            is { PreviousSceneIndex: GameScenes.MainSceneIndex, SceneIndex: GameScenes.EventSceneIndex }
                or { PreviousSceneIndex: GameScenes.EventSceneIndex, SceneIndex: GameScenes.MainSceneIndex }
        )
            AutoPopupSequenceReporter.FinishTracking();
    }

    /// <summary>Returns the popup containers of the current scene, or null if it has none.</summary>
    public static PopupContainers? FindPopupContainers() => State.PopupStack?.FindPopupContainers();

    public static void SetPopupContainers(PopupContainers popupContainers) => State.PopupStack?.SetPopupContainers(popupContainers);

    public static bool IsAnyPopupActive() => GetActivePopupCount() > 0;

    public static int GetActivePopupCount() => State.PopupStack?.GetActivePopupCount() ?? 0;

    public static List<BasePopup> GetActivePopups() => PopupStack.ActivePopups;

    public static BasePopup? FindActivePopup() => FindActivePopup<BasePopup>();

    public static T? FindActivePopup<T>()
        where T : class => State.PopupStack?.FindActivePopup<T>();

    public static T? FindPopupInTopLayer<T>()
        where T : class => State.PopupStack?.FindPopupInTopLayer<T>();

    public static bool IsPopupActive<T>()
        where T : class => FindActivePopup<T>() is not null;

    /// <summary>
    /// True if the popup was opened today since the start of the game. The game can run for several days, so the date is compared.
    /// </summary>
    public static bool WasOpenedToday<T>(bool useUTC = false)
        where T : BasePopup
    {
        if (!CurrentGame.ProgramSession.PlayerSession.LastShownTimesByPopup.TryGetValue(typeof(T), out var utcTime))
            return false;
        // Both sides must use the same calendar. A popup shown at 23:50 no longer counts at 00:10,
        // though only 20 minutes have passed.
        var time = useUTC ? utcTime : DateUtils.ToLocalTime(utcTime);
        return time.Date == DateUtils.GetStartOfToday(useUTC);
    }

    /// <summary>Closes the popup of this type, if one is open.</summary>
    /// <returns>True if a popup was open.</returns>
    public static bool Close<T>(bool withoutSound = false)
        where T : BasePopup
    {
        var popup = FindActivePopup<T>();
        popup?.Close(withoutSound);
        return popup is not null;
    }

    public static TweenSequence StartDefaultOpeningAnimation(BasePopup popup) => PopupStack.StartDefaultOpeningAnimation(popup);

    public static TweenSequence StartFullScreenOpeningAnimation(BasePopup popup) => PopupStack.StartFullScreenOpeningAnimation(popup);

    private sealed class PopupManagerState
    {
        /// <summary>
        /// Requests for another screen are skipped, not opened, until they are removed.
        /// </summary>
        public readonly List<PopupRequest> QueuedRequests = [];
        public PopupStack? PopupStack;
        /// <summary>
        /// Null until Initialize has run, so pausing and scene changes rely on that call.
        /// </summary>
        public AutoPopupSequenceReporter AutoPopupSequenceReporter = null!;
        /// <summary>
        /// Set on request and in each frame in which the player is busy, so one check follows once
        /// the player is idle. That check clears it.
        /// </summary>
        public bool IsPopupCheckPending;
    }
}
