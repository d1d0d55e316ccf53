namespace Engine;

/// <summary>The game's one source of chance. Seeded, a whole play repeats itself.</summary>
public static class Rng
{
    private static Random _rules = new();
    private static Random _looks = new();

    /// <summary>Between 0 and 1, both included.</summary>
    public static float Value => _rules.Next(0, (1 << 24) + 1) / (float)(1 << 24);

    public static void Seed(int seed)
    {
        _rules = new Random(seed);
        _looks = new Random(seed + 1);
    }

    /// <summary>From <paramref name="min"/> up to, but without, <paramref name="max"/>; min if there is nothing between.</summary>
    public static int Range(int min, int max) => max <= min ? min : _rules.Next(min, max);

    public static float Range(float min, float max) => min + (max - min) * Value;

    /// <summary>For sparks and blinks: a stream of its own, so that what is shown never changes what is won.</summary>
    public static float Cosmetic(float min, float max) => min + (max - min) * _looks.NextSingle();

    public static T Pick<T>(IReadOnlyList<T> items) => items[Range(0, items.Count)];

    public static Guid NewId()
    {
        Span<byte> bytes = stackalloc byte[16];
        _rules.NextBytes(bytes);
        return new Guid(bytes);
    }
}
