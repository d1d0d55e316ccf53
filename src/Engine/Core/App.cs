using SkiaSharp;

namespace Engine;

/// <param name="DataFolder">The folder of the player's files.</param>
/// <param name="IsDeveloperMode">True for cheats, debug logs, and views that reload when their files change.</param>
/// <param name="UsesVirtualTime">
/// True if only frames advance the clocks, background jobs run synchronously, and only servers on this machine can be reached.
/// </param>
public sealed record AppStartOptions(string DataFolder, bool IsDeveloperMode = false, bool UsesVirtualTime = false, int? RandomSeed = null);

/// <summary>A component that is notified when the window is minimized, restored or closed.</summary>
public interface IAppListener
{
    void OnApplicationPause(bool paused);

    /// <summary>
    /// Called before all other notifications when the player returns to the window, and before the first input after a minute without
    /// input. Returns false if the game must be restarted because the player was away too long.
    /// </summary>
    bool CanContinueAfterPlayerAbsence() => true;

    /// <summary>Called when the player closes the window. Returns false to keep the window open.</summary>
    bool CanClose() => true;

    /// <summary>
    /// Called when the game ends, after <c>OnApplicationPause</c>. No frame follows, so everything must be saved before this method
    /// returns.
    /// </summary>
    void OnApplicationQuit() { }

    /// <summary>Called every few seconds while the window is minimized or hidden.</summary>
    void OnUpdateWhilePaused() { }
}

/// <summary>The frame loop. A window or a test calls <see cref="RunFrame"/>, which defines the order of all updates.</summary>
public static class App
{
    /// <summary>The name of the game, and its forms for folder names, the log and environment variables.</summary>
    public const string Name = "Ribbon Room",
        NameWithoutSpace = "RibbonRoom",
        EnvironmentVariablePrefix = "RIBBONROOM_";

    private const int MinComputerSleepSecondsToNotifyListeners = 10,
        SaveTimeoutSecondsWhenClosing = 2,
        MaxFixedUpdatesPerFrame = 50;

    private static readonly PerGame<FrameLoopState> GameState = new(static () => new());
    private static AppStartOptions _options = new("");

    public static string Version { get; } = typeof(App).Assembly.GetName().Version!.ToString(3);
    public static bool IsDeveloperMode => _options.IsDeveloperMode;
    public static bool UsesVirtualTime => _options.UsesVirtualTime;
    public static bool IsPaused => State.IsPaused;
    public static bool IsQuitRequested => State.IsQuitRequested;

    /// <summary>True if the game will be restarted before the next frame.</summary>
    public static bool IsRestartPending => State.IsRestartPending;

    /// <summary>The number of frames per second, or 0 for the default rate, which is enough for a board game.</summary>
    public static int TargetFrameRate
    {
        get => State.TargetFrameRate;
        set => State.TargetFrameRate = value;
    }

    /// <summary>
    /// True while the player waits for the game to start. Frames then run without a pause between them, and only some are shown.
    /// </summary>
    public static bool RunsAtMaxSpeed
    {
        get => State.RunsAtMaxSpeed;
        set => State.RunsAtMaxSpeed = value;
    }

    private static FrameLoopState State => GameState.Value;

    /// <summary>
    /// Starts the game again after <see cref="IAppListener.CanContinueAfterPlayerAbsence"/> has returned false. Without this callback, the
    /// game always continues.
    /// </summary>
    public static Action? RestartCallback { get; set; }

    /// <exception cref="UnreadableFileException">A file of the player cannot be opened.</exception>
    public static void Start(AppStartOptions options)
    {
        ClosePreviousGameAndInitialize(options);
        PlayerDataFiles.WaitUntilFilesAreReadable();
        Device.LoadId();
        KeyValueStore.LoadValuesFromFile();
    }

    /// <summary>Closes the game before the next frame and starts it again in the same window.</summary>
    public static void RequestRestart() => State.IsRestartPending = true;

    private static void ClosePreviousGameAndInitialize(AppStartOptions options)
    {
        // Without this call, Skia uses only instructions that the oldest processors support, and drawing in memory takes 50 % longer.
        SKGraphics.Init();
        CloseWithoutSaving();
        _options = options;
        BackgroundJobs.RunsJobsOnCallingThread = options.UsesVirtualTime;
        State.ClocksAtPreviousFrame = Device.CurrentTimeAndUptime;
        RestoreSynchronizationContext();
        Rng.SetSeed(options.RandomSeed ?? Random.Shared.Next());
        PlayerDataFiles.SetFolderAndAllowWriting(options.DataFolder);
    }

