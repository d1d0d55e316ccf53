/*
 * Turns an item, booster or currency of the daily supplies into a single reward entry, with a
 * quantity of 1 unless the config sets another.
 */
namespace RibbonRoom;

public class DailySupplyItemReward : IReward
{
    public string SetIDLevel = "";
    public int Quantity = 1;

    /// <summary>
    /// The set and level are parsed from the combined key on each call.
    /// </summary>
    public IEnumerable<RewardEntry> GetAllRewards() => [RewardEntry.CreateForItem(ItemKeyConverter.ParseItemInfo(SetIDLevel), Quantity)];
}

public class DailySupplyBoosterReward : IReward
{
    public int ID;
    public int Quantity = 1;

    public IEnumerable<RewardEntry> GetAllRewards() => [RewardEntry.CreateForBooster(ID, Quantity)];
}

public class DailySupplyCollectableReward : IReward
{
    public int ID;
    public int Quantity = 1;

    public IEnumerable<RewardEntry> GetAllRewards() => [RewardEntry.CreateForCurrency(ID, Quantity)];
}
