namespace RibbonRoom;

// The rivals move in whole intervals, also those that passed while the game was closed, and who arrives gets a chest.
public sealed partial class Race
{
    private const int MaxIntervalsPerUpdate = 100;

    /// <summary>Milliseconds until the rivals move again.</summary>
    public long MsUntilBotsMove => SavedRace.IntervalStartMs + _config.UpdateIntervalMs - DateUtils.GetCurrentMilliseconds();

    /// <summary>Returns whether any time has passed for the rivals. They play on to the end of the event, also if the player is away by then.</summary>
    public bool MoveBots()
    {
        if (!IsActive || _config.UpdateIntervalMs <= 0)
            return false;
        var now = Math.Min(DateUtils.GetCurrentMilliseconds(), _handler.Config.EndTime);
        if (SavedRace.IntervalStartMs > now)
            MoveTimestampsBackTo(now);
        var intervals = (now - SavedRace.IntervalStartMs) / _config.UpdateIntervalMs;
        if (intervals <= 0)
            return false;
        for (var i = 0; i < Math.Min(intervals, MaxIntervalsPerUpdate); i++)
            MoveBotsForInterval(SavedRace.IntervalStartMs + i * _config.UpdateIntervalMs);
        SavedRace.IntervalStartMs += intervals * _config.UpdateIntervalMs;
        ReportPlayerRankIfChanged();
        return true;
    }

    /// <summary>Gives the chests to those who have arrived.</summary>
    public void GiveChestsToFinishers()
    {
        var finishers = Racers.Where(racer => racer.ChestRank == 0 && GoalPoints > 0 && racer.Progress >= GoalPoints).ToList();
        var rank = Racers.Count(racer => racer.ChestRank > 0) + 1;
        // Rivals never take the last chest.
        var rivals = finishers.OfType<BotRacer>().OrderByDescending(bot => bot.ID).ToList();
        foreach (var bot in rivals.Take(Math.Max(0, rank + rivals.Count - ChestCount)))
        {
            bot.MoveBackBeforeGoal(GoalPoints);
            finishers.Remove(bot);
        }
        foreach (var racer in SortedRacers.Intersect(finishers).Take(ChestCount + 1 - rank).ToList())
            racer.FinishWithChest(rank++, GoalPoints);
    }

    private void MoveBotsForInterval(long intervalStartMs)
    {
        var logs = Player.SavedRacer.CoinLogs;
        if (logs.Count > 0 && logs[0].LogTime < intervalStartMs)
        {
            RaceTesterLog.AddEntry(0, "Before Remove Coin Logs", () =>
                [$"Total Count: {logs.Count}", "Coin Logs", .. RaceTesterLog.FormatCoinLogs(logs)]
            );
            logs.RemoveAll(log => log.LogTime < intervalStartMs);
            RaceTesterLog.AddEntry(0, "After Remove Coin Logs", () =>
                [$"Total Count: {logs.Count}", "Coin Logs", .. RaceTesterLog.FormatCoinLogs(logs)]
            );
        }
        var gain = logs.Where(log => log.LogTime < intervalStartMs + _config.UpdateIntervalMs).Sum(log => log.CountAmount);
        Bots.ForEach(bot => bot.AdvanceByInterval(gain, _config.LinearAddition, GoalPoints));
        GiveChestsToFinishers();
    }

    /// <summary>The clock was ahead, and has been put right.</summary>
    private void MoveTimestampsBackTo(long now)
    {
        SavedRace.IntervalStartMs = now;
        Player.SavedRacer.CoinLogs.ForEach(log => log.LogTime = Math.Min(log.LogTime, now));
    }
}
