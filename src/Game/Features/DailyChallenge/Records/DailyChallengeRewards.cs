namespace RibbonRoom;

/// <summary>The reward of a task, a day or a weekly step.</summary>
public class DailyChallengeRewardData : IReward
{
    public int Id;
    public int NeededPoint;
    public List<ChallengeItemReward> Items = [];
    public List<ChallengeCollectableReward> Collectables = [];
    public List<ChallengeBoosterReward> Boosters = [];
    public List<RangeBasedChestReward> RangeBasedItems = [];
    public List<RewardBoxReward> RewardBoxItems = [];

    public IEnumerable<RewardEntry> Parts() =>
        [
            .. (RangeBasedItems ?? []).Select(chest => RewardEntry.Chest(chest.ID, chest.Parts())),
            .. RewardReader.In(RewardBoxItems, Items, Collectables, Boosters),
        ];
}

/// <summary>Board items from the challenge.</summary>
public class ChallengeItemReward : IReward
{
    public int SetId;
    public int Level;
    public int Sorting;
    public List<QuantityWeight> QuantityWeightList = [];

    public IEnumerable<RewardEntry> Parts() => [QuantityWeight.Among(RewardEntry.Item(SetId, Level, 0), QuantityWeightList) with { Place = Sorting }];
}

/// <summary>Boosters from the challenge.</summary>
public class ChallengeBoosterReward : IReward
{
    public int Id;
    public int Sorting;
    public List<QuantityWeight> QuantityWeightList = [];

    public IEnumerable<RewardEntry> Parts() => [QuantityWeight.Among(RewardEntry.Booster(Id, 0), QuantityWeightList) with { Place = Sorting }];
}

/// <summary>Currency from the challenge.</summary>
public class ChallengeCollectableReward : IReward
{
    public int Id;
    public int Sorting;
    public List<QuantityWeight> QuantityWeightList = [];

    public IEnumerable<RewardEntry> Parts() => [QuantityWeight.Among(RewardEntry.Currency(Id, 0), QuantityWeightList) with { Place = Sorting }];
}

/// <summary>A chest whose contents are granted at once.</summary>
public class RangeBasedChestReward : IReward
{
    public int ID;
    public List<ChallengeItemReward> Items = [];
    public List<ChallengeCollectableReward> Collectables = [];
    public List<ChallengeBoosterReward> Boosters = [];
    public List<QuantityWeight> QuantityWeightList = [];

    public IEnumerable<RewardEntry> Parts() => RewardReader.In(Items, Collectables, Boosters);
}

/// <summary>A box that offers a choice of rewards.</summary>
public class RewardBoxReward : IReward
{
    public int SetId;
    public int Level;
    public List<QuantityWeight> QuantityWeightList = [];

    [RequiredContent("there is nothing to wish for")]
    public List<DailyChallengeRewardData> SpawnedItemList = [];

    public IEnumerable<RewardEntry> Parts() => [QuantityWeight.Among(RewardEntry.Item(SetId, Level, 0), QuantityWeightList)];
}

/// <summary>One point of a distribution of amounts.</summary>
public class QuantityWeight
{
    [RequiredContent("it may pay nothing")]
    public int Amount;
    public float Weight;

    /// <summary>The amounts between two configured ones can be drawn as well; their weights lie on the line between the two.</summary>
    public static RewardEntry Among(RewardEntry prize, List<QuantityWeight>? points)
    {
        List<GameQuantityWeight> odds = [.. (points ?? []).Take(1).Select(point => point.At(point.Amount, 0, point))];
        foreach (var (from, to) in (points ?? []).Zip((points ?? []).Skip(1)))
        {
            int steps = Math.Abs(to.Amount - from.Amount);
            for (int step = 1; step < steps; step++)
                odds.Add(from.At(from.Amount + step * Math.Sign(to.Amount - from.Amount), (float)step / steps, to));
            odds.Add(to.At(to.Amount, 0, to));
        }
        return odds.Count > 1
            ? prize with
            {
                Amount = odds[^1].Amount,
                Odds = odds,
            }
            : prize with
            {
                Amount = odds.FirstOrDefault()?.Amount ?? 0,
            };
    }

    private GameQuantityWeight At(int amount, float share, QuantityWeight next) =>
        new() { Amount = amount, Weight = Maths.Lerp(Weight, next.Weight, share) };
}
