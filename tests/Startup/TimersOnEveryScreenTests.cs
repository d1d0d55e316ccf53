/*
 * Checks that spawners, a race's rivals and unlimited energy get equally far in 340 seconds,
 * whatever the player does meanwhile. The test prepares a board with known timers and fixes the
 * end time. StayAtPlaceUntilTime then spends all but the last 25 seconds in the given place,
 * GoToBoard returns, and RunUntilTime uses up the rest. As the end is the same for all places, one
 * expected text fits them all.
 */
using Tests.BoardWeeksTests;
using static Tests.ItemCodes;

namespace Tests.StartupTests;

public sealed class TimersOnEveryScreenTests
{
    /// <summary>Enough to charge a coffee machine and to refill most of a wishing tree.</summary>
    private const int SecondsUntilTimersAreChecked = 340,
        SecondsToReturnToBoard = 25;

    private static long CurrentTimeMs => DateUtils.GetCurrentUnixMilliseconds();

    [Theory]
    [InlineData("on the board")]
    [InlineData("under a popup")]
    [InlineData("at home")]
    [InlineData("on the event's board")]
    [InlineData("minimized")]
    [InlineData("asleep")]
    [InlineData("closed")]
    [InlineData("crashed")]
    [InlineData("ten times minimized")]
    [InlineData("ten times closed")]
    [InlineData("at home, then closed")]
    public void SpawnersRivalsAndUnlimitedEnergyAdvanceEquallyWhereverThePlayerIs(string place)
    {
        using var game = new BoardWeekTestGame(others: "PoolRace");
        var race = CurrentGame.Features!.GetHandlers<RaceHandler>().Single();
        race.StartEvent();
        // Makes the rivals advance without randomness.
        foreach (var rival in race.BotConfig.RaceBotConfigItem)
            (rival.Randomizer.ThresholdRange, rival.Randomizer.BecomeZeroPossibility) = ([1, 1], 0);
        // Together with the settings above, this gives all rivals the same points at the end, so
        // that exact numbers can be compared.
        race.Race!.Bots.ForEach(bot => bot.SavedRacer.SavedBotLimitPercentageForSprint = 1);
        GoToBoard(game);

        // The final text lists the spawners and counts everything else as cups, so nothing else
        // may lie on the board.
        game.Board.Placer.RemoveItemsWhere(_ => true);
        var tree = game.PutItem(WishingTreeLevel4, 0, 5);
        game.PutItem(CoffeeMachineLevel6, 3, 5).Charging.SkipCharging();
        game.RunFor(1);
        // Empties the tree by taking away as much as it holds, so that its final count comes only
        // from the measured time.
        tree.Charging.ChangeSpawnerCapacity(-tree.Entity.CurrentCapacity, "test");
        (race.BotConfig.UpdateIntervalMs, race.SavedRace.IntervalStartMs) = (120_000, CurrentTimeMs - 60_000);
        // Rivals react to the coins of the previous interval.
        race.SavedRace.RaceUserEntity.CoinLogs.Add(new() { CountAmount = 40, LogTime = race.SavedRace.IntervalStartMs - 1000 });
        // The race's interval lasts 120 seconds and began 60 seconds ago. Intervals therefore end
        // about 60, 180 and 300 seconds from now, three of them before the check.
        game.User.ChangeCoins(60);
        // Unlimited energy is paused until its popup is closed.
        game.GameRoot.PlayerSave.ExtendUnlimitedEnergy(600_000);
        // The crash must find all these preparations on disk.
        game.GameRoot.SaveStore.SaveToDiskNow();

        var end = CurrentTimeMs + SecondsUntilTimersAreChecked * 1000;
        StayAtPlaceUntilTime(game, place, end - SecondsToReturnToBoard * 1000);
        GoToBoard(game);
        // From here unlimited energy has to run in every case, since the last check expects it to
        // have started within the final 50 seconds.
        game.GameRoot.EnergyRefill.ResumeUnlimitedEnergy();
        // Makes sure that the way back fitted into its 25 seconds. If it took longer, the counts
        // below would belong to a later time.
        Assert.InRange(CurrentTimeMs, end - SecondsToReturnToBoard * 1000, end);
        RunUntilTime(game, end);

        var spawners = game.Board.Items.Where(item => item.Data is RechargingSpawnerBoardItem).Select(item => item.Entity);
        // The handler is fetched again, because after a restart the one from the beginning no
        // longer belongs to the running game.
        var rivals = CurrentGame.Features!.GetHandlers<RaceHandler>().Single().Race!.Bots.Select(bot => bot.Points);
        var unlimited = game.User.UnlimitedEnergyEntity;
        Assert.Equal(
            $"{WishingTreeLevel4} 22 {CoffeeMachineLevel6} 0, 4 cups, rivals 66 66 66 66",
            $"{string.Join(' ', spawners.Select(item => $"{item} {item.CurrentCapacity}"))}, "
                + $"{game.Board.Items.Count(item => item.Data is not RechargingSpawnerBoardItem)} cups, rivals {string.Join(' ', rivals)}"
        );
        // After ten absences, unlimited energy starts only after the first one.
        if (!place.StartsWith("ten times"))
            Assert.InRange(end - unlimited.StartedTimeStampMs, 0, 2 * SecondsToReturnToBoard * 1000);
    }

