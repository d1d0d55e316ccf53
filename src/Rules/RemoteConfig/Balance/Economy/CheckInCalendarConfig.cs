namespace RibbonRoom;

/// <summary>The rewards for opening the game each day (check-ins), and the chests that open after several check-ins.</summary>
public class CheckInCalendarConfig : RemoteConfig<CheckInCalendarConfig>
{
    protected override string ConfigName => "default_calendar_config";

    /// <summary>
    /// True if every chest can be opened. The next round of the calendar starts only after the last chest, so a chest without contents
    /// would stop it forever.
    /// </summary>
    protected override bool HasAllRequiredValues => ChestConfigList.TrueForAll(chest => chest.HasCompleteRewardTables);

    /// <summary>The player level from which the calendar is available.</summary>
    public int ShowLevel = 4;

    /// <summary>True if the player has to start again after missing a day.</summary>
    public bool UseVolatileProgress;

    public List<CalendarChestConfig> ChestConfigList = [];
    public List<DailyRewardData> DailyRewardDataList = [];

    /// <summary>A chest that opens after a number of check-ins.</summary>
    public class CalendarChestConfig : IComparable<CalendarChestConfig>
    {
        [JsonProperty(Required = Required.Always)]
        [RequiredContent("players can open the chest on the first day")]
        public int RequiredDays;
        public RandomRewardConfig ChestData = new();

        internal bool HasCompleteRewardTables => CalendarChestRewardPicker.HasAllProbabilityTables(ChestData);

        public int CompareTo(CalendarChestConfig? other) => other is null ? 1 : RequiredDays.CompareTo(other.RequiredDays);
    }
}

/// <summary>A reward with several parts, each of which is picked randomly from a table.</summary>
public class RandomRewardConfig
{
    public int ShowLevel;
    public int FirstRewardLevel;
    public int RewardLevelInterval;
    public List<WeightedValueTable> ProbabilityTierList = [];
}

/// <summary>A table of values and their probabilities.</summary>
public class WeightedValueTable
{
    public string? Name;
    public string? Notes;
    public List<WeightedValue> GenericProbabilityList = [];

    /// <summary>
    /// Picks a random value. If the probabilities add up to less than 1, the remaining probability goes to the least likely value.
    /// </summary>
    public long PickRandomValue()
    {
        float roll = Rng.NextFloat;
        float sum = 0;
        long picked = 0;
        var valuesWithLeastLikelyLast = GenericProbabilityList.OrderByDescending(item => item.Percentage);
        foreach (var item in valuesWithLeastLikelyLast)
        {
            picked = (int)item.Value;
            sum += item.Percentage;
            if (sum >= roll)
                break;
        }
        return picked;
    }
}

/// <summary>A value and its probability between 0 and 1.</summary>
public class WeightedValue
{
    public long Value;
    public float Percentage;
}
