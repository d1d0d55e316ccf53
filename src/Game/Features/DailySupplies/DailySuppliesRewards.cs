namespace RibbonRoom;

public class DailySupplyItemReward : IReward
{
    public string SetIDLevel = "";
    public int Quantity = 1;

    public IEnumerable<RewardEntry> GetUnvalidatedRewards() => [RewardEntry.CreateItem(ItemKeyParser.ParseItemInfo(SetIDLevel), Quantity)];
}

public class DailySupplyBoosterReward : IReward
{
    public int ID;
    public int Quantity = 1;

    public IEnumerable<RewardEntry> GetUnvalidatedRewards() => [RewardEntry.CreateBooster(ID, Quantity)];
}

public class DailySupplyCollectableReward : IReward
{
    public int ID;
    public int Quantity = 1;

    public IEnumerable<RewardEntry> GetUnvalidatedRewards() => [RewardEntry.CreateCurrency(ID, Quantity)];
}
