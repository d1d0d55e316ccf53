namespace VevazAzovaz.RewardFx;

/// <summary>A reward that waits for a popup to close before it flies.</summary>
public abstract class AnimatedRewardParameters(int tier, int sortingOrder, int quantity) : IComparable<AnimatedRewardParameters>
{
    public int Tier { get; } = tier;
    public int SortingOrder { get; } = sortingOrder;
    public int Quantity = quantity;

    /// <summary>Among equals the asking entry is the greater one, so a newcomer queues up behind them.</summary>
    public int CompareTo(AnimatedRewardParameters? other)
    {
        if (ReferenceEquals(this, other))
            return 0;
        if (other is null)
            return 1;
        int order = (Tier, SortingOrder).CompareTo((other.Tier, other.SortingOrder));
        return order == 0 ? 1 : order;
    }
}

/// <summary>Waiting currency; gems fly after the others.</summary>
public sealed class AnimatedCurrencyParameters(int id, int quantity)
    : AnimatedRewardParameters(1, id == (int)CollectableType.Gem ? 3 : 2, quantity)
{
    public int Id { get; } = id;
}

/// <summary>Waiting boosters.</summary>
public sealed class AnimatedGameplayBoosterParameters(int id, int quantity) : AnimatedRewardParameters(2, 1, quantity)
{
    public int Id { get; } = id;
}

/// <summary>Waiting items.</summary>
public sealed class AnimatedItemParameters(int id, int level, int quantity) : AnimatedRewardParameters(2, 2, quantity)
{
    public int Id { get; } = id;
    public int Level { get; } = level;
}

/// <summary>Waiting unlimited energy.</summary>
public sealed class AnimatedUnlimitedEnergyParameters(long seconds) : AnimatedRewardParameters(3, 1, 0)
{
    public long Seconds = seconds;
}
