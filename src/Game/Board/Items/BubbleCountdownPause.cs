namespace RibbonRoom;

/// <summary>
/// Pauses the countdowns of the board's bubbles as long as this component exists. If several pauses overlap, the countdowns continue when
/// the last pause ends.
/// </summary>
public sealed class BubbleCountdownPause : Component
{
    private static readonly PerGame<PauseState> State = new(static () => new());

    protected override void OnCreate()
    {
        State.Value.ActivePauseCount++;
        if (State.Value.ActivePauseCount > 1)
            return;
        State.Value.PausedAtUptime = Device.SystemUptimeSeconds;
        EventBus<ScreenEvents.PauseBubbleCountdowns>.Raise(new());
    }

    protected override void OnDestroy()
    {
        State.Value.ActivePauseCount--;
        if (State.Value.ActivePauseCount != 0)
            return;
        double pausedSeconds = Device.SystemUptimeSeconds - State.Value.PausedAtUptime;
        EventBus<ScreenEvents.ResumeBubbleCountdowns>.Raise(new((long)(pausedSeconds * 1000)));
    }

    private sealed class PauseState
    {
        public int ActivePauseCount;
        public double PausedAtUptime;
    }
}
