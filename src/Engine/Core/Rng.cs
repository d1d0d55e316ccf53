namespace Engine;

/// <summary>The game's one source of chance. Seeded, a whole play repeats itself.</summary>
public static class Rng
{
    private static Random _gameplayRandom = new();
    private static Random _cosmeticRandom = new();

    /// <summary>Between 0 and 1, both included.</summary>
    public static float NextFloat => _gameplayRandom.Next(0, (1 << 24) + 1) / (float)(1 << 24);

    public static void SetSeed(int seed)
    {
        _gameplayRandom = new Random(seed);
        _cosmeticRandom = new Random(seed + 1);
    }

    /// <summary>From <paramref name="min"/> up to, but without, <paramref name="max"/>; min if there is nothing between.</summary>
    public static int PickInRange(int min, int max) => max <= min ? min : _gameplayRandom.Next(min, max);

    public static float PickInRange(float min, float max) => min + (max - min) * NextFloat;

    /// <summary>For sparks and blinks: a stream of its own, so that what is shown never changes what is won.</summary>
    public static float PickCosmeticInRange(float min, float max) => min + (max - min) * _cosmeticRandom.NextSingle();

    public static T PickItem<T>(IReadOnlyList<T> items) => items[PickInRange(0, items.Count)];

    public static Guid CreateId()
    {
        Span<byte> bytes = stackalloc byte[16];
        _gameplayRandom.NextBytes(bytes);
        return new Guid(bytes);
    }
}
