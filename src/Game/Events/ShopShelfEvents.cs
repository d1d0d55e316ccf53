// Events of the shop sections with limited stock. Nothing in these sections costs real money.
namespace RibbonRoom.ShopShelfEvents;

/// <summary>A shop section with limited stock was opened or closed.</summary>
public record struct ShelfAvailabilityChanged : IBusEvent;

public record struct ShelfRestocked(IShopShelf Shelf) : IBusEvent;

public record struct ShelfItemSold(ShelfSlot Slot) : IBusEvent;
