namespace RibbonRoom;

/// <summary>What all recurring events have in common; the id -1 stands for no event.</summary>
public class RecurringEventConfigItem
{
    public int ID;
    public FeatureType FeatureType;
    public int MinimumLevelForTeaserShow;
    public int MinimumLevel;
    public long TeaserStartTime;
    public long StartTime;
    public long EndTime;
    public bool Disable;

    /// <summary>Coin thresholds in rising order, each with the event points of a task that pays up to that many coins.</summary>
    public Dictionary<int, int> BoardTaskEventPointEconomy = [];

    public List<int> CurrencyRewardEconomy = [];
    public List<RecurringRewardData> Rewards = [];
    public int InitialEventCurrency;

    [JsonProperty("AddressableLabel")]
    public string ContentLabel = "";
}

/// <summary>Recurring events that have no feature key of their own.</summary>
public class OtherEventsConfig
{
    public List<RecurringEventConfigItem> RecurringEvents = [];
}

/// <summary>A recurring event with rules of its own beside the common ones.</summary>
public class RecurringEventWithExtras
{
    public RecurringEventConfigItem MainConfig = new();
}

/// <summary>What event items or currency left over at the end are turned into.</summary>
public class RecurringConversionData
{
    public string ItemSetIDLevel = "";

    [RequiredContent("what is left over is worth nothing")]
    public int CollectableType;

    [RequiredContent("what is left over is worth nothing")]
    public float Multiplier;
}

/// <summary>The chance of an event drop once so much energy has been spent since the last.</summary>
public class EnergyDropChance
{
    public int EnergyConsumeAmount;
    public float Probability;
}
