// Events for reports about ads. The end of a rewarded ad is reported by <see cref="AdClipClosed"/>.
namespace RibbonRoom.AnalyticsEvents;

/// <summary>Details of an ad that was shown, for reports.</summary>
/// <param name="AdKindExpectedByPlayer">
/// The kind of ad that the player expected. It differs from the shown ad if an interstitial has replaced a rewarded ad.
/// </param>
public readonly record struct ShownAdDetails(
    PlayerSave? PlayerSave,
    string ShowReason,
    string AdNetwork,
    double Revenue,
    string AdId,
    string RevenuePrecision,
    string AdUnitName,
    string AdNetworkABTestName,
    string AdKindExpectedByPlayer = ""
);

public record struct InterstitialShown(ShownAdDetails Ad) : IBusEvent;

public record struct InterstitialDismissed(ShownAdDetails Ad) : IBusEvent;

public record struct InterstitialFailedToShow(string Error, string AdNetwork, string AdId, string AdKindExpectedByPlayer) : IBusEvent;

public record struct RewardedAdShown(ShownAdDetails Ad) : IBusEvent;

public record struct RewardedAdFailedToShow(string Error, string AdNetwork, string AdId) : IBusEvent;

public record struct AdImpression(string AdUnitId, string AdNetwork, double Revenue, string Currency, string AdFormat, string MediationName)
    : IBusEvent;

public record struct AdStatusChanged(
    PlayerSave? PlayerSave,
    string ShowReason,
    string AdNetwork,
    double Revenue,
    string AdId,
    string RevenuePrecision,
    string AdUnitName,
    float LoadSeconds,
    AdStage AdStage,
    string AdUnitId,
    AdFormat AdFormat,
    string Status,
    string ErrorCode,
    string ErrorMessage,
    int MediatedNetworkErrorCode,
    string MediatedNetworkErrorMessage,
    string LoadAttemptDetails
) : IPlayerEvent;
