namespace RibbonRoom;

/// <summary>What happens on the splash screen.</summary>
public static partial class SplashScreenEvents
{
    public record struct FeaturesActivated : IEvent;

    public record struct SupportPopupOpened : IEvent;

    public record struct SupportPopupClosed : IEvent;

    public record struct HelpButtonToggled(bool IsActive) : IEvent;

    /// <summary>The splash's download has come a whole percent further.</summary>
    public record struct DownloadProgressChanged : IEvent;
}
