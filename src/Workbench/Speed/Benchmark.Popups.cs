using System.Diagnostics;

namespace Workbench;

// What a popup costs as it opens and while it stands. Played by script: in virtual time each run shows the same pictures.
internal sealed partial class Benchmark
{
    private const string OnlyPopups = "popups";
    private const int SecondsAtRest = 12;
    private const double LongestFrame = 16;

    private static void MeasurePopups(GameWindow window)
    {
        const string Begin =
            "start; equip 16 3; cheat SkipIntroductions; step 5; key Escape; step 5; cheat SetEventTime EventID=4 Moment=Start; step 3";
        double board;
        using (var game = new PlayedGame())
        {
            var times = Watch(game);
            Play(game, Begin);
            board = CpuOfFrame(game);
            Open(game, times, "an invitation", "tap HomeButton; wait SeasonPassGenericPopup");
            Open(game, times, "the season pass", "key Escape");
        }
        using (var game = new PlayedGame())
            Open(
                game,
                Watch(game),
                "an invitation with a figure",
                $"setting OnlyFeatures Rush; {Begin}; tap HomeButton; wait RushInvitation"
            );

        List<double> Watch(PlayedGame game)
        {
            var (times, watch) = (new List<double>(), Stopwatch.StartNew());
            game.AfterFrame += () =>
            {
                window.PollEvents();
                window.Show();
                if (PopupManager.IsAnyPopupActive())
                    times.Add(watch.Elapsed.TotalMilliseconds);
                watch.Restart();
            };
            return times;
        }

        void Play(PlayedGame game, string script) => new Script(game, TextWriter.Null).Play(script);

        double CpuOfFrame(PlayedGame game)
        {
            game.Step(SecondsAtRest);
            var before = Process.GetCurrentProcess().TotalProcessorTime;
            game.Frames(MeasuredFrames);
            return (Process.GetCurrentProcess().TotalProcessorTime - before).TotalMilliseconds / MeasuredFrames;
        }

        void Open(PlayedGame game, List<double> times, string what, string script)
        {
            times.Clear();
            Play(game, script);
            game.Step(4);
            var (late, longest) = (times.Count(time => time > LongestFrame), times.Max());
            Console.WriteLine(
                $"{what} to the idle board: {CpuOfFrame(game) / board:0.00} (at most 1.3); while it opens {late} frames take over {LongestFrame} ms, "
                    + $"the longest {longest:0} ms (none on a machine that is not busy)"
            );
        }
    }
}
