namespace RibbonRoom;

/// <summary>The start positions of rewards that fly together, in world units from the center of the screen.</summary>
public static class RewardFlightStartPositions
{
    private const float Spacing = 1.25f,
        GridSpacing = 1.6f;

    public static Vector2 GetStartPosition(int rewardIndex, IReadOnlyList<RewardEntry> rewards)
    {
        if (rewards.Count > 7)
            return GetGridPosition(rewardIndex);

        // The last three rewards always form a triangle. If there are more than three, the first ones get these positions outside the
        // triangle.
        float height = rewards[rewardIndex].Kind == RewardKind.Collectable ? 1 : 0;
        if (rewards.Count == 1)
            return new(0, height);

        Vector2[] positionsOutsideTriangle = rewards.Count switch
        {
            4 => [new(0, -Spacing)],
            5 => [new(0, 2 * Spacing), new(0, -Spacing)],
            6 => [new(-Spacing, 2 * Spacing), new(Spacing, 2 * Spacing), new(0, -Spacing)],
            7 => [new(0, 3 * Spacing), new(-Spacing, 2 * Spacing), new(Spacing, 2 * Spacing), new(0, -Spacing)],
            _ => [],
        };
        if (rewardIndex < positionsOutsideTriangle.Length)
            return positionsOutsideTriangle[rewardIndex];
        int indexInTriangle = rewardIndex - positionsOutsideTriangle.Length;
        return indexInTriangle switch
        {
            0 => new(-Spacing, height),
            1 => new(Spacing, height),
            _ => new(0, height + Spacing),
        };
    }

    /// <summary>
    /// Many rewards share a grid of nine positions. When a position is used again, the earlier reward has already flown away.
    /// </summary>
    private static Vector2 GetGridPosition(int rewardIndex) =>
        new((rewardIndex % 3 - 1) * GridSpacing, 1 + (1 - rewardIndex / 3 % 3) * GridSpacing);
}
