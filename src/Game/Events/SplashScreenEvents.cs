namespace RibbonRoom.SplashScreenEvents;

public record struct RemoteConfigActivated : IBusEvent;

public record struct SupportPopupOpened : IBusEvent;

public record struct SupportPopupClosed : IBusEvent;

public record struct HelpButtonToggled(bool IsShown) : IBusEvent;

/// <summary>Raised for each percent of the download on the splash screen.</summary>
public record struct DownloadProgressChanged : IBusEvent;
