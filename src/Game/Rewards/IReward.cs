namespace VevazAzovaz.Rewards;

/// <summary>A record that holds prizes. <see cref="Prizes.Read(IReward?, BoardData?)"/> tells what the player gets.</summary>
public interface IReward
{
    GameRewardType RewardType => GameRewardType.MainReward;

    /// <summary>What is written there, unchecked: it may name things that the game doesn't know.</summary>
    IEnumerable<Prize> Parts();
}

/// <summary>The kinds of reward.</summary>
public enum GameRewardType
{
    None,
    MainReward,
    Item,
    Collectable,
    Booster,
    UnlimitedEnergy,
    RecurringEventCurrency,
    RangeBasedChest,
    RewardBox,
}

/// <summary>One point of the distribution from which an amount is drawn.</summary>
public class GameQuantityWeight
{
    public int Amount;
    public float Weight;
}

/// <summary>A reward with a place among the parts of a larger one, counted from 1.</summary>
public interface ISortedReward : IReward
{
    int Sorting { get; set; }

    /// <summary>One that may be changed: the reward itself often belongs to a configuration.</summary>
    ISortedReward Copy();
}

/// <summary>A reward whose amount is fixed, or drawn if it has weights.</summary>
public interface ICountedReward : IReward
{
    int Quantity { get; set; }
    List<GameQuantityWeight>? QuantityWeightList { get; }
}

/// <summary>A reward that holds items, currencies and boosters.</summary>
public interface IRewardBundle : IReward
{
    List<GameItemReward>? Items { get; }
    List<GameCollectableReward>? Collectables { get; }
    List<GameBoosterReward>? Boosters { get; }
}
