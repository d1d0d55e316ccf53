namespace RibbonRoom;

/// <summary>One step of an event's track.</summary>
public class RecurringRewardData : IReward
{
    public int Id;
    public int NeededPoint;
    public List<ItemReward> Items = [];
    public List<CollectableReward> Collectables = [];
    public List<BoosterReward> Boosters = [];
    public EventCurrencyReward? EventCurrencyReward;
    public List<SupReward> SupRewards = [];

    /// <summary>Without the smaller rewards and the event's own currency: the event pays those at times of their own.</summary>
    public IEnumerable<RewardEntry> Parts() => RewardReader.In(Items, Boosters, Collectables);
}

/// <summary>A smaller reward on the way through a step.</summary>
public class SupReward : IReward
{
    public int NeededPoint;
    public List<ItemReward> Items = [];
    public List<CollectableReward> Collectables = [];
    public List<BoosterReward> Boosters = [];
    public EventCurrencyReward? EventCurrencyReward;

    public IEnumerable<RewardEntry> Parts() => RewardReader.In(Items, Boosters, Collectables);
}

/// <summary>Board items from an event.</summary>
public class ItemReward : IReward
{
    public int SetId;
    public int Level;
    public int Quantity = 1;
    public int Sorting;

    public IEnumerable<RewardEntry> Parts() => [RewardEntry.Item(SetId, Level, Quantity) with { Place = Sorting }];
}

/// <summary>Currency from an event.</summary>
public class CollectableReward : IReward
{
    public int Id;
    public int Quantity = 1;
    public int Sorting;

    public IEnumerable<RewardEntry> Parts() => [RewardEntry.Currency(Id, Quantity) with { Place = Sorting }];
}

/// <summary>Boosters from an event.</summary>
public class BoosterReward : IReward
{
    public int Id;
    public int Quantity = 1;
    public int Sorting;

    public IEnumerable<RewardEntry> Parts() => [RewardEntry.Booster(Id, Quantity) with { Place = Sorting }];
}

/// <summary>The event's own currency.</summary>
public class EventCurrencyReward : IReward
{
    public int Quantity = 1;
    public int Sorting;

    public IEnumerable<RewardEntry> Parts() => [RewardEntry.EventCurrency(Quantity, picture: null) with { Place = Sorting }];
}
