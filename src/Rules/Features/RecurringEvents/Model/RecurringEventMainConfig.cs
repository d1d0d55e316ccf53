namespace RibbonRoom;

/// <summary>The part of the configuration that all recurring events have in common. An id of -1 means no event.</summary>
public class RecurringEventMainConfig
{
    public int ID;
    public FeatureType FeatureType;
    public int MinimumLevelForTeaserShow;
    public int MinimumLevel;
    public long TeaserStartTime;
    public long StartTime;
    public long EndTime;
    public bool Disable;

    /// <summary>
    /// The event points of a task by its coin reward. Each key is the highest coin reward that grants these points. Sorted by key.
    /// </summary>
    public Dictionary<int, int> BoardTaskEventPointEconomy = [];

    public List<int> CurrencyRewardEconomy = [];
    public List<RecurringEventStepData> Rewards = [];
    public int InitialEventCurrency;

    [JsonProperty("AddressableLabel")]
    public string ContentLabel = "";
}

/// <summary>The list of recurring events that have no key of their own in the remote configuration.</summary>
public class RecurringEventListConfig
{
    public List<RecurringEventMainConfig> RecurringEvents = [];
}

/// <summary>The configuration of a recurring event with additional settings.</summary>
public class RecurringEventConfigBase
{
    public RecurringEventMainConfig MainConfig = new();
}

/// <summary>Defines which currency, and how much of it, the player gets for items or event currency left at the end of an event.</summary>
public class RemainingCurrencyConversionData
{
    public string ItemSetIDLevel = "";

    [RequiredContent("players get nothing for what is left at the end")]
    public int CollectableType;

    [RequiredContent("players get nothing for what is left at the end")]
    public float Multiplier;
}

/// <summary>The chance that an event item drops when the player has spent this amount of energy since the last drop.</summary>
public class EventItemDropChance
{
    public int EnergyConsumeAmount;
    public float Probability;
}