    public static void RunFrame(float seconds)
    {
        RestoreSynchronizationContext();
        RestartIfRequestedOrAfterAbsence();
        AdvanceClocks(seconds);

        RunDueFixedUpdates();
        Keyboard.Update();
        Pointer.Update();
        UpdateComponents();
        AnimateComponents();
        ScreenSpaceRoot.FitAllRootsToCameras();
        Layout.PlaceChildrenOfAllLayouts();
        Async.CompleteDueWaitsAtEndOfFrame();
        ViewReloader.ReloadIfFilesChanged();
    }

    private static void RestartIfRequestedOrAfterAbsence()
    {
        if (IsRestartPending)
            RestartGame(CloseGameAndInitializeEngine);
        // If the window stayed open while the player was away, only input shows that the player has returned.
        if (Pointer.HasQueuedInputAfterIdlePeriod)
            RestartIfPlayerWasAwayTooLong();
    }

    private static void AdvanceClocks(float seconds)
    {
        Time.AdvanceFrame(seconds, Pointer.FastForwardFactor);
        Device.AdvanceVirtualTime(seconds);
        State.ClocksAtPreviousFrame = Device.CurrentTimeAndUptime;
    }

    private static void UpdateComponents()
    {
        ComponentScheduler.StartQueuedComponents();
        ComponentScheduler.RunHookOfAllComponents(LifecycleHook.Update);
        State.GameThread.RunPostedCallbacks();
        Async.CompleteDueWaitsInUpdate();
        ActiveTweens.Update();
    }

    private static void AnimateComponents()
    {
        // Components that were created by the updates above must be started before their next update method runs.
        ComponentScheduler.StartQueuedComponents();
        ComponentScheduler.RunHookOfAllComponents(LifecycleHook.Animate);
        ComponentScheduler.RunHookOfAllComponents(LifecycleHook.LateUpdate);
        ActiveTweens.UpdateNewTweens();
    }

    private static void RunDueFixedUpdates()
    {
        // After a long stall, only some of the missed fixed updates run. Their main task is to detect overlapping triggers, and further
        // updates in the same frame would only find the same overlaps again.
        var state = State;
        state.SecondsSinceFixedUpdate = Math.Min(
            state.SecondsSinceFixedUpdate + Time.DeltaSeconds,
            MaxFixedUpdatesPerFrame * Time.FixedDeltaSeconds
        );
        const double RoundingTolerance = 1e-6;
        while (state.SecondsSinceFixedUpdate >= Time.FixedDeltaSeconds - RoundingTolerance)
        {
            ComponentScheduler.RunHookOfAllComponents(LifecycleHook.FixedUpdate);
            OverlapTrigger.CheckAllOverlaps();
            state.SecondsSinceFixedUpdate -= Time.FixedDeltaSeconds;
        }
    }

    public static void SetPaused(bool paused)
    {
        if (IsPaused == paused)
            return;
        if (!paused)
        {
            var hasRestarted = RestartIfPlayerWasAwayTooLong();
            if (hasRestarted)
                return;
        }
        State.IsPaused = paused;
        State.ClocksAtPreviousFrame = Device.CurrentTimeAndUptime;
        if (paused)
            Pointer.QueueAction(PointerAction.Cancel, Pointer.Position);
        NotifyAppListeners(listener => listener.OnApplicationPause(paused));
    }

    /// <summary>Notifies listeners while a window is hidden and no frames are played.</summary>
    public static void UpdateListenersWhilePaused() => NotifyAppListeners(listener => listener.OnUpdateWhilePaused());

    /// <summary>
    /// If the last frame was long ago, the computer was asleep. In this case, notifies listeners of a pause that started at the time of the
    /// last frame.
    /// </summary>
    public static bool TryNotifyListenersOfComputerSleep()
    {
        var secondsSinceLastFrame = (Device.UtcNow - State.ClocksAtPreviousFrame.UtcNow).TotalSeconds;
        if (IsPaused || secondsSinceLastFrame < MinComputerSleepSecondsToNotifyListeners)
            return false;
        Device.RunWithClockSetTo(State.ClocksAtPreviousFrame, () => SetPaused(true));
        SetPaused(false);
        Pointer.ForgetLastInputTime();
        return true;
    }

