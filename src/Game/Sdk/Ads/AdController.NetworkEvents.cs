using static RibbonRoom.HighestRevenueAdController;

namespace RibbonRoom;

// Handles and reports the events of the ad network.
public abstract partial class AdController
{
    private readonly Dictionary<AdKind, (string? Unit, AdInfo? Ad)> _lastLoadedAdsByKind = [];

    /// <summary>Called for each ad that earned revenue. Derived classes can override it to report the revenue to other services.</summary>
    protected virtual void OnAdRevenuePaid(AdEvent adEvent, AdInfo ad) { }

    protected virtual void OnAdShowing(AdKind kind, string unitId) { }

    /// <summary>Called for each event of the ad network, before the event is handled.</summary>
    protected virtual void OnAdEventReceived(AdEvent adEvent) { }

    /// <summary>True if the report about an ad request contains the reason for which the ad was requested.</summary>
    protected virtual bool ShouldReportAdRequestReason => false;

    /// <summary>The network name that is reported if an ad does not name its network.</summary>
    protected virtual string UnknownAdNetworkNameForAnalytics => "";

    protected virtual AdInfo? FindReadyAd(AdKind kind, string unitId) => _lastLoadedAdsByKind.GetValueOrDefault(kind).Ad;

    protected abstract string GetAdUnitNameForAnalytics(string unitId);

    /// <summary>Returns how long the ad took to load, or 0 if the network does not report it.</summary>
    protected virtual float GetAdLoadSeconds(AdEvent adEvent) => 0;

    /// <summary>The reported failure if the network gives no reason.</summary>
    protected virtual AdFailure UnknownAdFailure => new("0", "");

    /// <summary>Reports that the game asks the network to load or show an ad.</summary>
    protected void ReportAdRequest(AdStage stage, AdKind kind, string unitId, AdInfo? loadedAd = null)
    {
        // The event type is only a placeholder, because the report does not contain it.
        var adEvent = new AdEvent(AdEventType.Loaded, kind, unitId, loadedAd);
        ReportAdStatus(stage, adEvent, "request");
    }

    protected void ReportAdStatus(AdStage stage, AdEvent adEvent, string status)
    {
        var ad = adEvent.Ad;
        var failure = adEvent.Failure ?? (status == "fail" ? UnknownAdFailure : null);
        bool isRewarded = adEvent.Kind == AdKind.Rewarded;
        EventBus<AnalyticsEvents.AdStatusChanged>.Raise(
            new(
                PlayerSave: CurrentGame.Player,
                ShowReason: GetAdReasonForReport(stage, isRewarded),
                AdNetwork: GetAdNetworkName(ad),
                Revenue: Math.Max(0, ad?.Revenue ?? 0),
                AdId: ad?.AdId ?? "",
                RevenuePrecision: ad?.RevenuePrecision ?? "",
                AdUnitName: GetAdUnitNameForAnalytics(adEvent.AdUnitId),
                LoadSeconds: GetAdLoadSeconds(adEvent),
                AdStage: stage,
                AdUnitId: adEvent.AdUnitId,
                AdFormat: isRewarded ? AdFormat.rewarded : AdFormat.interstitial,
                Status: status,
                ErrorCode: failure?.Code ?? "0",
                ErrorMessage: failure?.Message ?? "",
                MediatedNetworkErrorCode: failure?.MediatedNetworkErrorCode ?? 0,
                MediatedNetworkErrorMessage: failure?.MediatedNetworkErrorMessage ?? "",
                LoadAttemptDetails: failure?.LoadAttemptDetails ?? ""
            )
        );
    }

    private string GetAdReasonForReport(AdStage stage, bool isRewarded)
    {
        if (stage == AdStage.LoadRequest)
            return "";
        if (stage == AdStage.ShowRequest && !ShouldReportAdRequestReason)
            return "";
        return isRewarded ? _rewardedAdReason : _interstitialReason;
    }

