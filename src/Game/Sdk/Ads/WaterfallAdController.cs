/*
 * Keeps one waterfall of ad units for rewarded ads and one for interstitials, and decides which
 * unit to load and which to show. OnConnected builds both and sets their first request times, then
 * UpdateTick asks each for the next unit that is due and loads it. Notices about an ad come back
 * through Track, which passes them to the unit together with the delay before its next request.
 * When a rewarded ad is wanted, ChooseRewarded compares the revenue of the best loaded units and
 * may answer with an interstitial.
 */
namespace RibbonRoom;

/// <summary>The usual back end: it keeps ads loaded in the order of a waterfall of units, and shows the one that pays most.</summary>
public sealed class WaterfallAdController : AdController
{
    /// <summary>In reports, by these names.</summary>
    public enum AdStage
    {
        None,
        LoadRequest,
        LoadResponse,
        ShowRequest,
        ShowResponse,
        AdClick,
        AdHidden,
        RevenuePaid,
        ReceiveReward,
    }

    /// <summary>In reports, by these names.</summary>
    public enum AdFormat
    {
        none,
        interstitial,
        rewarded,

        /// <summary>An interstitial that stands in for a clip.</summary>
        interstitialRewarded,
    }

    /// <summary>Between an ad's end and the request for the next.</summary>
    internal const long ReloadDelayMs = 200;
    /// <summary>
    /// These are in seconds and are multiplied by 1000 where they are used, unlike ReloadDelayMs.
    /// </summary>
    private const int InterstitialLoadDelayShort = 2,
        InterstitialLoadDelay = 15,
        RewardedLoadDelay = 3;

    /// <summary>
    /// Null until OnConnected has run, and still null afterwards if NeedsLoading is false. The
    /// lookups below therefore accept null and answer with no unit, no ad or zero revenue.
    /// </summary>
    private AdWaterfall? _rewarded,
        _interstitials;

    protected override string Label => "[MEDIATION][MAX]";

    protected override string MediationName => "max";

    protected override float ConnectDelay => 1;

    /// <summary>Without an interstitial to compare it with there is no clip to be asked for.</summary>
    protected override bool CountsAttempts => !IsRewardedCpmLogicEnabled || IsInterstitialAdReady();

    /// <summary>Whether an interstitial that pays more may stand in for a clip.</summary>
    private static bool IsRewardedCpmLogicEnabled =>
        Has(AdKind.Interstitial) && ConfigClient.AnalyticsEntity?.IsRewardedCpmLogicEnabled() == true;

    /// <summary>
    /// With the revenue comparison on, interstitials are loaded even for players without ads,
    /// because a clip needs one to be compared with. Otherwise the player's NoAds or the SDK's
    /// switch stops them. A missing player does not count as NoAds.
    /// </summary>
    private static bool WantsInterstitials =>
        IsRewardedCpmLogicEnabled || (CurrentGame.Player?.User.NoAds != true && !SDKController.Instance!.IsInterstitialDisabled());

    public override string Describe() =>
        base.Describe()
        + string.Concat(
            new[] { _rewarded, _interstitials }
                .SelectMany(waterfall => waterfall?.Units ?? [])
                .Select(unit => $"\n{unit.AdUnitName} {unit.Id}: {unit.Status}, {unit.AdInfo?.Network} {unit.AdInfo?.Revenue}")
        );

    protected override void OnConnected()
    {
        if (!NeedsLoading)
            return;
        var config = RemoteFeatures.Waterfall.Value;
        var units = MasterController.Instance.GameConfig.AdUnits;
        long now = DateUtils.CurrentMillisecond();
        _rewarded = new(AdKind.Rewarded, config, units.DefaultRewarded);
        _rewarded.SetRequestTimeAll(now + RewardedLoadDelay * 1000);
        _interstitials = new(AdKind.Interstitial, config, units.DefaultInterstitial);
        // With the comparison on, interstitials start after 3 seconds like the clips, so that both
        // sides are there to compare. Otherwise they wait 15 seconds.
        _interstitials.SetRequestTimeAll(now + (IsRewardedCpmLogicEnabled ? RewardedLoadDelay : InterstitialLoadDelay) * 1000);
    }

    protected override void UpdateTick()
    {
        LoadNext(AdKind.Rewarded);
        // Asked again on each tick, so a change such as NoAds takes effect without rebuilding the
        // waterfall. The null check comes first, so nothing else is looked up before the
        // waterfalls exist.
        if (_interstitials is not null && WantsInterstitials)
            LoadNext(AdKind.Interstitial);
    }

    protected override string? FindLoadedUnit(AdKind kind) => WaterfallOf(kind)?.Best?.Id;

