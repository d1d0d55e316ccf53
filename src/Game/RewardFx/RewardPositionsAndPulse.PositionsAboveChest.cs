namespace RibbonRoom;

/// <summary>Small animations and reward layouts shared by the screens.</summary>
public static partial class RewardPositionsAndPulse
{
    private const float RewardPairOffsetX = 1.25f;

    /// <summary>Returns the position of reward <paramref name="rewardIndex"/> (from 1) above a chest.</summary>
    public static Vector2 GetRewardPositionAboveChest(int rewardCount, int rewardIndex) =>
        rewardCount switch
        {
            1 => new(0, 32),
            2 => GetPositionInRewardPair(isLeft: rewardIndex == 1, RewardPairOffsetX, 32),
            3 => rewardIndex == 1 ? new(0, 32) : GetPositionInRewardPair(isLeft: rewardIndex == 2, 1.75f, 31.5f),
            4 when rewardIndex <= 2 => GetPositionInRewardPair(isLeft: rewardIndex == 1, 0.75f, 32),
            4 => GetPositionInRewardPair(isLeft: rewardIndex == 3, 2.3f, 31.5f),
            5 => GetPositionInRewardArch(rewardIndex, 32),
            6 => rewardIndex == 6 ? new(0, 30.9f) : GetPositionInRewardArch(rewardIndex, 32.5f),
            7 when rewardIndex >= 6 => GetPositionInRewardPair(isLeft: rewardIndex == 6, 0.8f, 31.15f),
            7 => GetPositionInRewardArch(rewardIndex, 33),
            >= 8 and <= 11 => GetPositionAmongEightOrMoreRewards(rewardCount, rewardIndex),
            _ => Vector2.Zero,
        };

    /// <summary>Returns a position in a grid with rows of four. The last row is centered. <paramref name="index"/> counts from 1.</summary>
    public static Vector2 GetPositionInRewardGrid(int rewardCount, int index)
    {
        const float pitch = 1.2f;
        const int columnCount = 4;
        int row = (index - 1) / columnCount;
        int column = (index - 1) % columnCount;
        int rewardsInRow = Math.Min(rewardCount - columnCount * row, columnCount);
        int rowCount = (rewardCount + columnCount - 1) / columnCount;
        float x = pitch * (column - (rewardsInRow - 1) / 2f);
        float rowsAboveCenter = (rowCount - 1) / 2f - row;
        float y = RewardFlights.HomeScreenOffsetFromBoard.Y + pitch * rowsAboveCenter;
        return new(x, y);
    }

    /// <summary>
    /// Extends the line from <paramref name="start"/> to <paramref name="end"/> by <paramref name="distance"/> and returns its new end.
    /// Returns <paramref name="end"/> itself if both points have the same height.
    /// </summary>
    public static Vector2 GetPointBeyondEnd(Vector2 start, Vector2 end, float distance) =>
        MathF.Abs(start.Y - end.Y) < 0.005f ? end : end + Vector2.Normalize(end - start) * distance;

    /// <summary>Places 8 to 11 rewards: an arch of five, a row of three below it, and up to three below that row.</summary>
    private static Vector2 GetPositionAmongEightOrMoreRewards(int rewardCount, int index) =>
        index switch
        {
            <= 5 => GetPositionInRewardArch(index, 34),
            6 => new(0, 32.5f),
            7 or 8 => GetPositionInRewardPair(isLeft: index == 7, 1.35f, 31.95f),
            9 when rewardCount != 10 => new(0, 30.9f),
            _ => GetPositionInRewardPair(isLeft: index == rewardCount - 1, 1.35f, 30),
        };

    private static Vector2 GetPositionInRewardPair(bool isLeft, float distanceFromMiddle, float y) =>
        new(isLeft ? -distanceFromMiddle : distanceFromMiddle, y);

    private static Vector2 GetPositionInRewardArch(int rewardIndex, float topY) =>
        rewardIndex switch
        {
            1 => new(0, topY),
            2 or 3 => new(rewardIndex == 2 ? -1.35f : 1.35f, topY - 0.5f),
            _ => new(rewardIndex == 4 ? -2.7f : 2.7f, topY - 1),
        };
}
