public sealed partial class DPOptions
{
    private const string PiggyBank = "14-AddPiggyBankGemAmount";

    [Option(PiggyBank)]
    public int GemAmount { get; set; }

    [Option(PiggyBank)]
    public void AddPiggyBankGemAmount() => Raise(new DpDebuggerEvent.AddPiggyBankGems(0, GemAmount));

    [Option("03-Reset")]
    public void ResetOrlensSafe() => Raise(new DpDebuggerEvent.OrlensSafeReset());
}

public static partial class DpDebuggerEvent
{
    public record struct AddPiggyBankGems(int LastTaskId, int PiggySafeGem) : IEvent;

    public record struct OrlensSafeReset : IEvent;
}

public sealed partial class DpDebuggerController
    : IEventReceiver<DpDebuggerEvent.AddPiggyBankGems>,
        IEventReceiver<DpDebuggerEvent.OrlensSafeReset>
{
    public void OnEvent(DpDebuggerEvent.AddPiggyBankGems e) => SafeCheats.FillSafe(e.PiggySafeGem);

    public void OnEvent(DpDebuggerEvent.OrlensSafeReset e) => SafeCheats.EmptySafe();
}
