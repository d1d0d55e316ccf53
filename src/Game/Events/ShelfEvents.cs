namespace RibbonRoom;

/// <summary>Changes of what the shop sells without money.</summary>
public static class ShelfEvents
{
    /// <summary>A shelf has opened or closed.</summary>
    public record struct Opened : IEvent;

    public record struct Restocked(IShelf Shelf) : IEvent;

    public record struct Sold(ShelfSlot Slot) : IEvent;
}
