public static partial class DpDebuggerEvent
{
    public record struct DpEnergySpend(int Amount) : IEvent;

    public record struct DpGemSpend(int Amount) : IEvent;

    public record struct LogDpEntity : IEvent;
}

// Counts what a tester spends, session by session.
public sealed partial class DpDebuggerController
    : IEventReceiver<DpDebuggerEvent.DpEnergySpend>,
        IEventReceiver<DpDebuggerEvent.DpGemSpend>,
        IEventReceiver<DpDebuggerEvent.LogDpEntity>
{
    /// <summary>
    /// The lambda picks the counter that the amount is for. Without a player or a DpEntity the
    /// event is dropped.
    /// </summary>
    public void OnEvent(DpDebuggerEvent.DpEnergySpend e) => Live.Player?.DpEntity?.Count(counts => counts.EnergySpendCount, e.Amount);

    public void OnEvent(DpDebuggerEvent.DpGemSpend e)
    {
        // Counted before the save is raised, so the order matters if the count is to be saved too.
        // The save is raised even when there is no player.
        Live.Player?.DpEntity?.Count(counts => counts.GemSpendCount, e.Amount);
        EventBusRaiser.SaveBoard();
    }

    /// <summary>
    /// Needs a player, unlike the two counting methods.
    /// </summary>
    public void OnEvent(DpDebuggerEvent.LogDpEntity e) => LogManager.LogAll(Live.Player!.GetDpEntity().ToString());
}
