/*
 * Cheats that push a running race forward without waiting or playing: one shifts the saved times
 * back, the other sets a racer's points. Each then calls the race's own update methods, so chests
 * and ranks follow as in play. An event without a race is refused with an exception.
 */
namespace RibbonRoom;

internal static class RaceCheats
{
    [Cheat("Advances the rivals of a race by this number of intervals")]
    public static void PassRaceIntervals(int eventID = FeatureIDs.PoolRace, int count = 1)
    {
        var handler = FindRaceHandler(eventID);
        var passed = count * handler.BotConfig.UpdateIntervalMs;
        // The coin gains shift along with the interval start, so each stays in its interval; with
        // count 2, two more intervals become due.
        handler.SavedRace.IntervalStartMs -= passed;
        handler.SavedRace.RaceUserEntity.CoinLogs.ForEach(log => log.LogTime -= passed);
        handler.Race!.TryMoveBotsIfDue();
    }

    [Cheat("Sets the points of a racer; 0 is the player. Seen: the race shows the movement from this number of points on")]
    public static void SetRacePoints(int eventID = FeatureIDs.PoolRace, int racer = 1, int points = 100, int seen = -1)
    {
        var handler = FindRaceHandler(eventID);
        if (racer is < 0 or > Race.BotCount)
            throw new CheatRefusedException($"There are racers 0 to {Race.BotCount}");
        if (racer == 0)
            handler.Progress.SetPoints(Math.Min(points, handler.Progress.CurrentStep!.NeededPoint));
        else
            handler.Race!.Bots[racer - 1].SavedRacer.Progress = points;
        if (seen >= 0)
            handler.Race!.Racers.ElementAt(racer).LastSeenPoints = seen;
        // Chests come before the rank check, because RacersByRank sorts by chest first and by
        // points second.
        handler.Race!.AssignChestsToFinishers();
        handler.Race.NotifyIfPlayerRankChanged();
        handler.UpdateIconProgress();
        EventRaiser.RequestPlayerDataSave();
    }

    private static RaceHandler FindRaceHandler(int eventID) =>
        CurrentGame.Features?.GetHandler<RaceHandler>(eventID) is { Race: not null } handler
            ? handler
            : throw new CheatRefusedException($"Race {eventID} is not active now");
}
