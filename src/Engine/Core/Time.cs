namespace Engine;

/// <summary>The time of the frame loop, in seconds. For dates see <see cref="Device"/>.</summary>
public static class Time
{
    public const float FixedDelta = 0.02f;

    /// <summary>0 stops the game; real time goes on.</summary>
    public static float Scale { get; set; } = 1f;

    /// <summary>Game time since the last frame. Never clamped, and longer while the player hurries the game.</summary>
    public static float Delta { get; private set; }
    public static float RealDelta { get; private set; }

    /// <summary>Game time since the start.</summary>
    public static double Now { get; private set; }
    public static double RealNow { get; private set; }
    public static long Frame { get; private set; }

    internal static void Advance(float seconds)
    {
        Frame++;
        RealDelta = seconds;
        Delta = seconds * Scale * Pointer.Haste;
        RealNow += RealDelta;
        Now += Delta;
    }

    internal static void Reset() => (Scale, Delta, RealDelta, Now, RealNow, Frame) = (1f, 0f, 0f, 0, 0, 0);
}
