namespace RibbonRoom;

public class RushContent : RecurringEventContentBase
{
    public Sprite? BoardTaskSprite;

    /// <summary>The animation of the miles, the points of this event, that burst out of a completed task.</summary>
    public TaskRewardBurst AnimationParameters = new();

    /// <summary>The points of the road on the map, horizontally from its middle and vertically from its bottom edge.</summary>
    public List<int[]> Road = [];

    /// <summary>The positions of the start and of each step's end, as fractions of the road's length.</summary>
    public List<float> ChestPositionPercentages = [];
}