    /// <summary>Asks the host to close the window after this frame.</summary>
    public static void RequestQuit() => State.IsQuitRequested = true;

    /// <summary>Asks all listeners whether the window can be closed now.</summary>
    public static bool CanClose()
    {
        var canClose = true;
        NotifyAppListeners(listener =>
        {
            if (!listener.CanClose())
                canClose = false;
        });
        return canClose;
    }

    public static void Close()
    {
        NotifyListenersOfQuit();
        Log.RunAndLogErrors(() => PlayerDataFiles.RetryUntilTimeout(KeyValueStore.Flush, SaveTimeoutSecondsWhenClosing));
        CloseWithoutSaving();
    }

    /// <summary>Closes the game without saving anything, as a crash would.</summary>
    public static void CloseWithoutSaving()
    {
        PlayerDataFiles.DisallowWriting();
        var logWriter = Log.LogWriter;
        Log.LogWriter = static (_, _) => { };
        DestroyAllNodesAndTweens();
        PerGame.ReplaceAllValues();
        ContentPacks.DeactivateAllFiles();
        Log.LogWriter = logWriter;
    }

    private static void DestroyAllNodesAndTweens()
    {
        ActiveTweens.Reset();
        Node.Root.DestroyChildren();
        // The tweens are reset again, because components may have started new ones while they were being destroyed.
        ActiveTweens.Reset();
    }

    /// <summary>
    /// Restores the game's synchronization context, which a host such as a test runner may have replaced since the last frame.
    /// </summary>
    internal static void RestoreSynchronizationContext() => SynchronizationContext.SetSynchronizationContext(State.GameThread);

    private static bool RestartIfPlayerWasAwayTooLong()
    {
        if (RestartCallback is null || CanContinueAfterPlayerAbsence())
            return false;
        RestartGame(CloseAsOfLastFrameAndStart);
        return true;

        static void CloseAsOfLastFrameAndStart()
        {
            // The game is closed with the clocks set to its last frame, so that the time since that frame counts as absence.
            Device.RunWithClockSetTo(State.ClocksAtPreviousFrame, Close);
            Start(_options);
        }
    }

    private static bool CanContinueAfterPlayerAbsence()
    {
        var canContinue = true;
        NotifyAppListeners(listener =>
        {
            if (!listener.CanContinueAfterPlayerAbsence())
                canContinue = false;
        });
        return canContinue;
    }

    private static void RestartGame(Action closeAndInitializeEngine)
    {
        // Initializing resets <c>IsQuitRequested</c>, so its value is restored afterwards.
        var wasQuitRequested = IsQuitRequested;
        closeAndInitializeEngine();
        if (wasQuitRequested)
            State.IsQuitRequested = true;
        RestartCallback!();
    }

    /// <summary>
    /// Closes the game and prepares the engine for the next start. The key-value store stays open, because values that could not be saved
    /// on a full disk would otherwise be lost.
    /// </summary>
    private static void CloseGameAndInitializeEngine()
    {
        NotifyListenersOfQuit();
        ClosePreviousGameAndInitialize(_options);
        PlayerDataFiles.TryFileActionOrLogError(
            "Some data could not be saved before the restart",
            PlayerDataFiles.WaitUntilFilesAreReadable
        );
    }

    private static void NotifyListenersOfQuit()
    {
        SetPaused(true);
        NotifyAppListeners(listener => listener.OnApplicationQuit());
    }

    private static void NotifyAppListeners(Action<IAppListener> notify)
    {
        foreach (var listener in Node.Root.GetComponentsInChildren<IAppListener>(activeOnly: true))
            Log.RunAndLogErrors(() => notify(listener));
    }

    private sealed class FrameLoopState
    {
        public readonly GameThreadSynchronizationContext GameThread = new();
        public double SecondsSinceFixedUpdate;
        public (DateTime UtcNow, double SystemUptime) ClocksAtPreviousFrame;
        public int TargetFrameRate;
        public bool IsPaused,
            IsQuitRequested,
            IsRestartPending,
            RunsAtMaxSpeed;
    }
}
