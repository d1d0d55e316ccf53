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

    public HeadlessEngine(string? dataFolder = null, int seed = 1, bool developer = false, bool lessons = false)
    {
        (_ownsFolder, _seed, Developer) = (dataFolder is null, seed, developer);
        DataFolder = dataFolder ?? Directory.CreateTempSubdirectory("ribbonroom").FullName;
        (Device.VirtualClock, Device.TimeZone) = (new DateTime(2026, 3, 4, 10, 0, 0, DateTimeKind.Utc), TimeZoneInfo.Utc);
        (Device.VirtualSystemUptime, Device.Computer) = (3600, "hers");
        (Device.IsOnline, Device.Language, Device.Country) = (true, LocalizedTexts.English, "US");
        (Device.AddressOpener, Device.Notifier) = (null, null);
        DataFiles.IsHeld = null;
        Settings.Overrides.Clear();
        SetLessons(lessons);
        SetStore(developer);
        Settings.Overrides[FeatureList.OnlySetting] = UsualFeatures;
        AddViewClasses();
        Log.Sink = Hear;
        Boot();
    }

    /// <summary>The features that run in every new bench; empty: all.</summary>
    public static string UsualFeatures { get; set; } = "";

    public string DataFolder { get; }
    public bool Developer { get; }

    /// <summary>
    /// Jobs run on other threads, as they do for a player. Frames then come at a player's pace, and no two plays are quite alike.
    /// </summary>
    public bool HasThreads
    {
        get;
        set => BackgroundJobs.Inline = !(field = value);
    }

    /// <summary>Every message so far; warnings begin with "Warning: ".</summary>
    public List<string> Messages { get; } = [];

    /// <summary>Errors that no step has reported yet. A test that expects one takes it out.</summary>
    public List<string> Errors { get; } = [];

    /// <summary>What a test breaks on purpose. Errors that name it don't fail the play, and are kept.</summary>
    public string? BrokenOnPurpose { get; set; }

    public List<string> ExpectedErrors { get; } = [];

    public bool EchoLog { get; set; }

    /// <summary>Whoever waits in larger steps gets a window's frames all the same.</summary>
    public bool IsSmooth { get; set; }

    /// <summary>Runs after every frame.</summary>
    public Action? AfterFrame { get; set; }

    /// <summary>Whether the tutorial teaches, from the next start on. Without it the game is played by somebody who knows it all.</summary>
    public static void SetLessons(bool lessons) => Settings.Overrides[TutorialController.LessonsSetting] = lessons ? "on" : "off";

    /// <summary>Whether the demo store sells, from the next start on. Without it no offer comes up by itself.</summary>
    public static void SetStore(bool isOpen) => Settings.Overrides[LocalPaymentStore.Setting] = isOpen ? "demo" : "none";

    /// <summary>From the next start on these features run besides the usual ones.</summary>
    public static void AlsoRun(params string[] features) =>
        Settings.Overrides[FeatureList.OnlySetting] += string.Concat(features.Select(feature => " " + feature));

    /// <summary>What all frames have taken. The game's own time begins anew with each start, also when she comes back after hours.</summary>
    public double PlayedSeconds { get; private set; }

    public void Step(float seconds) => Frames(Math.Max(1, (int)MathF.Round(seconds / FrameSeconds)));

    public void Frames(int count = 1, float secondsEach = FrameSeconds)
    {
        if (IsSmooth && secondsEach > FrameSeconds)
            (count, secondsEach) = ((int)MathF.Round(count * secondsEach / FrameSeconds), FrameSeconds);
        for (var i = 0; i < count; i++)
        {
            if (HasThreads)
                Thread.Sleep(TimeSpan.FromSeconds(FrameSeconds));
            App.Step(secondsEach);
            PlayedSeconds += secondsEach;
            AfterFrame?.Invoke();
            ReportErrors();
        }
    }

    public void StepUntil(
        Func<bool> condition,
        float limit = 20,
        [System.Runtime.CompilerServices.CallerArgumentExpression(nameof(condition))] string what = ""
    )
    {
        for (var due = Time.RealNow + limit; !condition(); Frames())
            if (Time.RealNow > due)
                throw new PlayException($"Not within {limit} s: {what}");
    }

    /// <summary>Plays frames until a step of the game has ended.</summary>
    public T Await<T>(Task<T> task, float limit = 60)
    {
        StepUntil(() => task.IsCompleted, limit);
        return task.GetAwaiter().GetResult();
    }

    /// <summary>Sets the device's clock on or back; no frame passes.</summary>
    public void MoveClock(double seconds) => Device.VirtualClock = Device.VirtualClock.AddSeconds(seconds);

    public static string Shot(string file, float scale = 0.6f) => Save(file, Renderer.Screenshot(scale));

    /// <summary>A node with all that it holds, also what lies beyond the screen: a map, or a long list.</summary>
    public static string DrawWhole(string path, string file, float scale)
    {
        var node = Find(path).FirstOrDefault() ?? throw new PlayException($"There is no '{path}'");
        var (world, size) = (node.WorldRect, node.Size * scale);
        return Save(file, Renderer.Capture(node, world, (int)size.X, (int)size.Y).ToPng());
    }

    /// <summary>Lets views name the classes of the game, and those of the workbench's examples.</summary>
    public static void AddViewClasses()
    {
        foreach (var assembly in GameBoot.Assemblies)
            Views.AddClassesOf(assembly);
        Views.AddClassesOf(typeof(HeadlessEngine).Assembly);
    }

    public static string Save(string file, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        File.WriteAllBytes(file, bytes);
        return file;
    }

    /// <summary>As a new process on the same data folder; what was not flushed is lost.</summary>
    public void Boot()
    {
        App.Abandon();
        Http.ForgetStandIns();
        StaticFieldReset.Reset();
        App.Start(new AppOptions(DataFolder, Developer, Virtual: true, _seed++));
        App.Boot = BootAnew;
        BackgroundJobs.Inline = !HasThreads;
        OnBoot();
    }

    public void Dispose()
    {
        App.Abandon();
        EventBus.Clear();
        SynchronizationContext.SetSynchronizationContext(null);
        if (_ownsFolder)
            Directory.Delete(DataFolder, recursive: true);
        GC.SuppressFinalize(this);
    }

    /// <summary>A new process is up, and no code of the game has run in it.</summary>
    protected virtual void OnBoot() { }

    /// <summary>After hours, and at a restart, another game begins in the same process. What it takes over by mistake is a fault, so the statics stay.</summary>
    protected virtual void BootAnew()
    {
        Rng.Seed(_seed++);
        BackgroundJobs.Inline = !HasThreads;
        OnBoot();
        GameBoot.StartAnew();
    }

    private void Hear(LogLevel level, string text)
    {
        lock (Messages)
        {
            Messages.Add(level == LogLevel.Info ? text : $"{level}: {text}");
            if (level == LogLevel.Error)
                Errors.Add(text);
            else if (EchoLog)
                Log.ToConsole(level, text);
        }
    }

    private void SetExpectedApart(string name)
    {
        ExpectedErrors.AddRange(Errors.Where(error => error.Contains(name)));
        Errors.RemoveAll(error => error.Contains(name));
    }

    private void ReportErrors()
    {
        if (BrokenOnPurpose != null)
            SetExpectedApart(BrokenOnPurpose);
        if (Errors.Count == 0)
            return;
        var report = string.Join("\n", Errors.Distinct().Take(5));
        Errors.Clear();
        throw new PlayException(report);
    }
}
