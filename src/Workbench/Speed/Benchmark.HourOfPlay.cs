/*
 * Drives a stored save through an hour of simulated play and finds the frames that took too long.
 * The FrameCompleted handler and the player loop work side by side: the handler fills the lists
 * while the player's calls advance the game, and the loop decides what the player does until
 * PlayMinutes is reached. Slow frames are collected and printed after the totals, so their lines
 * do not interrupt the memory reports.
 */
namespace Workbench;

// An hour without a break, by somebody who has played for a week. In virtual time it takes a quarter of that.
internal sealed partial class Benchmark
{
    private const int PlayMinutes = 60,
        RoundMinutes = 5;

    private static void MeasureHourOfPlay(GameWindow window)
    {
        using var game = SimulatedSave.Read(SimulatedSave.Versions.Last()).StartGame(game => ShowInWindow(game, window));
        BackgroundJobs.RunsInline = false;
        game.SplitsLongFrames = true;
        var (times, slow, told, watch) = (new List<float>(), new List<string>(), 0, new ThreadCpuTimer());
        var start = game.PlayedSeconds;
        double Minutes() => (game.PlayedSeconds - start) / 60;
        game.FrameCompleted += () =>
        {
            var time = (float)watch.TakeElapsedMilliseconds();
            times.Add(time);
            if (time > 33)
                slow.Add(
                    $"  {time:0} ms after {Minutes():0.0} min: {game.ScreenName} {game.PopupName}{(MasterController.Instance?.IsLoadingScreenActive() != false ? ", behind the curtain" : "")}"
                );
            if (Minutes() < told)
                return;
            Console.WriteLine($"after {told} min {DescribeMemory()}");
            told += 10;
            // The log is emptied after each report, so a report includes only about ten minutes of
            // messages.
            game.LogMessages.Clear();
        };
        for (var player = new SimulatedPlayer(game) { SpendsGems = true }; Minutes() < PlayMinutes; )
        {
            // The board week may use up to 2 of the round's 5 minutes, and PlayUntil fills the
            // rest.
            var end = Minutes() + RoundMinutes;
            game.User.ChangeEnergy(60);
            player.StartPlaySession();
            player.VisitHomeIcons(_ => { }, [], () => { });
            player.PlayBoardWeek(maxMinutes: 2);
            player.PlayUntil(() => Minutes() > end);
            player.ClaimChallengeRewards();
        }
        // The limits overlap: a frame of 120 ms is counted in all three groups. The count for
        // generation 0 includes the larger collections, so the second number is part of the first.
        Console.WriteLine(
            $"{times.Count} frames: {times.Count(time => time > 16)} take over 16 ms, {times.Count(time => time > 33)} over 33, "
                + $"{times.Count(time => time > 100)} over 100; {GC.CollectionCount(0)} garbage collections, {GC.CollectionCount(2)} of them whole"
        );
        slow.ForEach(Console.WriteLine);
    }
}
