using SkiaSharp;

namespace Engine;

/// <summary>How a host starts the engine.</summary>
/// <param name="DataFolder">Where the player's files lie.</param>
/// <param name="IsDeveloper">Editor rights, debug logs, and views that follow their files.</param>
/// <param name="UsesVirtualTime">Frames alone move the clocks, jobs run inline, and only this machine can be reached.</param>
public sealed record AppOptions(string DataFolder, bool IsDeveloper = false, bool UsesVirtualTime = false, int? RandomSeed = null);

/// <summary>Components that want to know when the window is minimised, restored or closed.</summary>
public interface IAppListener
{
    void OnApplicationPause(bool paused);

    /// <summary>
    /// The player is back: asked before anybody hears of it, and before her first touch after a minute without one. An answer of false closes
    /// this game as of when she left, and begins another in the same window.
    /// </summary>
    bool CanContinue() => true;

    /// <summary>The player closes the window. An answer of false keeps it open, to tell something first.</summary>
    bool CanClose() => true;

    /// <summary>Follows a pause notice. No frame comes after it: what must be written is written inside the call.</summary>
    void OnApplicationQuit() { }

    /// <summary>Every few seconds while the window is put away. No frame comes then.</summary>
    void OnApplicationStillPaused() { }
}

/// <summary>The frame loop. A window or a test calls <see cref="RunFrame"/>; the order in there is the order of everything.</summary>
public static class App
{
    private const int MinSleepSeconds = 10,
        SaveTimeoutSeconds = 2;

    private static GameThread _gameThread = new();
    private static AppOptions _options = new("");
    private static double _pendingFixedUpdateSeconds;
    private static (DateTime UtcNow, double SystemUptime) _lastFrameClocks;

    public static string Version { get; } = typeof(App).Assembly.GetName().Version!.ToString(3);
    public static bool IsDeveloper { get; private set; }
    public static bool UsesVirtualTime { get; private set; }
    public static bool IsPaused { get; private set; }
    public static bool IsQuitRequested { get; private set; }

    /// <summary>Another game begins before the next frame.</summary>
    public static bool IsRestartPending { get; private set; }

    /// <summary>Frames in a second; 0 is as many as a board game needs.</summary>
    public static int TargetFrameRate { get; set; }

    /// <summary>While the player waits: many steps of a start take a frame each, so these follow each other faster than they are shown.</summary>
    public static bool RunsAtMaxSpeed { get; set; }

    /// <summary>How another game begins in the place of one that may not go on. Without it, that one does.</summary>
    public static Action? StartGame { get; set; }

    /// <exception cref="UnreadableFileException">A file of the player's can't be opened.</exception>
    public static void Start(AppOptions options)
    {
        Initialize(options);
        DataFiles.WaitForAccess();
        Device.ReadId();
        Store.Open();
    }

    /// <summary>Closes this game before the next frame, and begins another in the same window.</summary>
    public static void RequestRestart() => IsRestartPending = true;

    private static void Initialize(AppOptions options)
    {
        // Without this, drawing in memory uses no more than the oldest processors could do, and takes half as long again.
        SKGraphics.Init();
        CloseWithoutSaving();
        _options = options;
        (IsDeveloper, UsesVirtualTime, BackgroundJobs.RunsInline) = (options.IsDeveloper, options.UsesVirtualTime, options.UsesVirtualTime);
        (IsPaused, IsQuitRequested, RunsAtMaxSpeed, IsRestartPending) = (false, false, false, false);
        (TargetFrameRate, _pendingFixedUpdateSeconds, _lastFrameClocks) = (0, 0, Device.CurrentClocks);
        SynchronizationContext.SetSynchronizationContext(_gameThread = new GameThread());
        Time.Reset();
        Rng.SetSeed(options.RandomSeed ?? Random.Shared.Next());
        DataFiles.Open(options.DataFolder);
    }

    public static void RunFrame(float seconds)
    {
        SetGameThreadContext();
        if (IsRestartPending)
            RestartGame(CloseAndInitialize);
        // A window that was left open gives no notice of her return.
        if (Pointer.HasInputAfterIdle)
            RestartIfGameCannotContinue();
        Time.AdvanceFrame(seconds);
        Device.AdvanceVirtualTime(seconds);
        _lastFrameClocks = Device.CurrentClocks;

        // After a long stall the missed steps would only find the same overlaps again.
        _pendingFixedUpdateSeconds = Math.Min(_pendingFixedUpdateSeconds + Time.DeltaSeconds, 50 * Time.FixedDeltaSeconds);
        for (; _pendingFixedUpdateSeconds >= Time.FixedDeltaSeconds - 1e-6; _pendingFixedUpdateSeconds -= Time.FixedDeltaSeconds)
        {
            ComponentScheduler.RunHook(LifecycleHook.FixedUpdate);
            OverlapTrigger.CheckAll();
        }

        Keyboard.Update();
        Pointer.Update();
        ComponentScheduler.StartQueued();
        ComponentScheduler.RunHook(LifecycleHook.Update);
        _gameThread.RunPostedWork();
        Async.CheckUpdateWaits();
        Tweens.Update();
        ComponentScheduler.StartQueued();
        ComponentScheduler.RunHook(LifecycleHook.Animate);
        ComponentScheduler.RunHook(LifecycleHook.LateUpdate);
        Tweens.UpdateNewTweens();
        ScreenSpace.FitAllToCamera();
        Layout.PlaceAllChildren();
        Async.CheckFrameEndWaits();
        ViewReload.Update();
    }

