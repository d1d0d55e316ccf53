namespace RibbonRoom;

/// <summary>Small animations, reward layouts and duration texts shared by the screens.</summary>
public static partial class RewardDisplayHelper
{
    private const float TwoRewardsOffsetX = 1.25f;

    /// <summary>Returns the position of reward <paramref name="index"/> (from 1) above a chest.</summary>
    public static Vector2 GetChestRewardPosition(int rewardCount, int index) =>
        rewardCount switch
        {
            1 => new(0, 32),
            2 => GetPairPosition(isLeft: index == 1, TwoRewardsOffsetX, 32),
            3 => index == 1 ? new(0, 32) : GetPairPosition(isLeft: index == 2, 1.75f, 31.5f),
            4 when index <= 2 => GetPairPosition(isLeft: index == 1, 0.75f, 32),
            4 => GetPairPosition(isLeft: index == 3, 2.3f, 31.5f),
            5 => GetPositionInRewardArch(index, 32),
            6 => index == 6 ? new(0, 30.9f) : GetPositionInRewardArch(index, 32.5f),
            7 when index >= 6 => GetPairPosition(isLeft: index == 6, 0.8f, 31.15f),
            7 => GetPositionInRewardArch(index, 33),
            >= 8 and <= 11 => GetPositionAmongManyRewards(rewardCount, index),
            _ => Vector2.Zero,
        };

    /// <summary>Returns a position in a grid with rows of four. The last row is centred. <paramref name="index"/> counts from 1.</summary>
    public static Vector2 GetRewardGridPosition(int rewardCount, int index)
    {
        const float pitch = 1.2f;
        const int columnCount = 4;
        int row = (index - 1) / columnCount;
        int column = (index - 1) % columnCount;
        int rewardsInRow = Math.Min(rewardCount - columnCount * row, columnCount);
        int rowCount = (rewardCount + columnCount - 1) / columnCount;
        float x = pitch * (column - (rewardsInRow - 1) / 2f);
        float rowsAboveCentre = (rowCount - 1) / 2f - row;
        bool isLastRowFull = rewardCount % columnCount == 0;
        if (isLastRowFull)
            rowsAboveCentre++;
        float y = RewardFlights.HomeScreenOffsetFromBoard.Y + pitch * rowsAboveCentre;
        return new(x, y);
    }

    /// <summary>
    /// Extends the line from <paramref name="start"/> to <paramref name="end"/> by <paramref name="distance"/> and returns its new end.
    /// Returns <paramref name="end"/> itself if both points have the same height.
    /// </summary>
    public static Vector2 GetPointBeyondEnd(Vector2 start, Vector2 end, float distance) =>
        MathF.Abs(start.Y - end.Y) < 0.005f ? end : end + Vector2.Normalize(end - start) * distance;

    /// <summary>Places 8 to 11 rewards: an arch of five, a row of three below it, and up to three below that row.</summary>
    private static Vector2 GetPositionAmongManyRewards(int rewardCount, int index) =>
        index switch
        {
            <= 5 => GetPositionInRewardArch(index, 34),
            6 => new(0, 32.5f),
            7 or 8 => GetPairPosition(isLeft: index == 7, 1.35f, 31.95f),
            9 when rewardCount != 10 => new(0, 30.9f),
            _ => GetPairPosition(isLeft: index == rewardCount - 1, 1.35f, 30),
        };

    private static Vector2 GetPairPosition(bool isLeft, float distanceFromMiddle, float y) =>
        new(isLeft ? -distanceFromMiddle : distanceFromMiddle, y);

    private static Vector2 GetPositionInRewardArch(int index, float topY) =>
        index switch
        {
            1 => new(0, topY),
            2 or 3 => new(index == 2 ? -1.35f : 1.35f, topY - 0.5f),
            _ => new(index == 4 ? -2.7f : 2.7f, topY - 1),
        };
}
