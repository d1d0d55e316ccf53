namespace RibbonRoom;

/// <summary>Small animations, reward layouts and duration texts shared by the screens.</summary>
public static partial class AnimationHelper
{
    private const float TwoRewardsOffsetX = 1.25f;

    /// <summary>Returns the position of reward <paramref name="index"/> (from 1) above a chest.</summary>
    public static Vector2 GetChestRewardPosition(int rewardCount, int index) =>
        (rewardCount, index) switch
        {
            (< 1 or > 11, _) => Vector2.Zero,
            (1, _) or (3, 1) => new(0, 32),
            (2, _) => new(index == 1 ? -TwoRewardsOffsetX : TwoRewardsOffsetX, 32),
            (3, _) => new(index == 2 ? -1.75f : 1.75f, 31.5f),
            (4, 1 or 2) => new(index == 1 ? -0.75f : 0.75f, 32),
            (4, _) => new(index == 3 ? -2.3f : 2.3f, 31.5f),
            (5, _) => GetArchPosition(index, 32),
            (6, 6) or (9 or 11, 9) => new(0, 30.9f),
            (6, _) => GetArchPosition(index, 32.5f),
            (7, 6 or 7) => new(index == 6 ? -0.8f : 0.8f, 31.15f),
            (7, _) => GetArchPosition(index, 33),
            (_, 6) => new(0, 32.5f),
            (_, 7 or 8) => new(index == 7 ? -1.35f : 1.35f, 31.95f),
            (10, 9) or (11, 10) => new(-1.35f, 30),
            (10, 10) or (11, 11) => new(1.35f, 30),
            _ => GetArchPosition(index, 34),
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
        int fullRowCount = rewardCount / columnCount;
        float x = pitch * (column - (rewardsInRow - 1) / 2f);
        float y = RewardFlights.HomeScreenOffsetFromBoard.Y + pitch * (fullRowCount - row - (rowCount - 1) / 2f);
        return new(x, y);
    }

    /// <summary>
    /// Returns the point <paramref name="distance"/> beyond <paramref name="end"/>, or <paramref name="end"/> itself if both points have
    /// the same height.
    /// </summary>
    public static Vector2 GetPointBeyond(Vector2 start, Vector2 end, float distance) =>
        MathF.Abs(start.Y - end.Y) < 0.005f ? end : end + Vector2.Normalize(end - start) * distance;

    private static Vector2 GetArchPosition(int index, float topY) =>
        index switch
        {
            1 => new(0, topY),
            2 or 3 => new(index == 2 ? -1.35f : 1.35f, topY - 0.5f),
            _ => new(index == 4 ? -2.7f : 2.7f, topY - 1),
        };
}
