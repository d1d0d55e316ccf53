namespace RibbonRoom;

/// <summary>Events of the shop.</summary>
public static partial class ShopEvents
{
    public record struct DailyBundlesChanged : IEvent;
}
