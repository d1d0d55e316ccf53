/*
 * Holds the rewards of an event's steps and turns them into reward entries. A step and its smaller
 * rewards keep one list per kind and let RewardReader combine them, while each single reward
 * builds one entry that carries its Sorting as SortOrder.
 */
namespace RibbonRoom;

/// <summary>One step of an event, with its rewards.</summary>
public class RecurringRewardData : IReward
{
    public int Id;
    public int NeededPoint;
    public List<ItemReward> Items = [];
    public List<CollectableReward> Collectables = [];
    public List<BoosterReward> Boosters = [];
    public EventCurrencyReward? EventCurrencyReward;
    public List<SupReward> SupRewards = [];

    /// <summary>
    /// Returns the rewards of the step, without its smaller rewards and the event's own currency. The event grants these separately.
    /// </summary>
    public IEnumerable<RewardEntry> GetUnvalidatedEntries() => RewardReader.GetUnvalidatedEntriesOfAll(Items, Boosters, Collectables);
}

/// <summary>A smaller reward within a step.</summary>
public class SupReward : IReward
{
    /// <summary>
    /// Counted from the smaller reward before it, not from the start of the step.
    /// RecurringEventData.GetSupReward adds these up and wants progress above the sum: with 10 and
    /// 15, the second is passed at 26, not at 25.
    /// </summary>
    public int NeededPoint;
    public List<ItemReward> Items = [];
    public List<CollectableReward> Collectables = [];
    public List<BoosterReward> Boosters = [];
    public EventCurrencyReward? EventCurrencyReward;

    /// <summary>
    /// Leaves out EventCurrencyReward, so whoever grants these entries must handle that one
    /// separately.
    /// </summary>
    public IEnumerable<RewardEntry> GetUnvalidatedEntries() => RewardReader.GetUnvalidatedEntriesOfAll(Items, Boosters, Collectables);
}

public class ItemReward : IReward
{
    public int SetId;
    public int Level;
    public int Quantity = 1;
    public int Sorting;

    public IEnumerable<RewardEntry> GetUnvalidatedEntries() =>
        [RewardEntry.CreateItem(SetId, Level, Quantity) with { SortOrder = Sorting }];
}

public class CollectableReward : IReward
{
    public int Id;
    public int Quantity = 1;
    public int Sorting;

    public IEnumerable<RewardEntry> GetUnvalidatedEntries() => [RewardEntry.CreateCurrency(Id, Quantity) with { SortOrder = Sorting }];
}

public class BoosterReward : IReward
{
    public int Id;
    public int Quantity = 1;
    public int Sorting;

    public IEnumerable<RewardEntry> GetUnvalidatedEntries() => [RewardEntry.CreateBooster(Id, Quantity) with { SortOrder = Sorting }];
}

public class EventCurrencyReward : IReward
{
    public int Quantity = 1;
    public int Sorting;

    /// <summary>
    /// The picture is null because this record knows only an amount, not the event whose currency
    /// it is.
    /// </summary>
    public IEnumerable<RewardEntry> GetUnvalidatedEntries() =>
        [RewardEntry.CreateEventCurrency(Quantity, picture: null) with { SortOrder = Sorting }];
}
