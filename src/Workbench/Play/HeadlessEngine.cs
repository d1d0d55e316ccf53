namespace Workbench;

/// <summary>An error in a game that runs without a window.</summary>
public sealed class HeadlessGameException(string message) : Exception(message);

/// <summary>
/// Runs the engine without a window and with a simulated clock, in an empty scene with its own data folder and reset static fields. After a
/// logged error, the next frame throws.
/// </summary>
public partial class HeadlessEngine : IDisposable
{
    public const float FrameSeconds = 1 / 60f;

    private readonly bool _isDataFolderTemporary;
    private int _randomSeed;

    public HeadlessEngine(string? dataFolder = null, int seed = 1, bool isDeveloper = false, bool hasTutorials = false)
    {
        _isDataFolderTemporary = dataFolder is null;
        _randomSeed = seed;
        IsDeveloperMode = isDeveloper;
        DataFolder = dataFolder ?? Directory.CreateTempSubdirectory("ribbonroom").FullName;
        Device.VirtualUtcNow = new DateTime(2026, 3, 4, 10, 0, 0, DateTimeKind.Utc);
        Device.TimeZone = TimeZoneInfo.Utc;
        Device.VirtualSystemUptimeSeconds = 3600;
        Device.ComputerNameHash = "hers";
        Device.IsOnline = true;
        Device.Language = LocalizedTexts.EnglishLanguageCode;
        Device.Country = "US";
        Device.UrlOpener = null;
        Device.SystemNotificationSender = null;
        PlayerDataFiles.IsFileLockSimulated = null;
        AppSettings.SettingOverridesByName.Clear();
        SetTutorialsEnabled(hasTutorials);
        SetPaymentStoreEnabled(isDeveloper);
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] = DefaultEnabledFeatureNames;
        RegisterViewClasses();
        Log.LogWriter = OnMessageLogged;
        SimulateProcessRestart();
    }

    /// <summary>The features that are enabled in every new instance; empty for all.</summary>
    public static string DefaultEnabledFeatureNames { get; set; } = "";

    public string DataFolder { get; }
    public bool IsDeveloperMode { get; }

    /// <summary>True if background jobs run on other threads. Frames then take real time, and no two runs are identical.</summary>
    public bool RunsJobsOnOtherThreads
    {
        get;
        set
        {
            field = value;
            BackgroundJobs.RunsJobsOnCallingThread = !value;
        }
    }

    /// <summary>All log messages so far; warnings start with "Warning: ".</summary>
    public List<string> LogMessages { get; } = [];

    /// <summary>Logged errors that have not been thrown yet. A test that expects an error removes it.</summary>
    public List<string> LoggedErrors { get; } = [];

    /// <summary>Logged errors that contain this text are moved to <see cref="LoggedExpectedErrors"/> instead of being thrown.</summary>
    public string? ExpectedErrorText { get; set; }

    public List<string> LoggedExpectedErrors { get; } = [];

    public bool PrintsLog { get; set; }

    /// <summary>
    /// Splits each frame that is longer than normal into several normal ones, for callers that let a long time pass in a single frame.
    /// </summary>
    public bool SplitsLongFramesIntoNormalOnes { get; set; }

    public Action? FrameCompleted { get; set; }

    /// <summary>Takes effect at the next start. Without tutorials, the player counts as experienced.</summary>
    public static void SetTutorialsEnabled(bool isEnabled) => Tutorials.AreEnabled = isEnabled;

    /// <summary>Takes effect at the next start. Without a payment store, no offers open automatically.</summary>
    public static void SetPaymentStoreEnabled(bool isEnabled) =>
        AppSettings.SettingOverridesByName[LocalPaymentStore.PaymentStoreSettingName] = isEnabled ? "demo" : "none";

    /// <summary>Enables these features in addition to the default ones, from the next start on.</summary>
    public static void EnableGameFeatures(params string[] features) =>
        AppSettings.SettingOverridesByName[FeatureList.EnabledFeaturesSettingName] += string.Concat(
            features.Select(feature => " " + feature)
        );

    /// <summary>The total length of all frames. Unlike the game's own time, it does not start at 0 after a restart.</summary>
    public double PlayedSeconds { get; private set; }

    public void RunFor(float seconds) => RunFrames(Math.Max(1, (int)MathF.Round(seconds / FrameSeconds)));

    public void RunFrames(int count = 1, float secondsPerFrame = FrameSeconds)
    {
        if (SplitsLongFramesIntoNormalOnes && secondsPerFrame > FrameSeconds)
        {
            count = (int)MathF.Round(count * secondsPerFrame / FrameSeconds);
            secondsPerFrame = FrameSeconds;
        }
        for (var i = 0; i < count; i++)
        {
            if (RunsJobsOnOtherThreads)
                Thread.Sleep(TimeSpan.FromSeconds(FrameSeconds));
            App.RunFrame(secondsPerFrame);
            PlayedSeconds += secondsPerFrame;
            FrameCompleted?.Invoke();
            ThrowLoggedErrors();
        }
    }

    public void RunUntil(
        Func<bool> condition,
        float timeoutSeconds = 20,
        [System.Runtime.CompilerServices.CallerArgumentExpression(nameof(condition))] string description = ""
    )
    {
        var endTime = Time.RealSeconds + timeoutSeconds;
        while (!condition())
        {
            if (Time.RealSeconds > endTime)
                throw new HeadlessGameException($"Timed out after {timeoutSeconds} s, waiting for: {description}");
            RunFrames();
        }
    }

    /// <summary>Runs frames until the task is completed, and returns its result.</summary>
    public T RunUntilCompleted<T>(Task<T> task, float timeoutSeconds = 60)
    {
        RunUntil(() => task.IsCompleted, timeoutSeconds);
        return task.GetAwaiter().GetResult();
    }

    /// <summary>Moves the system clock forward or back without running a frame.</summary>
    public void ShiftClock(double seconds) => Device.VirtualUtcNow = Device.VirtualUtcNow.AddSeconds(seconds);

    public static string SaveScreenshot(string file, float scale = 0.6f) => WriteFile(file, Renderer.TakeScreenshot(scale));

    /// <summary>Saves a picture of a node with all its children, even those outside the screen.</summary>
    public static string SaveNodePicture(string path, string file, float scale)
    {
        var node = FindActiveNodes(path).FirstOrDefault() ?? throw new HeadlessGameException($"There is no active node '{path}'");
        var size = node.Size * scale;
        return WriteFile(file, Renderer.CaptureImage(node, node.WorldRect, (int)size.X, (int)size.Y).ToPng());
    }

    /// <summary>Lets views use the component classes of the game and the workbench.</summary>
    public static void RegisterViewClasses()
    {
        foreach (var assembly in GameBoot.GameAssemblies)
            ViewFactory.RegisterClassesForViews(assembly);
        ViewFactory.RegisterClassesForViews(typeof(HeadlessEngine).Assembly);
    }

    public static string WriteFile(string file, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        File.WriteAllBytes(file, bytes);
        return file;
    }

    /// <summary>Simulates a new process with the same data folder. Unsaved changes are lost.</summary>
    public void SimulateProcessRestart()
    {
        App.CloseWithoutSaving();
        Http.RemoveLocalServers();
        StaticFieldReset.Reset();
        App.Start(new AppStartOptions(DataFolder, IsDeveloperMode, UsesVirtualTime: true, _randomSeed++));
        App.RestartCallback = RestartInSameProcess;
        BackgroundJobs.RunsJobsOnCallingThread = !RunsJobsOnOtherThreads;
        OnGameStarting();
    }

    public void Dispose()
    {
        App.CloseWithoutSaving();
        EventBus.RemoveAllReceivers();
        SynchronizationContext.SetSynchronizationContext(null);
        if (_isDataFolderTemporary)
            Directory.Delete(DataFolder, recursive: true);
        GC.SuppressFinalize(this);
    }

    /// <summary>Called when a new process has started, before any code of the game runs.</summary>
    protected virtual void OnGameStarting() { }

    /// <summary>
    /// Restarts the game in the same process, as after hours of absence. Static fields keep their values, as in the real game.
    /// </summary>
    protected virtual void RestartInSameProcess()
    {
        Rng.SetSeed(_randomSeed++);
        BackgroundJobs.RunsJobsOnCallingThread = !RunsJobsOnOtherThreads;
        OnGameStarting();
        GameBoot.RestartGame();
    }
}
