namespace RibbonRoom;

/// <summary>The content of the rush event.</summary>
public class RushContent : RecurringEventContentBase
{
    public Sprite? BoardTaskSprite;

    /// <summary>The animation of miles that burst out of a completed task.</summary>
    public RewardBurst AnimationParameters = new();

    /// <summary>The points of the road on the map, horizontally from its middle and vertically from its bottom edge.</summary>
    public List<int[]> Road = [];

    /// <summary>The start of the first step and the position of each step's case, as fractions of the road's length.</summary>
    public List<float> ChestPositionPercentages = [];
}
