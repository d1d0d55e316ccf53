namespace RibbonRoom;

/// <summary>How a task's pay bursts out of the card in pieces, before these fly to their counter. Lengths are in cells.</summary>
public sealed record RewardBurst
{
    public int MostPieces = 1;

    // Each piece goes that far to either side, and comes to lie between these heights.
    public float LeastSideways,
        MostSideways;
    public float Lowest,
        Highest;

    /// <summary>What a piece grows or shrinks to.</summary>
    public float Size = 1;
    public float Seconds;

    /// <summary>The seconds for which the first piece then lies still.</summary>
    public float Delay;
}
