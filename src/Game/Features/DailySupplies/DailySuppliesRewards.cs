namespace RibbonRoom;

/// <summary>Board items from the daily supplies.</summary>
public class SupplyItemReward : IReward
{
    public string SetIDLevel = "";
    public int Quantity = 1;

    public IEnumerable<RewardEntry> Parts() => [RewardEntry.Item(StringUtils.ParseSetIDAndLevelItemInfo(SetIDLevel), Quantity)];
}

/// <summary>Boosters from the daily supplies.</summary>
public class SupplyBoosterReward : IReward
{
    public int ID;
    public int Quantity = 1;

    public IEnumerable<RewardEntry> Parts() => [RewardEntry.Booster(ID, Quantity)];
}

/// <summary>Currency from the daily supplies.</summary>
public class SupplyCollectableReward : IReward
{
    public int ID;
    public int Quantity = 1;

    public IEnumerable<RewardEntry> Parts() => [RewardEntry.Currency(ID, Quantity)];
}
