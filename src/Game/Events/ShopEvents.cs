/*
 * Tells listeners that the daily bundles changed, without saying which.
 */
namespace RibbonRoom;

public static partial class ShopEvents
{
    public record struct DailyBundlesChanged : IBusEvent;
}
