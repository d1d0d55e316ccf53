namespace RibbonRoom;

/// <summary>The daily check-in rewards and their track of chests.</summary>
public class BalanceCalendarConfigModel : RemoteConfig<BalanceCalendarConfigModel>
{
    protected override string ConfigName => "default_calendar_config";

    /// <summary>A chest that never opens would keep the next round away for ever.</summary>
    protected override bool IsComplete => ChestConfigList.TrueForAll(chest => chest.CanOpen);

    /// <summary>The lowest level of the player at which there is a calendar.</summary>
    public int ShowLevel = 4;

    /// <summary>A missed day starts the sequence again.</summary>
    public bool UseVolatileProgress;

    public List<BalanceCalendarChestModel> ChestConfigList = [];
    public List<DailyRewardData> DailyRewardDataList = [];

    /// <summary>A chest reached after a number of check-ins.</summary>
    public class BalanceCalendarChestModel : IComparable<BalanceCalendarChestModel>
    {
        [JsonProperty(Required = Required.Always)]
        [RequiredContent("it opens on the first day")]
        public int RequiredDays;
        public BalanceProbabilityMechanicModel ChestData = new();

        internal bool CanOpen => CalendarChestPicker.HasAllTables(ChestData);

        public int CompareTo(BalanceCalendarChestModel? other) => other is null ? 1 : RequiredDays.CompareTo(other.RequiredDays);
    }
}

/// <summary>A reward whose parts are each drawn from a table.</summary>
public class BalanceProbabilityMechanicModel
{
    public int ShowLevel;
    public int FirstRewardLevel;
    public int RewardLevelInterval;
    public List<WeightedValueTable> ProbabilityTierList = [];
}
