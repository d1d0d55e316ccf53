/*
 * Lets a simulated player play for an hour of game time and reports the frames that took long, the
 * memory use and the garbage collections. The loop at the end drives the game in rounds, while the
 * FrameCompleted handler measures each frame that those rounds produce. Both use GetPlayedMinutes,
 * which follows the game's clock and not real time. Slow frames are collected during play and
 * printed after the summary.
 */
namespace Workbench;

/// <summary>Measures an hour of simulated play, which starts with a save after a week of play. This takes a quarter of an hour.</summary>
internal static class HourOfPlayBenchmark
{
    private const int TotalPlayMinutes = 60,
        MinutesPerPlaySession = 5,
        SlowFrameMilliseconds = 33;

    public static void MeasureHourOfPlay(GameWindow window)
    {
        using var game = SimulatedPlayerSave
            .Read(SimulatedPlayerSave.VersionsWithStoredSave.Last())
            .StartGameWithSave(game => game.ShowInWindow(window));
        BackgroundJobs.RunsJobsOnCallingThread = false;
        game.SplitsLongFramesIntoNormalOnes = true;
        List<float> frameTimes = [];
        List<string> slowFrames = [];
        var nextReportMinute = 0;
        var cpuTimer = new ThreadCpuTimer();
        var startTime = game.PlayedSeconds;
        double GetPlayedMinutes() => (game.PlayedSeconds - startTime) / 60;
        game.FrameCompleted += () =>
        {
            // The timer gives the time since its last call, so it has to be read in every frame; a
            // skipped frame would be added to the next one.
            var frameTime = (float)cpuTimer.GetCpuMillisecondsSinceLastCall();
            frameTimes.Add(frameTime);
            if (frameTime > SlowFrameMilliseconds)
            {
                // Without a GameRoot instance the comparison is null != false, which is true, so
                // such a frame also counts as hidden.
                var isHidden = GameRoot.Instance?.IsLoadingScreenActive() != false;
                slowFrames.Add(
                    $"  {frameTime:0} ms after {GetPlayedMinutes():0.0} min: {game.ScreenName} {game.PopupName}{(isHidden ? ", behind the curtain" : "")}"
                );
            }
            // The limit starts at 0, so the first frame already prints a report; the next ones
            // follow after 10, 20 and more minutes.
            if (GetPlayedMinutes() < nextReportMinute)
                return;
            Console.WriteLine($"after {nextReportMinute} min {Benchmark.DescribeMemoryUsage()}");
            nextReportMinute += 10;
            game.LogMessages.Clear();
        };
        var player = new SimulatedPlayer(game) { SpendsGems = true };
        while (GetPlayedMinutes() < TotalPlayMinutes)
        {
            // The visits below use up part of the five minutes, and PlayUntil fills the rest. The
            // hour is only checked between rounds, so the last round can end after it.
            var roundEnd = GetPlayedMinutes() + MinutesPerPlaySession;
            game.User.ChangeEnergy(60);
            player.StartPlaySession();
            player.VisitHomeScreen(_ => { }, [], () => { });
            player.PlayBoardWeek(maxMinutes: 2);
            player.PlayUntil(() => GetPlayedMinutes() > roundEnd);
            player.ClaimDailyChallengeRewards();
        }
        // The counts overlap: a frame of 120 ms is in all three.
        int CountFramesOver(int milliseconds) => frameTimes.Count(time => time > milliseconds);
        Console.WriteLine(
            $"{frameTimes.Count} frames: {CountFramesOver(16)} take over 16 ms, {CountFramesOver(33)} over 33, "
                + $"{CountFramesOver(100)} over 100; {GC.CollectionCount(0)} garbage collections, {GC.CollectionCount(2)} of them whole"
        );
        slowFrames.ForEach(Console.WriteLine);
    }
}