    /// <summary>Creates a JSON text with data about the player, which the ad network includes in its own reports.</summary>
    private string CreatePlayerDataForAdNetwork(AdKind kind)
    {
        const string AdReasonKey = "trigger";
        const string Keys =
            $"badge_balance season_id coin_balance energy_balance gem_balance is_tester level {AdReasonKey} meta_task_max item_task_max meta_level";
        if (CurrentGame.Player is not { } player)
            return "";
        var adReason = kind == AdKind.Rewarded ? _rewardedAdReason : _interstitialReason;
        var data = Keys.Split(' ')
            .ToDictionary(
                key => key,
                key => key == AdReasonKey ? adReason : PlayerReportValues.GetPlayerValue(key).ReadFromPlayerSave(player).RawValue
            );
        var loaded = _lastLoadedAdsByKind.GetValueOrDefault(kind);
        data["revenue_precision"] = loaded.Ad?.RevenuePrecision ?? "";
        data["waterfall_name"] = loaded.Unit is { } unit ? GetAdUnitNameForAnalytics(unit) : "";
        data["imp_trigger"] = LastShownAdFormat == AdFormat.interstitial ? "interstitial" : "rewarded";
        return JsonConvert.SerializeObject(data);
    }

    private string GetAdNetworkName(AdInfo? ad) =>
        string.IsNullOrEmpty(ad?.NetworkName) ? UnknownAdNetworkNameForAnalytics : ad.NetworkName;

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

    private void ReactToAdEvent(AdEvent adEvent)
    {
        Log.RunAndLogErrors(() => LogAdEvent(adEvent));
        Log.RunAndLogErrors(() => OnAdEventReceived(adEvent));
        switch (adEvent.EventType)
        {
            case AdEventType.Loaded or AdEventType.LoadFailed:
                CountAndReportAdLoadResult(adEvent);
                break;
            case AdEventType.Displayed:
                ReportAdStatus(AdStage.ShowResponse, adEvent, "success");
                break;
            case AdEventType.Clicked:
                ReportAdStatus(AdStage.AdClick, adEvent, "success");
                break;
            case AdEventType.RevenuePaid when adEvent.Ad is { } ad:
                ReportAdRevenue(adEvent, ad);
                break;
            case AdEventType.RewardReceived when !DebugOptions.Current.NoSucceedAds:
                OnRewardEarned();
                ReportAdStatus(AdStage.ReceiveReward, adEvent, "success");
                break;
            case AdEventType.DisplayFailed:
                Log.RunAndLogErrors(() => ReportAdFailure(adEvent));
                OnAdFailed();
                break;
            case AdEventType.Hidden:
                if (LastShownAdFormat == AdFormat.interstitialRewarded)
                    OnRewardEarned();
                Log.RunAndLogErrors(() => ReportClosedAd(adEvent));
                OnAdHidden(adEvent).FireAndForget();
                break;
        }
    }

    private void CountAndReportAdLoadResult(AdEvent adEvent)
    {
        bool isLoaded = adEvent.EventType == AdEventType.Loaded;
        if (isLoaded)
            _lastLoadedAdsByKind[adEvent.Kind] = (adEvent.AdUnitId, adEvent.Ad);
        CurrentGame.Player?.CountAdLoadInSession(adEvent.Kind == AdKind.Interstitial, isLoaded);
        ReportAdStatus(AdStage.LoadResponse, adEvent, isLoaded ? "success" : "fail");
    }

    private void ReportClosedAd(AdEvent adEvent)
    {
        if (adEvent.Kind == AdKind.Interstitial)
            EventBus<AnalyticsEvents.InterstitialDismissed>.Raise(new(CreateShownInterstitialDetails(adEvent)));
        ReportAdStatus(AdStage.AdHidden, adEvent, "success");
    }

    private void OnRewardEarned()
    {
        _isRewardEarned = true;
        InterstitialRules.DelayNextInterstitial(isAfterRewardedAd: true);
    }

    private void LogAdEvent(AdEvent adEvent)
    {
        var (ad, failure) = (adEvent.Ad, adEvent.Failure);
        var details = failure is null
            ? $"network={ad?.NetworkName ?? "-"} revenue={ad?.Revenue ?? 0:F6} precision={ad?.RevenuePrecision ?? "-"} creativeId={ad?.AdId ?? "-"}"
            : $"errorCode={failure.Code} errorMsg=\"{failure.Message}\" mediatedErrorCode={failure.MediatedNetworkErrorCode} "
                + $"mediatedErrorMsg=\"{failure.MediatedNetworkErrorMessage}\" latencyMs={failure.AttemptDurationMs}";
        LogAdMessage(
            $"{adEvent.Kind} {DescribeEventForLog(adEvent.EventType)}. adUnit={adEvent.AdUnitId} {details}",
            isWarning: failure is not null
        );
    }

