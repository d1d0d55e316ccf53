namespace RibbonRoom;

/// <summary>Where the rewards of a tier appear, in world units on the home screen, and how an amount is cut into pieces.</summary>
public static class RewardLayouts
{
    private const float Step = 1.25f,
        CrowdedStep = 1.6f;

    public static Vector2 Collectable(int count, int i) =>
        count switch
        {
            1 => new(0, 31),
            2 => new(i == 1 ? -Step : Step, 31),
            3 => i == 1 ? new(0, 32.25f) : new(i == 2 ? -Step : Step, 31),

            // All four currencies at once would otherwise start off the screen.
            _ => ItemOrBooster(count, i) + Vector2.UnitY,
        };

    public static Vector2 ItemOrBooster(int count, int i) =>
        count switch
        {
            <= 1 => new(0, 30),
            2 => new(i == 1 ? -Step : Step, 30),
            3 => i == 1 ? new(0, 31.25f) : new(i == 2 ? -Step : Step, 30),
            4 => i switch
            {
                1 => new(0, 31.25f),
                2 => new(-Step, 30),
                3 => new(0, 28.75f),
                _ => new(Step, 30),
            },
            5 => i == 1 ? new(0, 32.5f) : ItemOrBooster(4, i - 1),
            6 => i <= 2 ? new(i == 1 ? -Step : Step, 32.5f) : ItemOrBooster(4, i - 2),
            7 => i == 1 ? new(0, 33.75f) : ItemOrBooster(6, i - 1),
            8 => i == 1 ? new(0, 35) : ItemOrBooster(7, i - 1),
            _ => InRowsOfThree(count, i),
        };

    /// <summary>More rewards than there is room for take turns in nine places: who was there first has left by then.</summary>
    public static Vector2 Crowded(int index) => new((index % 3 - 1) * CrowdedStep, 31 + (1 - index / 3 % 3) * CrowdedStep);

    /// <summary>The share of piece <paramref name="index"/>; the last piece carries the remainder as well.</summary>
    public static int Share(int amount, int pieces, int index) => amount / pieces + (index == pieces - 1 ? amount % pieces : 0);

    private static Vector2 InRowsOfThree(int count, int i)
    {
        int row = (i - 1) / 3;
        float x = (count - 3 * row) switch
        {
            1 => 0,
            2 => i % 3 == 1 ? -0.65f : 0.65f,
            _ => (i % 3 - 1) * 1.3f,
        };
        return new(x, (count + 2) / 6 + 31 - row);
    }
}
