namespace Engine;

/// <summary>Generates random numbers. The same seed gives the same sequence of numbers again.</summary>
public static class Rng
{
    private static readonly PerGame<(Random Gameplay, Random VisualEffects)> Sequences = new(static () => (new(), new()));

    /// <summary>A random number from 0 to 1, both included.</summary>
    public static float NextFloat => Sequences.Value.Gameplay.Next(0, (1 << 24) + 1) / (float)(1 << 24);

    public static void SetSeed(int seed) => Sequences.Value = (new Random(seed), new Random(seed + 1));

    /// <summary>
    /// Returns a number from <paramref name="min"/> up to, but not including, <paramref name="max"/>, or min if the range is empty.
    /// </summary>
    public static int PickInRange(int min, int max) => max <= min ? min : Sequences.Value.Gameplay.Next(min, max);

    public static float PickInRange(float min, float max) => min + (max - min) * NextFloat;

    /// <summary>
    /// Returns a random number for effects such as sparks and blinks. It has its own sequence, so that effects never change rewards.
    /// </summary>
    public static float PickInRangeForVisualEffect(float min, float max) => min + (max - min) * Sequences.Value.VisualEffects.NextSingle();

    public static T PickElement<T>(IReadOnlyList<T> items) => items[PickInRange(0, items.Count)];

    public static Guid CreateGuid()
    {
        Span<byte> bytes = stackalloc byte[16];
        Sequences.Value.Gameplay.NextBytes(bytes);
        return new Guid(bytes);
    }
}
