namespace Tavrel;

/// <summary>What happens on the splash screen.</summary>
public static partial class SplashScreenEvent
{
    public record struct VeskFeaturesActivated : IEvent;

    public record struct SupportPopupOpened : IEvent;

    public record struct SupportPopupClosed : IEvent;
}
