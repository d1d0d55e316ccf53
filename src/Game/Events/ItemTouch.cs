namespace RibbonRoom;

// What the touch of a board item tells the board and the tutorial.
public record struct ItemClick(DraggableItem Moving) : IEvent;

public record struct NonMovableItemClick(DraggableItem Moving, DraggableItem.InteractionStatus interactionStatus) : IEvent;
