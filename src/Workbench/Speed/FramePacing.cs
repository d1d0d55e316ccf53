using System.Diagnostics;

namespace Workbench;

/// <summary>How evenly frames come at the rates of displays that are not at hand.</summary>
internal static class FramePacing
{
    private const int Warming = 60,
        Counted = 300;

    [Command("pace [RATE ...]", "The times between frames in a window on a display that is said to have so many Hz")]
    public static int Run(Arguments arguments)
    {
        foreach (var rate in arguments.Plain is { Length: > 0 } chosen ? chosen : ["60", "75", "90", "100", "120", "144"])
        {
            var data = Directory.CreateTempSubdirectory("ribbonroom");
            App.Start(new AppOptions(data.FullName));
            using (
                var window = new GameWindow(GameBoot.Title, GameBoot.Icon, waitForDisplay: false)
                {
                    PretendedRefreshRate = float.Parse(rate),
                }
            )
            {
                var bow = new Node("Bow", new Node("Layer").Add<ScreenSpace>().Node) { Size = new Vector2(600, 450) };
                bow.Add<Picture>().Sprite = Sprite.Get(GameBoot.Icon);
                bow.Rotate(360, 2).Loops(-1);
                var clock = bow.Add<FrameClock>();
                window.Run();
                var times = clock.Milliseconds.Skip(Warming).Order().ToList();
                Console.WriteLine(
                    $"{rate} Hz: median {times[Counted / 2]:0.00} ms, 9 of 10 from {times[Counted / 20]:0.00} to {times[^(Counted / 20)]:0.00} ms"
                );
            }
            App.Abandon();
            data.Delete(recursive: true);
        }
        return 0;
    }

    private sealed class FrameClock : Component
    {
        private long _last = Stopwatch.GetTimestamp();

        public List<double> Milliseconds { get; } = [];

        protected override void Update()
        {
            var (last, now) = (_last, _last = Stopwatch.GetTimestamp());
            Milliseconds.Add(Stopwatch.GetElapsedTime(last, now).TotalMilliseconds);
            if (Milliseconds.Count == Warming + Counted)
                App.Quit();
        }
    }
}