    private void ReportAdFailure(AdEvent adEvent)
    {
        var (network, creative) = (GetAdNetworkName(adEvent.Ad), adEvent.Ad?.AdId ?? "");
        var error = adEvent.Failure is { } failure ? $"{failure.Code} {failure.Message}" : "";
        if (adEvent.Kind == AdKind.Rewarded)
            EventBus<AnalyticsEvents.RewardedAdFailedToShow>.Raise(new(error, network, creative));
        else
            EventBus<AnalyticsEvents.InterstitialFailedToShow>.Raise(new(error, network, creative, AdKindExpectedByPlayer));
        ReportAdStatus(AdStage.ShowResponse, adEvent, "fail");
    }

    private void ReportAdRevenue(AdEvent adEvent, AdInfo ad)
    {
        if (Installation.SavedData is not { } analytics)
            return;
        bool isRewarded = adEvent.Kind == AdKind.Rewarded;
        double revenue = Math.Max(0, ad.Revenue);
        double newLifetimeRevenue = analytics.IntersitialRevenueUsd + analytics.RewardedRevenueUsd + revenue;
        if (isRewarded)
            analytics.SessionRewardedImpression++;
        else
            analytics.SessionInterstitialImpression++;
        EventBus<AnalyticsEvents.AdImpression>.Raise(
            new(
                adEvent.AdUnitId,
                GetAdNetworkName(ad),
                revenue,
                ad.Currency,
                isRewarded ? "rewarded" : "interstitial",
                MediationNameForAnalytics
            )
        );
        if (isRewarded)
            AddAndReportRewardedAdRevenue(adEvent, ad, revenue, newLifetimeRevenue);
        else
            AddAndReportInterstitialRevenue(adEvent, ad, revenue, newLifetimeRevenue);
        ReportAdStatus(AdStage.RevenuePaid, adEvent, "success");
        OnAdRevenuePaid(adEvent, ad);
    }

    private void AddAndReportRewardedAdRevenue(AdEvent adEvent, AdInfo ad, double revenue, double newLifetimeRevenue)
    {
        EventBus<SessionAndAdEvents.RewardedAdRevenueReceived>.Raise(new(GetAdNetworkName(ad), revenue, newLifetimeRevenue));
        EventBus<AnalyticsEvents.RewardedAdShown>.Raise(new(CreateShownAdDetails(adEvent, _rewardedAdReason)));
    }

    private void AddAndReportInterstitialRevenue(AdEvent adEvent, AdInfo ad, double revenue, double newLifetimeRevenue)
    {
        EventBus<SessionAndAdEvents.InterstitialRevenueReceived>.Raise(new(GetAdNetworkName(ad), revenue, newLifetimeRevenue));
        EventBus<AnalyticsEvents.InterstitialShown>.Raise(new(CreateShownInterstitialDetails(adEvent)));
    }

    /// <summary>
    /// The kind of ad that the player expected, for reports. An interstitial may have been shown although the player requested a rewarded
    /// ad.
    /// </summary>
    private string AdKindExpectedByPlayer => LastShownAdFormat == AdFormat.interstitialRewarded ? "rewarded" : "interstitial";

    private AnalyticsEvents.ShownAdDetails CreateShownInterstitialDetails(AdEvent adEvent) =>
        CreateShownAdDetails(adEvent, _interstitialReason) with
        {
            AdKindExpectedByPlayer = AdKindExpectedByPlayer,
        };

    private AnalyticsEvents.ShownAdDetails CreateShownAdDetails(AdEvent adEvent, string reason) =>
        new(
            PlayerSave: CurrentGame.Player,
            ShowReason: reason,
            AdNetwork: GetAdNetworkName(adEvent.Ad),
            Revenue: Math.Max(0, adEvent.Ad?.Revenue ?? 0),
            AdId: adEvent.Ad?.AdId ?? "",
            RevenuePrecision: adEvent.Ad?.RevenuePrecision ?? "",
            AdUnitName: GetAdUnitNameForAnalytics(adEvent.AdUnitId),
            AdNetworkABTestName: adEvent.Ad?.AdNetworkABTestName ?? ""
        );
}
