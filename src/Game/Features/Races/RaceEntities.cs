namespace RibbonRoom;

/// <summary>What a race saves beside the common record, in which the step is the sprint and the progress the player's way in it.</summary>
public class RaceExtraEntity
{
    public RaceEntity RaceEntity = new();

    /// <summary>How the rivals keep pace, as it was when the race began.</summary>
    public RaceBotConfig? Rivals;

    /// <summary>Time has run out, and the player has not seen yet how the race stood.</summary>
    public bool ShowLastMainPopup;

    /// <summary>The player has not seen this sprint yet.</summary>
    public bool FirstMainPopupOfSprint;
}

/// <summary>The race: when its rivals last moved, and where everybody is.</summary>
public class RaceEntity
{
    /// <summary>The rivals move, and coins count.</summary>
    public bool IsActive;

    /// <summary>A new sprint waits to be announced.</summary>
    public bool ShowNewRace;
    public long IntervalStartMs;
    public RaceUserEntity RaceUserEntity = new();
    public RaceBotEntity BotEntity = new();
}

/// <summary>The player in the race.</summary>
public class RaceUserEntity
{
    /// <summary>The chest that she has reached, 1 to 3; 0 while she is under way.</summary>
    public int SavedRank;
    public int LastSeenProgress;

    /// <summary>Her latest gains, oldest first. The rivals keep pace with them.</summary>
    public List<RaceCoinGainLog> CoinLogs = [];

    /// <summary>Her rank in each sprint that is over.</summary>
    public List<int> HistoryRank = [];
}

public class RaceCoinGainLog
{
    public int CountAmount;
    public long LogTime;
}

public class RaceBotEntity
{
    public List<RaceBotEntityItem> Bots = [];
}

/// <summary>One rival.</summary>
public class RaceBotEntityItem
{
    /// <summary>From 1. The player is 0.</summary>
    public int ID;
    public Race.RacerAppearance VisualName;
    public string? NameText;
    public int Rank;
    public bool RankSaved;
    public int Progress;
    public List<int> HistoryRank = [];
    public int LastSeenProgress;

    /// <summary>Where the rival tires in this sprint, as a part of the way.</summary>
    public float SavedBotLimitPercentageForSprint;

    /// <summary>How the rival keeps pace with the player: the range of the factor of its steps.</summary>
    public float[] Randomizer = [];
}
