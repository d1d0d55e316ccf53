// Events that are reported to analytics. This file: game start, accounts and the device.
namespace RibbonRoom.AnalyticsEvents;

/// <summary>The attribution service has responded, or the request has failed.</summary>
public record struct AttributionDataReceived(
    bool IsSuccess,
    string Error,
    Dictionary<string, string> AttributionData,
    long ResponseDurationMs,
    bool HasSavedAttribution
) : IBusEvent;

/// <param name="IsFirstSessionAsText">"1" in the first session, otherwise "0".</param>
/// <param name="MaxHoursSinceFirstSession">
/// The number of hours since the first session within which the player reached the segment.
/// </param>
/// <param name="SegmentName">The name of the player segment.</param>
public record struct PlayerSegmentReached(string IsFirstSessionAsText, int MaxHoursSinceFirstSession, string SegmentName) : IBusEvent;

public record struct StartupStepChanged(StartupStep Step, int StepNumber, StartupStepState State, long StepDurationMs) : IBusEvent;

/// <summary>A content download has started or ended. The size is in bytes, the duration in milliseconds.</summary>
public record struct ContentDownloadStartedOrEnded(
    List<string> PackLabels,
    float SizeInBytes,
    string Reason,
    int DurationMs,
    bool IsStart,
    bool IsSuccess
) : IBusEvent;

/// <param name="InstalledStateByAppCode">Whether each app is installed, by the app's short code.</param>
public record struct InstalledAppsFound(Dictionary<string, bool> InstalledStateByAppCode) : IBusEvent;

public record struct NotificationPermissionChanged(bool IsAllowed) : IBusEvent;

public record struct AsyncOperationFailed(string ExceptionMessage) : IBusEvent;

public record struct DebugOptionUsed(DebugOption Option) : IBusEvent;

public record struct ConfigFetched(bool WasCacheUpToDate) : IBusEvent;

public record struct ErrorOccurred(string Type, string Location, string Message, int Code) : IBusEvent;

public record struct ABTestGroupAssigned(
    string TestName,
    string TestGroup,
    int TestVariantId,
    bool IsTester,
    string? PreviousTestGroup = null
) : IBusEvent;

public record struct RemoteConfigValueUsed(string RuleOrExperimentName, bool IsTester, string ValueSource) : IBusEvent;

public record struct EnteredExperimentsReported(List<AnalyticsController.ReportValue> ExperimentValues) : IBusEvent;

public record struct PlayerAssignedToExperimentNamespace(ExperimentNamespacePositionEntity PlayerPositionInNamespace) : IBusEvent;

public record struct AccountLinkChanged(bool IsAccountDeletion, bool IsLogin, string PlatformUserId, string Platform, PlayerSave PlayerSave)
    : IPlayerEvent;

public record struct ConfigLoadingStepsFinished(Dictionary<string, long> DurationMsByStep) : IBusEvent;

public record struct AppPaused(FpsMeasurement FpsMeasurement, PlayerSave PlayerSave, float FpsMeasurementSeconds) : IPlayerEvent;
