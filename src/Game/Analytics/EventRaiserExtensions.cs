/*
 * Adds a static method to EventRaiser that wraps a screen element in an event and raises it.
 */
namespace RibbonRoom;

public static class EventRaiserExtensions
{
    extension(EventRaiser)
    {
        public static void ReportScreenElementShown(AnalyticsEvents.ScreenElement element) =>
            EventBus<AnalyticsEvents.ScreenElementShown>.Raise(new(element));
    }
}
