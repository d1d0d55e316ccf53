namespace Tavrel;

/// <summary>Messages inside the shop.</summary>
public static partial class ShopEvents
{
    public record struct SetShopTrigger(string Trigger) : IEvent;

    public record struct DailyBundlesChanged : IEvent;
}
