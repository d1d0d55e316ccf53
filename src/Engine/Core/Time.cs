namespace Engine;

/// <summary>The time of the frame loop in seconds. For dates see <see cref="Device"/>.</summary>
public static class Time
{
    public const float FixedDeltaSeconds = 0.02f;

    private static readonly PerGame<TimeState> State = new(static () => new());

    /// <summary>The speed of game time. 0 stops the game, but real time continues.</summary>
    public static float TimeScale
    {
        get => State.Value.TimeScale;
        set => State.Value.TimeScale = value;
    }

    /// <summary>
    /// The game time since the last frame, without an upper limit. It is <see cref="RealDeltaSeconds"/> times <see cref="TimeScale"/>, and
    /// even longer while the game is fast-forwarded for an impatient player.
    /// </summary>
    public static float DeltaSeconds => State.Value.DeltaSeconds;
    public static float DeltaSecondsWithoutFastForward => TimeScale * RealDeltaSeconds;
    public static float RealDeltaSeconds => State.Value.RealDeltaSeconds;

    /// <summary>The game time since the start.</summary>
    public static double GameSeconds => State.Value.GameSeconds;
    public static double RealSeconds => State.Value.RealSeconds;
    public static long FrameNumber => State.Value.FrameNumber;

    internal static void AdvanceFrame(float seconds, float fastForwardFactor)
    {
        var state = State.Value;
        state.FrameNumber++;
        state.RealDeltaSeconds = seconds;
        state.DeltaSeconds = seconds * TimeScale * fastForwardFactor;
        state.RealSeconds += state.RealDeltaSeconds;
        state.GameSeconds += state.DeltaSeconds;
    }

    private sealed class TimeState
    {
        public float TimeScale = 1,
            DeltaSeconds,
            RealDeltaSeconds;
        public double GameSeconds,
            RealSeconds;
        public long FrameNumber;
    }
}
