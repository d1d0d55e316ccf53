namespace VevazAzovaz.RewardFx;

/// <summary>One reward of a group that is shown together and flies together.</summary>
public interface IEpisodeReward
{
    /// <summary>Whether the reward needs a tap of its own in the rewards show.</summary>
    bool IsIncrementStepCount => false;
}

/// <summary>Something of a feature's own that is only shown.</summary>
public interface IPicturedReward : IEpisodeReward
{
    Sprite? Picture { get; }
}

/// <summary>An amount of energy, gems, coins or experience.</summary>
public sealed class CurrencyEpisodeReward(int id = 0, int quantity = 0) : IEpisodeReward
{
    public int Id = id;
    public int Quantity = quantity;
}

/// <summary>Boosters of one kind.</summary>
public sealed class GameplayBoosterEpisodeReward(int id = 0, int quantity = 0) : IEpisodeReward
{
    public int Id = id;
    public int Quantity = quantity;
}

/// <summary>Board items of one set and level.</summary>
public sealed class ItemEpisodeReward(int id = 0, int level = 0, int quantity = 0) : IEpisodeReward
{
    public int Id = id;
    public int Level = level;
    public int Quantity = quantity;

    public string GetStringValue() => $"{Id}_{Level}";
}

/// <summary>A stretch of unlimited energy.</summary>
public sealed class UnlimitedEnergyReward(long seconds = 0) : IEpisodeReward
{
    public long Seconds = seconds;
}
