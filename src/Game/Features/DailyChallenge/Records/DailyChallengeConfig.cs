namespace RibbonRoom;

/// <summary>The daily challenge: its weeks of day plans and its weekly tracks.</summary>
public class DailyChallengeConfig
{
    public bool Disable;

    /// <summary>From this level on parties are fetched ahead.</summary>
    [JsonProperty("AddressableDownloadLevel")]
    public int ContentDownloadLevel;
    public int UnlockLevel;

    /// <summary>Hours after midnight UTC.</summary>
    public int NewDayStartTime;

    /// <summary>The plans take turns, a week each. A plan names the parties from Monday on; null is a day, or a week, without one.</summary>
    [RequiredContent("no party ever comes")]
    public Dictionary<int, DailyChallengeDayConfig?[]?> DayConfigDictionary = [];

    /// <summary>The tracks take turns, too.</summary>
    [RequiredContent("the week has no prizes")]
    public Dictionary<int, DailyChallengeWeekConfig?> WeekConfigDictionary = [];

    /// <summary>The items that leave the game at the end of their day.</summary>
    public List<int> BoardItemSetIDList = [];

    [JsonIgnore]
    public IEnumerable<DailyChallengeDayConfig> Days =>
        DayConfigDictionary.Values.SelectMany(plan => plan ?? []).OfType<DailyChallengeDayConfig>();

    [JsonIgnore]
    public IEnumerable<DailyChallengeWeekConfig> Weeks => WeekConfigDictionary.Values.OfType<DailyChallengeWeekConfig>();

    private long DayStartOffsetMs => NewDayStartTime * FeatureCalendarResolver.MsPerHour;

    public long GetWeekStartTime(long now) => FeatureCalendarResolver.GetWeekMondayMs(now - DayStartOffsetMs) + DayStartOffsetMs;

    public long GetDayStartTime(long now) => GetWeekStartTime(now) + GetDayIndex(now) * FeatureCalendarResolver.MsPerDay;

    /// <summary>None on a day that the plan doesn't reach.</summary>
    public DailyChallengeDayConfig? GetDayConfig(long now) =>
        GetEntryOfWeek(DayConfigDictionary, now)?.ElementAtOrDefault(GetDayIndex(now));

    public DailyChallengeWeekConfig? GetWeekConfig(long now) => GetEntryOfWeek(WeekConfigDictionary, now);

    private int GetDayIndex(long now) => (int)((now - GetWeekStartTime(now)) / FeatureCalendarResolver.MsPerDay);

    private T? GetEntryOfWeek<T>(Dictionary<int, T?>? weeklyEntries, long now)
        where T : class
    {
        if (weeklyEntries == null || weeklyEntries.Count == 0)
            return null;
        var index = FeatureCalendarResolver.GetCurrentCycleWeek(now - DayStartOffsetMs, weeklyEntries.Count);
        return weeklyEntries.Values.ElementAt(index);
    }
}

/// <summary>One day of the challenge.</summary>
public class DailyChallengeDayConfig
{
    /// <summary>The party: its feature's number.</summary>
    [ContentReference(ContentReferenceKind.Party)]
    [RequiredContent("there is no party")]
    public int ConceptID;

    [RequiredContent("there is no party")]
    public DailyChallengeType DailyChallengeType;

    /// <summary>For all ordinary tasks together.</summary>
    [RequiredContent("a day needs its big reward")]
    public DailyChallengeRewardData? BigReward;
    public List<DailyChallengeTaskConfig> TaskConfigList = [];

    /// <summary>They open when all ordinary ones are claimed.</summary>
    public List<DailyChallengeTaskConfig> ExtraTaskConfigList = [];

    /// <summary>The records of the party's own spawners.</summary>
    public List<PerishableConfig> PerishableSpawnerList = [];

    public IEnumerable<DailyChallengeTaskConfig> GetAllTasks() => TaskConfigList.Concat(ExtraTaskConfigList);

    public IEnumerable<DailyChallengeRewardData> GetAllRewards() =>
        GetAllTasks().Select(task => task.RewardData).Prepend(BigReward).OfType<DailyChallengeRewardData>();
}

/// <summary>One task of a day.</summary>
public class DailyChallengeTaskConfig
{
    [RequiredContent("another job's prize is lost")]
    public int TaskID;
    public int WeeklyPoint;
    public bool IsExtraTask;

    [RequiredContent("nobody can do it")]
    public DailyChallengeTaskType DailyChallengeTaskType;
    public DailyChallengeRewardData RewardData = new();
}

/// <summary>One weekly track.</summary>
public class DailyChallengeWeekConfig
{
    [RequiredContent("board weeks stay away")]
    public int WeekID;

    [RequiredContent("the week has no prizes")]
    public DailyChallengeWeekType DailyChallengeWeekType;
    public List<DailyChallengeRewardData> RewardList = [];
}

/// <summary>The kinds of challenge day. Each kind explains itself once.</summary>
public enum DailyChallengeType
{
    None,

    /// <summary>It gives an item that is tapped until it is empty.</summary>
    NonProgressive,

    /// <summary>Its grand item leaves a small one behind.</summary>
    Progressive,

    /// <summary>Its big reward is a chest of prizes.</summary>
    Chest,

    /// <summary>It gives boxes that grant one wish of several.</summary>
    PickChest,
}

/// <summary>The kinds of weekly track.</summary>
public enum DailyChallengeWeekType
{
    None,
    SimpleWeek,
}

/// <summary>The actions that fill a challenge task.</summary>
public enum DailyChallengeTaskType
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
