namespace VevazAzovaz.RemoteConfig;

/// <summary>The daily challenge: its weeks of day plans and its weekly tracks.</summary>
public class VeskDailyChallengeConfig
{
    public bool Disable;
    public int AddressableDownloadLevel;
    public int UnlockLevel;

    /// <summary>Hours after midnight UTC.</summary>
    public int NewDayStartTime;

    public FeatureType FeatureType;
    public Dictionary<int, List<VeskDailyChallengeDayConfig>> DayConfigDictionary = [];
    public Dictionary<int, VeskDailyChallengeWeekConfig> WeekConfigDictionary = [];
    public List<int> BoardItemSetIDList = [];
}

/// <summary>One day of the challenge.</summary>
public class VeskDailyChallengeDayConfig
{
    public int ConceptID;
    public DailyChallengeType DailyChallengeType;
    public DailyChallenge.DailyChallengeRewardData? BigReward;
    public List<VeskDailyChallengeTaskConfig> TaskConfigList = [];
    public List<VeskDailyChallengeTaskConfig> ExtraTaskConfigList = [];
    public List<BalancePerishableConfigModelItem> PerishableSpawnerList = [];
}

/// <summary>One task of a day.</summary>
public class VeskDailyChallengeTaskConfig
{
    public int TaskID;
    public int WeeklyPoint;
    public bool IsExtraTask;
    public FeatureTaskType DailyChallengeTaskType;
    public DailyChallenge.DailyChallengeRewardData? RewardData;
}

/// <summary>One weekly track.</summary>
public class VeskDailyChallengeWeekConfig
{
    public int WeekID;
    public DailyChallengeWeekType DailyChallengeWeekType;
    public List<DailyChallenge.DailyChallengeRewardData> RewardList = [];
}

/// <summary>The kinds of challenge day.</summary>
public enum DailyChallengeType
{
    None,
    NonProgressive,
    Progressive,
    Chest,
    PickChest,
}

/// <summary>The kinds of weekly track.</summary>
public enum DailyChallengeWeekType
{
    None,
    SimpleWeek,
}

/// <summary>The actions that fill a challenge task.</summary>
public enum FeatureTaskType
{
    None,
    CollectCoin,
    SpendEnergy,
    SpendGem,
    DezovItem,
    CompleteTask,
    SpinJackpot,
    BuyBubble,
    UseBooster,
}
