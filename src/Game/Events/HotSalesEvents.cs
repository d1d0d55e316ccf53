namespace RibbonRoom;

/// <summary>Changes of the items on sale in the shop.</summary>
public static partial class HotSalesEvents
{
    public record struct SlotPurchased(HotSalesSlot HotSalesSlot) : IEvent;

    public record struct Refresh : IEvent;

    public record struct Activate : IEvent;
}
