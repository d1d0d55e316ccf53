namespace RibbonRoom;

/// <summary>Board items from the daily supplies.</summary>
public class SupplyItemReward : IReward
{
    public string SetIDLevel = "";
    public int Quantity = 1;

    public IEnumerable<RewardEntry> GetUncheckedEntries() => [RewardEntry.CreateItem(ItemKeyParser.ParseItemInfo(SetIDLevel), Quantity)];
}

/// <summary>Boosters from the daily supplies.</summary>
public class SupplyBoosterReward : IReward
{
    public int ID;
    public int Quantity = 1;

    public IEnumerable<RewardEntry> GetUncheckedEntries() => [RewardEntry.CreateBooster(ID, Quantity)];
}

/// <summary>Currency from the daily supplies.</summary>
public class SupplyCollectableReward : IReward
{
    public int ID;
    public int Quantity = 1;

    public IEnumerable<RewardEntry> GetUncheckedEntries() => [RewardEntry.CreateCurrency(ID, Quantity)];
}
