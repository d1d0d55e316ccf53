namespace RibbonRoom;

/// <summary>
/// The player against four rivals, sprint by sprint. The first three at the goal win its chests, and one of these is always left for the
/// player.
/// </summary>
public sealed partial class Race
{
    public const int ChestCount = 3,
        BotCount = 4;

    /// <summary>From a shorter list the same rivals would come again and again.</summary>
    private const int MinNameCount = 20;

    private readonly RaceHandler _handler;
    private readonly RaceBotConfig _config;

    /// <summary>As the icons know it.</summary>
    private int _reportedPlayerRank;

    /// <summary>The looks of racers.</summary>
    public enum RacerAppearance
    {
        User,
        Orlan,
        Casvar,
        Ludden,
        Morrowby,
    }

    /// <summary>Goes on with the saved race. One that was lost gets new rivals.</summary>
    public Race(RaceHandler handler, RaceBotConfig config)
    {
        _handler = handler;
        _config = config;
        Player = new(handler.RecurringEventEntity, SavedRace.RaceUserEntity);
        var savedBots = SavedRace.BotEntity.Bots;
        var areBotsLost = savedBots.Count != BotCount;
        if (areBotsLost)
        {
            savedBots.Clear();
            for (var i = 0; i < BotCount; i++)
                savedBots.Add(new() { ID = i + 1, Randomizer = [.. config.RaceBotConfigItem[i].Randomizer.Range] });
        }
        Bots = [.. savedBots.Select((bot, i) => new BotRacer(bot, config.RaceBotConfigItem[i]))];
        if (areBotsLost)
            ResetBots(playersLastRank: 0, rankFactor: 1, sprintFactor: 1);
        GiveChestsToFinishers();
    }

    public PlayerRacer Player { get; }

    /// <summary>In the order of their numbers.</summary>
    public List<BotRacer> Bots { get; }

    public IEnumerable<IRacer> Racers => Bots.Prepend<IRacer>(Player);

    /// <summary>Who leads, and who follows. A racer with a chest is before all without one; the player is before a rival beside her.</summary>
    public List<IRacer> SortedRacers =>
        [
            .. Racers
                .OrderBy(racer => racer.ChestRank > 0 ? racer.ChestRank : int.MaxValue)
                .ThenByDescending(racer => racer.Progress)
                .ThenBy(racer => racer.ID),
        ];

    public int PlayerRank => SortedRacers.IndexOf(Player) + 1;

    public bool ShouldAnnounceNewSprint => SavedRace.ShowNewRace;

    /// <summary>Somebody has moved since the player last looked.</summary>
    public bool HasUnseenMoves => Racers.Any(racer => racer.LastSeenProgress != racer.Progress);

    /// <summary>While it sleeps, the rivals rest and coins don't count. Time spent asleep is never made up for.</summary>
    public bool IsActive
    {
        get => SavedRace.IsActive;
        private set
        {
            if (value == SavedRace.IsActive)
                return;
            if (value)
                SavedRace.IntervalStartMs = DateUtils.GetCurrentMilliseconds();
            SavedRace.IsActive = value;
            EventBus<RecurringEvent.RaceStatusChanged>.Raise(new(_handler.ID));
        }
    }

    private RaceEntity SavedRace => _handler.RaceEntity;

    private int GoalPoints => _handler.CurrentRewardData?.NeededPoint ?? 0;

    /// <summary>The player looks at the race: it goes on.</summary>
    public void ResumeRace()
    {
        IsActive = true;
        SavedRace.ShowNewRace = false;
    }

    public void MarkProgressAsSeen()
    {
        foreach (var racer in Racers)
            racer.LastSeenProgress = racer.Progress;
    }

    /// <summary>Everybody's rank is noted, and the race sleeps.</summary>
    public void EndSprint()
    {
        Player.SavedRacer.HistoryRank.Add(Player.ChestRank);
        Bots.ForEach(bot => bot.SavedRacer.HistoryRank.Add(bot.ChestRank));
        IsActive = false;
    }

    /// <summary>All stand at the start again.</summary>
    public void StartSprint()
    {
        Player.SavedRacer.SavedRank = 0;
        Player.SavedRacer.LastSeenProgress = 0;
        Player.SavedRacer.CoinLogs.Clear();
        PrepareBotsForSprint();
        SavedRace.ShowNewRace = true;
        ReportPlayerRankIfChanged();
    }

    /// <summary>The rivals go back to the start, with new looks. If the player won the last sprint, they are better in this one.</summary>
    public void PrepareBotsForSprint()
    {
        var playersLastRank = Player.SavedRacer.HistoryRank.LastOrDefault();
        var hasWonChest = playersLastRank is >= 1 and <= ChestCount;
        var rankFactor = hasWonChest ? _config.RankedBasedValues[playersLastRank - 1] : 1;
        ResetBots(playersLastRank, rankFactor, _config.Amplifier);
    }

    /// <summary>The player has gained coins.</summary>
    public void AddPlayerCoins(int coins)
    {
        Player.SavedRacer.CoinLogs.Add(new() { CountAmount = coins, LogTime = DateUtils.GetCurrentMilliseconds() });
        RaceTesterLog.AddEntry(0, "Update Coin log", () => [.. RaceTesterLog.FormatCoinLogs(Player.SavedRacer.CoinLogs.TakeLast(1))]);
        GiveChestsToFinishers();
        ReportPlayerRankIfChanged();
    }

    /// <summary>Tells of the player's rank, if that is a new one.</summary>
    public void ReportPlayerRankIfChanged()
    {
        var rank = PlayerRank;
        if (rank == _reportedPlayerRank)
            return;
        _reportedPlayerRank = rank;
        EventBus<RecurringEvent.PlayerRankChanged>.Raise(new(_handler.ID, rank));
    }

    private void ResetBots(int playersLastRank, float rankFactor, float sprintFactor)
    {
        var botAppearances = Enum.GetValues<RacerAppearance>().Where(appearance => appearance != RacerAppearance.User);
        var shuffledAppearances = botAppearances.OrderBy(_ => Rng.NextFloat).ToList();
        var unusedNames = MasterController.Instance?.BotNameList.GetNames() ?? [];
        var botNames = unusedNames.Count < MinNameCount ? [] : unusedNames.OrderBy(_ => Rng.NextFloat).Take(BotCount).ToList();
        unusedNames.RemoveAll(botNames.Contains);
        foreach (var (i, bot) in Bots.Index())
        {
            bot.ResetProgress();
            bot.AdjustDifficulty(playersLastRank, rankFactor, sprintFactor);
            bot.SetAppearance(shuffledAppearances[i]);
            if (i < botNames.Count)
                bot.SavedRacer.NameText = botNames[i];
        }
    }
}
