namespace RibbonRoom;

// A board item that can be moved was clicked.
public record struct ItemClicked(ItemController Item) : IBusEvent;

public record struct LockedItemClicked(ItemController Item) : IBusEvent;
