/*
 * Turns configured rewards into reward entries: each class yields exactly one, with a quantity of
 * 1 unless the config sets another, and the item's identity is parsed from its text on every call.
 */
namespace RibbonRoom;

public class DailySupplyItemReward : IReward
{
    public string SetIDLevel = "";
    public int Quantity = 1;

    public IEnumerable<RewardEntry> GetAllRewards() => [RewardEntry.CreateItem(ItemKeyParser.ParseItemInfo(SetIDLevel), Quantity)];
}

public class DailySupplyBoosterReward : IReward
{
    public int ID;
    public int Quantity = 1;

    public IEnumerable<RewardEntry> GetAllRewards() => [RewardEntry.CreateBooster(ID, Quantity)];
}

public class DailySupplyCollectableReward : IReward
{
    public int ID;
    public int Quantity = 1;

    public IEnumerable<RewardEntry> GetAllRewards() => [RewardEntry.CreateCurrency(ID, Quantity)];
}
