// The season's rows in the groups of what the player owns.
public sealed partial class DPOptions
{
    /// <summary>
    /// Only raises the event; DpDebuggerController receives it and runs the reset.
    /// </summary>
    [Option("03-Reset")]
    public void ResetSeasonPoints() => Raise(new DpDebuggerEvent.SeasonPointReset());
}

public static partial class DpDebuggerEvent
{
    /// <summary>
    /// Amount is added to the current points and doesn't replace them.
    /// </summary>
    public record struct SeasonPointChange(int Amount) : IEvent;

    public record struct SeasonPointReset : IEvent;

    public record struct UnclaimSeasonPhase(int PhaseNo) : IEvent;
}

public sealed partial class DpDebuggerController
    : IEventReceiver<DpDebuggerEvent.SeasonPointChange>,
        IEventReceiver<DpDebuggerEvent.SeasonPointReset>,
        IEventReceiver<DpDebuggerEvent.UnclaimSeasonPhase>
{
    /// <summary>
    /// Without an active season the cheat throws CheatRefusedException, and so does unclaiming a
    /// phase.
    /// </summary>
    public void OnEvent(DpDebuggerEvent.SeasonPointChange e) => SeasonPassCheats.AddSeasonPoints(e.Amount);

    /// <summary>
    /// Needs no active season, because it resets every saved one.
    /// </summary>
    public void OnEvent(DpDebuggerEvent.SeasonPointReset e) => SeasonPassCheats.ResetSeasonPass();

    public void OnEvent(DpDebuggerEvent.UnclaimSeasonPhase e) => SeasonPassCheats.UnclaimSeasonPhase(e.PhaseNo);
}
