/*
 * Holds three commands that let a simulated player use a headless game: play up to a goal, live
 * through several days, or touch things at random. Each creates and starts a game from its
 * arguments, hands it to a player class and turns the outcome into an exit code. A PlayException
 * is printed to the error output and gives 1. Reports are printed on failure as well, since they
 * show how far the player came.
 */
namespace Workbench;

internal static class Simulate
{
    [Command(
        "simulate [--from 1] [--level 10] [--tasks N] [--seed 1] [--no-lessons] [--developer] [--items] [--reports] [--shot FILE]",
        "Lets a simulated player play from the start to a level or a number of tasks, and prints what each level took."
    )]
    public static int Run(Arguments arguments)
    {
        // Level 10 is the goal if neither option is given. With --tasks alone the level has no
        // limit, so the tasks decide; with both, whichever is reached first ends the run.
        float tasks = arguments.Number("--tasks", float.MaxValue),
            level = arguments.Number("--level", arguments.Has("--tasks") ? float.MaxValue : 10);
        using var game = new HeadlessGame(
            seed: (int)arguments.Number("--seed", 1),
            developer: arguments.Has("--developer"),
            lessons: !arguments.Has("--no-lessons")
        );
        HeadlessEngine.SetStore(true);
        if (arguments.Has("--reports"))
            game.KeepJournal();
        game.Start();
        // The pattern both tests and names the number, so a start at level 1 calls no cheat.
        if (arguments.Number("--from", 1) is > 1 and var from)
            game.CallCheat(nameof(PlayerCheats.SkipToGameplayLevel), $"Level={from}");
        var player = new SimulatedPlayer(game);
        // Null without --reports, which is why later uses go through null checks.
        var books = arguments.Has("--reports") ? new CurrencyLedger(game) : null;
        try
        {
            player.PlayUntil(() => game.User.Level >= level || player.Diary.TaskCount >= tasks);
            game.Step(1);
            // Gaps in the ledger make the run fail even though the goal was reached. The finally
            // block below lists them.
            return books?.Gaps.Any() == true ? 1 : 0;
        }
        catch (PlayException failure)
        {
            Console.Error.WriteLine(failure.Message);
            return 1;
        }
        finally
        {
            // Runs after success and failure alike, so the diary of a broken run is printed too.
            Console.Write(player.Diary.Report(arguments.Has("--items")));
            Console.Write(books?.Report());
            foreach (string gap in books?.Gaps ?? [])
                Console.Error.WriteLine(gap);
            if (arguments.Text("--shot") is { } file)
                HeadlessEngine.Shot(file);
        }
    }

    [Command(
        "live [--days 7] [--once] [--pays] [--seed 1] [--from 2026-03-04] [--shot FILE] [--data DIR] [--window]",
        "Lets a simulated player live with the whole game, and prints what each day brought; once: one visit of nine minutes a day; pays: with the starter pack and the Gold Pass. \"play\" goes on with its data. In a window the memory is told, too."
    )]
    public static int Live(Arguments arguments)
    {
        using var game = new HeadlessGame(arguments.Text("--data"), (int)arguments.Number("--seed", 1), lessons: true);
        HeadlessEngine.SetStore(true);
        // The date is read as midnight UTC and independently of the computer's language, so the
        // same argument gives the same clock everywhere.
        if (arguments.Text("--from") is { } date)
            Device.VirtualClock = DateTime.SpecifyKind(
                DateTime.Parse(date, System.Globalization.CultureInfo.InvariantCulture),
                DateTimeKind.Utc
            );
        // Hooked in before the first day, so the days are played with the save check and the hold
        // times running after each frame.
        game.AfterFrame += new SaveAudit(game).Check;
        var waits = new HoldTimes(game);
        game.AfterFrame += waits.Watch;
        // Declared after the game, so it is disposed before it.
        using var window = arguments.Has("--window") ? new GameWindow(GameBoot.Title, GameBoot.Icon, waitForDisplay: false) : null;
        if (window != null)
            game.AfterFrame += () => Watch(window);
        var life = new DailyPlaySimulation(game, isBrief: arguments.Has("--once"), pays: arguments.Has("--pays"));
        try
        {
            for (var day = 1; day <= arguments.Number("--days", 7); day++)
            {
                life.LiveOneDay();
                // Printed after each day, so a long run shows its progress and keeps its output if
                // a later day fails.
                Console.Write(life.Diary.Report());
                if (window != null)
                    Console.WriteLine(Benchmark.DescribeMemory());
            }
            Console.Write($"{life.Events.Report()}\n{life.Report()}\n{waits.Report()}");
            // The command also fails if the days went through but some event was not in time.
            return life.Events.AreAllInTime ? 0 : 1;
        }
        catch (PlayException failure)
        {
            // The day that failed did not reach the print in the loop, so its diary is printed
            // here.
            Console.Write(life.Diary.Report());
            Console.Error.WriteLine(failure.Message);
            return 1;
        }
        finally
        {
            if (arguments.Text("--shot") is { } file)
                HeadlessEngine.Shot(file);
        }
    }

    // Drawing each frame would take as long as playing.
    private static void Watch(GameWindow window)
    {
        // Handles window events and draws on every 60th frame, and returns at once on the others.
        if (Time.Frame % 60 != 0)
            return;
        window.PollEvents();
        window.Show();
    }

    [Command(
        "touch [--minutes 60] [--seed 1] [--level 16]",
        "Touches whatever there is, with everything on; fails on a logged error, a lost or doubled item, and input held too long."
    )]
    public static int Touch(Arguments arguments)
    {
        // One seed serves both the game and the player, so a failing run can be tried again with
        // the same number.
        var seed = (int)arguments.Number("--seed", 1);
        using var game = new HeadlessGame(seed: seed);
        HeadlessEngine.SetStore(true);
        game.Start();
        // Needs the started game, and comes before the first touch, so the player begins with the
        // level and boosters in place.
        game.CallCheat(nameof(PlayerCheats.Equip), $"Level={arguments.Number("--level", 16)}", "Boosters=9");
        var player = new RandomPlayer(game, seed);
        try
        {
            player.Play(arguments.Number("--minutes", 60));
            return 0;
        }
        catch (PlayException failure)
        {
            Console.Error.WriteLine(failure.Message);
            return 1;
        }
        finally
        {
            // Also printed after a failure, where the visit counts show which screens had been
            // reached.
            Console.WriteLine(player.Report());
        }
    }
}
