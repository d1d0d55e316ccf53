namespace Tavrel;

/// <summary>What is counted for testers.</summary>
public static partial class DpDebuggerEvent
{
    public record struct DpEnergySpend(int Amount) : IEvent;

    public record struct DpGemSpend(int Amount) : IEvent;
}
