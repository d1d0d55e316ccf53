namespace RibbonRoom;

public static partial class SplashScreenEvents
{
    public record struct RemoteConfigActivated : IEvent;

    public record struct SupportPopupOpened : IEvent;

    public record struct SupportPopupClosed : IEvent;

    public record struct HelpButtonToggled(bool IsShown) : IEvent;

    /// <summary>Raised for each percent of the download on the splash screen.</summary>
    public record struct DownloadProgressChanged : IEvent;
}
