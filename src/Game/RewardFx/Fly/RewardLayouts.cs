namespace RibbonRoom;

/// <summary>Where the prizes of a tier appear, in world units from the middle of the screen.</summary>
public static class RewardLayouts
{
    private const float Step = 1.25f,
        CrowdedStep = 1.6f;

    public static Vector2 PlaceOf(int index, IReadOnlyList<RewardEntry> tier)
    {
        if (tier.Count > 7)
            return Crowded(index);

        // Larger layouts put extra places in front of the triangle that all of them end with.
        Vector2[] extra = tier.Count switch
        {
            4 => [new(0, -Step)],
            5 => [new(0, 2 * Step), new(0, -Step)],
            6 => [new(-Step, 2 * Step), new(Step, 2 * Step), new(0, -Step)],
            7 => [new(0, 3 * Step), new(-Step, 2 * Step), new(Step, 2 * Step), new(0, -Step)],
            _ => [],
        };
        if (index < extra.Length)
            return extra[index];
        float height = tier[index].Kind == GameRewardType.Collectable ? 1 : 0;
        return (index - extra.Length) switch
        {
            _ when tier.Count == 1 => new(0, height),
            0 => new(-Step, height),
            1 => new(Step, height),
            _ => new(0, height + Step),
        };
    }

    /// <summary>More prizes than there is room for take turns in nine places: who was there first has left by then.</summary>
    private static Vector2 Crowded(int index) => new((index % 3 - 1) * CrowdedStep, 1 + (1 - index / 3 % 3) * CrowdedStep);
}
