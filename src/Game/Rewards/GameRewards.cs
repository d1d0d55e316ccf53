namespace VevazAzovaz.Rewards;

/// <summary>Nothing.</summary>
public class GameEmptyReward : IReward
{
    public GameRewardType RewardType => GameRewardType.None;
}

/// <summary>A reward made of others.</summary>
public class GameMainReward : IRewardBundle
{
    public List<GameItemReward>? Items { get; set; }
    public List<GameCollectableReward>? Collectables { get; set; }
    public List<GameBoosterReward>? Boosters { get; set; }
    public GameUnlimitedEnergyReward? UnlimitedEnergy { get; set; }
    public GameRecurringEventCurrencyReward? EventCurrencyReward { get; set; }
    public List<GameSupReward>? SupRewards { get; set; }
    public List<GameRangeBasedChestReward>? RangeBasedChests { get; set; }
    public List<GameRewardBoxReward>? RewardBoxItems { get; set; }
    public GameRewardType RewardType => GameRewardType.MainReward;
}

/// <summary>A further block of a <see cref="GameMainReward"/>.</summary>
public class GameSupReward : IRewardBundle
{
    public List<GameItemReward>? Items { get; set; }
    public List<GameCollectableReward>? Collectables { get; set; }
    public List<GameBoosterReward>? Boosters { get; set; }
    public GameUnlimitedEnergyReward? UnlimitedEnergy { get; set; }
    public GameRecurringEventCurrencyReward? EventCurrencyReward { get; set; }
    public GameRewardType RewardType => GameRewardType.MainReward;
}

/// <summary>Items for the won-items area.</summary>
public class GameItemReward : ISortedReward, ICountedReward
{
    public string SetIDLevel { get; set; } = "";
    public int Quantity { get; set; }
    public int Sorting { get; set; }
    public List<GameQuantityWeight>? QuantityWeightList { get; set; }
    public GameRewardType RewardType => GameRewardType.Item;

    public ISortedReward Copy() => (ISortedReward)MemberwiseClone();
}

/// <summary>A currency; its id is a <see cref="CollectableType"/>.</summary>
public class GameCollectableReward : ISortedReward, ICountedReward
{
    public int Id { get; set; }
    public int Quantity { get; set; }
    public int Sorting { get; set; }
    public List<GameQuantityWeight>? QuantityWeightList { get; set; }
    public GameRewardType RewardType => GameRewardType.Collectable;

    public ISortedReward Copy() => (ISortedReward)MemberwiseClone();
}

/// <summary>Boosters; the id is a <see cref="BoosterType"/>.</summary>
public class GameBoosterReward : ISortedReward, ICountedReward
{
    public int Id { get; set; }
    public int Quantity { get; set; }
    public int Sorting { get; set; }
    public List<GameQuantityWeight>? QuantityWeightList { get; set; }
    public GameRewardType RewardType => GameRewardType.Booster;

    public ISortedReward Copy() => (ISortedReward)MemberwiseClone();
}

/// <summary>A time of unlimited energy.</summary>
public class GameUnlimitedEnergyReward : ISortedReward
{
    public int Level { get; set; }
    public long Seconds { get; set; }
    public int Sorting { get; set; }
    public GameRewardType RewardType => GameRewardType.UnlimitedEnergy;

    public ISortedReward Copy() => (ISortedReward)MemberwiseClone();
}

/// <summary>The currency of the event that is running.</summary>
public class GameRecurringEventCurrencyReward : ISortedReward
{
    public int Quantity { get; set; }
    public int Sorting { get; set; }
    public GameRewardType RewardType => GameRewardType.RecurringEventCurrency;

    public ISortedReward Copy() => (ISortedReward)MemberwiseClone();
}

/// <summary>A chest that pays its contents at once.</summary>
public class GameRangeBasedChestReward : ISortedReward, IRewardBundle
{
    public int ID { get; set; }
    public int Sorting { get; set; }
    public List<GameItemReward>? Items { get; set; }
    public List<GameCollectableReward>? Collectables { get; set; }
    public List<GameBoosterReward>? Boosters { get; set; }
    public List<GameQuantityWeight>? QuantityWeightList { get; set; }
    public GameRewardType RewardType => GameRewardType.RangeBasedChest;

    public ISortedReward Copy() => (ISortedReward)MemberwiseClone();
}

/// <summary>A box for the board. Its lists only say what it may give there.</summary>
public class GameRewardBoxReward : ICountedReward
{
    public string SetIDLevel { get; set; } = "";
    public int Quantity { get; set; }
    public List<GameQuantityWeight>? QuantityWeightList { get; set; }
    public List<GameItemReward>? Items { get; set; }
    public List<GameCollectableReward>? Collectables { get; set; }
    public List<GameBoosterReward>? Boosters { get; set; }
    public GameRewardType RewardType => GameRewardType.RewardBox;
}
