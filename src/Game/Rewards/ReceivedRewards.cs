namespace VevazAzovaz.Rewards;

public enum RewardResultType
{
    NONE,
    CURRENCY,
    BOOSTER,
    ITEM,
}

public enum CurrencyType
{
    COIN,
    ENERGY,
    GEM,
}

public enum BoosterID
{
    None,
    AXE,
    WAND,
    CHARGER,
    DART,
}

/// <summary>One thing that a grant gave. Two are equal when they name the same thing, whatever their amounts.</summary>
public interface IReceivedRewardResult
{
    RewardResultType RewardResultType { get; }
}

/// <summary>
/// A currency that was given. Grants store its <see cref="CollectableType"/> number, so read <see cref="CurrencyTypeInt"/>.
/// </summary>
public sealed record ReceivedCurrencyRewardResult(CurrencyType CurrencyType, int Amount) : IReceivedRewardResult
{
    public ReceivedCurrencyRewardResult(int currencyType, int amount)
        : this((CurrencyType)currencyType, amount) { }

    public RewardResultType RewardResultType => RewardResultType.CURRENCY;

    public int CurrencyTypeInt => (int)CurrencyType;

    public bool Equals(ReceivedCurrencyRewardResult? other) => CurrencyType == other?.CurrencyType;

    public override int GetHashCode() => CurrencyTypeInt;
}

/// <summary>Boosters that were given.</summary>
public sealed record ReceivedBoosterReward(BoosterID BoosterID, int Amount) : IReceivedRewardResult
{
    public ReceivedBoosterReward(int boosterID, int amount)
        : this((BoosterID)boosterID, amount) { }

    public RewardResultType RewardResultType => RewardResultType.BOOSTER;

    public int BoosterIDInt => (int)BoosterID;

    public bool Equals(ReceivedBoosterReward? other) => BoosterID == other?.BoosterID;

    public override int GetHashCode() => BoosterIDInt;
}

/// <summary>Items that were given.</summary>
public sealed record ReceivedItemReward(ItemInfo ItemInfo, int Amount) : IReceivedRewardResult
{
    public RewardResultType RewardResultType => RewardResultType.ITEM;

    public bool Equals(ReceivedItemReward? other) => ItemInfo == other?.ItemInfo;

    public override int GetHashCode() => ItemInfo.GetHashCode();
}
