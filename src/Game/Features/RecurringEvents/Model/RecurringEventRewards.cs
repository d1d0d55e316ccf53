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

    /// <summary>Without the smaller rewards and the event's own currency: the event pays those at times of their own.</summary>
    public IEnumerable<Prize> Parts() => Prizes.In(Items, Boosters, Collectables);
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

    public IEnumerable<Prize> Parts() => Prizes.In(Items, Boosters, Collectables);
}

/// <summary>Board items from an event.</summary>
public class ItemReward : IRecurringEventReward
{
    public int SetId;
    public int Level;
    public int Quantity = 1;
    public int Sorting;

    [JsonIgnore]
    public GameRewardType RewardType => GameRewardType.Item;

    public IEnumerable<Prize> Parts() => [Prize.Item(SetId, Level, Quantity) with { Place = Sorting }];
}

/// <summary>Currency from an event.</summary>
public class CollectableReward : IRecurringEventReward
{
    public int Id;
    public int Quantity = 1;
    public int Sorting;

    [JsonIgnore]
    public GameRewardType RewardType => GameRewardType.Collectable;

    public IEnumerable<Prize> Parts() => [Prize.Currency(Id, Quantity) with { Place = Sorting }];
}

/// <summary>Boosters from an event.</summary>
public class BoosterReward : IRecurringEventReward
{
    public int Id;
    public int Quantity = 1;
    public int Sorting;

    [JsonIgnore]
    public GameRewardType RewardType => GameRewardType.Booster;

    public IEnumerable<Prize> Parts() => [Prize.Booster(Id, Quantity) with { Place = Sorting }];
}

/// <summary>The event's own currency.</summary>
public class EventCurrencyReward : IRecurringEventReward
{
    public int Quantity = 1;
    public int Sorting;

    [JsonIgnore]
    public GameRewardType RewardType => GameRewardType.RecurringEventCurrency;

    public IEnumerable<Prize> Parts() => [new Prize(RewardType, 0, 0, Quantity) { Place = Sorting }];
}
