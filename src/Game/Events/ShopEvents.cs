namespace RibbonRoom;

/// <summary>Messages inside the shop.</summary>
public static partial class ShopEvents
{
    public record struct DailyBundlesChanged : IEvent;
}
