using SkiaSharp;

namespace Engine;

/// <summary>How a host starts the engine.</summary>
/// <param name="DataFolder">Where the player's files lie.</param>
/// <param name="Developer">Editor rights, debug logs, and views that follow their files.</param>
/// <param name="Virtual">Frames alone move the clocks, jobs run inline, and only this machine can be reached.</param>
public sealed record AppOptions(string DataFolder, bool Developer = false, bool Virtual = false, int? Seed = null);

/// <summary>Components that want to know when the window is minimised, restored or closed.</summary>
public interface IAppListener
{
    void OnApplicationPause(bool paused);

    /// <summary>
    /// The player is back: asked before anybody hears of it, and before her first touch after a minute without one. An answer of false closes
    /// this game as of when she left, and begins another in the same window.
    /// </summary>
    bool MayGoOn() => true;

    /// <summary>The player closes the window. An answer of false keeps it open, to tell something first.</summary>
    bool MayClose() => true;

    /// <summary>Follows a pause notice. No frame comes after it: what must be written is written inside the call.</summary>
    void OnApplicationQuit() { }

    /// <summary>Every few seconds while the window is put away. No frame comes then.</summary>
    void OnApplicationAway() { }
}

/// <summary>The frame loop. A window or a test calls <see cref="Step"/>; the order in there is the order of everything.</summary>
public static class App
{
    private const int SleepSeconds = 10,
        ClosingSeconds = 2;

    private static GameThread _thread = new();
    private static AppOptions _options = new("");
    private static double _fixedDebt;
    private static (DateTime UtcNow, double SystemUptime) _lastAwake;

    public static string Version { get; } = typeof(App).Assembly.GetName().Version!.ToString(3);
    public static bool IsDeveloper { get; private set; }
    public static bool IsVirtual { get; private set; }
    public static bool IsPaused { get; private set; }
    public static bool QuitRequested { get; private set; }

    /// <summary>Another game begins before the next frame.</summary>
    public static bool IsRestartDue { get; private set; }

    /// <summary>Frames in a second; 0 is as many as a board game needs.</summary>
    public static int TargetFrameRate { get; set; }

    /// <summary>While the player waits: many steps of a start take a frame each, so these follow each other faster than they are shown.</summary>
    public static bool IsInHurry { get; set; }

    /// <summary>How another game begins in the place of one that may not go on. Without it, that one does.</summary>
    public static Action? Boot { get; set; }

    /// <exception cref="UnreadableFileException">A file of the player's can't be opened.</exception>
    public static void Start(AppOptions options)
    {
        Begin(options);
        DataFiles.AwaitAccess();
        Device.ReadId();
        Store.Open();
    }

    /// <summary>Closes this game before the next frame, and begins another in the same window.</summary>
    public static void Restart() => IsRestartDue = true;

    private static void Begin(AppOptions options)
    {
        // Without this, drawing in memory uses no more than the oldest processors could do, and takes half as long again.
        SKGraphics.Init();
        Abandon();
        _options = options;
        (IsDeveloper, IsVirtual, BackgroundJobs.Inline) = (options.Developer, options.Virtual, options.Virtual);
        (IsPaused, QuitRequested, IsInHurry, IsRestartDue) = (false, false, false, false);
        (TargetFrameRate, _fixedDebt, _lastAwake) = (0, 0, Device.Clocks);
        SynchronizationContext.SetSynchronizationContext(_thread = new GameThread());
        Time.Reset();
        Rng.Seed(options.Seed ?? Random.Shared.Next());
        DataFiles.Open(options.DataFolder);
    }

