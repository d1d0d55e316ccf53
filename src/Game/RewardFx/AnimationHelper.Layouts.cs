namespace RibbonRoom;

/// <summary>Small motions, reward layouts and time texts shared by the screens.</summary>
public static partial class AnimationHelper
{
    private const float Spread = 1.25f;

    /// <summary>Where reward <paramref name="index"/> (from 1) of a chest waits.</summary>
    public static Vector2 GetEpisodeChestRewardPositionByTier(int tierCount, int index) =>
        (tierCount, index) switch
        {
            (< 1 or > 11, _) => Vector2.Zero,
            (1, _) or (3, 1) => new(0, 32),
            (2, _) => new(index == 1 ? -Spread : Spread, 32),
            (3, _) => new(index == 2 ? -1.75f : 1.75f, 31.5f),
            (4, 1 or 2) => new(index == 1 ? -0.75f : 0.75f, 32),
            (4, _) => new(index == 3 ? -2.3f : 2.3f, 31.5f),
            (5, _) => Wings(index, 32),
            (6, 6) or (9 or 11, 9) => new(0, 30.9f),
            (6, _) => Wings(index, 32.5f),
            (7, 6 or 7) => new(index == 6 ? -0.8f : 0.8f, 31.15f),
            (7, _) => Wings(index, 33),
            (_, 6) => new(0, 32.5f),
            (_, 7 or 8) => new(index == 7 ? -1.35f : 1.35f, 31.95f),
            (10, 9) or (11, 10) => new(-1.35f, 30),
            (10, 10) or (11, 11) => new(1.35f, 30),
            _ => Wings(index, 34),
        };

    /// <summary>Rows of four, a shorter last row centred; <paramref name="index"/> counts from 1.</summary>
    public static Vector2 GetEpisodeChestRewardPositionOnTooMuchReward(int tierCount, int index)
    {
        const float pitch = 1.2f;
        int row = (index - 1) / 4,
            column = (index - 1) % 4;
        int inRow = Math.Min(tierCount - 4 * row, 4),
            rows = (tierCount + 3) / 4;
        return new(pitch * (column - (inRow - 1) / 2f), 30 + pitch * (tierCount / 4 - row - (rows - 1) / 2f));
    }

    /// <summary>A point <paramref name="offset"/> beyond <paramref name="posB"/>, unless both lie at one height.</summary>
    public static Vector2 GetDirectionalOffsetVector(Vector2 posA, Vector2 posB, float offset) =>
        MathF.Abs(posA.Y - posB.Y) < 0.005f ? posB : posB + Vector2.Normalize(posB - posA) * offset;

    private static Vector2 Wings(int index, float top) =>
        index switch
        {
            1 => new(0, top),
            2 or 3 => new(index == 2 ? -1.35f : 1.35f, top - 0.5f),
            _ => new(index == 4 ? -2.7f : 2.7f, top - 1),
        };
}
