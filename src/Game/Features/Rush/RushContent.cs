namespace RibbonRoom;

public class RushContent : RecurringEventContentBase
{
    public Sprite? BoardTaskSprite;

    /// <summary>The settings of the animation in which miles burst out of a completed task.</summary>
    public TaskRewardBurstOptions AnimationParameters = new();

    /// <summary>
    /// The points of the road on the map, each with its horizontal distance from the middle and its vertical distance from the bottom edge.
    /// </summary>
    public List<int[]> Road = [];

    /// <summary>The positions of the start and of each step's end, as fractions of the road's length.</summary>
    public List<float> ChestPositionPercentages = [];
}
