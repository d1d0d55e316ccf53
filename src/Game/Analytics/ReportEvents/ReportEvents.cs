namespace RibbonRoom;

/// <summary>What the game reports to analytics. Here: starts, screens, accounts and the device.</summary>
public static partial class ReportEvents
{
    /// <summary>What is known of the advertisement that brought the player.</summary>
    public record struct ConversionDataReceived(
        bool IsSuccess,
        string Error,
        Dictionary<string, string> ConversionData,
        long ConversionSuccessTime,
        bool IsTargeted
    ) : IEvent;

    /// <param name="FirstSessionFlag">"1" or "0".</param>
    /// <param name="HoursSinceFirstSession">Within so many hours of the first session.</param>
    /// <param name="SegmentName">The kind of player that this one turned out to be.</param>
    public record struct PlayerSegmentReached(string FirstSessionFlag, int HoursSinceFirstSession, string SegmentName) : IEvent;

    public record struct SessionStartStepChanged(StartupStep Step, int StepRank, StartupStepState State, long StepDurationMs) : IEvent;

    /// <summary>A download of content starts or ends. The size is in bytes, the duration in milliseconds.</summary>
    public record struct ContentDownloadChanged(
        List<string> Labels,
        float SizeInBytes,
        string Reason,
        int DurationMs,
        bool IsStart,
        bool IsSuccess
    ) : IEvent;

    /// <param name="IsInstalledByApp">Each by its short code, and whether it is there.</param>
    public record struct InstalledAppsFound(Dictionary<string, bool> IsInstalledByApp) : IEvent;

    /// <summary>Whether the game may show reminders has changed.</summary>
    public record struct NotificationPermissionChanged(bool IsAllowed) : IEvent;

    public record struct AsyncTaskFailed(string ExceptionMessage) : IEvent;

    public record struct PopupStatusChanged(bool IsClosed, string Name, long Duration, int ScrollRate, string Reason, string Detail = "")
        : IEvent;

    public record struct DebugOptionUsed(DebugOption Option) : IEvent;

    public record struct PopupAnswered(string PopUpName, string Response) : IEvent;

    public record struct PopupStepReached(PopupFunnelState PopupFunnelState, int OpenedPopupCount, string PopupType) : IEvent;

    public record struct ConfigFetched(bool IsLocal) : IEvent;

    public record struct ErrorOccurred(string Type, string Location, string Message, int Code) : IEvent;

    public record struct ABTestGroupAssigned(string TestName, string TestGroup, int TestVariant, bool IsTester, string? OldGroup = null)
        : IEvent;

    public record struct FeatureValueUsed(string TrackerName, bool IsTester, string Source) : IEvent;

    public record struct PredefinedAttributesChanged(List<ReportController.EventParam> EventParams) : IEvent;

    public record struct ConfigNamespaceEntered(NamespaceEntityItem Item) : IEvent;

    public record struct SocialLoginChanged(bool IsDelete, bool IsLogin, string PlatformUser, string Platform, BoardEntity BoardEntity)
        : IEvent;

    public record struct SplashOpened : IEvent;

    public record struct BoardEntered(string BoardType) : IEvent;

    public record struct ScreenLoadFinished(long Duration) : IEvent;

    public record struct ConfigLoadingStepsFinished(Dictionary<string, long> DurationsByStep) : IEvent;

    public record struct InputBlockedTooLong(string Reason, bool IsInputBlocked) : IEvent;

    public record struct ScreenViewed(string ScreenName) : IEvent;

    public record struct ScreenTapped(string TapType, int ItemSetId) : IEvent;

    public record struct AppPaused(FpsAnalysisResult FpsAnalysisResult, BoardEntity BoardEntity, float ElapsedTime) : IEvent;
}
