using System.Diagnostics;

namespace Workbench;

// What a popup costs as it opens and while it stands. Played by script: in virtual time each run shows the same pictures.
internal sealed partial class Benchmark
{
    private const int SecondsAtRest = 12;
    private const double LongestFrame = 16;
    private const string Begin =
        "start; equip 16 3; cheat SkipIntroductions; step 5; key Escape; step 5; cheat SetEventTime EventID=4 Moment=Start; step 3";

    private static void MeasurePopups(GameWindow window)
    {
        double board;
        using (var game = new PlayedGame())
        {
            var times = Watch(game, window);
            Play(game, Begin);
            board = CpuAtRest(game);
            Open(game, times, "an invitation", "tap HomeButton; wait SeasonPassGenericPopup");
            Open(game, times, "the season pass", "key Escape");
        }
        using (var game = new PlayedGame())
        {
            var times = Watch(game, window);
            Play(game, $"setting OnlyFeatures Rush; {Begin}");
            Open(game, times, "an invitation with a figure", "tap HomeButton; wait RecurringEventPopup");
        }

        void Open(PlayedGame game, List<double> times, string what, string script)
        {
            times.Clear();
            Play(game, script);
            game.Step(4);
            var (late, longest) = (times.Count(time => time > LongestFrame), times.Max());
            Console.WriteLine(
                $"{what} to the idle board: {CpuAtRest(game) / board:0.00} (at most 1.3); while it opens {late} of {times.Count} frames take over "
                    + $"{LongestFrame} ms, the longest {longest:0} ms (none on a machine that is not busy)"
            );
        }
    }

    private static void Play(PlayedGame game, string script) => new Script(game, TextWriter.Null).Play(script);

    /// <summary>Shows the game, and notes how long each frame with a popup takes.</summary>
    private static List<double> Watch(PlayedGame game, GameWindow window)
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

    /// <summary>The least of several times: others who use the machine can only make it more.</summary>
    private static double CpuAtRest(PlayedGame game)
    {
        game.Step(SecondsAtRest);
        return Enumerable.Range(0, 5).Min(_ => CpuOfFrames(() => game.Frames(MeasuredFrames), MeasuredFrames));
    }

    private static double CpuOfFrames(Action play, int frames)
    {
        var before = Environment.CpuUsage.TotalTime;
        play();
        return (Environment.CpuUsage.TotalTime - before).TotalMilliseconds / frames;
    }
}
