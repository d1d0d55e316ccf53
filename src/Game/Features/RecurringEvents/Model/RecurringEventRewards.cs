namespace VevazAzovaz.RecurringEvents;

/// <summary>A reward of a recurring event, or a part of one.</summary>
public interface IRecurringEventReward : IReward;

/// <summary>One step of an event's track.</summary>
public class RecurringRewardData : IRecurringEventReward
{
    public int Id;
    public int NeededPoint;
    public List<ItemReward> Items = [];
    public List<CollectableReward> Collectables = [];
    public List<BoosterReward> Boosters = [];
    public EventCurrencyReward? EventCurrencyReward;
    public List<SupReward> SupRewards = [];

    [JsonIgnore]
    public GameRewardType RewardType => GameRewardType.MainReward;
}

/// <summary>A smaller reward on the way through a step.</summary>
public class SupReward : IRecurringEventReward
{
    public int NeededPoint;
    public List<ItemReward> Items = [];
    public List<CollectableReward> Collectables = [];
    public List<BoosterReward> Boosters = [];
    public EventCurrencyReward? EventCurrencyReward;

    [JsonIgnore]
    public GameRewardType RewardType => GameRewardType.MainReward;
}

/// <summary>Board items from an event.</summary>
public class ItemReward : IRecurringEventReward
{
    public int SetId;
    public int Level;
    public int Quantity;
    public int Sorting;

    [JsonIgnore]
    public GameRewardType RewardType => GameRewardType.Item;
}

/// <summary>Currency from an event.</summary>
public class CollectableReward : IRecurringEventReward
{
    public int Id;
    public int Quantity;
    public int Sorting;

    [JsonIgnore]
    public GameRewardType RewardType => GameRewardType.Collectable;
}

/// <summary>Boosters from an event.</summary>
public class BoosterReward : IRecurringEventReward
{
    public int Id;
    public int Quantity;
    public int Sorting;

    [JsonIgnore]
    public GameRewardType RewardType => GameRewardType.Booster;
}

/// <summary>The event's own currency.</summary>
public class EventCurrencyReward : IRecurringEventReward
{
    public int Quantity;
    public int Sorting;

    [JsonIgnore]
    public GameRewardType RewardType => GameRewardType.RecurringEventCurrency;
}
