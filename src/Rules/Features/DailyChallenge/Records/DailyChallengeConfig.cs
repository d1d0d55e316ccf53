namespace RibbonRoom;

/// <summary>The plans for the days, and the reward tracks for the weeks.</summary>
public class DailyChallengeConfig
{
    public bool Disable;

    /// <summary>The player level from which content is downloaded in advance.</summary>
    [JsonProperty("AddressableDownloadLevel")]
    public int ContentDownloadLevel;
    public int UnlockLevel;

    /// <summary>The hour at which a new day starts, in hours after midnight UTC.</summary>
    public int NewDayStartTime;

    /// <summary>
    /// The plans for the weeks, used in turn. A plan lists the challenges from Monday on. Null means a day or a week without a challenge.
    /// </summary>
    [RequiredContent("there is never a daily challenge")]
    public Dictionary<int, DailyChallengeDayConfig?[]?> DayConfigDictionary = [];

    /// <summary>The reward tracks for the weeks, which are also used in turn.</summary>
    [RequiredContent("the week gives no rewards")]
    public Dictionary<int, DailyChallengeWeekConfig?> WeekConfigDictionary = [];

    /// <summary>The item sets of daily challenges, which are removed from the game when the day ends.</summary>
    public List<int> BoardItemSetIDList = [];

    [JsonIgnore]
    public IEnumerable<DailyChallengeDayConfig> DayConfigs =>
        DayConfigDictionary.Values.SelectMany(plan => plan ?? []).OfType<DailyChallengeDayConfig>();

    [JsonIgnore]
    public IEnumerable<DailyChallengeWeekConfig> WeekConfigs => WeekConfigDictionary.Values.OfType<DailyChallengeWeekConfig>();

    private long DayStartMsAfterMidnight => NewDayStartTime * DateUtils.MsPerHour;

    public long GetWeekStartMs(long timeMs) => FeatureCalendar.GetWeekStartMs(timeMs - DayStartMsAfterMidnight) + DayStartMsAfterMidnight;

    public long GetDayStartMs(long timeMs) => GetWeekStartMs(timeMs) + GetDayIndexInWeek(timeMs) * DateUtils.MsPerDay;

    /// <summary>Returns null on a day without a challenge.</summary>
    public DailyChallengeDayConfig? GetDayConfig(long timeMs) =>
        GetConfigFromWeeklyCycle(DayConfigDictionary, timeMs)?.ElementAtOrDefault(GetDayIndexInWeek(timeMs));

    public DailyChallengeWeekConfig? GetWeekConfig(long timeMs) => GetConfigFromWeeklyCycle(WeekConfigDictionary, timeMs);

    private int GetDayIndexInWeek(long timeMs) => (int)((timeMs - GetWeekStartMs(timeMs)) / DateUtils.MsPerDay);

    private T? GetConfigFromWeeklyCycle<T>(Dictionary<int, T?>? weeklyConfigs, long timeMs)
        where T : class
    {
        if (weeklyConfigs == null || weeklyConfigs.Count == 0)
            return null;
        var index = FeatureCalendar.GetWeekIndexInCycle(timeMs - DayStartMsAfterMidnight, weeklyConfigs.Count);
        return weeklyConfigs.Values.ElementAt(index);
    }
}

public class DailyChallengeDayConfig
{
    /// <summary>The id of the challenge's theme, which the code calls a concept. The feature of the challenge has the same id.</summary>
    [ContentReference(ContentReferenceKind.Party)]
    [RequiredContent("the day has no challenge")]
    public int ConceptID;

    [RequiredContent("the day has no challenge")]
    public DailyChallengeType DailyChallengeType;

    /// <summary>The reward for completing all ordinary tasks.</summary>
    [RequiredContent("completing all tasks of the day gives no reward")]
    public DailyChallengeRewardData? BigReward;
    public List<DailyChallengeTaskConfig> TaskConfigList = [];

    /// <summary>The extra tasks, which unlock when all ordinary tasks are claimed.</summary>
    public List<DailyChallengeTaskConfig> ExtraTaskConfigList = [];

    /// <summary>The configs of the challenge's own spawners.</summary>
    public List<PerishableSpawnerConfig> PerishableSpawnerList = [];

    public IEnumerable<DailyChallengeTaskConfig> GetAllTasks() => TaskConfigList.Concat(ExtraTaskConfigList);

    public IEnumerable<DailyChallengeRewardData> GetAllRewards() =>
        GetAllTasks().Select(task => task.RewardData).Prepend(BigReward).OfType<DailyChallengeRewardData>();
}

public class DailyChallengeTaskConfig
{
    [RequiredContent("players lose the reward of another task with the same number")]
    public int TaskID;
    public int WeeklyPoint;
    public bool IsExtraTask;

    [RequiredContent("players cannot complete the task")]
    public DailyChallengeTaskType DailyChallengeTaskType;
    public DailyChallengeRewardData RewardData = new();
}

public class DailyChallengeWeekConfig
{
    [RequiredContent("board weeks do not appear")]
    public int WeekID;

    [RequiredContent("the week gives no rewards")]
    public DailyChallengeWeekType DailyChallengeWeekType;
    public List<DailyChallengeRewardData> RewardList = [];
}

/// <summary>The types of daily challenge. Each type has its own tutorial.</summary>
public enum DailyChallengeType
{
    None,

    /// <summary>The challenge gives an item that the player taps until it is used up.</summary>
    NonProgressive,

    /// <summary>The main item of the challenge leaves a smaller item behind when it is used up.</summary>
    Progressive,

    /// <summary>The big reward is a chest with rewards.</summary>
    Chest,

    /// <summary>The challenge gives boxes from which the player chooses one of several rewards.</summary>
    PickChest,
}

public enum DailyChallengeWeekType
{
    None,
    SimpleWeek,
}

/// <summary>The player's actions that count for a task.</summary>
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
