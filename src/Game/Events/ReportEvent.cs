namespace RibbonRoom;

/// <summary>What the game reports to analytics. Here: starts, screens, accounts and the device.</summary>
public static partial class ReportEvent
{
    /// <summary>What is known of the advertisement that brought the player.</summary>
    public record struct ConversionDataEvent(
        bool IsSuccess,
        string Error,
        Dictionary<string, string> ConversionData,
        long ConversionSuccessTime,
        bool IsTargeted
    ) : IEvent;

    /// <param name="IsFirstSession">"1" or "0".</param>
    /// <param name="Interval">Within so many hours of the first session.</param>
    /// <param name="EventName">The kind of player that this one turned out to be.</param>
    public record struct SegmentEvent(string IsFirstSession, int Interval, string EventName) : IEvent;

    public record struct SessionStartFunnel(GameSessionStatus Status, int StatusRank, GameStatusState State, long StepDurationMs) : IEvent;

    /// <summary>A download of content starts or ends. The size is in bytes, the duration in milliseconds.</summary>
    public record struct ContentDownloadEvent(List<string> Labels, float Size, string Trigger, int Duration, bool IsStart, bool IsSuccess)
        : IEvent;

    /// <param name="Apps">Each by its short code, and whether it is there.</param>
    public record struct InstalledApps(Dictionary<string, bool> Apps) : IEvent;

    /// <summary>Whether the game may show reminders has changed.</summary>
    public record struct NotificationPermission(bool IsAllowed) : IEvent;

    public record struct AsyncTaskException(string ExceptionMessage) : IEvent;

    public record struct ScreenStatus(bool IsDismiss, string Name, long Duration, int ScrollRate, string Trigger, string Detail = "")
        : IEvent;

    public record struct DebugOptionUsed(DebugOption Option) : IEvent;

    public record struct PopUpResponse(string PopUpName, string Response) : IEvent;

    public record struct PopupFunnel(PopupFunnelState PopupFunnelState, int Length, string PopupType) : IEvent;

    public record struct ConfigFetchSuccessful(bool IsLocal) : IEvent;

    public record struct GenericErrorEvent(string Type, string Place, string Message, int Code) : IEvent;

    public record struct ABTestEvent(string TestName, string TestGroup, int TestVariant, bool IsTester, string? OldGroup = null) : IEvent;

    public record struct FeatureValueEnter(string TrackerName, bool IsTester, string Source) : IEvent;

    public record struct PreDefinedAttributes(List<ReportController.EventParam> EventParams) : IEvent;

    public record struct NamespaceEnter(NamespaceEntityItem Item) : IEvent;

    public record struct SocialLoginStatusChange(bool IsDelete, bool IsLogin, string PlatformUser, string Platform, BoardEntity BoardEntity)
        : IEvent;

    public record struct SplashOpened : IEvent;

    public record struct BoardEnter(string BoardType) : IEvent;

    public record struct ScreenLoadFinished(long Duration) : IEvent;

    public record struct ConfigStartFunnel(Dictionary<string, long> StatusDurations) : IEvent;

    public record struct InputBlockedAboveThreshold(string Trigger, bool BlockEnabled) : IEvent;

    public record struct ScreenView(string ScreenName) : IEvent;

    public record struct ScreenTap(string TapType, int SetId) : IEvent;

    public record struct AppPause(FpsAnalysisResult FpsAnalysisResult, BoardEntity BoardEntity, float ElapsedTime) : IEvent;
}
