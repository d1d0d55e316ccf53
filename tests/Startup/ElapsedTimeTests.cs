/*
 * Checks that 340 seconds have the same effect on a spawner, a machine and the rivals of a race,
 * whether the player stays on the board, goes elsewhere or leaves the game. The test prepares a
 * known state and saves it, lets Spend pass the time in the given way until 25 seconds before the
 * end, returns with GoToBoard and plays the rest with StepTo. The cases share one expected text,
 * so a difference shows which counter ran unlike the others.
 */
using Tests.BoardWeeksTests;

namespace Tests.StartupTests;

/// <summary>An hour is an hour, wherever the player spends it.</summary>
public sealed class HourTests
{
    /// <summary>Enough for the wait of a spawner and of a machine, and for most of the filling.</summary>
    private const int Seconds = 340,
        SecondsForTheWayBack = 25;

    private static long Now => DateUtils.GetCurrentMilliseconds();

    [Theory]
    [InlineData("on the board")]
    [InlineData("under a popup")]
    [InlineData("at home")]
    [InlineData("on the event's board")]
    [InlineData("minimised")]
    [InlineData("asleep")]
    [InlineData("closed")]
    [InlineData("crashed")]
    [InlineData("ten times minimised")]
    [InlineData("ten times closed")]
    [InlineData("at home, then closed")]
    public void TimePassesAlikeForAllThatWaits(string place)
    {
        using var game = new EventPlay(others: "PoolRace");
        var race = CurrentGame.Features!.GetHandlers<RaceHandler>().Single();
        race.StartEvent();
        // Equal limits and no chance of zero take the randomness out of the rivals, whose progress
        // is compared with exact numbers below.
        foreach (var rival in race.BotConfig.RaceBotConfigItem)
            (rival.Randomizer.ThresholdRange, rival.Randomizer.BecomeZeroPossibility) = ([1, 1], 0);
        race.Race!.Bots.ForEach(bot => bot.SavedRacer.SavedBotLimitPercentageForSprint = 1);
        GoToBoard(game);

        game.Board.DestroyItems(_ => true);
        var tree = game.PutItem("40_4", 0, 5);
        game.PutItem("50_6", 3, 5).SkipCharging();
        game.RunFor(1);
        // Emptied to 0, so that the 22 in the expected text is what the wait has brought.
        tree.ChangeCurrentCapacity(-tree.Entity.CurrentCapacity, "test");
        (race.BotConfig.UpdateIntervalMs, race.RaceEntity.IntervalStartMs) = (120_000, Now - 60_000);
        // What she has earned before that has moved them already.
        race.RaceEntity.RaceUserEntity.CoinLogs.Add(new() { CountAmount = 40, LogTime = race.RaceEntity.IntervalStartMs - 1000 });
        game.User.ChangeCoin(60);
        // Its show is still open.
        game.Master.BoardEntity.AddUnlimitedEnergyDuration(600_000);
        // The crash case keeps nothing but what is on disk, so the prepared state has to be saved
        // first.
        game.Master.SaveToDiskNow();

        // The race's interval of 120 seconds has already run for 60, so intervals end about 60,
        // 180 and 300 seconds from now, three times within the 340.
        var end = Now + Seconds * 1000;
        Spend(game, place, end - SecondsForTheWayBack * 1000);
        GoToBoard(game);
        game.Master.ResumeUnlimitedEnergy();
        // Fails if Spend returned too early or if the way back took longer than its 25 seconds.
        Assert.InRange(Now, end - SecondsForTheWayBack * 1000, end);
        StepTo(game, end);

        var spawners = game.Board.Items.Where(item => item.Data is BoardItemSpawnerData).Select(item => item.Entity);
        var rivals = CurrentGame.Features!.GetHandlers<RaceHandler>().Single().Race!.Bots.Select(bot => bot.Progress);
        // Except after ten absences, its start must lie within the last 50 seconds (2 * 25), so
        // the long wait is not taken from it.
        var unlimited = game.User.UnlimitedEnergyEntity;
        Assert.Equal(
            "40_4 22 50_6 0, 8 cups, rivals 66 66 66 66",
            $"{string.Join(' ', spawners.Select(item => $"{item} {item.CurrentCapacity}"))}, "
                + $"{game.Board.Items.Count(item => item.Data is not BoardItemSpawnerData)} cups, rivals {string.Join(' ', rivals)}"
        );
        // After the first of several absences it has begun.
        if (!place.StartsWith("ten times"))
            Assert.InRange(end - unlimited.StartedTimeStampMs, 0, 2 * SecondsForTheWayBack * 1000);
    }

    private static void Spend(EventPlay game, string place, long until)
    {
        // A function, because the time left shrinks with everything the game does.
        double Left() => (until - Now) / 1000.0;
        switch (place)
        {
            case "under a popup":
                game.Tap("InventoryButton");
                StepTo(game, until);
                game.PressKey(Key.Escape);
                break;
            case "at home":
                game.GoHome();
                StepTo(game, until);
                break;
            case "at home, then closed":
                game.GoHome();
                StepTo(game, until - 60_000);
                game.Restart(Left());
                break;
            case "on the event's board":
                game.GoHome();
                game.Enter();
                StepTo(game, until);
                game.Leave();
                break;
            case "minimised":
                game.MinimizeFor(Left());
                break;
            case "asleep":
                game.SleepFor(Left());
                break;
            case "closed":
                game.Restart(Left());
                break;
            case "crashed":
                game.SimulateCrash();
                game.ShiftClock(Left());
                game.Start();
                break;
            // Dividing the time left by the remaining rounds makes up for the time spent between
            // absences. With 315 seconds left, the first absence lasts 31.5, and the last one
            // takes all that remains.
            case "ten times minimised":
                for (var rest = 10; rest > 0; rest--, game.RunFor(0.3f))
                    game.MinimizeFor(Left() / rest);
                break;
            case "ten times closed":
                for (var rest = 10; rest > 0; rest--)
                    game.Restart(Left() / rest);
                break;
            // "on the board" ends up here: the player stays and the time is played through.
            default:
                StepTo(game, until);
                break;
        }
    }

    /// <summary>
    /// Plays the time instead of moving the clock, so it can overshoot by one call of RunFrames. It
    /// returns at once if the time has already come.
    /// </summary>
    private static void StepTo(HeadlessGame game, long time)
    {
        while (Now < time)
            game.RunFrames();
    }

    private static void GoToBoard(HeadlessGame game)
    {
        game.ListenFor(() => false);
        if (game.ScreenName == "home")
            game.Tap("PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
    }
}
