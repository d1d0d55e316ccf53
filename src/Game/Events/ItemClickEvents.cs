namespace RibbonRoom;

// A board item that can be moved was clicked.
public record struct ItemClicked(ItemPointerInput DraggableItem) : IEvent;

public record struct LockedItemClicked(ItemPointerInput DraggableItem, ItemPointerInput.InteractionStatus interactionStatus) : IEvent;
