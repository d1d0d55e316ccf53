/*
 * Lets simulated players play a headless game from three console commands: without breaks up to a
 * level or task count, day by day, or with random input. Each command sets up the game and what
 * observes it first, then plays inside a try block. A HeadlessGameException ends the play, goes to
 * the error output and makes the exit code 1. The finally blocks run after success and failure
 * alike, while the game still exists, because it is disposed only when the method is left.
 */
namespace Workbench;

internal static class SimulationCommands
{
    [Command(
        "simulate [--from 1] [--level 10] [--tasks N] [--seed 1] [--no-lessons] [--hasty] [--developer] [--items] [--reports] [--shot FILE]",
        "Lets a simulated player play without breaks, and prints what happened in each level.",
        "--from 1  The level to start at",
        "--level 10  The level to stop at",
        "--tasks N  The number of tasks to stop after",
        "--seed 1  The seed for random numbers",
        "--no-lessons  Switches off the tutorials",
        "--hasty  The player taps as soon as the pointer is not blocked, and hardly waits",
        "--developer  Switches on the debug panel",
        "--items  Also prints the items of each level",
        "--reports  Also prints the sources and costs of each currency, as reported to analytics",
        "--shot FILE  Takes a picture of the screen at the end"
    )]
    public static int Run(CommandArguments arguments)
    {
        // Without --tasks the limit is so high that only the level ends the run.
        var maxTasks = arguments.GetOptionNumber("--tasks", float.MaxValue);
        // The default of level 10 holds only if --tasks is absent. "--tasks 5" alone plays five
        // tasks at whatever level, and with both options the run ends at whichever limit is
        // reached first.
        var targetLevel = arguments.GetOptionNumber("--level", arguments.HasOption("--tasks") ? float.MaxValue : 10);
        using var game = new HeadlessGame(
            seed: (int)arguments.GetOptionNumber("--seed", 1),
            isDeveloper: arguments.HasOption("--developer"),
            hasTutorials: !arguments.HasOption("--no-lessons")
        );
        HeadlessGame.SetPaymentStoreEnabled(true);
        // The journal must be running before the start, or it would miss what the game reports
        // while starting.
        if (arguments.HasOption("--reports"))
            game.StartAnalyticsReportJournal();
        game.Start();
        var startLevel = arguments.GetOptionNumber("--from", 1);
        // The cheat acts on a running game, so it comes after the start. Level 1 or lower leaves
        // the new game as it is.
        if (startLevel > 1)
            game.CallCheat(nameof(PlayerCheats.SkipToGameplayLevel), $"Level={startLevel}");
        var player = new SimulatedPlayer(game, arguments.HasOption("--hasty"));
        var ledger = arguments.HasOption("--reports") ? new CurrencyLedger(game) : null;
        try
        {
            player.PlayUntil(() => game.User.Level >= targetLevel || player.PlayerLevelLog.CompletedTaskCount >= maxTasks);
            game.RunFor(1);
            // Without --reports there is no ledger, the comparison with true fails on null, and
            // the exit code is 0. With it, a single unreported balance change makes the run fail.
            return ledger?.UnreportedBalanceChanges.Any() == true ? 1 : 0;
        }
        catch (HeadlessGameException failure)
        {
            Console.Error.WriteLine(failure.Message);
            return 1;
        }
        finally
        {
            // Printed after a failure too, so that the levels played before it can be examined.
            Console.Write(player.PlayerLevelLog.CreateReport(arguments.HasOption("--items")));
            Console.Write(ledger?.CreateReport());
            foreach (string change in ledger?.UnreportedBalanceChanges ?? [])
                Console.Error.WriteLine(change);
            // The picture shows the screen as the run left it, which after a failure is the moment
            // of the failure.
            if (arguments.FindOptionValue("--shot") is { } file)
                HeadlessEngine.SaveScreenshot(file);
        }
    }

