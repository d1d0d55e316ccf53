/*
 * Measures popups in several separate processes and combines the results. MeasurePopups starts
 * these processes through RunInNewProcess and prints the summaries. MeasurePopupOpenings and
 * MeasureIdlePopups do the measuring and print lines of four tab-separated fields: name, number,
 * CPU time and clock time. MeasureMinTimesOfSeveralRuns matches such lines by name and number, so
 * a number must stand for the same moment in each run. For opening popups, PopupOpeningProfiler
 * builds that number from the opening, the loading phase and the frame.
 */
using System.Diagnostics;
using System.Globalization;

namespace Workbench;

// Measures the CPU time of popups while they open and while they are idle. The benchmark controls the game's clock, so that each run shows
// the same popups.
internal sealed partial class Benchmark
{
    private const int WarmUpSeconds = 12,
        MeasuredSeconds = 24,
        RunsPerMeasurement = 4;
    private const double MaxFrameMsWhilePopupOpens = 16;
    private const string IdleBoardMeasurementName = "the idle board";
    private const string GameStartScript =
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
        PrintPopupOpeningTimes();
        PrintIdlePopupCpuUsage();
    }

    private static void PrintPopupOpeningTimes()
    {
        // A popup is judged by its worst frame, after each frame has been reduced to its fastest
        // run. A frame that takes 18, 15, 17 and 16 ms of CPU time counts as 15 and stays under
        // the limit.
        var popups = MeasureMinTimesOfSeveralRuns(PopupOpeningsBenchmarkName)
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
        var costs = MeasureMinTimesOfSeveralRuns(IdlePopupsBenchmarkName);
        // Both sums cover the same 24 seconds, so they can be divided directly: 240 ms against 200
        // ms for the board gives 1.20.
        var board = costs[IdleBoardMeasurementName].Sum(second => second.Cpu);
        foreach (var popup in costs.Where(seconds => seconds.Key != IdleBoardMeasurementName))
            Console.WriteLine($"{popup.Key}: open, to the idle board: {popup.Sum(second => second.Cpu) / board:0.00} (at most 1.3)");
    }

    /// <summary>Returns the minimum of several runs for each frame or second, because other programs can only make frames slower.</summary>
    private static ILookup<string, (double Cpu, double Clock)> MeasureMinTimesOfSeveralRuns(string benchmarkName)
    {
        // This query is lazy, and each enumeration would start the processes again, so it must be
        // consumed just once, as ToLookup does below.
        var lines = Enumerable
            .Range(0, RunsPerMeasurement)
            .SelectMany(_ => RunInNewProcess(benchmarkName, usesOptimizedCode: true).Split('\n'));
        // Lines without exactly four fields, such as other console output, are dropped.
        var measurements = lines.Select(line => line.Split('\t')).Where(fields => fields.Length == 4);
        // Moments that are missing in some run are left out, because a minimum of fewer runs would
        // not compare. If a loading phase takes 7 frames in one run and 9 in the others, only its
        // first 7 count.
        return measurements
            .GroupBy(fields => (Name: fields[0], Number: fields[1]), fields => (Cpu: ParseNumber(fields[2]), Clock: ParseNumber(fields[3])))
            .Where(runs => runs.Count() == RunsPerMeasurement)
            .ToLookup(runs => runs.Key.Name, runs => (runs.Min(run => run.Cpu), runs.Min(run => run.Clock)));

        static double ParseNumber(string text) => double.Parse(text, CultureInfo.InvariantCulture);
    }

    /// <summary>Prints the CPU time of each second without input, on the board and with an open popup.</summary>
    private static void MeasureIdlePopups(GameWindow window)
    {
        const string CloseInvitationAndOpenSeasonPass = "key Escape";
        using (var game = new HeadlessGame())
        {
            ShowInWindow(game, window);
            PrintCpuTimes(game, IdleBoardMeasurementName, GameStartScript);
            PrintCpuTimes(game, "an invitation", "tap HomeButton; wait SeasonPassStartPopup");
            // The scripts build on each other, so the order matters: Escape acts on the invitation
            // that the step before left open.
            PrintCpuTimes(game, "the season pass", CloseInvitationAndOpenSeasonPass);
        }
        using (var game = new HeadlessGame())
        {
            ShowInWindow(game, window);
            PrintCpuTimes(
                game,
                "an invitation with a figure",
                $"setting OnlyFeatures Rush; {GameStartScript}; tap HomeButton; wait RecurringEventPopup"
            );
        }

        static void PrintCpuTimes(HeadlessGame game, string screen, string scriptToOpenIt)
        {
            PlayScript(game, scriptToOpenIt);
            // What the script opened gets 16 s of game time to come to rest before the 24 measured
            // seconds.
            game.RunFor(4 + WarmUpSeconds);
            for (var second = 0; second < MeasuredSeconds; second++)
            {
                var clock = Stopwatch.StartNew();
                // With frames: 1, the figure is the CPU time for the whole second of game time,
                // not for one of its frames.
                var cpu = MeasureCpuMsPerFrame(() => game.RunFor(1), frames: 1);
                Console.WriteLine(FormattableString.Invariant($"{screen}\t{second}\t{cpu:0.0}\t{clock.Elapsed.TotalMilliseconds:0.0}"));
            }
        }
    }

    /// <summary>Opens the largest popups of the home screen, and those that open automatically for a returning player.</summary>
    private static void MeasurePopupOpenings(GameWindow window)
    {
        using var game = new MultithreadedGame();
        ShowInWindow(game, window);
        // The game does not preload these files while the benchmark controls its clock.
        Sprite.Preload("startup", "ui", "items");
        ViewFactory.PreloadAllFiles();
        game.Start().SetPlayerLevelAndBoosters(level: 16, boosters: 3);
        // Created after the first start and before the restart, so that popups which open by
        // themselves after the restart are recorded, but nothing from the first start.
        var frames = new PopupOpeningProfiler();
        game.FrameCompleted += frames.MeasureFrame;
        game.Restart(PopupGallery.SecondsFromGameStartToSecondSunday);
        CloseAll();
        game.Tap("HomeButton");
        CloseAll();
        foreach (var (_, open) in PopupOpeners.GetHomePopupOpeners(game).Where(popup => LargePopups.Contains(popup.Name)))
        {
            // CloseAll begins by letting the game run, and the frames of the opening are recorded
            // during that time.
            open();
            CloseAll();
        }
        frames.PrintMeasurements();

        void CloseAll()
        {
            Settle();
            for (var tries = 0; tries < 8 && game.PopupName != "none"; tries++)
            {
                game.CloseTopPopup();
                Settle();
            }
        }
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
            // Set after the base method has run, so that this value holds whatever the base method
            // sets.
            BackgroundJobs.RunsJobsOnCallingThread = false;
        }
    }
}

