namespace RibbonRoom;

/// <summary>
/// The player against four rivals, sprint by sprint. The first three at the goal win its chests, and one of these is always left for the
/// player.
/// </summary>
public sealed partial class Race
{
    public const int CHEST_REWARD_COUNT = 3,
        BotCount = 4;

    /// <summary>From a shorter list the same rivals would come again and again.</summary>
    private const int LeastNames = 20;

    private readonly RaceHandler _handler;
    private readonly RaceBotConfig _config;

    /// <summary>As the icons know it.</summary>
    private int _toldRank;

    /// <summary>The looks of racers.</summary>
    public enum VisualName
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
        (_handler, _config) = (handler, config);
        User = new(handler.RecurringEventEntity, Record.RaceUserEntity);
        var saved = Record.BotEntity.Bots;
        var areLost = saved.Count != BotCount;
        if (areLost)
        {
            saved.Clear();
            for (var i = 0; i < BotCount; i++)
                saved.Add(new() { ID = i + 1, Randomizer = [.. config.RaceBotConfigItem[i].Randomizer.Range] });
        }
        Bots = [.. saved.Select((bot, i) => new BotRacer(bot, config.RaceBotConfigItem[i]))];
        if (areLost)
            PrepareBots(0, 1, 1);
        ArrangeSavedRanks();
    }

    public PlayerRacer User { get; }

    /// <summary>In the order of their numbers.</summary>
    public List<BotRacer> Bots { get; }

    public IEnumerable<IRacer> Racers => Bots.Prepend<IRacer>(User);

    /// <summary>Who leads, and who follows. A racer with a chest is before all without one; the player is before a rival beside her.</summary>
    public List<IRacer> SortedRacers =>
        [
            .. Racers
                .OrderBy(racer => racer.Rank > 0 ? racer.Rank : int.MaxValue)
                .ThenByDescending(racer => racer.Progress)
                .ThenBy(racer => racer.ID),
        ];

    public int UserRank => SortedRacers.IndexOf(User) + 1;

    public bool ShowNewRace => Record.ShowNewRace;

    /// <summary>Somebody has moved since the player last looked.</summary>
    public bool HasUnseenMoves => Racers.Any(racer => racer.LastSeenProgress != racer.Progress);

    /// <summary>While it sleeps, the rivals rest and coins don't count. Time spent asleep is never made up for.</summary>
    public bool IsActive
    {
        get => Record.IsActive;
        private set
        {
            if (value == Record.IsActive)
                return;
            if (value)
                Record.IntervalStartMs = DateUtils.CurrentMillisecond();
            Record.IsActive = value;
            EventBus<RecurringEvent.RaceStatusChanged>.Raise(new(_handler.ID));
        }
    }

    private RaceEntity Record => _handler.RaceEntity;

    private int Target => _handler.CurrentRewardData?.NeededPoint ?? 0;

    /// <summary>The player looks at the race: it goes on.</summary>
    public void ResumeRace() => (IsActive, Record.ShowNewRace) = (true, false);

    public void SetLastSeenProgress()
    {
        foreach (var racer in Racers)
            racer.LastSeenProgress = racer.Progress;
    }

    /// <summary>Everybody's rank is noted, and the race sleeps.</summary>
    public void EndSprint()
    {
        User.Record.HistoryRank.Add(User.Rank);
        Bots.ForEach(bot => bot.Record.HistoryRank.Add(bot.Rank));
        IsActive = false;
    }

    /// <summary>All stand at the start again.</summary>
    public void StartSprint()
    {
        (User.Record.SavedRank, User.Record.LastSeenProgress) = (0, 0);
        User.Record.CoinLogs.Clear();
        BeforeSprint();
        Record.ShowNewRace = true;
        UpdateRacerStandings();
    }

    /// <summary>The rivals go back to the start, with new looks. If the player won the last sprint, they are better in this one.</summary>
    public void BeforeSprint()
    {
        var latest = User.Record.HistoryRank.LastOrDefault();
        PrepareBots(latest, latest is >= 1 and <= CHEST_REWARD_COUNT ? _config.RankedBasedValues[latest - 1] : 1, _config.Amplifier);
    }

    /// <summary>The player has gained coins.</summary>
    public void Gain(int coins)
    {
        User.Record.CoinLogs.Add(new() { CountAmount = coins, LogTime = DateUtils.CurrentMillisecond() });
        RaceTesterLog.Note(0, "Update Coin log", () => [.. RaceTesterLog.Describe(User.Record.CoinLogs.TakeLast(1))]);
        ArrangeSavedRanks();
        UpdateRacerStandings();
    }

    /// <summary>Tells of the player's rank, if that is a new one.</summary>
    public void UpdateRacerStandings()
    {
        var rank = UserRank;
        if (rank == _toldRank)
            return;
        _toldRank = rank;
        EventBus<RecurringEvent.RaceUpdateRank>.Raise(new(_handler.ID, rank));
    }

    private void PrepareBots(int usersLastRank, float r, float k)
    {
        var looks = Enum.GetValues<VisualName>().Where(look => look != VisualName.User).OrderBy(_ => Rng.Value).ToList();
        var list = MasterController.Instance?.PlayerNameListManager.GetNameList() ?? [];
        var names = list.Count < LeastNames ? [] : list.OrderBy(_ => Rng.Value).Take(BotCount).ToList();
        list.RemoveAll(names.Contains);
        foreach (var (i, bot) in Bots.Index())
        {
            bot.ResetParameters();
            bot.AdjustDifficulty(usersLastRank, r, k);
            bot.ChangeBot(looks[i]);
            bot.Record.NameText = names.ElementAtOrDefault(i) ?? bot.Record.NameText;
        }
    }
}
