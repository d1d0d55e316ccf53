namespace RibbonRoom;

/// <summary>Events that are reported to analytics. This file: game start, screens, accounts and the device.</summary>
public static partial class ReportEvents
{
    /// <summary>The attribution service has responded, or failed to.</summary>
    public record struct ConversionDataReceived(
        bool IsSuccess,
        string Error,
        Dictionary<string, string> ConversionData,
        long ConversionSuccessTime,
        bool IsTargeted
    ) : IEvent;

    /// <param name="FirstSessionFlag">"1" in the first session, otherwise "0".</param>
    /// <param name="HoursSinceFirstSession">
    /// The number of hours since the first session within which the player reached the segment.
    /// </param>
    /// <param name="SegmentName">The name of the player segment.</param>
    public record struct PlayerSegmentReached(string FirstSessionFlag, int HoursSinceFirstSession, string SegmentName) : IEvent;

    public record struct SessionStartStepChanged(StartupStep Step, int StepRank, StartupStepState State, long StepDurationMs) : IEvent;

    /// <summary>A content download has started or ended. The size is in bytes, the duration in milliseconds.</summary>
    public record struct ContentDownloadChanged(
        List<string> Labels,
        float SizeInBytes,
        string Reason,
        int DurationMs,
        bool IsStart,
        bool IsSuccess
    ) : IEvent;

    /// <param name="IsInstalledByApp">Whether each app is installed, by the app's short code.</param>
    public record struct InstalledAppsFound(Dictionary<string, bool> IsInstalledByApp) : IEvent;

    /// <summary>The player has allowed or forbidden notifications.</summary>
    public record struct NotificationPermissionChanged(bool IsAllowed) : IEvent;

    public record struct AsyncTaskFailed(string ExceptionMessage) : IEvent;

    public record struct PopupStatusChanged(
        bool IsClosed,
        string PopupName,
        long DurationMs,
        int MaxScrollPercent,
        string Reason,
        string Detail = ""
    ) : IEvent;

    public record struct DebugOptionUsed(DebugOption Option) : IEvent;

    public record struct PopupAnswered(string PopUpName, string Response) : IEvent;

    public record struct PopupStepReached(PopupFunnelState PopupFunnelState, int OpenedPopupCount, string PopupType) : IEvent;

    public record struct ConfigFetched(bool IsLocalConfig) : IEvent;

    public record struct ErrorOccurred(string Type, string Location, string Message, int Code) : IEvent;

    public record struct ABTestGroupAssigned(string TestName, string TestGroup, int TestVariant, bool IsTester, string? OldGroup = null)
        : IEvent;

    public record struct FeatureValueUsed(string TrackerName, bool IsTester, string ValueSource) : IEvent;

    public record struct PredefinedAttributesChanged(List<ReportController.EventParam> EventParams) : IEvent;

    public record struct ConfigNamespaceEntered(NamespaceEntityItem Item) : IEvent;

    public record struct SocialLoginChanged(
        bool IsAccountDeletion,
        bool IsLogin,
        string PlatformUserId,
        string Platform,
        BoardEntity BoardEntity
    ) : IEvent;

    public record struct SplashOpened : IEvent;

    public record struct BoardEntered(string BoardType) : IEvent;

    public record struct ScreenLoadFinished(long DurationMs) : IEvent;

    public record struct ConfigLoadingStepsFinished(Dictionary<string, long> DurationsByStep) : IEvent;

    public record struct InputBlockedTooLong(string Reason, bool IsInputBlocked) : IEvent;

    public record struct ScreenViewed(string ScreenName) : IEvent;

    public record struct ScreenTapped(string TapType, int ItemSetId) : IEvent;

    public record struct AppPaused(FpsAnalysisResult FpsAnalysisResult, BoardEntity BoardEntity, float MeasuredSeconds) : IEvent;
}
