namespace RibbonRoom;

/// <summary>How task rewards burst out of the task card in pieces before they fly to their counter. Distances are in cells.</summary>
public sealed record TaskRewardBurst
{
    public int MostPieces = 1;

    // Each piece moves to the side by a random distance between these two values, and stops at a random height between the two values
    // below.
    public float LeastSideways,
        MostSideways;
    public float Lowest,
        Highest;

    /// <summary>The final scale of a piece.</summary>
    public float Size = 1;
    public float Seconds;

    /// <summary>How long the first piece waits before it flies, in seconds.</summary>
    public float Delay;
}
