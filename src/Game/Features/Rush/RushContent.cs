namespace RibbonRoom;

/// <summary>What the trip is made of.</summary>
public class RushContent : RecurringEventContentBase
{
    public Sprite? BoardTaskSprite;

    /// <summary>How miles burst out of a finished task.</summary>
    public RewardBurst AnimationParameters = new();

    /// <summary>The road's knots on the map, sideways from its middle and up from its foot.</summary>
    public List<int[]> Road = [];

    /// <summary>Where the first step begins, and where each step's case stands: shares of the road's length.</summary>
    public List<float> ChestPositionPercentages = [];
}
