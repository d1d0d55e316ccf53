namespace RibbonRoom;

/// <summary>How task rewards burst out of the task card in pieces before they fly to their counter. Distances are in cells.</summary>
public sealed record TaskRewardBurst
{
    public int MostPieces = 1;

    // The limits of a piece's random distance to the side. The two values below limit the height at which it stops.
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
