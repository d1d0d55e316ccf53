/*
 * Holds the rewards of event steps as data and turns them into RewardEntry values. The classes for
 * a single reward each build one entry, while a step and its smaller rewards combine their three
 * lists. A new run takes over the configuration's step list without copying it, so changing a step
 * object changes both the configuration and the saved run.
 */
namespace RibbonRoom;

/// <summary>One step of an event, with its rewards.</summary>
public class RecurringEventStepData : IReward
{
    public int Id;
    public int NeededPoint;
    public List<ItemReward> Items = [];
    public List<CollectableReward> Collectables = [];
    public List<BoosterReward> Boosters = [];
    /// <summary>
    /// Null if the step grants no event currency.
    /// </summary>
    public EventCurrencyReward? EventCurrencyReward;
    public List<SmallRewardWithinStep> SupRewards = [];

    /// <summary>Returns the rewards of the step, without its smaller rewards and the event's own currency.</summary>
    public IEnumerable<RewardEntry> GetAllRewards() => RewardListExtensions.CombineRewardsWithoutValidation(Items, Boosters, Collectables);
}

/// <summary>A reward that the player gets on the way to the end of a step.</summary>
public class SmallRewardWithinStep : IReward
{
    public int NeededPoint;
    public List<ItemReward> Items = [];
    public List<CollectableReward> Collectables = [];
    public List<BoosterReward> Boosters = [];
    /// <summary>
    /// GetAllRewards leaves this out, so callers must read it separately.
    /// </summary>
    public EventCurrencyReward? EventCurrencyReward;

    public IEnumerable<RewardEntry> GetAllRewards() => RewardListExtensions.CombineRewardsWithoutValidation(Items, Boosters, Collectables);
}

public class ItemReward : IReward
{
    public int SetId;
    public int Level;
    /// <summary>
    /// Stays 1 if the data gives no quantity.
    /// </summary>
    public int Quantity = 1;
    public int Sorting;

    /// <summary>
    /// The factory call takes no sort order, so it is set on a copy of the entry.
    /// </summary>
    public IEnumerable<RewardEntry> GetAllRewards() => [RewardEntry.CreateForItem(SetId, Level, Quantity) with { SortOrder = Sorting }];
}

public class CollectableReward : IReward
{
    public int Id;
    public int Quantity = 1;
    public int Sorting;

    public IEnumerable<RewardEntry> GetAllRewards() => [RewardEntry.CreateForCurrency(Id, Quantity) with { SortOrder = Sorting }];
}

public class BoosterReward : IReward
{
    public int Id;
    public int Quantity = 1;
    public int Sorting;

    public IEnumerable<RewardEntry> GetAllRewards() => [RewardEntry.CreateForBooster(Id, Quantity) with { SortOrder = Sorting }];
}

/// <summary>
/// Needs no id, unlike CollectableReward, because the entry is created from the quantity alone.
/// </summary>
public class EventCurrencyReward : IReward
{
    public int Quantity = 1;
    public int Sorting;

    /// <summary>
    /// The entry is created without a sprite, as this class holds none.
    /// </summary>
    public IEnumerable<RewardEntry> GetAllRewards() =>
        [RewardEntry.CreateForEventCurrency(Quantity, sprite: null) with { SortOrder = Sorting }];
}
