using System.Diagnostics;
using System.Globalization;

namespace Workbench;

// What a popup costs as it opens and while it stands. Played by script: in virtual time each run shows the same popups.
internal sealed partial class Benchmark
{
    private const int SecondsAtRest = 12,
        ListedSeconds = 24,
        Runs = 4;
    private const double LongestFrame = 16;
    private const string IdleBoard = "the idle board";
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

    private static void MeasurePopups()
    {
        ReportOpenings();
        ReportRest();
    }

    private static void ReportOpenings()
    {
        var popups = LeastOfRuns(OnlyOpenings)
            .Select(frames => (Name: frames.Key, Cpu: frames.Max(frame => frame.Cpu), Clock: frames.Max(frame => frame.Clock)))
            .OrderByDescending(popup => popup.Cpu)
            .ToList();
        var late = popups.Count(popup => popup.Cpu > LongestFrame);
        Console.WriteLine($"popups that open: {late} of {popups.Count} have a frame over {LongestFrame} ms (none)");
        Console.WriteLine(
            "  the longest, and by the clock: " + string.Join(", ", popups.Select(popup => $"{popup.Name} {popup.Cpu:0} {popup.Clock:0}"))
        );
    }

    private static void ReportRest()
    {
        var costs = LeastOfRuns(OnlyRest);
        var board = costs[IdleBoard].Sum(second => second.Cpu);
        foreach (var popup in costs.Where(seconds => seconds.Key != IdleBoard))
            Console.WriteLine($"{popup.Key}: open, to the idle board: {popup.Sum(second => second.Cpu) / board:0.00} (at most 1.3)");
    }

    /// <summary>
    /// Others who use the machine can only make a frame or a second longer, and never the same one each time. So of each the least counts. In
    /// virtual time all runs are alike, except that a popup waits for its pictures some frames longer where other cores are slower.
    /// </summary>
    private static ILookup<string, (double Cpu, double Clock)> LeastOfRuns(string part)
    {
        return Enumerable
            .Range(0, Runs)
            .SelectMany(_ => RunApart(part, asPublished: true).Split('\n'))
            .Select(line => line.Split('\t'))
            .Where(fields => fields.Length == 4)
            .GroupBy(fields => (What: fields[0], Number: fields[1]), fields => (Cpu: Number(fields[2]), Clock: Number(fields[3])))
            .Where(runs => runs.Count() == Runs)
            .ToLookup(runs => runs.Key.What, runs => (runs.Min(run => run.Cpu), runs.Min(run => run.Clock)));

        static double Number(string text) => double.Parse(text, CultureInfo.InvariantCulture);
    }

    /// <summary>What each second takes while nobody touches anything, on the board and with a popup.</summary>
    private static void ListRest(GameWindow window)
    {
        using (var game = new HeadlessGame())
        {
            Watch(game, window);
            List(game, IdleBoard, Begin);
            List(game, "an invitation", "tap HomeButton; wait SeasonPassStartPopup");
            List(game, "the season pass", "key Escape");
        }
        using (var game = new HeadlessGame())
        {
            Watch(game, window);
            List(game, "an invitation with a figure", $"setting OnlyFeatures Rush; {Begin}; tap HomeButton; wait RecurringEventPopup");
        }

        static void List(HeadlessGame game, string what, string script)
        {
            Play(game, script);
            game.Step(4 + SecondsAtRest);
            for (var second = 0; second < ListedSeconds; second++)
            {
                var clock = Stopwatch.StartNew();
                var cpu = CpuOfFrames(() => game.Step(1), frames: 1);
                Console.WriteLine(FormattableString.Invariant($"{what}\t{second}\t{cpu:0.0}\t{clock.Elapsed.TotalMilliseconds:0.0}"));
            }
        }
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
    private sealed class ThreadedGame() : HeadlessGame(developer: true)
    {
        protected override void OnBoot()
        {
            base.OnBoot();
            BackgroundJobs.Inline = false;
        }
    }

    private static void Play(HeadlessGame game, string script) => new Script(game, TextWriter.Null).Play(script);

    private static void Watch(HeadlessGame game, GameWindow window) =>
        game.AfterFrame += () =>
        {
            window.PollEvents();
            window.Show();
        };

    /// <summary>The least of several times: others who use the machine can only make it more.</summary>
    private static double CpuAtRest(HeadlessGame game)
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
