namespace RibbonRoom;

// What the touch of a board item tells the board and the tutorial.
public record struct ItemClick(Movable Moving) : IEvent;

public record struct NonMovableItemClick(Movable Moving, Movable.InteractionStatus interactionStatus) : IEvent;