    private static void StayAtPlaceUntilTime(BoardWeekTestGame game, string place, long endMs)
    {
        // Worked out anew on each call, so that time spent on taps, screen changes and starts is
        // not added to the absence.
        double GetRemainingSeconds() => (endMs - CurrentTimeMs) / 1000.0;
        switch (place)
        {
            case "under a popup":
                game.Tap("InventoryButton");
                RunUntilTime(game, endMs);
                game.PressKey(Key.Escape);
                break;
            case "at home":
                game.GoHome();
                RunUntilTime(game, endMs);
                break;
            case "at home, then closed":
                game.GoHome();
                // Stays at home until one minute before the end and is closed for that last
                // minute.
                RunUntilTime(game, endMs - 60_000);
                game.Restart(GetRemainingSeconds());
                break;
            case "on the event's board":
                game.GoHome();
                game.OpenEventBoard();
                RunUntilTime(game, endMs);
                game.ReturnToMainBoard();
                break;
            case "minimized":
                game.MinimizeWindowFor(GetRemainingSeconds());
                break;
            case "asleep":
                game.SimulateComputerSleep(GetRemainingSeconds());
                break;
            case "closed":
                game.Restart(GetRemainingSeconds());
                break;
            case "crashed":
                game.SimulateCrash();
                game.ShiftClock(GetRemainingSeconds());
                game.Start();
                break;
            case "ten times minimized":
                // Each absence takes an equal share of what is left: of 315 seconds the first gets
                // 31.5, and the last, divided by 1, takes all the rest. Time spent between
                // absences only makes the later shares smaller.
                for (var rest = 10; rest > 0; rest--, game.RunFor(0.3f))
                    game.MinimizeWindowFor(GetRemainingSeconds() / rest);
                break;
            case "ten times closed":
                for (var rest = 10; rest > 0; rest--)
                    game.Restart(GetRemainingSeconds() / rest);
                break;
            // Used for "on the board", where the player simply stays. A misspelt place would end
            // up here too.
            default:
                RunUntilTime(game, endMs);
                break;
        }
    }

    private static void RunUntilTime(HeadlessGame game, long timeMs)
    {
        // Running frames moves the game's clock, which ends the loop, at most about one frame
        // late.
        while (CurrentTimeMs < timeMs)
            game.RunFrames();
    }

    /// <summary>
    /// Works from home, from a popup or when the board is already open. It also waits for input to
    /// be accepted, because the screen's name alone does not mean that taps work.
    /// </summary>
    private static void GoToBoard(HeadlessGame game)
    {
        game.CloseAllPopups();
        if (game.ScreenName == "home")
            game.Tap("PlayButton");
        game.RunUntil(() => game.ScreenName == "board" && game.AcceptsInput);
    }
}
