namespace RibbonRoom;

/// <summary>Events that are reported to analytics. This file: game start, accounts and the device.</summary>
public static partial class AnalyticsEvents
{
    /// <summary>The attribution service has responded, or the request has failed.</summary>
    public record struct AttributionDataReceived(
        bool IsSuccess,
        string Error,
        Dictionary<string, string> AttributionData,
        long ResponseDurationMs,
        bool HasSavedAttribution
    ) : IEvent;

    /// <param name="IsFirstSessionAsText">"1" in the first session, otherwise "0".</param>
    /// <param name="MaxHoursSinceFirstSession">
    /// The number of hours since the first session within which the player reached the segment.
    /// </param>
    /// <param name="SegmentName">The name of the player segment.</param>
    public record struct PlayerSegmentReached(string IsFirstSessionAsText, int MaxHoursSinceFirstSession, string SegmentName) : IEvent;

    public record struct StartupStepChanged(StartupStep Step, int StepNumber, StartupStepState State, long StepDurationMs) : IEvent;

    /// <summary>A content download has started or ended. The size is in bytes, the duration in milliseconds.</summary>
    public record struct ContentDownloadStartedOrEnded(
        List<string> PackLabels,
        float SizeInBytes,
        string Reason,
        int DurationMs,
        bool IsStart,
        bool IsSuccess
    ) : IEvent;

    /// <param name="IsInstalledByApp">Whether each app is installed, by the app's short code.</param>
    public record struct InstalledAppsFound(Dictionary<string, bool> IsInstalledByApp) : IEvent;

    public record struct NotificationPermissionChanged(bool IsAllowed) : IEvent;

    public record struct AsyncOperationFailed(string ExceptionMessage) : IEvent;

    public record struct DebugOptionUsed(DebugOption Option) : IEvent;

    public record struct ConfigFetched(bool WasCacheUpToDate) : IEvent;

    public record struct ErrorOccurred(string Type, string Location, string Message, int Code) : IEvent;

    public record struct ABTestGroupAssigned(
        string TestName,
        string TestGroup,
        int TestVariantId,
        bool IsTester,
        string? PreviousTestGroup = null
    ) : IEvent;

    public record struct RemoteConfigValueUsed(string RuleOrExperimentName, bool IsTester, string ValueSource) : IEvent;

    public record struct ReportEnteredExperiments(List<AnalyticsController.ReportValue> ExperimentValues) : IEvent;

    public record struct ExperimentNamespaceEntered(ExperimentNamespacePositionEntity NamespacePosition) : IEvent;

    public record struct AccountLinkChanged(
        bool IsAccountDeletion,
        bool IsLogin,
        string PlatformUserId,
        string Platform,
        PlayerSave PlayerSave
    ) : IEvent;

    public record struct ConfigLoadingStepsFinished(Dictionary<string, long> DurationMsByStep) : IEvent;

    public record struct AppPaused(FpsMeasurement FpsMeasurement, PlayerSave PlayerSave, float FpsMeasurementSeconds) : IEvent;
}
