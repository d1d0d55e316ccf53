/*
 * Turns the events of the ad network into reports and into changes of the ad that is under way.
 * ReactToAdEvent logs the event, passes it to the OnAdEventReceived hook and then picks a case,
 * where Reporter does the reporting and OnRewardEarned, OnAdFailed or OnAdHidden moves the ad on.
 * A reward sets _isRewardEarned and also starts a new wait for interstitials.
 */
namespace RibbonRoom;

// Handles the events of the ad network.
public abstract partial class AdController
{
    protected abstract AdEventReporter Reporter { get; }

    /// <summary>Called for each ad that earned revenue. Derived classes can override it to report the revenue to other services.</summary>
    protected virtual void OnAdRevenuePaid(AdEvent adEvent, AdInfo ad) { }

    protected virtual void OnAdShowing(AdKind kind, string unitId) { }

    /// <summary>Called for each event of the ad network, before the event is handled.</summary>
    protected virtual void OnAdEventReceived(AdEvent adEvent) { }

    protected virtual AdInfo? FindReadyAd(AdKind kind, string unitId) => Reporter.FindLastLoadedAd(kind);

    private void ReactToAdEvent(AdEvent adEvent)
    {
        Log.RunAndLogErrors(() => LogAdEvent(adEvent));
        // The hook runs before the switch, so it sees the state from before this event, for
        // example _isRewardEarned without the reward that the event brings.
        Log.RunAndLogErrors(() => OnAdEventReceived(adEvent));
        switch (adEvent.EventType)
        {
            case AdEventType.Loaded or AdEventType.LoadFailed:
                Reporter.CountAndReportAdLoadResult(adEvent);
                break;
            case AdEventType.Displayed:
                Reporter.ReportAdStatus(AdStage.ShowResponse, adEvent, "success");
                break;
            case AdEventType.Clicked:
                Reporter.ReportAdStatus(AdStage.AdClick, adEvent, "success");
                break;
            // Without ad details the event matches no case, so no revenue is reported.
            case AdEventType.RevenuePaid when adEvent.Ad is { } ad:
                ReportAndCountRevenue(adEvent, ad);
                break;
            // With NoSucceedAds on, the event matches no case: no reward is marked and no status
            // is reported.
            case AdEventType.RewardReceived when !DebugOptions.Current.NoSucceedAds:
                OnRewardEarned();
                Reporter.ReportAdStatus(AdStage.ReceiveReward, adEvent, "success");
                break;
            case AdEventType.DisplayFailed:
                Log.RunAndLogErrors(() => Reporter.ReportAdFailure(adEvent));
                OnAdFailed();
                break;
            case AdEventType.Hidden:
                // This format earns its reward on closing, and the flag has to be set before
                // OnAdHidden starts below.
                if (ShownAd.Format == AdFormat.interstitialRewarded)
                    OnRewardEarned();
                Log.RunAndLogErrors(() => Reporter.ReportClosedAd(adEvent));
                OnAdHidden(adEvent).FireAndForget();
                break;
        }
    }

    private void ReportAndCountRevenue(AdEvent adEvent, AdInfo ad)
    {
        // Without saved data there is neither a report nor a call of the OnAdRevenuePaid hook.
        if (Installation.SavedData is not { } analytics)
            return;
        Reporter.ReportAdRevenue(adEvent, ad, analytics);
        OnAdRevenuePaid(adEvent, ad);
    }

    /// <summary>
    /// A repeated call leaves the flag set and counts the wait anew from that moment.
    /// </summary>
    private void OnRewardEarned()
    {
        _isRewardEarned = true;
        InterstitialRules.DelayNextInterstitial(isAfterRewardedAd: true);
    }

    private void LogAdEvent(AdEvent adEvent)
    {
        var (ad, failure) = (adEvent.Ad, adEvent.Failure);
        // A dash marks a missing text, and revenue is written with six decimals, so that 0.0125
        // ends in 012500.
        var details = failure is null
            ? $"network={ad?.NetworkName ?? "-"} revenue={ad?.Revenue ?? 0:F6} precision={ad?.RevenuePrecision ?? "-"} creativeId={ad?.AdId ?? "-"}"
            : $"errorCode={failure.Code} errorMsg=\"{failure.Message}\" mediatedErrorCode={failure.MediatedNetworkErrorCode} "
                + $"mediatedErrorMsg=\"{failure.MediatedNetworkErrorMessage}\" latencyMs={failure.AttemptDurationMs}";
        LogAdMessage(
            $"{adEvent.Kind} {DescribeEventForLog(adEvent.EventType)}. adUnit={adEvent.AdUnitId} {details}",
            isWarning: failure is not null
        );
    }

    /// <summary>
    /// The last arm takes Hidden and any value without an arm of its own.
    /// </summary>
    private static string DescribeEventForLog(AdEventType eventType) =>
        eventType switch
        {
            AdEventType.Loaded => "loaded",
            AdEventType.LoadFailed => "load failed",
            AdEventType.Displayed => "displayed",
            AdEventType.DisplayFailed => "display failed",
            AdEventType.Clicked => "clicked",
            AdEventType.RevenuePaid => "revenue paid",
            AdEventType.RewardReceived => "received reward",
            _ => "hidden",
        };
}
