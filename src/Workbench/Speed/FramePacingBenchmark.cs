/*
 * Shows a rotating picture in a window at each simulated refresh rate and prints the median and
 * the spread of the times between frames. For each rate, MeasureFramePacing starts the app, opens
 * the window and blocks until it closes. The timer component ends that wait: it records an
 * interval in each update and requests the quit after the last one needed. Only then are the
 * recorded times evaluated, and the app is closed before the next rate starts it again.
 */
using System.Diagnostics;

namespace Workbench;

/// <summary>Measures how regularly the game shows frames at the refresh rates of different displays.</summary>
internal static class FramePacingBenchmark
{
    /// <summary>
    /// Together 360 frames, which take 6 s at 60 Hz.
    /// </summary>
    private const int WarmUpFrameCount = 60,
        MeasuredFrameCount = 300;

    [Command(
        "pace [RATE ...]",
        "Measures the time between frames in a window, for simulated display rates.",
        "RATE  A rate in Hz; otherwise six common ones"
    )]
    public static int Run(CommandArguments arguments)
    {
        string[] rates = arguments.PositionalArguments.Length > 0 ? arguments.PositionalArguments : ["60", "75", "90", "100", "120", "144"];
        foreach (var rate in rates)
            MeasureFramePacing(float.Parse(rate));
        return 0;
    }

    private static void MeasureFramePacing(float refreshRate)
    {
        // Each rate gets its own empty folder, so no run starts with data that an earlier one
        // stored.
        var data = Directory.CreateTempSubdirectory("ribbonroom");
        App.Start(new AppStartOptions(data.FullName));
        using (
            var window = new GameWindow(App.Name, GameBoot.WindowIconName, waitForDisplayRefresh: false)
            {
                SimulatedDisplayRefreshRate = refreshRate,
            }
        )
        {
            var timer = CreateRotatingBow().AddComponent<FrameTimerThatQuits>();
            window.RunUntilClosed();
            PrintFrameTimes(refreshRate, timer.MillisecondsPerFrame);
        }
        // The window is already disposed here. The app closes before its data folder is deleted,
        // because it was started with that folder.
        App.CloseWithoutSaving();
        data.Delete(recursive: true);
    }

    private static Node CreateRotatingBow()
    {
        var bow = new Node("Bow", new Node("Layer").AddComponent<ScreenSpaceRoot>().Node) { Size = new Vector2(600, 450) };
        bow.AddComponent<Picture>().Sprite = Sprite.Get(GameBoot.WindowIconName);
        bow.RotateTo(360, 2).SetLoops(-1);
        return bow;
    }

    private static void PrintFrameTimes(float refreshRate, List<double> millisecondsPerFrame)
    {
        // The indexes below rely on 300 sorted values: 150 is the median, and 15 from either end
        // leaves out about 5% on each side.
        var times = millisecondsPerFrame.Skip(WarmUpFrameCount).Order().ToList();
        var median = times[MeasuredFrameCount / 2];
        var lowest = times[MeasuredFrameCount / 20];
        var highest = times[^(MeasuredFrameCount / 20)];
        Console.WriteLine($"{refreshRate} Hz: median {median:0.00} ms, 9 of 10 from {lowest:0.00} to {highest:0.00} ms");
    }

    private sealed class FrameTimerThatQuits : Component
    {
        /// <summary>
        /// Starts at the creation of the component, so the first interval also contains the setup
        /// until the first update. It falls into the skipped warm-up.
        /// </summary>
        private long _previousFrameTimestamp = Stopwatch.GetTimestamp();

        public List<double> MillisecondsPerFrame { get; } = [];

        protected override void Update()
        {
            var now = Stopwatch.GetTimestamp();
            MillisecondsPerFrame.Add(Stopwatch.GetElapsedTime(_previousFrameTimestamp, now).TotalMilliseconds);
            _previousFrameTimestamp = now;
            // The count passes this value once, so the quit is requested a single time.
            if (MillisecondsPerFrame.Count == WarmUpFrameCount + MeasuredFrameCount)
                App.RequestQuit();
        }
    }
}
