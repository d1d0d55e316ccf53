namespace RibbonRoom;

// A board item that can be moved was clicked.
public record struct ItemClicked(DraggableItem DraggableItem) : IEvent;

public record struct LockedItemClicked(DraggableItem DraggableItem, DraggableItem.InteractionStatus interactionStatus) : IEvent;
