namespace RibbonRoom;

// What happens around an event's small board. The main board lives on below it and hears none of this.

public static class BaseMiniBoardRewardEvent
{
    /// <summary>What waits in the bubble has changed.</summary>
    public record struct UpdateRewardAreaCount(int EventID, int TotalItemCount) : IEvent;
}
