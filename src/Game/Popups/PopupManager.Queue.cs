namespace VevazAzovaz.Popups;

public static partial class PopupManager
{
    private const float RewardLandingSeconds = 0.3f;

    private static ScreenType CurrentScreen => SceneController.Instance?.ScreenNavigator?.CurrentScreen ?? ScreenType.Splash;

    /// <summary>Opens a valid request at once, on any screen and over any popup.</summary>
    public static bool ShowInstant(QueuedRequest request) => _queue.ShowInstant(request);

    public static bool Enqueue(QueuedRequest request) => _queue.Enqueue(request);

    /// <summary>The automatic pass: opens the most urgent valid request, unless a popup is open or the player is with a friend.</summary>
    public static bool InvokePopups()
    {
        _counter.IncrementTriggerCount();
        // On the way home the board is still in view. The next pass comes when she is there.
        if (IsAnyPopupActive() || Live.IsMakeoverUnderway || (CurrentScreen == ScreenType.Meta && IsGameplayActive))
            return false;
        if (!OpenNext())
        {
            HandleArchiveTutorialActivation();
            return false;
        }
        if (GetLastActivePopup<BasePopup>() is { } opened)
            Funnel.TryStart(opened.GetName());
        return true;
    }

    public static void InvokeTriggerPopups() => OpenBest(request => request.PopupOpeningType == PopupOpeningType.Triggered);

    public static void InvokeForceTriggerPopups()
    {
        if (!OpenBest(IsForceTrigger) && !IsAnyPopupActive())
            HandleArchiveTutorialActivation();
    }

    public static void TriggerRequestIfExists(PopupType type)
    {
        // Where there is none this is no pass: every start of the game asks, and the first pass is the one that is measured.
        if (!IsAnyPopupActive() && HasPopupRequest(type))
            OpenBest(request => request.RequestedPopupType == type);
    }

    /// <summary>Runs the automatic pass a moment after a reward has landed.</summary>
    public static void InvokePopupsTryBlockInputWithDelay(AnimatedRewardItemRunTimeData.SingleAnimatedRewardRunTimeData baseRuntimeData) =>
        InvokePopupsWithDelayInner(baseRuntimeData.locationHandler).Forget();

    /// <summary>
    /// Whether a popup will open now, as soon as no other is in its way. What is held back for another visit, or waits for another screen,
    /// is nothing to wait for.
    /// </summary>
    public static bool WillPopupOpen() => Admit(GetDue()).Count > 0 || (_manners.IsCalm && Live.Features?.IsGoodbyeDue == true);

    public static bool WillPopupOpen(PopupType kind) =>
        Admit([.. _queue.GetDue(CurrentScreen, request => request.RequestedPopupType == kind)]).Count > 0;

    /// <summary>Whether one of these features is among those that have something to say now.</summary>
    public static bool WillPopupOpen<T>()
        where T : IPopupHandler
    {
        var theirs = Ask(Handlers.Where(handler => handler is T)).ConvertAll(request => request.Key);
        return theirs.Count > 0 && Admit(GetDue()).Exists(request => theirs.Contains(request.Key));
    }

    /// <summary>Whether one is in the queue, however long it may have to wait there.</summary>
    public static bool HasPopupRequest(PopupType kind, params PopupType[] others) => _queue.HasRequest([kind, .. others]);

    public static void RemoveRequest(params PopupType[] popupType) => _queue.RemoveRequest(popupType);

    /// <summary>What was to return after the shop. A gift or an archive's offer that waits for its turn stays.</summary>
    public static void RemoveRequestForceTriggers() =>
        _queue.RemoveRequest(request =>
            IsForceTrigger(request)
            && request.RequestedPopupType is PopupType.Energy or PopupType.BoosterBuy or PopupType.ItemTree or PopupType.Inventory
        );

    /// <summary>Where the tutorial may open a step of the board screen, ahead of the archive's.</summary>
    static partial void ProcessGameplayCameraActivation();

    private static void ShowNow(PopupType kind, PopupOpenAction open, PopupOpenValidationAction? valid = null) =>
        ShowInstant(PopupRequestFactory.CreateInstantPopupRequest(kind, open, valid));

    private static void EnqueueAuto(PopupType kind, PopupOpenAction open, PopupOpenValidationAction? valid = null) =>
        Enqueue(PopupRequestFactory.CreateEnqueuePopupRequestAutoPopup(kind, open, valid));

    private static void EnqueueTriggered(PopupType kind, PopupOpenAction open, PopupOpenValidationAction? valid = null) =>
        Enqueue(PopupRequestFactory.CreateEnqueuePopupRequestTriggered(kind, open, valid));

    private static void EnqueueForced(
        PopupType kind,
        PopupOpenAction open,
        PopupOpenValidationAction? valid = null,
        PopupCanBeOpenedAction? gate = null
    ) => Enqueue(PopupRequestFactory.CreateEnqueuePopupRequestForceTriggered(kind, open, valid, gate));

    private static bool IsForceTrigger(QueuedRequest request) => request.PopupOpeningType == PopupOpeningType.ForceTrigger;

    private static Predicate<QueuedRequest> From<T>(Predicate<T> match)
        where T : LocationBase => request => request.TryGetLocation<T>(out var origin) && match(origin);

    /// <summary>A narrow pass: it asks neither for validity nor whether a popup is open.</summary>
    private static bool OpenBest(Predicate<QueuedRequest> match)
    {
        _counter.IncrementTriggerCount();
        return _queue.TryPop(out _, request => request.CanBeOpened(CurrentScreen) && match(request));
    }

    private static async Task InvokePopupsWithDelayInner(LocationHandler? origin)
    {
        using var show = ScreenInput.Show();
        if (origin?.GetLocation<RecurringEventLocation>()?.FeatureID != FeatureIDs.OrlensDateNight)
            await Async.Delay(RewardLandingSeconds, Service.Life);
        InvokePopups();
    }

    private static void HandleArchiveTutorialActivation()
    {
        if (CurrentScreen == ScreenType.Gameplay && HasPopupRequest(PopupType.ArchiveTask))
            ResumeBoardLessons();
    }

    /// <summary>Gives the board screen's lessons their turn, and the archive's if none of them takes it.</summary>
    internal static void ResumeBoardLessons()
    {
        ProcessGameplayCameraActivation();
        if (TutorialController.Instance.ActiveTutorial is { Index: not 0 })
            return;
        EventBus<MetaEvent.TutorialTrigger>.Raise(new(TutorialIndex.LaterBox, StartStep: true));
    }
}