    [Command(
        "live [--days 7] [--once] [--pays] [--hasty] [--close-lessons] [--seed 1] [--from 2026-03-04] [--shot FILE] [--data DIR] [--window]",
        "Lets a simulated player play every day, with all features switched on, and prints what happened on each day.",
        "--days 7  The number of days",
        "--once  Plays only once a day, for nine minutes",
        "--pays  Buys the starter pack and the Gold Pass",
        "--hasty  The player taps as soon as the pointer is not blocked, and hardly waits",
        "--close-lessons  The player closes every tutorial except the intro",
        "--seed 1  The seed for random numbers",
        "--from 2026-03-04  The first day",
        "--shot FILE  Takes a picture of the screen at the end",
        "--data DIR  Saves the game in this folder, so that \"play --data DIR\" can continue it",
        "--window  Shows the game in a window, and also prints its memory use"
    )]
    public static int Live(CommandArguments arguments)
    {
        using var game = new HeadlessGame(
            arguments.FindOptionValue("--data"),
            (int)arguments.GetOptionNumber("--seed", 1),
            hasTutorials: true
        );
        HeadlessGame.SetPaymentStoreEnabled(true);
        // A parsed date such as 2026-03-04 has no time zone. Marking it as UTC keeps the clock
        // time, so the first day begins at midnight UTC instead of being shifted by the local
        // offset.
        if (arguments.FindOptionValue("--from") is { } date)
            Device.VirtualUtcNow = DateTime.SpecifyKind(
                DateTime.Parse(date, System.Globalization.CultureInfo.InvariantCulture),
                DateTimeKind.Utc
            );
        // The observers are attached before the simulation is created, so that they miss none of
        // the frames it plays.
        game.FrameCompleted += new SaveAudit(game).CheckItemsAreSavedOnce;
        var inputBlockTimes = new InputBlockLog(game);
        game.FrameCompleted += inputBlockTimes.OnFrame;
        // Null without --window, which the using declaration accepts. Not waiting for the display
        // keeps its refresh rate from limiting the speed of the simulation.
        using var window = arguments.HasOption("--window")
            ? new GameWindow(App.Name, GameBoot.WindowIconName, waitForDisplayRefresh: false)
            : null;
        if (window != null)
            game.FrameCompleted += () => DrawWindowEvery60thFrame(window);
        var simulation = new DailyPlaySimulation(
            game,
            playsOnceADay: arguments.HasOption("--once"),
            buysPackages: arguments.HasOption("--pays"),
            isHasty: arguments.HasOption("--hasty"),
            closesTutorials: arguments.HasOption("--close-lessons")
        );
        try
        {
            // Days count from 1 up to and including the limit: 7 plays seven days, and 0 plays
            // none but still prints the closing reports.
            for (var day = 1; day <= arguments.GetOptionNumber("--days", 7); day++)
            {
                simulation.SimulateNextDay();
                Console.Write(simulation.SimulatedDayLog.DescribeLastDay());
                if (window != null)
                    Console.WriteLine(Benchmark.DescribeMemoryUsage());
            }
            Console.Write($"{simulation.EventRunLog.CreateReport()}\n{simulation.CreateReport()}\n{inputBlockTimes.CreateReport()}");
            // Problems in the event log fail the command even though every day was played to its
            // end.
            return simulation.EventRunLog.HasNoProblems ? 0 : 1;
        }
        catch (HeadlessGameException failure)
        {
            // The exception left the loop before this day was printed, so its log is written here.
            // The closing reports are left out after a failure.
            Console.Write(simulation.SimulatedDayLog.DescribeLastDay());
            Console.Error.WriteLine(failure.Message);
            return 1;
        }
        finally
        {
            if (arguments.FindOptionValue("--shot") is { } file)
                HeadlessEngine.SaveScreenshot(file);
        }
    }

    // Drawing every frame would double the duration of the simulation.
    private static void DrawWindowEvery60thFrame(GameWindow window)
    {
        // Frames 60, 120 and so on get through. Window events are polled at the same pace, so the
        // window reacts only on those frames.
        if (Time.FrameNumber % 60 != 0)
            return;
        window.PollEvents();
        window.DrawFrame();
    }

    [Command(
        "touch [--minutes 60] [--seed 1] [--level 16]",
        "Lets a simulated player tap and drag at random. Fails if the game logs an error, loses or duplicates an item, or blocks the input for too long.",
        "--minutes 60  The time to play",
        "--seed 1  The seed for random numbers",
        "--level 16  The level to start at"
    )]
    public static int Touch(CommandArguments arguments)
    {
        // One seed feeds both the game and the player's random input, so a failure can be replayed
        // by passing the same number.
        var seed = (int)arguments.GetOptionNumber("--seed", 1);
        using var game = new HeadlessGame(seed: seed);
        HeadlessGame.SetPaymentStoreEnabled(true);
        game.Start();
        game.CallCheat(nameof(PlayerCheats.Equip), $"Level={arguments.GetOptionNumber("--level", 16)}", "Boosters=9");
        var player = new RandomInputPlayer(game, seed);
        try
        {
            // Playing to the end counts as success: only an exception from the player or the game
            // makes the command fail.
            player.Play(arguments.GetOptionNumber("--minutes", 60));
            return 0;
        }
        catch (HeadlessGameException failure)
        {
            Console.Error.WriteLine(failure.Message);
            return 1;
        }
        finally
        {
            Console.WriteLine(player.CreateReport());
        }
    }
}