    protected override (AdKind Kind, string Unit)? ChooseRewarded()
    {
        var (clip, interstitial) = (base.ChooseRewarded(), FindUnit(AdKind.Interstitial));
        if (DebugOptions.Current.ForceShowInterstitialRewarded && ConfigClient.IsTester())
            return interstitial is null ? null : (AdKind.Interstitial, interstitial);
        if (clip is null || !IsRewardedCpmLogicEnabled)
            return clip;
        // A ready clip is withheld while there is no interstitial to compare it with, which
        // matches CountsAttempts. The interstitial must pay strictly more: 0.03 against 0.02
        // replaces the clip, 0.02 against 0.02 keeps it.
        return interstitial is null ? null
            : RevenueOf(AdKind.Interstitial) > RevenueOf(AdKind.Rewarded) ? (AdKind.Interstitial, interstitial)
            : clip;
    }

    protected override AdInfo? ReadyAd(AdKind kind, string unit) => Find(unit)?.AdInfo;

    protected override string WaterfallNameOf(string unit) => Find(unit)?.AdUnitName ?? "";

    protected override AdFailure Unexplained => new("Unspecified", "", MediatedNetworkCode: -1);

    /// <summary>Below zero where a clip has come to an end without a word about it.</summary>
    protected override float LoadSecondsOf(AdEvent notice)
    {
        var isClipsEnd = notice is { Kind: AdKind.Rewarded, Moment: AdEventType.Hidden or AdEventType.DisplayFailed };
        // Load failures and failed clips carry their latency in the failure, other notices in the
        // ad. An interstitial that fails to display is thus read from its ad.
        var latency = notice is { Moment: AdEventType.LoadFailed } or { Moment: AdEventType.DisplayFailed, Kind: AdKind.Rewarded }
            ? notice.Failure?.LatencyMs
            : notice.Ad?.LatencyMs;
        // The division comes before the fallback and passes null on: 2500 ms gives 2.5, and a
        // missing latency gives -1 for a clip's end and 0 for the rest.
        return latency / 1000f ?? (isClipsEnd ? -1 : 0);
    }

    protected override void OnShow(AdKind kind, string unit)
    {
        if (LastSeenAdFormat != AdFormat.interstitial)
            PrintLog(
                $"ShowRewarded: {kind} Showed. Interstitial Revenue: {RevenueOf(AdKind.Interstitial)}, "
                    + $"Rewarded Revenue: {RevenueOf(AdKind.Rewarded)}"
            );
        // A unit that is not in the waterfall is passed over.
        if (WaterfallOf(kind)?.Find(unit) is { } item)
            item.Status = AdUnitStatus.ShowRequested;
    }

    protected override void Track(AdEvent notice)
    {
        // The kind alone cannot tell a plain interstitial from one that stands in for a clip, so
        // the last format decides. Only the plain ones add to the session's count.
        bool isPlainInterstitial = notice.Kind == AdKind.Interstitial && LastSeenAdFormat == AdFormat.interstitial;
        if (isPlainInterstitial && notice.Moment == AdEventType.Hidden)
            CurrentGame.Session.InterstitialCount++;
        WaterfallOf(notice.Kind)
            ?.Find(notice.Unit)
            ?.Follow(notice, isPlainInterstitial && !IsRewardedCpmLogicEnabled ? GetInterstitialLoadDelay() * 1000 : ReloadDelayMs);
    }

    /// <summary>Early ads can follow each other task by task.</summary>
    private static int GetInterstitialLoadDelay() =>
        CurrentGame.Player is { } player
        && ConfigClient.AnalyticsEntity is { } pacing
        && player.BoardTask.GetTotalCompletedTaskCountForAds() < pacing.GetFirstInterstitialTask()
            ? InterstitialLoadDelayShort
            : InterstitialLoadDelay;

    private AdWaterfall? WaterfallOf(AdKind kind) => kind == AdKind.Rewarded ? _rewarded : _interstitials;

    private AdUnitItem? Find(string unit) => _rewarded?.Find(unit) ?? _interstitials?.Find(unit);

    /// <summary>
    /// Zero stands for no loaded ad or no known revenue, so such a side cannot win the strict
    /// comparison in ChooseRewarded.
    /// </summary>
    private double RevenueOf(AdKind kind) => WaterfallOf(kind)?.Best?.AdInfo?.Revenue ?? 0;

    private void LoadNext(AdKind kind)
    {
        // No unit is due, so this tick does nothing for the kind.
        if (WaterfallOf(kind)?.TakeNext() is not { } unit)
            return;
        PrintLog($"Load{kind} started. {unit.Id}");
        // The event only carries the kind and the unit to the report. Its type says Loaded
        // although nothing is loaded yet; the stage and the status mark it as a request. It is
        // raised before Load, so the request is reported ahead of any answer.
        RaiseAdStatus(AdStage.LoadRequest, new(AdEventType.Loaded, kind, unit.Id), "request");
        Load(kind, unit.Id);
    }
}
