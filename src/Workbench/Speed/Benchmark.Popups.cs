namespace Workbench;

// What a popup costs as it opens and while it stands. Played by script: in virtual time each run shows the same pictures.
internal sealed partial class Benchmark
{
    private const int SecondsAtRest = 12;
    private const double LongestFrame = 16;
    private const string Begin =
        "start; equip 16 3; cheat SkipIntroductions; step 5; key Escape; step 5; cheat SetEventTime EventID=4 Moment=Start; step 3";

    private static readonly string[] LargePopups = ["Visit", "Leaderboard", "ItemCollection", "Calendar", "Shop", "ChallengeMain", "Wheel"];

    private static void MeasurePopups(GameWindow window)
    {
        double board;
        using (var game = new PlayedGame())
        {
            var times = Watch(game, window);
            // Where time is not virtual, the game itself reads these ahead.
            Sprite.Read("startup", "ui", "items");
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
        MeasureOpenings(window);

        void Open(PlayedGame game, List<double> times, string what, string script)
        {
            times.Clear();
            Play(game, script);
            game.Step(4);
            Console.WriteLine($"{what}: {DescribeLate(times)}; open, to the idle board: {CpuAtRest(game) / board:0.00} (at most 1.3)");
        }
    }

    /// <summary>The popups at home that have the most to build.</summary>
    private static void MeasureOpenings(GameWindow window)
    {
        using var game = new PlayedGame(developer: true);
        var times = Watch(game, window);
        game.Start().Equip(16, 3);
        game.Reopen(Gallery.WeekAndSunday);
        CloseAll();
        game.Tap("HomeButton");
        CloseAll();
        var (all, late) = (new List<double>(), "");
        foreach (var (name, open) in PopupTour.AtHome(game).Where(popup => LargePopups.Contains(popup.Name)))
        {
            times.Clear();
            open();
            Settle();
            all.AddRange(times);
            if (times.Max() > LongestFrame)
                late += $", {name} {times.Max():0}";
            CloseAll();
        }
        Console.WriteLine($"large popups at home: {DescribeLate(all)}{late}");

        void Settle()
        {
            game.Step(1);
            game.StepUntil(() => !Pointer.Blocked, 30);
            game.Step(0.5f);
        }
        void CloseAll()
        {
            Settle();
            for (var tries = 0; tries < 8 && PopupManager.GetActivePopup() is { } popup; tries++)
            {
                popup.ClosePopupClick();
                Settle();
            }
        }
    }

    private static string DescribeLate(List<double> times) =>
        $"{times.Count(time => time > LongestFrame)} of {times.Count} frames take over {LongestFrame} ms (none), the longest {times.Max():0} ms";

    private static void Play(PlayedGame game, string script) => new Script(game, TextWriter.Null).Play(script);

    /// <summary>Shows the game, and notes how long each frame with a popup takes.</summary>
    private static List<double> Watch(PlayedGame game, GameWindow window)
    {
        var (times, watch) = (new List<double>(), new ThreadWatch());
        game.AfterFrame += () =>
        {
            window.PollEvents();
            window.Show();
            var time = watch.Restart();
            if (PopupManager.IsAnyPopupActive())
                times.Add(time);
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
