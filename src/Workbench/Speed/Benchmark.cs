/*
 * Runs the benchmarks in a window and holds the frame loop and the timing that they share. Run
 * starts the app with a temporary data folder and a fixed random seed, then picks one benchmark by
 * its argument, or MeasureAll if it knows none by that name. MeasureAll starts the game once and
 * measures it under growing load. Measurements that need a fresh process go through
 * RunInNewProcess, which calls this same command with a benchmark's name and returns what it
 * prints.
 */
using System.Diagnostics;
using SkiaSharp;

namespace Workbench;

/// <summary>Measures the real game in a window and in real time.</summary>
internal sealed partial class Benchmark(GameWindow window)
{
    internal const string PopupOpeningsBenchmarkName = "openings",
        IdlePopupsBenchmarkName = "rest";

    private const string GameStartBenchmarkName = "start",
        PopupsBenchmarkName = "popups",
        BoardsBenchmarkName = "boards",
        HourOfPlayBenchmarkName = "hour";

    private long _lastFrameTimestamp = Stopwatch.GetTimestamp();

    /// <summary>
    /// Looked up at each use, so that callers get the board that is current then. It can be read
    /// only while the scene controller and its board exist.
    /// </summary>
    private static BoardController Board => BoardSceneController.Instance!.BoardController!;

