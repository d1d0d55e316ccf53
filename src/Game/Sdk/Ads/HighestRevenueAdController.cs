/*
 * Runs two price-sorted waterfalls of ad units, one for rewarded ads and one for interstitials.
 * They are created once the network is connected; after that, each frame asks them for the next
 * unit to load. Events from the network update the unit's status and set the delay before its next
 * request. When a rewarded ad is wanted, the best ready units of both waterfalls may compete, and
 * the remote rules decide whether an interstitial can take its place. Both waterfalls stay null if
 * the network needs no loading, and the lookups allow for that.
 */
namespace RibbonRoom;

/// <summary>
/// The default ad controller. It asks several ad units for ads, the most expensive first, and shows the loaded ad that earns the most.
/// </summary>
public sealed class HighestRevenueAdController : AdController
{
    /// <summary>The delay in milliseconds between the end of an ad and the request for the next one.</summary>
    internal const long DelayBeforeNextAdRequestMs = 200;
    /// <summary>
    /// These are seconds, whereas the waterfalls work in milliseconds, so each use multiplies by
    /// 1000.
    /// </summary>
    private const int LoadDelaySecondsBeforeFirstInterstitial = 2,
        InterstitialLoadDelaySeconds = 15,
        RewardedAdLoadDelaySeconds = 3;

    private AdWaterfall? _rewardedWaterfall,
        _interstitialWaterfall;

    protected override string LogPrefix => "[MEDIATION][MAX]";

    protected override string MediationNameForAnalytics => "max";

    /// <summary>
    /// The name is looked up when the reporter asks for it, so the reporter may be created before
    /// the waterfalls. An unknown unit gets an empty name.
    /// </summary>
    protected override AdEventReporter Reporter =>
        field ??= new AdEventReporterWithLoadTimes(ShownAd, MediationNameForAnalytics, unitId => FindAdUnit(unitId)?.UnitName ?? "");

    protected override float AdNetworkConnectDelaySeconds => 1;

    /// <summary>If interstitials can replace rewarded ads, requests are counted only while an interstitial is loaded.</summary>
    protected override bool ShouldCountRewardedAdRequests => !CanInterstitialsReplaceRewardedAds || IsInterstitialAdReady();

    /// <summary>True if an interstitial may be shown instead of a rewarded ad when it earns more revenue.</summary>
    private static bool CanInterstitialsReplaceRewardedAds =>
        SupportsAdKind(AdKind.Interstitial) && Installation.SavedData?.CanInterstitialsReplaceRewardedAds() == true;

    /// <summary>
    /// Interstitials that can replace rewarded ads are loaded even for a player who has bought
    /// NoAds, because rewarded requests then need them for the comparison.
    /// </summary>
    private static bool ShouldLoadInterstitials =>
        CanInterstitialsReplaceRewardedAds
        || (CurrentGame.Player?.User.NoAds != true && !AdsAndAnalyticsController.Instance!.AreInterstitialsDisabled());

    public override string GetDebugDescription() =>
        base.GetDebugDescription()
        + string.Concat(
            new[] { _rewardedWaterfall, _interstitialWaterfall }
                .SelectMany(waterfall => waterfall?.AdUnitsSortedByPrice ?? [])
                .Select(unit => $"\n{unit.UnitName} {unit.UnitId}: {unit.Status}, {unit.CurrentAd?.NetworkName} {unit.CurrentAd?.Revenue}")
        );

    protected override void OnAdNetworkConnected()
    {
        if (!MustLoadAdsBeforeShowing)
            return;
        var config = RemoteFeatures.AdWaterfalls.Value;
        var units = CurrentGame.GameConfig.AdUnits;
        long now = DateUtils.GetCurrentUnixMilliseconds();
        _rewardedWaterfall = new(AdKind.Rewarded, config, units.DefaultRewarded);
        _rewardedWaterfall.ScheduleFirstRequests(now + RewardedAdLoadDelaySeconds * 1000);
        _interstitialWaterfall = new(AdKind.Interstitial, config, units.DefaultInterstitial);
        // If both kinds compete, interstitials start after 3 seconds like rewarded ads, not after
        // 15, because a rewarded request finds nothing until both are loaded.
        var interstitialDelaySeconds = CanInterstitialsReplaceRewardedAds ? RewardedAdLoadDelaySeconds : InterstitialLoadDelaySeconds;
        _interstitialWaterfall.ScheduleFirstRequests(now + interstitialDelaySeconds * 1000);
    }

    protected override void UpdateEveryFrame()
    {
        LoadNextAd(AdKind.Rewarded);
        // The null check comes first, so the rules are not consulted before the waterfall exists.
        // Rewarded ads need no such check here, as LoadNextAd ignores a missing waterfall.
        if (_interstitialWaterfall is not null && ShouldLoadInterstitials)
            LoadNextAd(AdKind.Interstitial);
    }

    protected override string? FindBestLoadedAdUnitId(AdKind kind) => GetWaterfall(kind)?.BestReadyUnit?.UnitId;

    protected override (AdKind Kind, string Unit)? FindReadyAdForRewardedAdRequest()
    {
        var rewardedAd = base.FindReadyAdForRewardedAdRequest();
        var interstitialUnit = FindReadyAdUnitId(AdKind.Interstitial);
        (AdKind, string)? interstitialAd = interstitialUnit is null ? null : (AdKind.Interstitial, interstitialUnit);
        // The tester's override comes before the other rules and returns the interstitial or null,
        // never the rewarded ad.
        if (DebugOptions.Current.ForceShowInterstitialRewarded && Installation.IsTester())
            return interstitialAd;
        if (!CanInterstitialsReplaceRewardedAds)
            return rewardedAd;
        // Returns no ad until both a rewarded ad and an interstitial are loaded, because the game shows the one that earns more.
        bool canCompareRevenue = rewardedAd != null && interstitialAd != null;
        if (!canCompareRevenue)
            return null;
        // With 0.02 for the interstitial and 0.01 for the rewarded ad, the interstitial is shown.
        // If they are equal, the rewarded ad wins.
        bool isInterstitialWorthMore = GetExpectedRevenue(AdKind.Interstitial) > GetExpectedRevenue(AdKind.Rewarded);
        return isInterstitialWorthMore ? interstitialAd : rewardedAd;
    }

