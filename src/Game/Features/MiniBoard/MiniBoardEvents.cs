namespace RibbonRoom;

// What happens around an event's small board. The main board lives on below it and hears none of this.

public static class MiniBoardRewardEvents
{
    /// <summary>What waits in the bubble has changed.</summary>
    public record struct WaitingRewardsChanged(int EventID) : IEvent;
}
