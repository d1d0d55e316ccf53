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

/// <summary>One of the pieces of a split item.</summary>
public class SplitBoosterLocation : BoosterLocation
{
    public int ItemIndex { get; set; }
}

// What makes items on the board.
public abstract class BoosterLocation : LocationBase;

public class LevelBoosterLocation : BoosterLocation;

public class BubbleLocation : LocationBase;

public class JellyLocation : LocationBase;

public class MergeLocation : LocationBase;

public class PerishableSpawnerLocation : LocationBase;

public class InventoryLocation : LocationBase;

public class TrashLocation : LocationBase;

public class RewardsAreaLocation : LocationBase;

public class ShopLocation : LocationBase;

public class HotSalesLocation : LocationBase;

public class RecurringEventSpawnerLocation : LocationBase;
