/*
 * Lets a simulated player play for 60 virtual minutes and reports slow frames, garbage collections
 * and memory. The AfterFrame handler does the measuring: it runs while the player's calls advance
 * the game, records the time of each frame and prints the memory use every 10 minutes. The loop
 * only steers the player, in rounds of about 5 minutes, and the totals are printed once it ends.
 */
namespace Workbench;

// An hour without a break, by somebody who has played for a week. In virtual time it takes a quarter of that.
internal sealed partial class Benchmark
{
    private const int MinutesOfPlay = 60,
        MinutesOfRound = 5;

    private static void MeasureHour(GameWindow window)
    {
        using var game = SimulatedSave.Read(SimulatedSave.Versions.Last()).Open(game => Watch(game, window));
        BackgroundJobs.Inline = false;
        game.IsSmooth = true;
        var (times, slow, told, watch) = (new List<float>(), new List<string>(), 0, new ThreadWatch());
        var start = game.PlayedSeconds;
        double Minutes() => (game.PlayedSeconds - start) / 60;
        game.AfterFrame += () =>
        {
            var time = (float)watch.Restart();
            times.Add(time);
            // A missing MasterController also counts as behind the curtain, because null != false
            // is true.
            if (time > 33)
                slow.Add(
                    $"  {time:0} ms after {Minutes():0.0} min: {game.ScreenName} {game.PopupName}{(MasterController.Instance?.IsLoadingScreensActive() != false ? ", behind the curtain" : "")}"
                );
            // told is the minute of the next report. It starts at 0, so the first frame reports at
            // once, and then goes to 10, 20 and so on.
            if (Minutes() < told)
                return;
            Console.WriteLine($"after {told} min {DescribeMemory()}");
            told += 10;
            game.Messages.Clear();
        };
        for (var player = new SimulatedPlayer(game) { SpendsGems = true }; Minutes() < MinutesOfPlay; )
        {
            // The hour is checked only between rounds, so the last round is played to its end even
            // if that is after minute 60.
            var end = Minutes() + MinutesOfRound;
            game.User.ChangeEnergy(60);
            player.BeginSitting();
            player.LookAround(_ => { }, [], () => { });
            player.VisitBoardWeek(longestMinutes: 2);
            player.PlayUntil(() => Minutes() > end);
            player.ClaimChallenge();
        }
        Console.WriteLine(
            $"{times.Count} frames: {times.Count(time => time > 16)} take over 16 ms, {times.Count(time => time > 33)} over 33, "
                + $"{times.Count(time => time > 100)} over 100; {GC.CollectionCount(0)} garbage collections, {GC.CollectionCount(2)} of them whole"
        );
        slow.ForEach(Console.WriteLine);
    }
}
