namespace Workbench;

/// <summary>An error in a game that runs without a window.</summary>
public sealed class HeadlessGameException(string message) : Exception(message);

/// <summary>
/// Runs the engine without a window and with a simulated clock, in an empty scene with its own data folder. After a logged error, the next
/// frame throws.
/// </summary>
public partial class HeadlessEngine : IDisposable
{
    public const float FrameSeconds = 1 / 60f;

    private readonly bool _isDataFolderTemporary;
    private int _randomSeed;

    public HeadlessEngine(string? dataFolder = null, int seed = 1, bool isDeveloper = false)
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
        ViewFactory.RegisterClassesForViews(typeof(EventBus).Assembly);
        Log.LogWriter = OnMessageLogged;
        SimulateProcessRestart();
    }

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
                throw new HeadlessGameException($"Timed out after {timeoutSeconds} s, waiting for: {description}{_obstacleOfLastTap}");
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
        ResetProcessState();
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

    /// <summary>Resets what a new process would not know. The previous game is already closed.</summary>
    protected virtual void ResetProcessState() { }

    /// <summary>Called when a new process has started, before any code of the game runs.</summary>
    protected virtual void OnGameStarting() { }

    /// <summary>Restarts the game in the same process, as when a player returns after hours.</summary>
    protected virtual void RestartInSameProcess()
    {
        Rng.SetSeed(_randomSeed++);
        BackgroundJobs.RunsJobsOnCallingThread = !RunsJobsOnOtherThreads;
        OnGameStarting();
    }
}
