namespace RibbonRoom.DailySupplies;

/// <summary>Board items from the daily supplies.</summary>
public class ItemReward : IReward
{
    public string SetIDLevel = "";
    public int Quantity = 1;

    public IEnumerable<Prize> Parts() => [Prize.Item(StringUtils.ParseSetIDAndLevelItemInfo(SetIDLevel), Quantity)];
}

/// <summary>Boosters from the daily supplies.</summary>
public class BoosterReward : IReward
{
    public int ID;
    public int Quantity = 1;

    public IEnumerable<Prize> Parts() => [Prize.Booster(ID, Quantity)];
}

/// <summary>Currency from the daily supplies.</summary>
public class CollectableReward : IReward
{
    public int ID;
    public int Quantity = 1;

    public IEnumerable<Prize> Parts() => [Prize.Currency(ID, Quantity)];
}
