/*
 * Compares popups by the time they cost, in two layers. MeasurePopups runs named benchmarks in new
 * processes, reads their output and prints the summaries. MeasureIdlePopups and
 * MeasurePopupOpenings play the game and print the raw measurements, the latter through
 * PopupOpeningProfiler. The layers are joined only by text: lines of four fields, separated by
 * tabs, with a name, a number, the CPU time and the clock time. A change to this format has to be
 * made on both sides.
 */
using System.Diagnostics;
using System.Globalization;

namespace Workbench;

/// <summary>
/// Measures the CPU time of popups while they open and while they are idle. The benchmark controls the game's clock, so that each run shows
/// the same popups.
/// </summary>
internal static class PopupBenchmark
{
    private const int MeasuredSeconds = 24,
        RunsPerMeasurement = 4;
    private const double MaxFrameMsWhilePopupOpens = 16;
    /// <summary>
    /// Printed as the name of a measurement and used again as the key to find it, so both sides
    /// need the same text.
    /// </summary>
    private const string IdleBoardMeasurementName = "the idle board";
    private const string GameStartScript =
        "start; equip 16 3; cheat SkipIntroductions; step 5; key Escape; step 5; cheat SetEventTime EventID=4 Moment=Start; step 3";

    /// <summary>
    /// Compared with the names from PopupOpeners. A name without an opener there is passed over
    /// without an error.
    /// </summary>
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

    public static void MeasurePopups()
    {
        PrintPopupOpeningTimes();
        PrintIdlePopupCpuUsage();
    }

    private static void PrintPopupOpeningTimes()
    {
        // Each popup is judged by its slowest frame. The maxima of CPU and clock time are taken
        // separately, so they can belong to different frames.
        var popups = MeasureMinTimesOfSeveralRuns(Benchmark.PopupOpeningsBenchmarkName)
            .Select(frames => (Name: frames.Key, Cpu: frames.Max(frame => frame.Cpu), Clock: frames.Max(frame => frame.Clock)))
            .OrderByDescending(popup => popup.Cpu)
            .ToList();
        var slowPopupCount = popups.Count(popup => popup.Cpu > MaxFrameMsWhilePopupOpens);
        Console.WriteLine(
            $"popups with a frame over {MaxFrameMsWhilePopupOpens} ms while they open: {slowPopupCount} of {popups.Count} (target: none)"
        );
        Console.WriteLine(
            "  the longest, and by the clock: " + string.Join(", ", popups.Select(popup => $"{popup.Name} {popup.Cpu:0} {popup.Clock:0}"))
        );
    }

    private static void PrintIdlePopupCpuUsage()
    {
        var costs = MeasureMinTimesOfSeveralRuns(Benchmark.IdlePopupsBenchmarkName);
        // Sums the seconds of the board as the base for the ratios: a popup with 1200 ms against
        // 1000 ms for the board prints 1.20.
        var board = costs[IdleBoardMeasurementName].Sum(second => second.Cpu);
        foreach (var popup in costs.Where(seconds => seconds.Key != IdleBoardMeasurementName))
            Console.WriteLine($"{popup.Key}: open, to the idle board: {popup.Sum(second => second.Cpu) / board:0.00} (at most 1.3)");
    }

    /// <summary>Returns the minimum of several runs for each frame or second, because other programs can only make frames slower.</summary>
    private static ILookup<string, (double Cpu, double Clock)> MeasureMinTimesOfSeveralRuns(string benchmarkName)
    {
        var lines = Enumerable
            .Range(0, RunsPerMeasurement)
            .SelectMany(_ => Benchmark.RunInNewProcess(benchmarkName, usesOptimizedCode: true).Split('\n'));
        // Other output of the process, such as messages or empty lines, is dropped here because it
        // does not have four fields.
        var measurements = lines.Select(line => line.Split('\t')).Where(fields => fields.Length == 4);
        // Lines with the same name and number belong to the same moment in different runs. A
        // moment that is missing from a run is left out, as its minimum would come from fewer
        // values. CPU times of 9, 7.5, 8 and 12 ms become 7.5.
        return measurements
            .GroupBy(fields => (Name: fields[0], Number: fields[1]), fields => (Cpu: ParseNumber(fields[2]), Clock: ParseNumber(fields[3])))
            .Where(runs => runs.Count() == RunsPerMeasurement)
            .ToLookup(runs => runs.Key.Name, runs => (runs.Min(run => run.Cpu), runs.Min(run => run.Clock)));

        static double ParseNumber(string text) => double.Parse(text, CultureInfo.InvariantCulture);
    }

