namespace RibbonRoom;

// What the touch of a board item tells the board and the tutorial.
public record struct ItemClicked(DraggableItem DraggableItem) : IEvent;

public record struct LockedItemClicked(DraggableItem DraggableItem, DraggableItem.InteractionStatus interactionStatus) : IEvent;
