namespace VevazAzovaz.DailyChallenge;

/// <summary>A reward of the daily challenge, or a part of one.</summary>
public interface IDailyChallengeReward;

/// <summary>The reward of a task, a day or a weekly step.</summary>
public class DailyChallengeRewardData : IDailyChallengeReward
{
    public int Id;
    public int NeededPoint;
    public List<ItemReward> Items = [];
    public List<CollectableReward> Collectables = [];
    public List<BoosterReward> Boosters = [];
    public List<RangeBasedChestReward> RangeBasedItems = [];
    public List<RewardBoxReward> RewardBoxItems = [];
}

/// <summary>Board items from the challenge.</summary>
public class ItemReward : IDailyChallengeReward
{
    public int SetId;
    public int Level;
    public int Sorting;
    public List<QuantityWeight> QuantityWeightList = [];
}

/// <summary>Boosters from the challenge.</summary>
public class BoosterReward : IDailyChallengeReward
{
    public int Id;
    public int Sorting;
    public List<QuantityWeight> QuantityWeightList = [];
}

/// <summary>Currency from the challenge.</summary>
public class CollectableReward : IDailyChallengeReward
{
    public int Id;
    public int Sorting;
    public List<QuantityWeight> QuantityWeightList = [];
}

/// <summary>A chest whose contents are granted at once.</summary>
public class RangeBasedChestReward : IDailyChallengeReward
{
    public int ID;
    public List<ItemReward> Items = [];
    public List<CollectableReward> Collectables = [];
    public List<BoosterReward> Boosters = [];
    public List<QuantityWeight> QuantityWeightList = [];
}

/// <summary>A box that offers a choice of rewards.</summary>
public class RewardBoxReward : IDailyChallengeReward
{
    public int SetId;
    public int Level;
    public List<QuantityWeight> QuantityWeightList = [];
    public List<DailyChallengeRewardData> SpawnedItemList = [];
}

/// <summary>One point of a distribution of amounts.</summary>
public class QuantityWeight
{
    public int Amount;
    public float Weight;
}
