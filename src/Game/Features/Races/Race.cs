namespace RibbonRoom;

/// <summary>
/// A race of the player against four rivals, in several sprints. In each sprint, the first three racers at the goal win chests.
/// </summary>
public sealed partial class Race
{
    public const int ChestCount = 3,
        BotCount = 4;

    private readonly RaceHandler _handler;
    private readonly RaceBotConfig _botConfig;

    /// <summary>The player's rank when the icons were last notified of a change.</summary>
    private int _playerRankShownOnIcons;

    /// <summary>Continues the saved race. If its rivals are missing, new ones are created.</summary>
    public Race(RaceHandler handler, RaceBotConfig config)
    {
        _handler = handler;
        _botConfig = config;
        Player = new(handler.Progress, SavedRace.RaceUserEntity);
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
            ResetProgressAndSpeedOfBots(previousPlayerRank: 0, rankSpeedFactor: 1, sprintSpeedFactor: 1);
        AssignChestsToFinishers();
    }

    public PlayerRacer Player { get; }

    /// <summary>The rivals, sorted by id.</summary>
    public List<BotRacer> Bots { get; }

    public IEnumerable<IRacer> Racers => Bots.Prepend<IRacer>(Player);

    /// <summary>All racers, those with a chest first, then by progress. The player comes before a rival with the same progress.</summary>
    public List<IRacer> RacersByRank =>
        [
            .. Racers
                .OrderBy(racer => racer.RankThatWonChest > 0 ? racer.RankThatWonChest : int.MaxValue)
                .ThenByDescending(racer => racer.Points)
                .ThenBy(racer => racer.ID),
        ];

    public int PlayerRank => RacersByRank.IndexOf(Player) + 1;

    public bool ShouldShowNewSprintPopup => SavedRace.ShowNewRace;

    /// <summary>True if a racer has moved since the player last opened the race's popup.</summary>
    public bool HasUnseenRacerMoves => Racers.Any(racer => racer.LastSeenPoints != racer.Points);

    /// <summary>
    /// True while the rivals move and the player's coins count for the race. Moves that the rivals miss while this is false are not made
    /// later.
    /// </summary>
    public bool IsActive
    {
        get => SavedRace.IsActive;
        private set
        {
            if (value == SavedRace.IsActive)
                return;
            if (value)
                SavedRace.IntervalStartMs = DateUtils.GetCurrentUnixMilliseconds();
            SavedRace.IsActive = value;
            EventBus<RecurringEvent.RaceStatusChanged>.Raise(new(_handler.ID));
        }
    }

    private RaceEntity SavedRace => _handler.SavedRace;

    private int GoalPoints => _handler.Progress.CurrentStep?.NeededPoint ?? 0;

    /// <summary>Continues the race after the player has opened its popup.</summary>
    public void ResumeRace()
    {
        IsActive = true;
        SavedRace.ShowNewRace = false;
    }

    public void MarkRacerMovesAsSeen()
    {
        foreach (var racer in Racers)
            racer.LastSeenPoints = racer.Points;
    }

    /// <summary>Saves the ranks of all racers, and deactivates the race.</summary>
    public void EndCurrentSprint()
    {
        Player.SavedRacer.HistoryRank.Add(Player.RankThatWonChest);
        Bots.ForEach(bot => bot.SavedRacer.HistoryRank.Add(bot.RankThatWonChest));
        IsActive = false;
    }

    /// <summary>Puts all racers back to the start.</summary>
    public void StartSprint()
    {
        Player.SavedRacer.SavedRank = 0;
        Player.SavedRacer.LastSeenProgress = 0;
        Player.SavedRacer.CoinLogs.Clear();
        PrepareBotsForSprint();
        SavedRace.ShowNewRace = true;
        NotifyIfPlayerRankChanged();
    }

    /// <summary>
    /// Saves the coins that the player has gained, on which the rivals' speed depends. Also updates the chests and the player's rank.
    /// </summary>
    public void SaveCoinsEarnedByPlayer(int coins)
    {
        Player.SavedRacer.CoinLogs.Add(new() { CountAmount = coins, LogTime = DateUtils.GetCurrentUnixMilliseconds() });
        RaceTesterLog.AddLogEntry(0, "Update Coin log", () => [.. RaceTesterLog.FormatCoinLogs(Player.SavedRacer.CoinLogs.TakeLast(1))]);
        AssignChestsToFinishers();
        NotifyIfPlayerRankChanged();
    }

    public void NotifyIfPlayerRankChanged()
    {
        var rank = PlayerRank;
        var previousRank = _playerRankShownOnIcons;
        if (rank == previousRank)
            return;
        _playerRankShownOnIcons = rank;
        SaveChanges.RunIfUndone(() => _playerRankShownOnIcons = previousRank);
        EventBus<RecurringEvent.PlayerRankChanged>.Raise(new(_handler.ID, rank));
    }
}

/// <summary>A racer: the player or a rival.</summary>
public interface IRacer
{
    int ID { get; }
    int Points { get; }

    /// <summary>The racer's points when the player last saw them in the race's popup.</summary>
    int LastSeenPoints { get; set; }

    /// <summary>The rank of the chest that the racer has reached, 1 to 3, or 0 for none.</summary>
    int RankThatWonChest { get; }
    RacerAppearance Appearance { get; }
    string DisplayName { get; }
    void WinChest(int chestRank, int goalPoints);
}

/// <summary>The player, who moves by earning coins.</summary>
public sealed class PlayerRacer(EventStepProgress progress, RacePlayerEntity saved) : IRacer
{
    public RacePlayerEntity SavedRacer => saved;
    public int ID => 0;
    public int Points => progress.PointsInCurrentStep;
    public int LastSeenPoints
    {
        get => saved.LastSeenProgress;
        set => saved.LastSeenProgress = value;
    }
    public int RankThatWonChest => saved.SavedRank;
    public RacerAppearance Appearance => RacerAppearance.User;
    public string DisplayName => Localizer.GetText("key_you");

    public void WinChest(int chestRank, int goalPoints) => saved.SavedRank = chestRank;
}
