/*
 * Turns the records of recurring events into game rewards, keeping the Sorting that each record
 * carries. The overloads for single records map one to one, while a step or a block is flattened
 * by Block into a plain list. The overload for mixed lists picks among them by type, so one step
 * may add several rewards to the result.
 */
using VevazAzovaz.RecurringEvents;

namespace VevazAzovaz.Rewards;

public static partial class RewardDataConverter
{
    public static IReward Convert(ItemReward item) => Item(item.SetId, item.Level, item.Quantity, item.Sorting);

    public static IReward Convert(CollectableReward currency) => Currency(currency.Id, currency.Quantity, currency.Sorting);

    public static IReward Convert(RecurringEvents.BoosterReward booster) => Booster(booster.Id, booster.Quantity, booster.Sorting);

    public static IReward Convert(EventCurrencyReward currency) =>
        new GameRecurringEventCurrencyReward { Quantity = currency.Quantity, Sorting = currency.Sorting };

    public static List<IReward> Convert(RecurringRewardData step) =>
        Block(step.Items, step.Collectables, step.Boosters, step.EventCurrencyReward);

    public static List<IReward> Convert(SupReward block) =>
        Block(block.Items, block.Collectables, block.Boosters, block.EventCurrencyReward);

    /// <summary>An event's currency counts only as part of a step or a block.</summary>
    public static List<IReward> Convert(IEnumerable<IRecurringEventReward?> rewards) =>
        [
            .. rewards.SelectMany(reward =>
                reward switch
                {
                    RecurringRewardData step => Convert(step),
                    SupReward block => Convert(block),
                    ItemReward item => [Convert(item)],
                    CollectableReward currency => [Convert(currency)],
                    RecurringEvents.BoosterReward booster => [Convert(booster)],
                    _ => [],
                }
            ),
        ];

    /// <summary>
    /// Appends items, currencies and boosters in that order, then the event's own currency if there
    /// is one. Each treats a missing list as empty and skips null records. The position in the list
    /// does not alter Sorting, which sorted displays go by.
    /// </summary>
    private static List<IReward> Block(
        List<ItemReward>? items,
        List<CollectableReward>? currencies,
        List<RecurringEvents.BoosterReward>? boosters,
        EventCurrencyReward? own
    )
    {
        List<IReward> rewards = [.. Each(items, Convert), .. Each(currencies, Convert), .. Each(boosters, Convert)];
        if (own != null)
            rewards.Add(Convert(own));
        return rewards;
    }
}
