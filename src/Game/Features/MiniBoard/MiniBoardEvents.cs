// Events of a mini board. They are separate from those of the main board, which stays active below the popup.
namespace RibbonRoom.MiniBoardRewardEvents;

public record struct RewardBubbleItemsChanged(int EventID) : IBusEvent;
