/*
 * Defines the plain value types that describe what happened to an ad, for the reports. Shown and
 * dismissed ads share one AdShowInfo, so both ends of an impression carry the same fields, while
 * failures to show carry an error instead of revenue. AdStatus is the widest record: it follows an
 * ad unit through the stages and formats that WaterfallAdController declares, from load request to
 * reward.
 */
namespace RibbonRoom;

// Events for reports about ads. The end of a rewarded ad is reported by <see cref="AdClipClosed"/>.
public static partial class ReportEvents
{
    /// <summary>An ad that was shown. <c>ImpressionReason</c> tells whether an interstitial replaced a rewarded ad.</summary>
    public readonly record struct AdShowInfo(
        BoardEntity? BoardEntity,
        string Reason,
        string AdNetwork,
        double Revenue,
        string AdId,
        string RevenuePrecision,
        string WaterfallName,
        string WaterfallTestName,
        string ImpressionReason = ""
    );

    public record struct InterstitialShown(AdShowInfo Ad) : IEvent;

    public record struct InterstitialDismissed(AdShowInfo Ad) : IEvent;

    /// <summary>
    /// ImpressionReason is repeated here because a failure has no AdShowInfo to carry it.
    /// </summary>
    public record struct InterstitialFailedToShow(string Error, string AdNetwork, string AdId, string ImpressionReason) : IEvent;

    public record struct RewardedAdShown(AdShowInfo Ad) : IEvent;

    public record struct RewardedAdFailedToShow(string Error, string AdNetwork, string AdId) : IEvent;

    public record struct AdImpression(
        string AdUnitId,
        string AdNetwork,
        double Revenue,
        string Currency,
        string AdFormat,
        string MediationName
    ) : IEvent;

    /// <summary>
    /// LoadSeconds can be negative: WaterfallAdController gives -1 when a rewarded ad ends without
    /// a known latency.
    /// </summary>
    public record struct AdStatus(
        BoardEntity? BoardEntity,
        string Reason,
        string AdNetwork,
        double Revenue,
        string AdId,
        string RevenuePrecision,
        string WaterfallName,
        float LoadSeconds,
        WaterfallAdController.AdStage AdStage,
        string AdUnitId,
        WaterfallAdController.AdFormat AdFormat,
        string Status,
        string ErrorCode,
        string ErrorMessage,
        int MediatedNetworkErrorCode,
        string MediatedNetworkErrorMessage,
        string AdLoadFailureInfo
    ) : IEvent;
}
