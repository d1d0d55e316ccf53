namespace RibbonRoom;

public class SupplyItemReward : IReward
{
    public string SetIDLevel = "";
    public int Quantity = 1;

    public IEnumerable<RewardEntry> GetUnvalidatedEntries() => [RewardEntry.CreateItem(ItemKeyParser.ParseItemInfo(SetIDLevel), Quantity)];
}

public class SupplyBoosterReward : IReward
{
    public int ID;
    public int Quantity = 1;

    public IEnumerable<RewardEntry> GetUnvalidatedEntries() => [RewardEntry.CreateBooster(ID, Quantity)];
}

public class SupplyCollectableReward : IReward
{
    public int ID;
    public int Quantity = 1;

    public IEnumerable<RewardEntry> GetUnvalidatedEntries() => [RewardEntry.CreateCurrency(ID, Quantity)];
}
