using System.Diagnostics;
using SkiaSharp;

namespace Workbench;

/// <summary>The real game in a real window and in real time, measured.</summary>
internal sealed partial class Benchmark(GameWindow window)
{
    private const string OnlyStart = "start",
        OnlyPopups = "popups",
        OnlyOpenings = "openings",
        OnlyRest = "rest",
        OnlyBoards = "boards",
        OnlyHour = "hour";

    private long _lastFrame = Stopwatch.GetTimestamp();

    private static BoardController Board => SceneController.Instance!.BoardController!;

    private static double SinceLaunch => (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalSeconds;

    [Command(
        "bench [hour]",
        "Start-up, frame times, saving and events in a window, or memory and slow frames of an hour of play; without a display: xvfb-run -s '-screen 0 1280x1024x24' ./dev bench"
    )]
    public static int Run(Arguments arguments)
    {
        UserFolders.CompileAhead("bench");
        var data = Directory.CreateTempSubdirectory("ribbonroom");
        Log.Sink = (level, text) =>
        {
            if (level != LogLevel.Info)
                Log.ToConsole(level, text);
        };
        App.Start(new AppOptions(data.FullName, Seed: 1));
        try
        {
            using var window = new GameWindow(GameBoot.Title, GameBoot.Icon, waitForDisplay: false);
            if (arguments.Plain is [OnlyPopups])
                MeasurePopups();
            else if (arguments.Plain is [OnlyOpenings])
                ListOpenings(window);
            else if (arguments.Plain is [OnlyRest])
                ListRest(window);
            else if (arguments.Plain is [OnlyBoards])
            {
                MeasureBoards(window);
                MeasureLife(window);
            }
            else if (arguments.Plain is [OnlyHour])
                MeasureHour(window);
            else if (arguments.Plain is [OnlyStart])
                new Benchmark(window).StartOnly();
            else
                new Benchmark(window).Measure();
            return 0;
        }
        catch (PlatformNotSupportedException missing)
        {
            Console.Error.WriteLine(missing.Message);
            return 1;
        }
        finally
        {
            App.Abandon();
            data.Delete(recursive: true);
        }
    }

    /// <summary>A part that needs a process of its own.</summary>
    /// <param name="part">What to measure there.</param>
    /// <param name="soundDriver">For SDL.</param>
    /// <param name="asPublished">All code is compiled well before it first runs.</param>
    private static string RunApart(string part, string soundDriver = "none", bool asPublished = false)
    {
        var start = new ProcessStartInfo("dotnet", [typeof(Benchmark).Assembly.Location, "bench", part]) { RedirectStandardOutput = true };
        start.Environment["SDL_AUDIO_DRIVER"] = soundDriver;
        if (asPublished)
            start.Environment["DOTNET_TC_QuickJit"] = "0";
        using var process = Process.Start(start)!;
        return process.StandardOutput.ReadToEnd();
    }

    private void StartGame()
    {
        HeadlessEngine.SetLessons(false);
        GameBoot.Start();
        Sprite.WarmUp("ui", "items");
        Frame();
        Console.WriteLine($"drawing: {(window.UsesOpenGl ? "OpenGL" : "CPU")}\nfirst frame: {SinceLaunch:0.00} s");
        while (MasterController.Instance is not { IsMainSceneStarted: true } || Pointer.Blocked)
            Frame();
        Console.WriteLine($"playable board: {SinceLaunch:0.00} s");
    }

    private void Measure()
    {
        StartGame();
        MeasureStillness();
        Report("idle board", Frame);
        Report("  without drawing", () => App.Step(1 / 2000f));
        var flushes = Store.FlushCount;
        Report("while saving 2 MB 20 times a second", HeavySaving(), seconds: 6);
        Console.WriteLine($"  flushes: {Store.FlushCount - flushes}");

        Crowd();
        var busy = Report("100 moving pictures, 20 effects, a popup", Frame);
        using var recorder = new SKPictureRecorder();
        window.Show((_, size) => Renderer.Draw(recorder.BeginRecording(SKRect.Create(size)), SKRect.Create(size)));
        using var recording = recorder.EndRecording();
        Action<SKCanvas, SKSizeI> replay = (canvas, _) => canvas.DrawPicture(recording);
        Console.WriteLine($"  ratio: {busy / Report("the same by bare Skia", () => window.Show(replay)):0.00}");
        MeasureEvents();
        Console.WriteLine(DescribeMemory());
        CompareStarts();
        Console.Write(RunApart(OnlyPopups));
        Console.Write(RunApart(OnlyBoards));
    }

    public static string DescribeMemory() =>
        $"memory: {Environment.WorkingSet >> 20} MB, with {Sprite.BytesInUse >> 20} MB of pictures and {GC.GetTotalMemory(false) >> 20} MB of objects";

    private void Frame()
    {
        window.PollEvents();
        var (last, now) = (_lastFrame, _lastFrame = Stopwatch.GetTimestamp());
        App.Step((float)Stopwatch.GetElapsedTime(last, now).TotalSeconds);
        window.Show();
    }

    private static double Report(string what, Action frame, float seconds = 3)
    {
        for (var i = 0; i < 120; i++)
            frame();
        var (times, bytes) = (new List<double>(), new List<long>());
        for (var watch = Stopwatch.StartNew(); watch.Elapsed.TotalSeconds < seconds && times.Count < 2000; )
        {
            var (start, allocated) = (Stopwatch.GetTimestamp(), GC.GetAllocatedBytesForCurrentThread());
            frame();
            bytes.Add(GC.GetAllocatedBytesForCurrentThread() - allocated);
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        times.Sort();
        bytes.Sort();
        var (middle, high) = (times.Count / 2, times.Count * 99 / 100);
        Console.WriteLine(
            $"{what}: median {times[middle]:0.0} ms, 99 % {times[high]:0.0} ms, longest {times[^1]:0.0} ms; bytes: median {bytes[middle]}, 99 % {bytes[high]}"
        );
        return times[middle];
    }

    private Action HeavySaving()
    {
        var record = MasterController.Instance!.BoardEntity;
        var history = Board.Items.First().Entity.RewardHistoryEntity = RewardHistoryEntity.Get();
        while (JsonConvert.SerializeObject(record).Length < 2_000_000)
            for (var i = 0; i < 2000; i++)
                history.Add(RewardHistoryRecord.GetSingle(new ItemInfo(11, 1), "spawner"));

        var next = 0.0;
        return () =>
        {
            if (Time.RealNow >= next)
            {
                next = Time.RealNow + 0.05;
                Board.Save();
            }
            Frame();
        };
    }

    private static void Crowd()
    {
        var layer = new Node("Crowd").Add<ScreenSpace>().Node;
        layer.Add<Sorting>().Set("BoardInfo", 0);
        static Vector2 Somewhere() => new(Rng.Cosmetic(-500, 500), Rng.Cosmetic(-900, 400));
        for (var i = 0; i < 100; i++)
        {
            var piece = new Node("Piece", layer) { Size = new Vector2(110), Position = Somewhere() };
            piece.Add<Picture>().Sprite = Sprite.Get($"items/11_{i % 9 + 1}");
            piece.MoveLocal(Somewhere(), 1).Loops(-1, yoyo: true);
            piece.Rotate(360, 2).Loops(-1);
        }
        for (var i = 0; i < 20; i++)
        {
            var effect = Views.Create("CollectSparks", layer);
            effect.Position = Somewhere();
            foreach (var particles in effect.GetAllInChildren<Particles>())
                particles.Loop = true;
        }
        EnergyPopup.Open();
    }

    private static void MeasureEvents()
    {
        const int Raises = 100_000;
        for (var i = 0; i < 100; i++)
            new Node().Add<Listener>();
        EventBus<Ping>.Raise(default);
        var (start, allocated) = (Stopwatch.GetTimestamp(), GC.GetAllocatedBytesForCurrentThread());
        for (var i = 0; i < Raises; i++)
            EventBus<Ping>.Raise(default);
        var (bytes, each) = (
            GC.GetAllocatedBytesForCurrentThread() - allocated,
            Stopwatch.GetElapsedTime(start).TotalMicroseconds / Raises
        );
        Console.WriteLine($"an event to 100 receivers: {each:0.00} µs, {bytes} bytes in {Raises} raises");
    }

    private record struct Ping : IEvent;

    private sealed class Listener : BaseSubscriber, IEventReceiver<Ping>
    {
        public void OnEvent(Ping ping) { }
    }
}
