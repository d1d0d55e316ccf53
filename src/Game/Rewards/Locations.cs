namespace RibbonRoom;

/// <summary>One tag in a <see cref="Rewards.LocationHandler"/>. Asking for a tag's class also finds the classes derived from it.</summary>
public abstract class LocationBase
{
    public LocationHandler LocationHandler = null!;
}

/// <summary>A goal on a task's card.</summary>
public class BoardTaskLocation : LocationBase
{
    public BoardTaskGoal? BoardTaskGoal { get; private set; }

    public LocationHandler SetGoalUI(BoardTaskGoal boardTaskGoal)
    {
        BoardTaskGoal = boardTaskGoal;
        return LocationHandler;
    }
}

public class InventoryLocation : LocationBase;

public class ShopLocation : LocationBase;

public class HotSalesLocation : LocationBase;
