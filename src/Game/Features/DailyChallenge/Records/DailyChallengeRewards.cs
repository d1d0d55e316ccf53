/*
 * Holds the configured parts of a reward and lists them as RewardEntry objects, which describe
 * what can be won without drawing it. Items, currencies, boosters and boxes each create an entry
 * with amount 0, and QuantityWeight.AddPossibleAmounts then replaces that amount and adds the
 * weights. DailyChallengeRewardData gathers the entries of all its parts, wrapping the contents of
 * each chest in an entry of its own.
 */
namespace RibbonRoom;

/// <summary>The reward of a task, a day or a step of the week.</summary>
public class DailyChallengeRewardData : IReward
{
    public int Id;
    /// <summary>
    /// For a task, the progress at which it can be claimed; a locked task that has already reached
    /// it becomes claimable as soon as it is unlocked.
    /// </summary>
    public int NeededPoint;
    public List<ChallengeItemReward> Items = [];
    public List<ChallengeCollectableReward> Collectables = [];
    public List<ChallengeBoosterReward> Boosters = [];
    public List<RangeBasedChestReward> RangeBasedItems = [];
    public List<RewardBoxReward> RewardBoxItems = [];

    public IEnumerable<RewardEntry> GetUnvalidatedEntries() =>
        [
            .. (RangeBasedItems ?? []).Select(chest => RewardEntry.CreateChest(chest.ID, chest.GetUnvalidatedEntries())),
            .. RewardReader.GetUnvalidatedEntriesOfAll(RewardBoxItems, Items, Collectables, Boosters),
        ];
}

public class ChallengeItemReward : IReward
{
    public int SetId;
    public int Level;
    /// <summary>
    /// Passed on as the entry's SortOrder.
    /// </summary>
    public int Sorting;
    public List<QuantityWeight> QuantityWeightList = [];

    public IEnumerable<RewardEntry> GetUnvalidatedEntries() =>
        [QuantityWeight.AddPossibleAmounts(RewardEntry.CreateItem(SetId, Level, 0), QuantityWeightList) with { SortOrder = Sorting }];
}

public class ChallengeBoosterReward : IReward
{
    public int Id;
    public int Sorting;
    public List<QuantityWeight> QuantityWeightList = [];

    public IEnumerable<RewardEntry> GetUnvalidatedEntries() =>
        [QuantityWeight.AddPossibleAmounts(RewardEntry.CreateBooster(Id, 0), QuantityWeightList) with { SortOrder = Sorting }];
}

public class ChallengeCollectableReward : IReward
{
    public int Id;
    public int Sorting;
    public List<QuantityWeight> QuantityWeightList = [];

    public IEnumerable<RewardEntry> GetUnvalidatedEntries() =>
        [QuantityWeight.AddPossibleAmounts(RewardEntry.CreateCurrency(Id, 0), QuantityWeightList) with { SortOrder = Sorting }];
}

/// <summary>A chest whose contents are granted at once.</summary>
public class RangeBasedChestReward : IReward
{
    public int ID;
    public List<ChallengeItemReward> Items = [];
    public List<ChallengeCollectableReward> Collectables = [];
    public List<ChallengeBoosterReward> Boosters = [];
    public List<QuantityWeight> QuantityWeightList = [];

    /// <summary>
    /// Lists only the contents; DailyChallengeRewardData puts the chest's entry around them.
    /// </summary>
    public IEnumerable<RewardEntry> GetUnvalidatedEntries() => RewardReader.GetUnvalidatedEntriesOfAll(Items, Collectables, Boosters);
}

/// <summary>A box that offers a choice of rewards.</summary>
public class RewardBoxReward : IReward
{
    public int SetId;
    public int Level;
    public List<QuantityWeight> QuantityWeightList = [];

    [RequiredContent("the reward box has nothing to choose from")]
    public List<DailyChallengeRewardData> SpawnedItemList = [];

    /// <summary>
    /// The box is listed as an item of its own, without the rewards it lets the player choose from.
    /// </summary>
    public IEnumerable<RewardEntry> GetUnvalidatedEntries() =>
        [QuantityWeight.AddPossibleAmounts(RewardEntry.CreateItem(SetId, Level, 0), QuantityWeightList)];
}

/// <summary>A possible amount of a reward, and its weight.</summary>
public class QuantityWeight
{
    [RequiredContent("the reward can be empty")]
    public int Amount;
    public float Weight;

    /// <summary>
    /// Sets the possible amounts of a reward. Amounts between two configured ones are also possible, with interpolated weights.
    /// </summary>
    public static RewardEntry AddPossibleAmounts(RewardEntry reward, List<QuantityWeight>? weights)
    {
        // Weight 10 for amount 1 and weight 40 for amount 4 become the weights 10, 20, 30 and 40
        // for the amounts 1 to 4.
        var amountWeights = InterpolateWeights(weights ?? []);
        // With several amounts, Amount is the last configured one, which is the highest only if
        // the list ends with it. A single amount is fixed and needs no weights, and a null or
        // empty list gives 0.
        if (amountWeights.Count > 1)
            return reward with { Amount = amountWeights[^1].Amount, AmountWeights = amountWeights };
        return reward with { Amount = amountWeights.FirstOrDefault()?.Amount ?? 0 };
    }

    private static List<GameQuantityWeight> InterpolateWeights(List<QuantityWeight> weights)
    {
        List<GameQuantityWeight> amountWeights = [];
        foreach (var (index, to) in weights.Index())
        {
            // The first amount has no predecessor, so there is no gap to fill before it.
            if (index > 0)
                AddAmountsBetween(weights[index - 1], to);
            amountWeights.Add(new() { Amount = to.Amount, Weight = to.Weight });
        }
        return amountWeights;

        // Leaves out both ends, because the outer loop adds the configured amounts itself;
        // otherwise they would appear twice. Equal or neighboring amounts add nothing.
        void AddAmountsBetween(QuantityWeight from, QuantityWeight to)
        {
            int steps = Math.Abs(to.Amount - from.Amount);
            // Lets the list run downwards too: from 5 to 3 the direction is -1 and 4 is added.
            int direction = Math.Sign(to.Amount - from.Amount);
            // The cast to float matters, since step is smaller than steps and a whole-number
            // division would make each fraction 0.
            for (int step = 1; step < steps; step++)
                amountWeights.Add(from.InterpolateWeight(from.Amount + step * direction, (float)step / steps, to));
        }
    }

    private GameQuantityWeight InterpolateWeight(int amount, float fraction, QuantityWeight next) =>
        new() { Amount = amount, Weight = Maths.Lerp(Weight, next.Weight, fraction) };
}
