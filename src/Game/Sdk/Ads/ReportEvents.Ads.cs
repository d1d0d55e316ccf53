namespace RibbonRoom;

// What is reported of ads. The screens that offer a clip report its end themselves, with RewardedDismiss.
public static partial class ReportEvents
{
    /// <summary>One ad on the screen; <c>ImpTrigger</c> tells whether an interstitial stood in for a clip.</summary>
    public readonly record struct AdShowInfo(
        BoardEntity? BoardEntity,
        string Trigger,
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

    public record struct InterstitialFailedToShow(string Error, string AdNetwork, string AdId, string ImpressionReason) : IEvent;

    public record struct RewardedShown(AdShowInfo Ad) : IEvent;

    public record struct RewardedFailedToShow(string Error, string AdNetwork, string AdId) : IEvent;

    /// <summary>An ad has paid.</summary>
    public record struct AdImpression(
        string AdUnitId,
        string AdNetwork,
        double Revenue,
        string Currency,
        string AdFormat,
        string MediationName
    ) : IEvent;

    /// <summary>A stage in the life of an ad.</summary>
    public record struct AdStatus(
        BoardEntity? BoardEntity,
        string Trigger,
        string AdNetwork,
        double Revenue,
        string AdId,
        string RevenuePrecision,
        string WaterfallName,
        float LoadDuration,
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