    protected override AdInfo? FindReadyAd(AdKind kind, string unitId) => FindAdUnit(unitId)?.CurrentAd;

    protected override void OnAdShowing(AdKind kind, string unitId)
    {
        if (ShownAd.Format != AdFormat.interstitial)
            LogAdMessage(
                $"ShowRewarded: {kind} Showed. Interstitial Revenue: {GetExpectedRevenue(AdKind.Interstitial)}, "
                    + $"Rewarded Revenue: {GetExpectedRevenue(AdKind.Rewarded)}"
            );
        GetWaterfall(kind)?.FindUnit(unitId)?.Status = AdUnitStatus.ShowRequested;
    }

    protected override void OnAdEventReceived(AdEvent adEvent)
    {
        // The kind alone is not enough: an interstitial shown in place of a rewarded ad has
        // another format in ShownAd, and must not count towards the session cap.
        bool isInterstitialWithoutReward = adEvent.Kind == AdKind.Interstitial && ShownAd.Format == AdFormat.interstitial;
        // Counted when the ad closes, so one that fails to display does not use up the cap.
        if (isInterstitialWithoutReward && adEvent.EventType == AdEventType.Hidden)
            CurrentGame.ProgramSession.InterstitialCountForSessionCap++;
        var unit = GetWaterfall(adEvent.Kind)?.FindUnit(adEvent.AdUnitId);
        if (unit is null)
            return;
        bool canLoadLater = isInterstitialWithoutReward && !CanInterstitialsReplaceRewardedAds;
        // Only a plain interstitial that cannot replace rewarded ads waits for seconds, 2000 or
        // 15000 ms. Everything else is requested again after 200 ms.
        long reloadDelayMs = canLoadLater ? GetInterstitialLoadDelaySeconds() * 1000 : DelayBeforeNextAdRequestMs;
        unit.UpdateStatus(adEvent, reloadDelayMs);
    }

    private static int GetInterstitialLoadDelaySeconds()
    {
        if (CurrentGame.Player is not { } player || Installation.SavedData is not { } pacing)
            return InterstitialLoadDelaySeconds;
        // If the first interstitial belongs to task 20, a player with 12 completed tasks gets the
        // 2-second delay, and one with 20 gets 15 seconds.
        bool isEarly = player.BoardTask.GetCompletedTaskCountForAdRules() < pacing.GetTaskNumberForFirstInterstitial();
        return isEarly ? LoadDelaySecondsBeforeFirstInterstitial : InterstitialLoadDelaySeconds;
    }

    private AdWaterfall? GetWaterfall(AdKind kind) => kind == AdKind.Rewarded ? _rewardedWaterfall : _interstitialWaterfall;

    private AdUnit? FindAdUnit(string unitId) => _rewardedWaterfall?.FindUnit(unitId) ?? _interstitialWaterfall?.FindUnit(unitId);

    /// <summary>
    /// Returns 0 if no unit is ready, so the result alone does not tell a missing ad from one
    /// without revenue.
    /// </summary>
    private double GetExpectedRevenue(AdKind kind) => GetWaterfall(kind)?.BestReadyUnit?.CurrentAd?.Revenue ?? 0;

    private void LoadNextAd(AdKind kind)
    {
        var unit = GetWaterfall(kind)?.MarkNextUnitAsLoading();
        if (unit is null)
            return;
        LogAdMessage($"Load{kind} started. {unit.UnitId}");
        // Reported before the load starts, so the request precedes its result in the reports.
        Reporter.ReportAdRequest(AdStage.LoadRequest, kind, unit.UnitId);
        LoadAd(kind, unit.UnitId);
    }
}

/// <summary>Reports how long each ad took to load, if the network says it.</summary>
internal sealed class AdEventReporterWithLoadTimes(ShownAd shownAd, string mediationName, Func<string, string> getAdUnitName)
    : AdEventReporter(shownAd, mediationName, getAdUnitName)
{
    protected override AdFailure UnknownAdFailure => new("Unspecified", "", MediatedNetworkErrorCode: -1);

    /// <summary>
    /// Returns how long the ad took to load. If the time is unknown, returns -1 for the end of a rewarded ad and 0 for all other events.
    /// </summary>
    protected override float GetAdLoadSeconds(AdEvent adEvent)
    {
        bool isRewardedAd = adEvent.Kind == AdKind.Rewarded;
        // A failed display counts as a failure only for rewarded ads; for an interstitial, the
        // load time is taken from the ad itself.
        bool hasFailed = adEvent.EventType == AdEventType.LoadFailed || (isRewardedAd && adEvent.EventType == AdEventType.DisplayFailed);
        long? latencyMs = hasFailed ? adEvent.Failure?.AttemptDurationMs : adEvent.Ad?.LoadDurationMs;
        // A latency of 1500 ms becomes 1.5 seconds. A known 0 is returned as 0 and does not reach
        // the fallback.
        if (latencyMs != null)
            return latencyMs.Value / 1000f;
        // The two event types form one pattern, so the condition on rewarded ads applies to both.
        bool hasRewardedAdEnded = isRewardedAd && adEvent.EventType is AdEventType.Hidden or AdEventType.DisplayFailed;
        return hasRewardedAdEnded ? -1 : 0;
    }
}
