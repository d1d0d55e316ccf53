namespace RibbonRoom;

// Events of a mini board. They are separate from those of the main board, which stays active below the popup.

public static class MiniBoardRewardEvents
{
    /// <summary>The items in the reward bubble have changed.</summary>
    public record struct WaitingRewardsChanged(int EventID) : IEvent;
}
