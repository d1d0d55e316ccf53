namespace RibbonRoom;

// What happens around an event's small board. The main board lives on below it and hears none of this.

public static class BaseMiniBoardRewardEvent
{
    /// <summary>What waits in the bubble has changed.</summary>
    /// <param name="Flying">So much of it is still on its way to the event's icon.</param>
    public record struct UpdateRewardAreaCount(int EventID, int TotalItemCount, int Flying) : IEvent;
}

public static class BaseMiniBoardAnimationEvent
{
    /// <summary>A spawner of the main board has dropped something.</summary>
    public record struct GainItemFromSpawnerAnimation(int EventID, int Amount, Coordinate Spawner) : IEvent;
}
