namespace RibbonRoom;

/// <summary>One of the pieces in which a reward flies to its counter.</summary>
public readonly record struct FlyingRewardPiece(int Index, int Amount, float DelaySeconds, bool IsLast)
{
    public bool IsFirst => Index == 0;

    /// <summary>Splits an amount into equal pieces. The last piece also gets the remainder.</summary>
    public static IEnumerable<FlyingRewardPiece> SplitIntoPieces(
        int totalAmount,
        int pieceCount,
        float firstDelaySeconds = 0,
        float intervalSeconds = 0
    )
    {
        for (var i = 0; i < pieceCount; i++)
        {
            var isLast = i == pieceCount - 1;
            yield return new FlyingRewardPiece(
                i,
                totalAmount / pieceCount + (isLast ? totalAmount % pieceCount : 0),
                firstDelaySeconds + i * intervalSeconds,
                isLast
            );
        }
    }
}