    public static void Step(float seconds)
    {
        ClaimThread();
        if (IsRestartDue)
            BeginAnew(GoOver);
        // A window that was left open gives no notice of her return.
        if (Pointer.IsAwakened)
            BeginAnewUnlessItMayGoOn();
        Time.Advance(seconds);
        Device.Advance(seconds);
        _lastAwake = Device.Clocks;

        // After a long stall the missed steps would only find the same overlaps again.
        _fixedDebt = Math.Min(_fixedDebt + Time.Delta, 50 * Time.FixedDelta);
        for (; _fixedDebt >= Time.FixedDelta - 1e-6; _fixedDebt -= Time.FixedDelta)
        {
            Components.Run(Hook.FixedUpdate);
            OverlapTrigger.Step();
        }

        Keyboard.Update();
        Pointer.Update();
        Components.StartNew();
        Components.Run(Hook.Update);
        _thread.RunPosted();
        Async.Update();
        Tweens.Update();
        Components.StartNew();
        Components.Run(Hook.Animate);
        Components.Run(Hook.LateUpdate);
        Tweens.ShowNew();
        ScreenSpace.SyncAll();
        Layout.ApplyAll();
        Async.EndFrame();
        ViewReload.Update();
    }

    public static void SetPaused(bool paused)
    {
        if (IsPaused == paused || (!paused && BeginAnewUnlessItMayGoOn()))
            return;
        (IsPaused, _lastAwake) = (paused, Device.Clocks);
        if (paused)
            Pointer.Queue(PointerAction.Cancel, Pointer.Position);
        Tell(listener => listener.OnApplicationPause(paused));
    }

    /// <summary>For a host whose window is put away, which has no frames to play.</summary>
    public static void StayAway() => Tell(listener => listener.OnApplicationAway());

    /// <summary>
    /// A computer goes to sleep without notice. Before a frame, this makes a pause of a long gap since the last, and it begins where the gap did.
    /// </summary>
    /// <returns>Whether there was one.</returns>
    public static bool NoticeSleep()
    {
        if (IsPaused || (Device.UtcNow - _lastAwake.UtcNow).TotalSeconds < SleepSeconds)
            return false;
        Device.DoAsAt(_lastAwake, () => SetPaused(true));
        SetPaused(false);
        Pointer.AwaitUse();
        return true;
    }

    /// <summary>Asks the host to close after this frame.</summary>
    public static void Quit() => QuitRequested = true;

    /// <summary>Asks the game whether the window may be closed now.</summary>
    public static bool MayClose()
    {
        var mayClose = true;
        Tell(listener => mayClose &= listener.MayClose());
        return mayClose;
    }

    /// <summary>The orderly end: pause, last words, flush.</summary>
    public static void Close()
    {
        SayFarewell();
        Log.Guard(() => DataFiles.Insist(Store.Flush, ClosingSeconds));
        Abandon();
    }

    /// <summary>The end as by a crash: nothing more is written.</summary>
    public static void Abandon()
    {
        DataFiles.Close();
        var sink = Log.Sink;
        Log.Sink = static (_, _) => { };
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
        Log.Sink = sink;
    }

    /// <summary>A host, such as a test runner, may have put its own context on the thread since the last frame.</summary>
    internal static void ClaimThread() => SynchronizationContext.SetSynchronizationContext(_thread);

    private static bool BeginAnewUnlessItMayGoOn()
    {
        var mayGoOn = true;
        if (Boot is not null)
            Tell(listener => mayGoOn &= listener.MayGoOn());
        if (mayGoOn)
            return false;
        BeginAnew(() =>
        {
            // Until then she was there: what has passed since is time away.
            Device.DoAsAt(_lastAwake, Close);
            Start(_options);
        });
        return true;
    }

    private static void BeginAnew(Action goOver)
    {
        var isOver = QuitRequested;
        goOver();
        QuitRequested |= isOver;
        Boot!();
    }

    /// <summary>She is waiting, and a full disk may have refused what is in the store: so that stays open.</summary>
    private static void GoOver()
    {
        SayFarewell();
        Begin(_options);
        DataFiles.Try("The game begins anew all the same", DataFiles.AwaitAccess);
    }

    private static void SayFarewell()
    {
        SetPaused(true);
        Tell(listener => listener.OnApplicationQuit());
    }

    private static void Tell(Action<IAppListener> notice)
    {
        foreach (var listener in Node.Root.GetAllInChildren<IAppListener>(activeOnly: true))
            Log.Guard(() => notice(listener));
    }
}
