namespace RibbonRoom;

/// <summary>Changes of what the shop sells without money.</summary>
public static class ShelfEvents
{
    /// <summary>A shelf has opened or closed.</summary>
    public record struct ShelfToggled : IEvent;

    public record struct ShelfRestocked(IShelf Shelf) : IEvent;

    public record struct ShelfItemSold(ShelfSlot Slot) : IEvent;
}
