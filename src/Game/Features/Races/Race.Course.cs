namespace RibbonRoom;

// The rivals move in whole intervals, also those that passed while the game was closed, and who arrives gets a chest.
public sealed partial class Race
{
    private const int MAX_UPDATE_COUNT = 100;

    /// <summary>Milliseconds until the rivals move again.</summary>
    public long RemainingUpdateTime => Record.IntervalStartMs + _config.UpdateIntervalMs - DateUtils.CurrentMillisecond();

    /// <summary>Returns whether any time has passed for the rivals. They play on to the end of the event, also if the player is away by then.</summary>
    public bool Update()
    {
        if (!IsActive || _config.UpdateIntervalMs <= 0)
            return false;
        var now = Math.Min(DateUtils.CurrentMillisecond(), _handler.Config.EndTime);
        if (Record.IntervalStartMs > now)
            SetBack(now);
        var intervals = (now - Record.IntervalStartMs) / _config.UpdateIntervalMs;
        if (intervals <= 0)
            return false;
        for (var i = 0; i < Math.Min(intervals, MAX_UPDATE_COUNT); i++)
            UpdateStep(Record.IntervalStartMs + i * _config.UpdateIntervalMs);
        Record.IntervalStartMs += intervals * _config.UpdateIntervalMs;
        UpdateRacerStandings();
        return true;
    }

    /// <summary>Gives the chests to those who have arrived.</summary>
    public void ArrangeSavedRanks()
    {
        var finishers = Racers.Where(racer => racer.Rank == 0 && Target > 0 && racer.Progress >= Target).ToList();
        var rank = Racers.Count(racer => racer.Rank > 0) + 1;
        // Rivals never take the last chest.
        var rivals = finishers.OfType<BotRacer>().OrderByDescending(bot => bot.ID).ToList();
        foreach (var bot in rivals.Take(Math.Max(0, rank + rivals.Count - CHEST_REWARD_COUNT)))
        {
            bot.FixReachError(Target);
            finishers.Remove(bot);
        }
        foreach (var racer in SortedRacers.Intersect(finishers).Take(CHEST_REWARD_COUNT + 1 - rank).ToList())
            racer.OnReachLimit(rank++, Target);
    }

    private void UpdateStep(long start)
    {
        var logs = User.Record.CoinLogs;
        if (logs.Count > 0 && logs[0].LogTime < start)
        {
            RaceTesterLog.Note(0, "Before Remove Coin Logs", () => [$"Total Count: {logs.Count}", "Coin Logs", .. RaceTesterLog.Describe(logs)]);
            logs.RemoveAll(log => log.LogTime < start);
            RaceTesterLog.Note(0, "After Remove Coin Logs", () => [$"Total Count: {logs.Count}", "Coin Logs", .. RaceTesterLog.Describe(logs)]);
        }
        var gain = logs.Where(log => log.LogTime < start + _config.UpdateIntervalMs).Sum(log => log.CountAmount);
        Bots.ForEach(bot => bot.UpdateBot(gain, _config.LinearAddition, Target));
        ArrangeSavedRanks();
    }

    /// <summary>The clock was ahead, and has been put right.</summary>
    private void SetBack(long now)
    {
        Record.IntervalStartMs = now;
        User.Record.CoinLogs.ForEach(log => log.LogTime = Math.Min(log.LogTime, now));
    }
}
