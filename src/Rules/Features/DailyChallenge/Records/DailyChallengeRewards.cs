/*
 * Converts the configured rewards of the daily challenge into reward entries. A reward group
 * combines its lists, with each chest as one entry that holds its contents. Items, boosters,
 * currencies and boxes start as entries with an amount of 0, which CreateRewardWithPossibleAmounts
 * replaces using their weight lists. No amount is drawn here: if several are possible, the entry
 * carries them all with their weights.
 */
namespace RibbonRoom;

/// <summary>The reward of a task, a day or a step of the week.</summary>
public class DailyChallengeRewardData : IReward
{
    public int Id;
    public int NeededPoint;
    public List<DailyChallengeItemReward> Items = [];
    public List<DailyChallengeCollectableReward> Collectables = [];
    public List<DailyChallengeBoosterReward> Boosters = [];
    public List<DailyChallengeChestReward> RangeBasedItems = [];
    public List<DailyChallengeBoxReward> RewardBoxItems = [];

    /// <summary>
    /// Chests come first and are built separately, because their contents must stay together under
    /// the chest's id. A null chest list counts as empty.
    /// </summary>
    public IEnumerable<RewardEntry> GetAllRewards() =>
        [
            .. (RangeBasedItems ?? []).Select(chest => RewardEntry.CreateForChest(chest.ID, chest.GetAllRewards())),
            .. RewardListExtensions.CombineRewardsWithoutValidation(RewardBoxItems, Items, Collectables, Boosters),
        ];
}

/// <summary>A reward of one kind, with its possible amounts.</summary>
public abstract class DailyChallengeSingleReward : IReward
{
    public int Sorting;
    public List<DailyChallengeRewardAmountWeight> QuantityWeightList = [];

    /// <summary>
    /// Subclasses only say what the reward is. GetAllRewards sets the amount and the sort order, so
    /// an amount given here has no effect.
    /// </summary>
    protected abstract RewardEntry RewardWithoutAmount { get; }

    public IEnumerable<RewardEntry> GetAllRewards()
    {
        var reward = DailyChallengeRewardAmountWeight.CreateRewardWithPossibleAmounts(RewardWithoutAmount, QuantityWeightList);
        return [reward with { SortOrder = Sorting }];
    }
}

public class DailyChallengeItemReward : DailyChallengeSingleReward
{
    public int SetId;
    public int Level;

    protected override RewardEntry RewardWithoutAmount => RewardEntry.CreateForItem(SetId, Level, 0);
}

public class DailyChallengeBoosterReward : DailyChallengeSingleReward
{
    public int Id;

    protected override RewardEntry RewardWithoutAmount => RewardEntry.CreateForBooster(Id, 0);
}

public class DailyChallengeCollectableReward : DailyChallengeSingleReward
{
    public int Id;

    protected override RewardEntry RewardWithoutAmount => RewardEntry.CreateForCurrency(Id, 0);
}

/// <summary>A chest. The player gets everything in it.</summary>
public class DailyChallengeChestReward : IReward
{
    public int ID;
    public List<DailyChallengeItemReward> Items = [];
    public List<DailyChallengeCollectableReward> Collectables = [];
    public List<DailyChallengeBoosterReward> Boosters = [];
    public List<DailyChallengeRewardAmountWeight> QuantityWeightList = [];

    public IEnumerable<RewardEntry> GetAllRewards() => RewardListExtensions.CombineRewardsWithoutValidation(Items, Collectables, Boosters);
}

/// <summary>A box from which the player chooses one of several rewards.</summary>
public class DailyChallengeBoxReward : IReward
{
    public int SetId;
    public int Level;
    public List<DailyChallengeRewardAmountWeight> QuantityWeightList = [];

    [RequiredContent("the reward box has nothing to choose from")]
    public List<DailyChallengeRewardData> SpawnedItemList = [];

    /// <summary>
    /// Returns only the box itself as an item. Code that needs the choices must read
    /// SpawnedItemList.
    /// </summary>
    public IEnumerable<RewardEntry> GetAllRewards() =>
        [DailyChallengeRewardAmountWeight.CreateRewardWithPossibleAmounts(RewardEntry.CreateForItem(SetId, Level, 0), QuantityWeightList)];
}

/// <summary>A possible amount of a reward, and its weight.</summary>
public class DailyChallengeRewardAmountWeight
{
    [RequiredContent("the reward can be empty")]
    public int Amount;
    public float Weight;

    /// <summary>
    /// Returns the reward with its possible amounts and their weights. Amounts between two configured ones get interpolated weights.
    /// </summary>
    public static RewardEntry CreateRewardWithPossibleAmounts(RewardEntry reward, List<DailyChallengeRewardAmountWeight>? weights)
    {
        var amountWeights = InterpolateWeights(weights ?? []);
        // With several possible amounts, Amount holds the last one in the list, which is the
        // highest only if the config lists them in ascending order.
        if (amountWeights.Count > 1)
            return reward with { Amount = amountWeights[^1].Amount, AmountWeights = amountWeights };
        // A single configured amount is fixed, so its weight is not passed on. An empty or null
        // list gives 0.
        return reward with { Amount = amountWeights.FirstOrDefault()?.Amount ?? 0 };
    }

    /// <summary>
    /// Fills the gaps between neighbouring amounts. Amount 1 with weight 10 followed by amount 4
    /// with weight 40 becomes 1, 2, 3 and 4 with the weights 10, 20, 30 and 40.
    /// </summary>
    private static List<RewardAmountWeight> InterpolateWeights(List<DailyChallengeRewardAmountWeight> weights)
    {
        List<RewardAmountWeight> amountWeights = [];
        foreach (var (index, to) in weights.Index())
        {
            // The amounts in between go in before the configured one, which keeps the list in
            // order and adds each configured entry once.
            if (index > 0)
                AddAmountsBetween(weights[index - 1], to);
            amountWeights.Add(new() { Amount = to.Amount, Weight = to.Weight });
        }
        return amountWeights;

        void AddAmountsBetween(DailyChallengeRewardAmountWeight from, DailyChallengeRewardAmountWeight to)
        {
            int steps = Math.Abs(to.Amount - from.Amount);
            // The sign lets a list run downwards, too: from 5 to 3, the loop adds 4. Equal or
            // adjacent amounts add nothing.
            int direction = Math.Sign(to.Amount - from.Amount);
            // Without the cast to float, the integer division would make each fraction 0 and give
            // all amounts in between the weight of the first.
            for (int step = 1; step < steps; step++)
                amountWeights.Add(from.InterpolateWeight(from.Amount + step * direction, (float)step / steps, to));
        }
    }

    private RewardAmountWeight InterpolateWeight(int amount, float fraction, DailyChallengeRewardAmountWeight nextWeight) =>
        new() { Amount = amount, Weight = Maths.Lerp(Weight, nextWeight.Weight, fraction) };
}
