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

// The screens.
public abstract class MacroLocationBase : LocationBase;

public class BoardLocation : MacroLocationBase;

public class MetaLocation : MacroLocationBase;

public class InventoryLocation : LocationBase;

// What pays rewards.
public class ArchiveTaskLocation : LocationBase;

public class ShopLocation : LocationBase;

public class HotSalesLocation : LocationBase;

// The timed features.
public class RecurringEventLocation : LocationBase
{
    public int FeatureID;

    public LocationHandler SetFeatureID(int featureID)
    {
        FeatureID = featureID;
        return LocationHandler;
    }
}
