namespace RibbonRoom;

// Moves the rivals, which the code calls bots, at fixed intervals. Moves that were due while the game was closed are made at the next
// start. The first racers who reach the goal get the chests.
public sealed partial class Race
{
    private const int MaxBotMoveIntervalsPerUpdate = 100;

    private const int ChestsReservedForPlayer = 1;

    public long MsUntilBotsMove => SavedRace.IntervalStartMs + _botConfig.UpdateIntervalMs - DateUtils.GetCurrentUnixMilliseconds();

    /// <summary>
    /// Moves the rivals if an interval has passed, and returns whether it has. If the event ended while the game was closed, the rivals
    /// still make all moves up to its end.
    /// </summary>
    public bool TryMoveBotsIfDue()
    {
        if (!IsActive || _botConfig.UpdateIntervalMs <= 0)
            return false;
        var now = Math.Min(DateUtils.GetCurrentUnixMilliseconds(), _handler.CurrentRun.Schedule.EndMs);
        if (SavedRace.IntervalStartMs > now)
            CorrectSavedTimesInFuture(now);
        var passedIntervalCount = (now - SavedRace.IntervalStartMs) / _botConfig.UpdateIntervalMs;
        if (passedIntervalCount <= 0)
            return false;
        var calculatedIntervalCount = Math.Min(passedIntervalCount, MaxBotMoveIntervalsPerUpdate);
        for (var i = 0; i < calculatedIntervalCount; i++)
            MoveBotsForInterval(SavedRace.IntervalStartMs + i * _botConfig.UpdateIntervalMs);
        SavedRace.IntervalStartMs += passedIntervalCount * _botConfig.UpdateIntervalMs;
        NotifyIfPlayerRankChanged();
        return true;
    }

    public void AssignChestsToFinishers()
    {
        if (GoalPoints <= 0)
            return;
        var racersAtGoal = Racers.Where(racer => racer.RankThatWonChest == 0 && racer.Points >= GoalPoints).ToList();
        var wonChestCount = Racers.Count(racer => racer.RankThatWonChest > 0);
        var chestsLeft = ChestCount - wonChestCount;

        var botsWithoutChest = MoveSurplusBotsBackFromGoal(racersAtGoal, chestsLeftForBots: chestsLeft - ChestsReservedForPlayer);

        var nextChestRank = wonChestCount + 1;
        var winners = RacersByRank.Intersect(racersAtGoal.Except(botsWithoutChest)).Take(chestsLeft).ToList();
        foreach (var (i, winner) in winners.Index())
            winner.WinChest(nextChestRank + i, GoalPoints);
    }

    /// <summary>
    /// If more bots have reached the goal than there are chests for them, moves the surplus bots back to just before the goal and returns
    /// them.
    /// </summary>
    private List<BotRacer> MoveSurplusBotsBackFromGoal(List<IRacer> racersAtGoal, int chestsLeftForBots)
    {
        var botsAtGoal = racersAtGoal.OfType<BotRacer>().OrderByDescending(bot => bot.ID).ToList();
        var botsWithoutChest = botsAtGoal.Take(botsAtGoal.Count - chestsLeftForBots).ToList();
        botsWithoutChest.ForEach(bot => bot.MoveBackFromGoal(GoalPoints));
        return botsWithoutChest;
    }

    private void MoveBotsForInterval(long intervalStartMs)
    {
        RemoveCoinLogsOlderThan(intervalStartMs);
        var coinsInInterval = Player
            .SavedRacer.CoinLogs.Where(log => log.LogTime < intervalStartMs + _botConfig.UpdateIntervalMs)
            .Sum(log => log.CountAmount);
        Bots.ForEach(bot => bot.MoveForInterval(coinsInInterval, _botConfig.LinearAddition, GoalPoints));
        AssignChestsToFinishers();
    }

    private void RemoveCoinLogsOlderThan(long intervalStartMs)
    {
        var logs = Player.SavedRacer.CoinLogs;
        if (logs.Count == 0 || logs[0].LogTime >= intervalStartMs)
            return;
        RaceTesterLog.AddLogEntry(0, "Before Remove Coin Logs", DescribeLogs);
        logs.RemoveAll(log => log.LogTime < intervalStartMs);
        RaceTesterLog.AddLogEntry(0, "After Remove Coin Logs", DescribeLogs);

        IEnumerable<string> DescribeLogs() => [$"Total Count: {logs.Count}", "Coin Logs", .. RaceTesterLog.FormatCoinLogs(logs)];
    }

    /// <summary>Sets saved times in the future, which come from a wrong system clock, to the current time.</summary>
    private void CorrectSavedTimesInFuture(long nowMs)
    {
        SavedRace.IntervalStartMs = nowMs;
        Player.SavedRacer.CoinLogs.ForEach(log => log.LogTime = Math.Min(log.LogTime, nowMs));
    }
}
