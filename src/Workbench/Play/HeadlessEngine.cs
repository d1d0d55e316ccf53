namespace Workbench;

/// <summary>A fault met while playing: a logged error, or something that is not as a script expects.</summary>
public sealed class PlayException(string message) : Exception(message);

/// <summary>
/// The engine in virtual time with an empty scene, a data folder of its own and the game's statics as new.
/// A logged error fails the next step.
/// </summary>
public partial class HeadlessEngine : IDisposable
{
    public const float FrameSeconds = 1 / 60f;

    private readonly bool _ownsFolder;
    private int _seed;

    public HeadlessEngine(string? dataFolder = null, int seed = 1, bool isDeveloper = false, bool hasTutorials = false)
    {
        _ownsFolder = dataFolder is null;
        _seed = seed;
        IsDeveloper = isDeveloper;
        DataFolder = dataFolder ?? Directory.CreateTempSubdirectory("ribbonroom").FullName;
        Device.VirtualUtcNow = new DateTime(2026, 3, 4, 10, 0, 0, DateTimeKind.Utc);
        Device.TimeZone = TimeZoneInfo.Utc;
        Device.VirtualSystemUptime = 3600;
        Device.ComputerHash = "hers";
        Device.IsOnline = true;
        Device.Language = LocalizedTexts.English;
        Device.Country = "US";
        Device.UrlOpener = null;
        Device.ShowNotification = null;
        DataFiles.IsHeldByOtherProgram = null;
        Settings.Overrides.Clear();
        SetTutorialsEnabled(hasTutorials);
        SetPaymentStoreOpen(isDeveloper);
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] = DefaultFeatures;
        RegisterViewClasses();
        Log.Writer = OnLogged;
        RestartProcess();
    }

    /// <summary>The features that run in every new bench; empty: all.</summary>
    public static string DefaultFeatures { get; set; } = "";

    public string DataFolder { get; }
    public bool IsDeveloper { get; }

    /// <summary>
    /// Jobs run on other threads, as they do for a player. Frames then come at a player's pace, and no two plays are quite alike.
    /// </summary>
    public bool UsesThreads
    {
        get;
        set
        {
            field = value;
            BackgroundJobs.RunsInline = !value;
        }
    }

    /// <summary>Every message so far; warnings begin with "Warning: ".</summary>
    public List<string> LogMessages { get; } = [];

    /// <summary>Errors that no step has reported yet. A test that expects one takes it out.</summary>
    public List<string> Errors { get; } = [];

    /// <summary>What a test breaks on purpose. Errors that name it don't fail the play, and are kept.</summary>
    public string? ExpectedErrorText { get; set; }

    public List<string> ExpectedErrors { get; } = [];

    public bool PrintsLog { get; set; }

    /// <summary>Whoever waits in larger steps gets a window's frames all the same.</summary>
    public bool SplitsLongFrames { get; set; }

    /// <summary>Runs after every frame.</summary>
    public Action? FrameCompleted { get; set; }

    /// <summary>Whether the tutorial teaches, from the next start on. Without it the game is played by somebody who knows it all.</summary>
    public static void SetTutorialsEnabled(bool isEnabled) =>
        Settings.Overrides[TutorialController.TutorialSetting] = isEnabled ? "on" : "off";

    /// <summary>Whether the demo store sells, from the next start on. Without it no offer comes up by itself.</summary>
    public static void SetPaymentStoreOpen(bool isOpen) => Settings.Overrides[LocalPaymentStore.SettingName] = isOpen ? "demo" : "none";

    /// <summary>From the next start on these features run besides the usual ones.</summary>
    public static void EnableFeatures(params string[] features) =>
        Settings.Overrides[FeatureList.OnlyFeaturesSetting] += string.Concat(features.Select(feature => " " + feature));

    /// <summary>What all frames have taken. The game's own time begins anew with each start, also when she comes back after hours.</summary>
    public double PlayedSeconds { get; private set; }

    public void RunFor(float seconds) => RunFrames(Math.Max(1, (int)MathF.Round(seconds / FrameSeconds)));

    public void RunFrames(int count = 1, float secondsEach = FrameSeconds)
    {
        if (SplitsLongFrames && secondsEach > FrameSeconds)
        {
            count = (int)MathF.Round(count * secondsEach / FrameSeconds);
            secondsEach = FrameSeconds;
        }
        for (var i = 0; i < count; i++)
        {
            if (UsesThreads)
                Thread.Sleep(TimeSpan.FromSeconds(FrameSeconds));
            App.RunFrame(secondsEach);
            PlayedSeconds += secondsEach;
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
                throw new PlayException($"Not within {timeoutSeconds} s: {description}");
            RunFrames();
        }
    }

    /// <summary>Plays frames until a step of the game has ended.</summary>
    public T RunUntilCompleted<T>(Task<T> task, float timeoutSeconds = 60)
    {
        RunUntil(() => task.IsCompleted, timeoutSeconds);
        return task.GetAwaiter().GetResult();
    }

    /// <summary>Sets the device's clock on or back; no frame passes.</summary>
    public void ShiftClock(double seconds) => Device.VirtualUtcNow = Device.VirtualUtcNow.AddSeconds(seconds);

    public static string SaveScreenshot(string file, float scale = 0.6f) => SaveFile(file, Renderer.TakeScreenshot(scale));

    /// <summary>A node with all that it holds, also what lies beyond the screen: a map, or a long list.</summary>
    public static string SaveNodePicture(string path, string file, float scale)
    {
        var node = FindActiveNodes(path).FirstOrDefault() ?? throw new PlayException($"There is no '{path}'");
        var size = node.Size * scale;
        return SaveFile(file, Renderer.CaptureImage(node, node.WorldRect, (int)size.X, (int)size.Y).ToPng());
    }

    /// <summary>Lets views name the classes of the game, and those of the workbench's examples.</summary>
    public static void RegisterViewClasses()
    {
        foreach (var assembly in GameBoot.GameAssemblies)
            Views.AddClasses(assembly);
        Views.AddClasses(typeof(HeadlessEngine).Assembly);
    }

    public static string SaveFile(string file, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        File.WriteAllBytes(file, bytes);
        return file;
    }

    /// <summary>As a new process on the same data folder; what was not flushed is lost.</summary>
    public void RestartProcess()
    {
        App.CloseWithoutSaving();
        Http.RemoveLocalServers();
        StaticFieldReset.Reset();
        App.Start(new AppOptions(DataFolder, IsDeveloper, UsesVirtualTime: true, _seed++));
        App.StartGame = RestartInSameProcess;
        BackgroundJobs.RunsInline = !UsesThreads;
        OnProcessStarted();
    }

    public void Dispose()
    {
        App.CloseWithoutSaving();
        EventBus.Clear();
        SynchronizationContext.SetSynchronizationContext(null);
        if (_ownsFolder)
            Directory.Delete(DataFolder, recursive: true);
        GC.SuppressFinalize(this);
    }

    /// <summary>A new process is up, and no code of the game has run in it.</summary>
    protected virtual void OnProcessStarted() { }

    /// <summary>After hours, and at a restart, another game begins in the same process. What it takes over by mistake is a fault, so the statics stay.</summary>
    protected virtual void RestartInSameProcess()
    {
        Rng.SetSeed(_seed++);
        BackgroundJobs.RunsInline = !UsesThreads;
        OnProcessStarted();
        GameBoot.RestartGame();
    }

    private void OnLogged(LogLevel level, string text)
    {
        lock (LogMessages)
        {
            LogMessages.Add(level == LogLevel.Info ? text : $"{level}: {text}");
            if (level == LogLevel.Error)
                Errors.Add(text);
            else if (PrintsLog)
                Log.WriteToConsole(level, text);
        }
    }

    private void MoveToExpectedErrors(string name)
    {
        ExpectedErrors.AddRange(Errors.Where(error => error.Contains(name)));
        Errors.RemoveAll(error => error.Contains(name));
    }

    private void ThrowLoggedErrors()
    {
        if (ExpectedErrorText != null)
            MoveToExpectedErrors(ExpectedErrorText);
        if (Errors.Count == 0)
            return;
        var report = string.Join("\n", Errors.Distinct().Take(5));
        Errors.Clear();
        throw new PlayException(report);
    }
}
