/*
 * Keeps granted rewards merged and sorted until they fly, one group at a time. QueueRewards adds
 * amounts to equal entries or inserts new ones by the pair from GetFlightGroupAndOrder, and
 * TakeRewardsOfNextGroup cuts the first group off the front. Both depend on _queuedRewards staying
 * sorted by that pair.
 */
namespace RibbonRoom;

public sealed partial class RewardFlights
{
    /// <summary>
    /// Queues rewards for the next flight. If other rewards are already flying, the queued rewards follow them automatically.
    /// </summary>
    public void QueueRewards(params IEnumerable<RewardEntry> rewards)
    {
        foreach (var reward in rewards)
        {
            int equalIndex = _queuedRewards.FindIndex(queued =>
                (queued.Kind, queued.Id, queued.ItemLevel) == (reward.Kind, reward.Id, reward.ItemLevel)
            );
            if (equalIndex >= 0)
            {
                // The merged entry can keep its place, because an equal kind and id give the same
                // group and order.
                int totalAmount = reward.Amount + _queuedRewards[equalIndex].Amount;
                _queuedRewards[equalIndex] = reward with { Amount = totalAmount };
            }
            else if (reward.Kind != RewardKind.None)
                InsertIntoSortedQueue(reward);
        }
    }

    private void InsertIntoSortedQueue(RewardEntry reward)
    {
        var order = GetFlightGroupAndOrder(reward);
        // Entries with the same order count as earlier, so a newcomer goes behind them: with (1,
        // 1), (1, 2), (2, 1) queued, another (1, 1) is inserted at index 1.
        int earlierCount = _queuedRewards.Count(queued => GetFlightGroupAndOrder(queued).CompareTo(order) <= 0);
        _queuedRewards.Insert(earlierCount, reward);
    }

    private List<RewardEntry> TakeRewardsOfNextGroup()
    {
        // Needs a queue that is not empty, which FlyNextRewardGroup checks first.
        int group = GetFlightGroupAndOrder(_queuedRewards[0]).Group;
        var rewards = _queuedRewards.FindAll(reward => GetFlightGroupAndOrder(reward).Group == group);
        // Sorting makes the group a prefix of the queue, so its count is enough to remove it.
        _queuedRewards.RemoveRange(0, rewards.Count);
        return rewards;
    }

    /// <summary>Returns the group in which a reward flies, and its order in that group.</summary>
    private static (int Group, int Order) GetFlightGroupAndOrder(RewardEntry reward) =>
        reward.Kind switch
        {
            RewardKind.Collectable => (1, reward.Id == (int)CollectableType.Gem ? 2 : 1),
            RewardKind.Booster => (2, 1),
            RewardKind.Item => (2, 2),
            _ => (3, 1),
        };
}
