namespace VevazAzovaz.RecurringEvents;

/// <summary>What happens around an event's small board. The main board lives on below it and hears none of this.</summary>
public static class MiniBoardEvent
{
    /// <summary>What waits in the bubble has changed.</summary>
    /// <param name="Flying">So much of it is still on its way to the event's icon.</param>
    public record struct RewardsChanged(int EventID, int Count, int Flying) : IEvent;

    /// <summary>A spawner of the main board has dropped something.</summary>
    public record struct SpawnerDrop(int EventID, int Amount, Coordinate Spawner) : IEvent;
}