    /// <summary>Prints the CPU time of each second without input, on the board and with an open popup.</summary>
    public static void MeasureIdlePopups(GameWindow window)
    {
        const string CloseInvitationAndOpenSeasonPass = "key Escape";
        // The three measurements share one game, and each script continues from the screen that
        // the previous one left, so their order matters.
        using (var game = new HeadlessGame())
        {
            game.ShowInWindow(window);
            PrintCpuTimes(game, IdleBoardMeasurementName, GameStartScript);
            PrintCpuTimes(game, "an invitation", "tap HomeButton; wait SeasonPassStartPopup");
            PrintCpuTimes(game, "the season pass", CloseInvitationAndOpenSeasonPass);
        }
        // A new game is needed because this script changes a setting before its start command.
        using (var game = new HeadlessGame())
        {
            game.ShowInWindow(window);
            PrintCpuTimes(
                game,
                "an invitation with a figure",
                $"setting OnlyFeatures Rush; {GameStartScript}; tap HomeButton; wait RecurringEventPopup"
            );
        }

        static void PrintCpuTimes(HeadlessGame game, string screen, string scriptToOpenIt)
        {
            game.PlayScript(scriptToOpenIt);
            // These 16 seconds let the opening and its aftermath pass, so that only the idle
            // screen is measured.
            game.RunFor(4 + CpuTime.WarmUpSeconds);
            for (var second = 0; second < MeasuredSeconds; second++)
            {
                var clock = Stopwatch.StartNew();
                var cpu = CpuTime.MeasureMs(() => game.RunFor(1));
                // The culture must be invariant, because ParseNumber expects a decimal point. The
                // second serves as the number that matches the lines of different runs.
                Console.WriteLine(FormattableString.Invariant($"{screen}\t{second}\t{cpu:0.0}\t{clock.Elapsed.TotalMilliseconds:0.0}"));
            }
        }
    }

    /// <summary>Opens the largest popups of the home screen, and those that open automatically for a returning player.</summary>
    public static void MeasurePopupOpenings(GameWindow window)
    {
        using var game = new MultithreadedGame();
        game.ShowInWindow(window);
        // The game does not preload these files while the benchmark controls its clock.
        Sprite.Preload("startup", "ui", "items");
        // Loading happens before the profiler is attached, so these files do not burden the frames
        // of the first popups.
        ViewFactory.PreloadAllFiles();
        game.Start().SetPlayerLevelAndBoosters(level: 16, boosters: 3);
        var frames = new PopupOpeningProfiler();
        // Attached before the restart, so that the popups which open by themselves afterwards are
        // recorded too.
        game.FrameCompleted += frames.MeasureFrame;
        game.Restart(PopupGallery.SecondsFromGameStartToSecondSunday);
        CloseAll();
        game.Tap("HomeButton");
        CloseAll();
        // The openers start from the home screen, which the tap above has opened. Closing
        // everything after each one lets the next popup open alone.
        foreach (var (_, open) in PopupOpeners.GetHomePopupOpeners(game).Where(popup => LargePopups.Contains(popup.Name)))
        {
            open();
            CloseAll();
        }
        // Printing waits until the end, so that console output does not add to the frame times.
        frames.PrintMeasurements();

        // Closing a popup can bring up another one, so this repeats until none is left, but at
        // most eight times in case one keeps coming back.
        void CloseAll()
        {
            Settle();
            for (var tries = 0; tries < 8 && game.PopupName != "none"; tries++)
            {
                game.CloseTopPopup();
                Settle();
            }
        }
        // Also gives an opened popup the time in which its frames are recorded, before CloseAll
        // closes it.
        void Settle()
        {
            game.RunFor(1);
            game.RunUntil(() => !Pointer.IsBlocked, 30);
            game.RunFor(0.5f);
        }
    }

    /// <summary>Runs background jobs on other threads, as for a player, but does not wait for real time between frames.</summary>
    private sealed class MultithreadedGame() : HeadlessGame(isDeveloper: true)
    {
        protected override void OnGameStarting()
        {
            base.OnGameStarting();
            // Set after the base method, so that this value has the last word.
            BackgroundJobs.RunsJobsOnCallingThread = false;
        }
    }
}
