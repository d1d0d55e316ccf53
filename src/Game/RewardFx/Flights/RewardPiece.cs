namespace RibbonRoom;

/// <summary>One of the pieces in which a reward flies to its counter.</summary>
public readonly record struct RewardPiece(int Index, int Amount, float DelaySeconds, bool IsLast)
{
    public bool IsFirst => Index == 0;

    /// <summary>Splits an amount into equal pieces. The last piece also gets the remainder.</summary>
    public static IEnumerable<RewardPiece> SplitAmount(int quantity, int count, float firstDelay = 0, float interval = 0)
    {
        for (var i = 0; i < count; i++)
        {
            var isLast = i == count - 1;
            yield return new RewardPiece(i, quantity / count + (isLast ? quantity % count : 0), firstDelay + i * interval, isLast);
        }
    }
}
