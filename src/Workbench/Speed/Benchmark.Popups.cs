using System.Diagnostics;
using System.Globalization;

namespace Workbench;

// What a popup costs as it opens and while it stands. Played by script: in virtual time each run shows the same popups.
internal sealed partial class Benchmark
{
    private const int SecondsAtRest = 12,
        FramesAtRest = 600,
        Runs = 3;
    private const double LongestFrame = 16,
        OpeningSeconds = 1;
    private const string Begin =
        "start; equip 16 3; cheat SkipIntroductions; step 5; key Escape; step 5; cheat SetEventTime EventID=4 Moment=Start; step 3";

    private static readonly string[] LargePopups =
    [
        "Visit",
        "Leaderboard",
        "ItemCollection",
        "Calendar",
        "Shop",
        "ChallengeMain",
        "Wheel",
        "SeasonMain",
    ];

    private static void MeasurePopups(GameWindow window)
    {
        ReportOpenings();
        double board;
        using (var game = new PlayedGame())
        {
            Watch(game, window);
            Play(game, Begin);
            board = CpuAtRest(game);
            Compare(game, "an invitation", "tap HomeButton; wait SeasonPassGenericPopup");
            Compare(game, "the season pass", "key Escape");
        }
        using (var game = new PlayedGame())
        {
            Watch(game, window);
            Play(game, $"setting OnlyFeatures Rush; {Begin}");
            Compare(game, "an invitation with a figure", "tap HomeButton; wait RecurringEventPopup");
        }

        void Compare(PlayedGame game, string what, string script)
        {
            Play(game, script);
            game.Step(4);
            Console.WriteLine($"{what}: open, to the idle board: {CpuAtRest(game) / board:0.00} (at most 1.3)");
        }
    }

    /// <summary>Of each frame the least of several runs: others who use the machine can only make it longer.</summary>
    private static void ReportOpenings()
    {
        var popups = Enumerable
            .Range(0, Runs)
            .SelectMany(_ => RunApart(OnlyOpenings, asPublished: true).Split('\n'))
            .Select(line => line.Split('\t'))
            .Where(fields => fields.Length == 4)
            .GroupBy(fields => (Popup: fields[0], Frame: fields[1]), fields => (Cpu: Number(fields[2]), Clock: Number(fields[3])))
            // Where other cores are slower, a popup waits for its pictures some frames longer.
            .Where(runs => runs.Count() == Runs)
            .GroupBy(runs => runs.Key.Popup, runs => (Cpu: runs.Min(run => run.Cpu), Clock: runs.Min(run => run.Clock)))
            .Select(frames => (Name: frames.Key, Cpu: frames.Max(frame => frame.Cpu), Clock: frames.Max(frame => frame.Clock)))
            .OrderByDescending(popup => popup.Cpu)
            .ToList();
        var late = popups.Count(popup => popup.Cpu > LongestFrame);
        Console.WriteLine($"popups that open: {late} of {popups.Count} have a frame over {LongestFrame} ms (none)");
        Console.WriteLine(
            "  the longest, and by the clock: " + string.Join(", ", popups.Select(popup => $"{popup.Name} {popup.Cpu:0} {popup.Clock:0}"))
        );

        static double Number(string text) => double.Parse(text, CultureInfo.InvariantCulture);
    }

    /// <summary>Opens those at home that have the most to build, and with them whatever comes by itself to somebody who returns.</summary>
    private static void ListOpenings(GameWindow window)
    {
        using var game = new ThreadedGame();
        Watch(game, window);
        // Where time is not virtual, the game itself reads these ahead.
        Sprite.Read("startup", "ui", "items");
        Views.Read();
        game.Start().Equip(16, 3);
        var frames = new OpeningFrames();
        game.AfterFrame += frames.Note;
        game.Reopen(Gallery.WeekAndSunday);
        CloseAll();
        game.Tap("HomeButton");
        CloseAll();
        foreach (var (_, open) in PopupTour.AtHome(game).Where(popup => LargePopups.Contains(popup.Name)))
        {
            open();
            CloseAll();
        }
        frames.Print();

        void CloseAll()
        {
            Settle();
            for (var tries = 0; tries < 8 && game.PopupName != "none"; tries++)
            {
                game.Dismiss();
                Settle();
            }
        }
        void Settle()
        {
            game.Step(1);
            game.StepUntil(() => !Pointer.Blocked, 30);
            game.Step(0.5f);
        }
    }

    /// <summary>The town answers and files are read on other threads, as for a player, but no frame waits for the clock.</summary>
    private sealed class ThreadedGame() : PlayedGame(developer: true)
    {
        protected override void OnBoot()
        {
            base.OnBoot();
            Jobs.Inline = false;
        }
    }

    private static void Play(PlayedGame game, string script) => new Script(game, TextWriter.Null).Play(script);

    private static void Watch(PlayedGame game, GameWindow window) =>
        game.AfterFrame += () =>
        {
            window.PollEvents();
            window.Show();
        };

    /// <summary>
    /// The least of several times: others who use the machine can only make it more. Each is long enough for what happens now and then, such as a
    /// hint or a gesture.
    /// </summary>
    private static double CpuAtRest(PlayedGame game)
    {
        game.Step(SecondsAtRest);
        return Enumerable.Range(0, 3).Min(_ => CpuOfFrames(() => game.Frames(FramesAtRest), FramesAtRest));
    }

    private static double CpuOfFrames(Action play, int frames)
    {
        var before = Environment.CpuUsage.TotalTime;
        play();
        return (Environment.CpuUsage.TotalTime - before).TotalMilliseconds / frames;
    }
}
