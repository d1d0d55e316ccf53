/*
 * Opens a window for each chosen display rate and prints how much the time between its frames
 * varies. Run starts the app with a new data folder, shows a turning picture and then blocks in
 * RunUntilClosed. Meanwhile the FrameTimer on the picture's node stores one interval per update,
 * and it asks the app to quit when it has enough.
 */
using System.Diagnostics;

namespace Workbench;

/// <summary>How evenly frames come at the rates of displays that are not at hand.</summary>
internal static class FramePacing
{
    private const int WarmUpFrameCount = 60,
        MeasuredFrameCount = 300;

    [Command("pace [RATE ...]", "The times between frames in a window on a display that is said to have so many Hz")]
    public static int Run(CommandArguments arguments)
    {
        // Without any rate on the command line, the six default rates are measured.
        foreach (var rate in arguments.PositionalWords is { Length: > 0 } chosen ? chosen : ["60", "75", "90", "100", "120", "144"])
        {
            var data = Directory.CreateTempSubdirectory("ribbonroom");
            App.Start(new AppOptions(data.FullName));
            using (
                var window = new GameWindow(GameBoot.WindowTitle, GameBoot.WindowIcon, waitForDisplay: false)
                {
                    RefreshRateOverride = float.Parse(rate),
                }
            )
            {
                var bow = new Node("Bow", new Node("Layer").AddComponent<ScreenSpace>().Node) { Size = new Vector2(600, 450) };
                bow.AddComponent<Picture>().Sprite = Sprite.Get(GameBoot.WindowIcon);
                bow.Rotate(360, 2).SetLoops(-1);
                var clock = bow.AddComponent<FrameTimer>();
                window.RunUntilClosed();
                // Warm-up frames must go before the sorting, which loses the order in time. Of the
                // 300 left, index 150 is the median, and 15 from either end bound the middle 90%.
                var times = clock.FrameMilliseconds.Skip(WarmUpFrameCount).Order().ToList();
                Console.WriteLine(
                    $"{rate} Hz: median {times[MeasuredFrameCount / 2]:0.00} ms, 9 of 10 from {times[MeasuredFrameCount / 20]:0.00} to {times[^(MeasuredFrameCount / 20)]:0.00} ms"
                );
            }
            App.CloseWithoutSaving();
            data.Delete(recursive: true);
        }
        return 0;
    }

    private sealed class FrameTimer : Component
    {
        private long _lastTimestamp = Stopwatch.GetTimestamp();

        public List<double> FrameMilliseconds { get; } = [];

        protected override void Update()
        {
            // The tuple is evaluated from left to right, so the old timestamp is read before the
            // field is overwritten.
            var (last, now) = (_lastTimestamp, _lastTimestamp = Stopwatch.GetTimestamp());
            FrameMilliseconds.Add(Stopwatch.GetElapsedTime(last, now).TotalMilliseconds);
            if (FrameMilliseconds.Count == WarmUpFrameCount + MeasuredFrameCount)
                App.RequestQuit();
        }
    }
}
