namespace RibbonRoom;

/// <summary>What the player sees or has seen last: the ad's format, and for what it was requested.</summary>
public sealed class ShownAd
{
    public AdFormat Format { get; set; }

    public string RewardedAdReason { get; set; } = "";

    public string InterstitialReason { get; set; } = "";
}

/// <summary>Reports what happens to ads, from the request to the closed ad. Each way to load ads reports some values differently.</summary>
public class AdEventReporter(ShownAd shownAd, string mediationName, Func<string, string> getAdUnitName)
{
    private readonly Dictionary<AdKind, (string? Unit, AdInfo? Ad)> _lastLoadedAdsByKind = [];

    /// <summary>True if the report about an ad request contains the reason for which the ad was requested.</summary>
    protected virtual bool ShouldReportAdRequestReason => false;

    /// <summary>The network name that is reported if an ad does not name its network.</summary>
    protected virtual string UnknownAdNetworkName => "";

    /// <summary>The reported failure if the network gives no reason.</summary>
    protected virtual AdFailure UnknownAdFailure => new("0", "");

    /// <summary>Returns how long the ad took to load, or 0 if the network does not report it.</summary>
    protected virtual float GetAdLoadSeconds(AdEvent adEvent) => 0;

    public AdInfo? FindLastLoadedAd(AdKind kind) => _lastLoadedAdsByKind.GetValueOrDefault(kind).Ad;

    /// <summary>Reports that the game asks the network to load or show an ad.</summary>
    public void ReportAdRequest(AdStage stage, AdKind kind, string unitId, AdInfo? loadedAd = null)
    {
        // The event type is only a placeholder, because the report does not contain it.
        var adEvent = new AdEvent(AdEventType.Loaded, kind, unitId, loadedAd);
        ReportAdStatus(stage, adEvent, "request");
    }

    public void ReportAdStatus(AdStage stage, AdEvent adEvent, string status)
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
                AdUnitName: getAdUnitName(adEvent.AdUnitId),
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
        return isRewarded ? shownAd.RewardedAdReason : shownAd.InterstitialReason;
    }

    /// <summary>Creates a JSON text with data about the player, which the ad network includes in its own reports.</summary>
    public string CreatePlayerDataForAdNetwork(AdKind kind)
    {
        const string AdReasonKey = "trigger";
        const string Keys =
            $"badge_balance season_id coin_balance energy_balance gem_balance is_tester level {AdReasonKey} meta_task_max item_task_max meta_level";
        if (CurrentGame.Player is not { } player)
            return "";
        var adReason = kind == AdKind.Rewarded ? shownAd.RewardedAdReason : shownAd.InterstitialReason;
        var data = Keys.Split(' ')
            .ToDictionary(
                key => key,
                key => key == AdReasonKey ? adReason : PlayerReportValues.GetPlayerValue(key).ReadFromPlayerSave(player).RawValue
            );
        var loaded = _lastLoadedAdsByKind.GetValueOrDefault(kind);
        data["revenue_precision"] = loaded.Ad?.RevenuePrecision ?? "";
        data["waterfall_name"] = loaded.Unit is { } unit ? getAdUnitName(unit) : "";
        data["imp_trigger"] = shownAd.Format == AdFormat.interstitial ? "interstitial" : "rewarded";
        return JsonConvert.SerializeObject(data);
    }

    public string GetAdNetworkName(AdInfo? ad) => string.IsNullOrEmpty(ad?.NetworkName) ? UnknownAdNetworkName : ad.NetworkName;

    public void CountAndReportAdLoadResult(AdEvent adEvent)
    {
        bool isLoaded = adEvent.EventType == AdEventType.Loaded;
        if (isLoaded)
            _lastLoadedAdsByKind[adEvent.Kind] = (adEvent.AdUnitId, adEvent.Ad);
        CurrentGame.Player?.CountAdLoadInSession(adEvent.Kind == AdKind.Interstitial, isLoaded);
        ReportAdStatus(AdStage.LoadResponse, adEvent, isLoaded ? "success" : "fail");
    }

    public void ReportClosedAd(AdEvent adEvent)
    {
        if (adEvent.Kind == AdKind.Interstitial)
            EventBus<AnalyticsEvents.InterstitialDismissed>.Raise(new(CreateShownInterstitialDetails(adEvent)));
        ReportAdStatus(AdStage.AdHidden, adEvent, "success");
    }

    public void ReportAdFailure(AdEvent adEvent)
    {
        var (network, creative) = (GetAdNetworkName(adEvent.Ad), adEvent.Ad?.AdId ?? "");
        var error = adEvent.Failure is { } failure ? $"{failure.Code} {failure.Message}" : "";
        if (adEvent.Kind == AdKind.Rewarded)
            EventBus<AnalyticsEvents.RewardedAdFailedToShow>.Raise(new(error, network, creative));
        else
            EventBus<AnalyticsEvents.InterstitialFailedToShow>.Raise(new(error, network, creative, AdKindExpectedByPlayer));
        ReportAdStatus(AdStage.ShowResponse, adEvent, "fail");
    }

    public void ReportAdRevenue(AdEvent adEvent, AdInfo ad, InstallationSave analytics)
    {
        bool isRewarded = adEvent.Kind == AdKind.Rewarded;
        double revenue = Math.Max(0, ad.Revenue);
        double newLifetimeRevenue = analytics.IntersitialRevenueUsd + analytics.RewardedRevenueUsd + revenue;
        if (isRewarded)
            analytics.SessionRewardedImpression++;
        else
            analytics.SessionInterstitialImpression++;
        EventBus<AnalyticsEvents.AdImpression>.Raise(
            new(adEvent.AdUnitId, GetAdNetworkName(ad), revenue, ad.Currency, isRewarded ? "rewarded" : "interstitial", mediationName)
        );
        if (isRewarded)
            AddAndReportRewardedAdRevenue(adEvent, ad, revenue, newLifetimeRevenue);
        else
            AddAndReportInterstitialRevenue(adEvent, ad, revenue, newLifetimeRevenue);
        ReportAdStatus(AdStage.RevenuePaid, adEvent, "success");
    }

    private void AddAndReportRewardedAdRevenue(AdEvent adEvent, AdInfo ad, double revenue, double newLifetimeRevenue)
    {
        EventBus<SessionAndAdEvents.RewardedAdRevenueReceived>.Raise(new(GetAdNetworkName(ad), revenue, newLifetimeRevenue));
        EventBus<AnalyticsEvents.RewardedAdShown>.Raise(new(CreateShownAdDetails(adEvent, shownAd.RewardedAdReason)));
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
    private string AdKindExpectedByPlayer => shownAd.Format == AdFormat.interstitialRewarded ? "rewarded" : "interstitial";

    private AnalyticsEvents.ShownAdDetails CreateShownInterstitialDetails(AdEvent adEvent) =>
        CreateShownAdDetails(adEvent, shownAd.InterstitialReason) with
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
            AdUnitName: getAdUnitName(adEvent.AdUnitId),
            AdNetworkABTestName: adEvent.Ad?.AdNetworkABTestName ?? ""
        );
}
