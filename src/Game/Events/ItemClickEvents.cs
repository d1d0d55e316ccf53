namespace RibbonRoom;

// A board item that can be moved was clicked.
public record struct ItemClicked(ItemPointerInput PointerInput) : IBusEvent;

public record struct LockedItemClicked(ItemPointerInput PointerInput) : IBusEvent;
