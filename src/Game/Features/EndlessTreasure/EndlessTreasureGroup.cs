public sealed partial class DPOptions
{
    [Option("19-ResetEndlessTreasure")]
    public void ResetEndlessTreasure() => Raise(new DpDebuggerEvent.ResetEndlessTreasure());
}

public static partial class DpDebuggerEvent
{
    public record struct ResetEndlessTreasure : IEvent;
}

public sealed partial class DpDebuggerController : IEventReceiver<DpDebuggerEvent.ResetEndlessTreasure>
{
    public void OnEvent(DpDebuggerEvent.ResetEndlessTreasure e) => EndlessTreasureCheats.ResetTrail();
}
