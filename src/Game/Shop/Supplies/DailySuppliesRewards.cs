namespace VevazAzovaz.DailySupplies;

/// <summary>The reward of a daily-supplies slot.</summary>
public interface IReward;

/// <summary>Board items from the daily supplies.</summary>
public class ItemReward : IReward
{
    public string SetIDLevel = "";
    public int Quantity = 1;
}

/// <summary>Boosters from the daily supplies.</summary>
public class BoosterReward : IReward
{
    public int ID;
    public int Quantity = 1;
}

/// <summary>Currency from the daily supplies.</summary>
public class CollectableReward : IReward
{
    public int ID;
    public int Quantity = 1;
}
