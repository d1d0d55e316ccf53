namespace Engine;

/// <summary>The time of the frame loop in seconds. For dates see <see cref="Device"/>.</summary>
public static class Time
{
    public const float FixedDeltaSeconds = 0.02f;

    /// <summary>The speed of game time. 0 stops the game, but real time continues.</summary>
    public static float TimeScale { get; set; } = 1f;

    /// <summary>
    /// The game time since the last frame, without an upper limit. It is longer than the real time while the game runs faster for an
    /// impatient player.
    /// </summary>
    public static float DeltaSeconds { get; private set; }
    public static float RealDeltaSeconds { get; private set; }

    /// <summary>The game time since the start.</summary>
    public static double GameSeconds { get; private set; }
    public static double RealSeconds { get; private set; }
    public static long FrameNumber { get; private set; }

    internal static void AdvanceFrame(float seconds)
    {
        FrameNumber++;
        RealDeltaSeconds = seconds;
        DeltaSeconds = seconds * TimeScale * Pointer.TimeScaleWhileTapsAreQueued;
        RealSeconds += RealDeltaSeconds;
        GameSeconds += DeltaSeconds;
    }

    internal static void Reset()
    {
        TimeScale = 1;
        DeltaSeconds = 0;
        RealDeltaSeconds = 0;
        GameSeconds = 0;
        RealSeconds = 0;
        FrameNumber = 0;
    }
}
