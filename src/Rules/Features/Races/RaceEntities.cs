namespace RibbonRoom;

/// <summary>The saved data of a race, in addition to <see cref="RecurringEventEntity"/>, whose steps are the sprints.</summary>
public class RaceEventEntity
{
    public RaceEntity RaceEntity = new();

    /// <summary>The settings of the rivals, as they were when the race began.</summary>
    public RaceBotConfig? Rivals;

    /// <summary>True if the event has ended and the player has not seen the race's result.</summary>
    public bool ShowLastMainPopup;

    /// <summary>True until the main popup has been opened in this sprint.</summary>
    public bool FirstMainPopupOfSprint;
}

public class RaceEntity
{
    /// <summary>True while the rivals move and the player's coins count for the race.</summary>
    public bool IsActive;

    /// <summary>True if the next sprint has yet to be announced.</summary>
    public bool ShowNewRace;

    [SavedTime(SavedTimeKind.Date)]
    public long IntervalStartMs;
    public RacePlayerEntity RaceUserEntity = new();
    public RaceBotsEntity BotEntity = new();
}

public class RacePlayerEntity
{
    /// <summary>The player's final place, 1 to 3, which decides the chest. 0 while the player has not finished the race.</summary>
    public int SavedRank;
    public int LastSeenProgress;

    /// <summary>The coins that the player has gained recently, oldest first.</summary>
    public List<RaceCoinGainEntity> CoinLogs = [];

    /// <summary>The player's rank in each finished sprint.</summary>
    public List<int> HistoryRank = [];
}

public class RaceCoinGainEntity
{
    public int CountAmount;

    [SavedTime(SavedTimeKind.Date)]
    public long LogTime;
}

public class RaceBotsEntity
{
    public List<RaceBotEntity> Bots = [];
}

/// <summary>The state of one rival.</summary>
public class RaceBotEntity
{
    /// <summary>The racer's id, from 1. The player has id 0.</summary>
    public int ID;
    public RacerAppearance VisualName;
    public string? NameText;
    public int Rank;
    public bool RankSaved;
    public int Progress;
    public List<int> HistoryRank = [];
    public int LastSeenProgress;

    /// <summary>The fraction of the sprint's distance at which the rival stops.</summary>
    public float SavedBotLimitPercentageForSprint;

    /// <summary>The range of the random factor of the rival's speed.</summary>
    public float[] Randomizer = [];
}

public enum RacerAppearance
{
    User,
    Orlan,
    Casvar,
    Ludden,
    Morrowby,
}
