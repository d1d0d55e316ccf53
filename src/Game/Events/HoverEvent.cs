namespace Tavrel;

/// <summary>A dragged item entering and leaving the sell button.</summary>
public static partial class HoverEvent
{
    public record struct SellItemHoverIn(ItemController Item, BoardItemData BoardItemData) : IEvent;

    public record struct SellItemHoverOut(ItemController Item) : IEvent;
}
