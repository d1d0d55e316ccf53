// Events of a mini board. They are separate from those of the main board, which stays active below the popup.
namespace RibbonRoom.MiniBoardRewardEvents;

/// <param name="FlyingItemCount">The number of new items that are still flying to the event's icon.</param>
public record struct RewardBubbleItemsChanged(int EventID, int FlyingItemCount) : IBusEvent;