    private static double SecondsSinceLaunch => (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalSeconds;

    [Command(
        "bench [hour]",
        "Measures the start, frame times, saving and events in a window. Without a display: xvfb-run -s '-screen 0 1280x1024x24' ./dev bench",
        "hour  Measures memory use and slow frames in an hour of play instead"
    )]
    public static int Run(CommandArguments arguments)
    {
        UserFolders.PrecompileCodeInBackground("bench");
        var data = Directory.CreateTempSubdirectory("ribbonroom");
        // Info messages are dropped so that they do not mix with the measurements, which a parent
        // process may parse.
        Log.LogWriter = (level, text) =>
        {
            if (level != LogLevel.Info)
                Log.WriteToConsole(level, text);
        };
        App.Start(new AppStartOptions(data.FullName, RandomSeed: 1));
        try
        {
            // Without the wait for the display, frame times show the game's own cost instead of
            // the screen's refresh rate.
            using var window = new GameWindow(App.Name, GameBoot.WindowIconName, waitForDisplayRefresh: false);
            if (arguments.PositionalArguments is [PopupsBenchmarkName])
                PopupBenchmark.MeasurePopups();
            else if (arguments.PositionalArguments is [PopupOpeningsBenchmarkName])
                PopupBenchmark.MeasurePopupOpenings(window);
            else if (arguments.PositionalArguments is [IdlePopupsBenchmarkName])
                PopupBenchmark.MeasureIdlePopups(window);
            else if (arguments.PositionalArguments is [BoardsBenchmarkName])
            {
                BoardBenchmark.MeasureBoards(window);
                BoardBenchmark.MeasureGameAfterWeekOfPlay(window);
            }
            else if (arguments.PositionalArguments is [HourOfPlayBenchmarkName])
                HourOfPlayBenchmark.MeasureHourOfPlay(window);
            else if (arguments.PositionalArguments is [GameStartBenchmarkName])
                new Benchmark(window).MeasureGameStart();
            else
                new Benchmark(window).MeasureAll();
            return 0;
        }
        catch (PlatformNotSupportedException missing)
        {
            Console.Error.WriteLine(missing.Message);
            return 1;
        }
        finally
        {
            // The window is already disposed here, since its scope is the try block. The app is
            // closed before its data folder is deleted.
            App.CloseWithoutSaving();
            data.Delete(recursive: true);
        }
    }

    /// <summary>Runs a part of the benchmark that needs its own process, and returns its output.</summary>
    internal static string RunInNewProcess(string benchmarkName, string soundDriver = "none", bool usesOptimizedCode = false)
    {
        var start = new ProcessStartInfo("dotnet", [typeof(Benchmark).Assembly.Location, "bench", benchmarkName])
        {
            RedirectStandardOutput = true,
        };
        start.Environment["SDL_AUDIO_DRIVER"] = soundDriver;
        // Turns off the runtime's quick first compilation, so that methods are optimized from
        // their first call and short measurements do not show slower early code.
        if (usesOptimizedCode)
            start.Environment["DOTNET_TC_QuickJit"] = "0";
        using var process = Process.Start(start)!;
        return process.StandardOutput.ReadToEnd();
    }

    private void StartGame()
    {
        HeadlessGame.SetTutorialsEnabled(false);
        GameBoot.StartGame();
        Sprite.PreloadInBackground("ui", "items");
        RunFrame();
        Console.WriteLine($"drawing: {(window.UsesOpenGl ? "OpenGL" : "CPU")}\nfirst frame: {SecondsSinceLaunch:0.00} s");
        while (GameRoot.Instance is not { Progress.IsMainSceneStarted: true } || Pointer.IsBlocked)
            RunFrame();
        Console.WriteLine($"playable board: {SecondsSinceLaunch:0.00} s");
    }

    private void MeasureAll()
    {
        StartGame();
        MeasureIdleScreens();
        MeasureMedianMsPerFrame("idle board", RunFrame);
        // Leaves out window events and drawing, and advances the game by a fixed 0.5 ms per frame.
        MeasureMedianMsPerFrame("  without drawing", () => App.RunFrame(1 / 2000f));
        // From here on the game gets heavier, first by a larger save and then by the crowd of
        // pictures, so the idle measurements must come before.
        MeasureFramesWhileSaving();
        FillScreenWithAnimations();
        var busy = MeasureMedianMsPerFrame("100 moving pictures, 20 effects, a popup", RunFrame);
        using var recorder = new SKPictureRecorder();
        // Records the drawing commands of one frame, to be replayed below without the game's own
        // work. At 12 ms for the game and 8 ms for the replay, the ratio is 1.50.
        window.DrawFrame((_, size) => Renderer.Draw(recorder.BeginRecording(SKRect.Create(size)), SKRect.Create(size)));
        using var recording = recorder.EndRecording();
        Action<SKCanvas, SKSizeI> replay = (canvas, _) => canvas.DrawPicture(recording);
        var bareSkia = MeasureMedianMsPerFrame("the same by bare Skia", () => window.DrawFrame(replay));
        Console.WriteLine($"  ratio: {busy / bareSkia:0.00}");
        EventBusBenchmark.MeasureEventBus();
        Console.WriteLine(DescribeMemoryUsage());
        CompareStartupTimesWithAndWithoutSound();
        Console.Write(RunInNewProcess(PopupsBenchmarkName));
        Console.Write(RunInNewProcess(BoardsBenchmarkName));
    }

    /// <summary>
    /// Shifting by 20 turns bytes into units of 1024 * 1024. No collection is forced, so the
    /// objects can include some that are no longer in use.
    /// </summary>
    public static string DescribeMemoryUsage() =>
        $"memory: {Environment.WorkingSet >> 20} MB, with {Sprite.TotalCachedByteCount >> 20} MB of pictures and {GC.GetTotalMemory(false) >> 20} MB of objects";

    private void RunFrame()
    {
        window.PollEvents();
        var now = Stopwatch.GetTimestamp();
        // The step covers the time since the last call, so other work between two calls, such as
        // frames run directly through App, makes the next step longer.
        var elapsed = Stopwatch.GetElapsedTime(_lastFrameTimestamp, now);
        _lastFrameTimestamp = now;
        App.RunFrame((float)elapsed.TotalSeconds);
        window.DrawFrame();
    }

    private static double MeasureMedianMsPerFrame(string label, Action frame, float seconds = 3)
    {
        const int WarmUpFrameCount = 120,
            MaxMeasuredFrameCount = 2000;
        for (var i = 0; i < WarmUpFrameCount; i++)
            frame();
        List<double> times = [];
        List<long> bytes = [];
        var stopwatch = Stopwatch.StartNew();
        while (stopwatch.Elapsed.TotalSeconds < seconds && times.Count < MaxMeasuredFrameCount)
        {
            var start = Stopwatch.GetTimestamp();
            // Counts the allocations of this thread only. The two lists grow outside the measured
            // span.
            var allocatedBefore = GC.GetAllocatedBytesForCurrentThread();
            frame();
            bytes.Add(GC.GetAllocatedBytesForCurrentThread() - allocatedBefore);
            times.Add(Stopwatch.GetElapsedTime(start).TotalMilliseconds);
        }
        // Times and bytes are sorted separately, so their medians may come from different frames.
        // With 400 frames, index 200 is the median, 396 the 99 % value and 399 the longest.
        times.Sort();
        bytes.Sort();
        var median = times.Count / 2;
        var percentile99 = times.Count * 99 / 100;
        Console.WriteLine(
            $"{label}: median {times[median]:0.0} ms, 99 % {times[percentile99]:0.0} ms, longest {times[^1]:0.0} ms; "
                + $"bytes: median {bytes[median]}, 99 % {bytes[percentile99]}"
        );
        return times[median];
    }
}