    public static void SetPaused(bool paused)
    {
        if (IsPaused == paused || (!paused && RestartIfGameCannotContinue()))
            return;
        (IsPaused, _lastFrameClocks) = (paused, Device.CurrentClocks);
        if (paused)
            Pointer.QueueAction(PointerAction.Cancel, Pointer.Position);
        NotifyListeners(listener => listener.OnApplicationPause(paused));
    }

    /// <summary>For a host whose window is put away, which has no frames to play.</summary>
    public static void NotifyStillPaused() => NotifyListeners(listener => listener.OnApplicationStillPaused());

    /// <summary>
    /// A computer goes to sleep without notice. Before a frame, this makes a pause of a long gap since the last, and it begins where the gap did.
    /// </summary>
    /// <returns>Whether there was one.</returns>
    public static bool TryPauseForSleep()
    {
        if (IsPaused || (Device.UtcNow - _lastFrameClocks.UtcNow).TotalSeconds < MinSleepSeconds)
            return false;
        Device.RunWithClockSetTo(_lastFrameClocks, () => SetPaused(true));
        SetPaused(false);
        Pointer.ForgetLastInput();
        return true;
    }

    /// <summary>Asks the host to close after this frame.</summary>
    public static void RequestQuit() => IsQuitRequested = true;

    /// <summary>Asks the game whether the window may be closed now.</summary>
    public static bool CanClose()
    {
        var mayClose = true;
        NotifyListeners(listener => mayClose &= listener.CanClose());
        return mayClose;
    }

    /// <summary>The orderly end: pause, last words, flush.</summary>
    public static void Close()
    {
        NotifyQuit();
        Log.RunAndLogErrors(() => DataFiles.RetryUntilTimeout(Store.Flush, SaveTimeoutSeconds));
        CloseWithoutSaving();
    }

    /// <summary>The end as by a crash: nothing more is written.</summary>
    public static void CloseWithoutSaving()
    {
        DataFiles.Close();
        var sink = Log.Writer;
        Log.Writer = static (_, _) => { };
        Tweens.Reset();
        Node.Root.DestroyChildren();
        Tweens.Reset();
        Async.Reset();
        PixelPreloader.Reset();
        Http.Reset();
        Pointer.Reset();
        Button.Reset();
        Audio.Reset();
        ViewReload.Reset();
        Packs.Close();
        LocalizedTexts.Language = LocalizedTexts.English;
        Log.Writer = sink;
    }

    /// <summary>A host, such as a test runner, may have put its own context on the thread since the last frame.</summary>
    internal static void SetGameThreadContext() => SynchronizationContext.SetSynchronizationContext(_gameThread);

    private static bool RestartIfGameCannotContinue()
    {
        var mayGoOn = true;
        if (StartGame is not null)
            NotifyListeners(listener => mayGoOn &= listener.CanContinue());
        if (mayGoOn)
            return false;
        RestartGame(() =>
        {
            // Until then she was there: what has passed since is time away.
            Device.RunWithClockSetTo(_lastFrameClocks, Close);
            Start(_options);
        });
        return true;
    }

    private static void RestartGame(Action closeAndInitialize)
    {
        var isOver = IsQuitRequested;
        closeAndInitialize();
        IsQuitRequested |= isOver;
        StartGame!();
    }

    /// <summary>She is waiting, and a full disk may have refused what is in the store: so that stays open.</summary>
    private static void CloseAndInitialize()
    {
        NotifyQuit();
        Initialize(_options);
        DataFiles.TryAndLogError("Some data could not be saved before the restart", DataFiles.WaitForAccess);
    }

    private static void NotifyQuit()
    {
        SetPaused(true);
        NotifyListeners(listener => listener.OnApplicationQuit());
    }

    private static void NotifyListeners(Action<IAppListener> notify)
    {
        foreach (var listener in Node.Root.GetComponentsInChildren<IAppListener>(activeOnly: true))
            Log.RunAndLogErrors(() => notify(listener));
    }
}