/// <summary>Records the time of each frame while a popup opens.</summary>
internal sealed class PopupOpeningProfiler
{
    private const double MinMeasuredSecondsPerPopup = 1;

    private readonly ThreadCpuTimer _cpuTimer = new();
    private readonly Stopwatch _stopwatch = Stopwatch.StartNew();
    private readonly List<string> _measurementLines = [],
        _openedPopupNames = [];
    private BasePopup? _measuredPopup;
    private double _measuringStartTime;
    private bool _isLoadingPopupPictures;
    private int _loadingPhaseNumber,
        _frameNumberInPhase;

    /// <summary>
    /// Runs once after each frame. Both timers are read before any return, so that the time of
    /// skipped frames is not added to the next measured one. The first recorded frame is the one in
    /// which the popup came to the top, so work done in that frame is included.
    /// </summary>
    public void MeasureFrame()
    {
        var cpuMilliseconds = _cpuTimer.GetCpuMillisecondsSinceLastCall();
        var milliseconds = _stopwatch.Elapsed.TotalMilliseconds;
        _stopwatch.Restart();
        var popup = PopupManager.FindPopupInTopLayer<BasePopup>();
        if (popup != _measuredPopup)
        {
            // A popup whose opening animation has finished is not new: it was only covered by another popup.
            var wasOnlyCovered = popup is { IsOpeningAnimationFinished: true };
            // _measuredPopup keeps its old value, so the uncovered popup is skipped in its next
            // frames as well.
            if (wasOnlyCovered)
                return;
            StartMeasuring(popup);
        }
        if (popup is null)
            return;
        // Frames count until the opening is over and more than 1 s has passed: an opening of 0.4 s
        // is still measured for 1 s, one of 2 s to its end.
        var isMeasuredCompletely = !popup.IsOpening && Time.RealSeconds > _measuringStartTime + MinMeasuredSecondsPerPopup;
        if (isMeasuredCompletely)
            return;
        StartNewPhaseIfLoadingStartedOrEnded();
        AddMeasurement(cpuMilliseconds, milliseconds);
        _frameNumberInPhase++;
    }

    private void StartNewPhaseIfLoadingStartedOrEnded()
    {
        // Frames are numbered from 0 again when the popup's pictures start or finish loading, because the loading takes a different number
        // of frames in each run.
        if (_isLoadingPopupPictures == PixelPreloader.HasPendingRequests)
            return;
        _isLoadingPopupPictures = PixelPreloader.HasPendingRequests;
        _loadingPhaseNumber++;
        _frameNumberInPhase = 0;
    }

    private void AddMeasurement(double cpuMilliseconds, double milliseconds)
    {
        // The number consists of opening, phase and frame: the fourth frame of phase 1 in a
        // popup's second opening is 2.1.3. The opening count keeps a popup that opens twice from
        // producing the same key twice in one run.
        var name = _openedPopupNames[^1];
        var openingCount = _openedPopupNames.Count(openedPopup => openedPopup == name);
        _measurementLines.Add(
            FormattableString.Invariant(
                $"{name}\t{openingCount}.{_loadingPhaseNumber}.{_frameNumberInPhase}\t{cpuMilliseconds:0.0}\t{milliseconds:0.0}"
            )
        );
    }

    private void StartMeasuring(BasePopup? popup)
    {
        _measuredPopup = popup;
        _measuringStartTime = Time.RealSeconds;
        _loadingPhaseNumber = 0;
        _frameNumberInPhase = 0;
        _openedPopupNames.Add(popup?.GetType().Name ?? "");
    }

    /// <summary>
    /// Printing waits until the end, so that console output does not add to the measured frames.
    /// </summary>
    public void PrintMeasurements() => _measurementLines.ForEach(Console.WriteLine);
}
