/*
 * Turns what an ad network tells into analytics events and into the outcome of the ad on screen.
 * OnNotice prints the notice, lets Track see it, then chooses by its moment: loads update
 * _lastLoaded, payments go through ReportRevenue, and rewards, failures and closings lead to Earn,
 * Fail or Close. The cases also raise a status through RaiseAdStatus, which brings network,
 * revenue and error into one shape. The two triggers and LastSeenAdFormat decide what the reports
 * say led to an ad, and GetAdCustomData packs player values and the last loaded ad as JSON.
 */
using static RibbonRoom.WaterfallAdController;

namespace RibbonRoom;

// What a network tells of its ads, and what the game makes of it.
public abstract partial class AdController
{
    /// <summary>
    /// The latest ad that loaded for a kind, with its unit. A later load replaces the entry, while
    /// a failed one leaves it standing; a kind without an entry reads as null for both parts.
    /// </summary>
    private readonly Dictionary<AdKind, (string? Unit, AdInfo? Ad)> _lastLoaded = [];

    /// <summary>Goes with every impression, so that the back end can report it on a way of its own.</summary>
    protected virtual void OnRevenuePaid(AdEvent notice, AdInfo ad) { }

    /// <summary>An ad is about to cover the game.</summary>
    protected virtual void OnShow(AdKind kind, string unit) { }

    /// <summary>The first to hear a notice.</summary>
    protected virtual void Track(AdEvent notice) { }

    /// <summary>Whether the report of a request says what led to it.</summary>
    protected virtual bool RequestsNameTrigger => false;

    /// <summary>What reports call a network that has not said its name.</summary>
    protected virtual string UnnamedNetwork => "";

    /// <summary>The ad that is ready to be shown.</summary>
    protected virtual AdInfo? ReadyAd(AdKind kind, string unit) => _lastLoaded.GetValueOrDefault(kind).Ad;

    /// <summary>The name under which a unit is reported.</summary>
    protected abstract string WaterfallNameOf(string unit);

    /// <summary>How long it took until there was an ad, or none. Some networks keep that to themselves.</summary>
    protected virtual float LoadSecondsOf(AdEvent notice) => 0;

    /// <summary>What a failure is called for which the network gives no reason.</summary>
    protected virtual AdFailure Unexplained => new("0", "");

    /// <summary>
    /// Puts one stage of an ad's life on the event bus, for either kind. Missing details become
    /// empty text or zero, and a revenue below zero, such as -1, is sent as 0.
    /// </summary>
    protected void RaiseAdStatus(AdStage stage, AdEvent notice, string status)
    {
        // Only a status of "fail" borrows Unexplained when the network gave no failure; otherwise
        // the error fields fall back to zeros and blanks.
        var (ad, failure) = (notice.Ad, notice.Failure ?? (status == "fail" ? Unexplained : null));
        bool isRewarded = notice.Kind == AdKind.Rewarded;
        // The trigger is blank for a load request, and for a show request unless
        // RequestsNameTrigger is set. The other stages carry the trigger of the ad's kind.
        EventBus<ReportEvent.AdStatus>.Raise(
            new(
                BoardEntity: CurrentGame.Player,
                Trigger: stage == AdStage.LoadRequest || (stage == AdStage.ShowRequest && !RequestsNameTrigger) ? ""
                    : isRewarded ? _rewardedTrigger
                    : _interstitialTrigger,
                AdNetwork: NetworkOf(ad),
                Revenue: Math.Max(0, ad?.Revenue ?? 0),
                AdId: ad?.CreativeID ?? "",
                RevenuePrecision: ad?.RevenuePrecision ?? "",
                WaterfallName: WaterfallNameOf(notice.Unit),
                LoadDuration: LoadSecondsOf(notice),
                AdStage: stage,
                AdUnitId: notice.Unit,
                AdFormat: isRewarded ? AdFormat.rewarded : AdFormat.interstitial,
                Status: status,
                ErrorCode: failure?.Code ?? "0",
                ErrorMessage: failure?.Message ?? "",
                MediatedNetworkErrorCode: failure?.MediatedNetworkCode ?? 0,
                MediatedNetworkErrorMessage: failure?.MediatedNetworkMessage ?? "",
                AdLoadFailureInfo: failure?.LoadFailureInfo ?? ""
            )
        );
    }

    /// <summary>What the network's own reports tell of the player.</summary>
    private string GetAdCustomData(AdKind kind)
    {
        // The names become the keys of the JSON. Except for "trigger", their values come from
        // PlayerReportValues.Find, so a new name has to be known there, and it must not repeat
        // another, because ToDictionary throws on a duplicate key.
        const string Values =
            "badge_balance season_id coin_balance energy_balance gem_balance is_tester level trigger meta_task_max item_task_max meta_level";
        if (CurrentGame.Player is not { } player)
            return "";
        var trigger = kind == AdKind.Rewarded ? _rewardedTrigger : _interstitialTrigger;
        var data = Values
            .Split(' ')
            .ToDictionary(name => name, name => name == "trigger" ? trigger : PlayerReportValues.Find(name).Read(player).Val);
        var loaded = _lastLoaded.GetValueOrDefault(kind);
        data["revenue_precision"] = loaded.Ad?.RevenuePrecision ?? "";
        data["waterfall_name"] = loaded.Unit is { } unit ? WaterfallNameOf(unit) : "";
        // An interstitial that stands in for a rewarded ad counts as rewarded here, since its
        // format is interstitialRewarded and not interstitial.
        data["imp_trigger"] = LastSeenAdFormat == AdFormat.interstitial ? "interstitial" : "rewarded";
        return JsonConvert.SerializeObject(data);
    }

    private string NetworkOf(AdInfo? ad) => string.IsNullOrEmpty(ad?.Network) ? UnnamedNetwork : ad.Network;

    private static string Words(AdEventType moment) =>
        moment switch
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

    private void OnNotice(AdEvent notice)
    {
        PrintNotice(notice);
        // Track comes before the switch, so when an ad has loaded it still finds the previous one
        // in _lastLoaded.
        Track(notice);
        switch (notice.Moment)
        {
            case AdEventType.Loaded or AdEventType.LoadFailed:
                bool isLoaded = notice.Moment == AdEventType.Loaded;
                if (isLoaded)
                    _lastLoaded[notice.Kind] = (notice.Unit, notice.Ad);
                CurrentGame.Player?.UpdateSessionAdLoadAnalyticsData(notice.Kind == AdKind.Interstitial, isLoaded);
                RaiseAdStatus(AdStage.LoadResponse, notice, isLoaded ? "success" : "fail");
                break;
            case AdEventType.Displayed:
                RaiseAdStatus(AdStage.ShowResponse, notice, "success");
                break;
            case AdEventType.Clicked:
                RaiseAdStatus(AdStage.AdClick, notice, "success");
                break;
            // A payment without ad details matches no case and gets no revenue report.
            case AdEventType.RevenuePaid when notice.Ad is { } ad:
                ReportRevenue(notice, ad);
                break;
            // With NoSucceedAds on, the notice matches no case, so the ad runs its course without
            // this reward.
            case AdEventType.RewardReceived when !DebugOptions.Current.NoSucceedAds:
                Earn();
                RaiseAdStatus(AdStage.ReceiveReward, notice, "success");
                break;
            case AdEventType.DisplayFailed:
                // The report goes first, so it reads the triggers and the ad format before Fail()
                // runs.
                ReportFailure(notice);
                Fail();
                break;
            case AdEventType.Hidden:
                // An interstitial in the role of a rewarded ad is earned by closing it. Earn() has
                // to run before Close() so that the flag is set by then.
                if (LastSeenAdFormat == AdFormat.interstitialRewarded)
                    Earn();
                if (notice.Kind == AdKind.Interstitial)
                    EventBus<ReportEvent.InterstitialDismiss>.Raise(new(DescribeInterstitial(notice)));
                RaiseAdStatus(AdStage.AdHidden, notice, "success");
                Close(notice).Forget();
                break;
        }
    }

    /// <summary>
    /// Marks the reward as earned and starts the pause after a rewarded ad; another call counts
    /// that pause anew.
    /// </summary>
    private void Earn()
    {
        _rewardedAdEarned = true;
        ResetInterstitialTime(rewarded: true);
    }

    private void PrintNotice(AdEvent notice)
    {
        var (ad, failure) = (notice.Ad, notice.Failure);
        var details = failure is null
            ? $"network={ad?.Network ?? "-"} revenue={ad?.Revenue ?? 0:F6} precision={ad?.RevenuePrecision ?? "-"} creativeId={ad?.CreativeID ?? "-"}"
            : $"errorCode={failure.Code} errorMsg=\"{failure.Message}\" mediatedErrorCode={failure.MediatedNetworkCode} "
                + $"mediatedErrorMsg=\"{failure.MediatedNetworkMessage}\" latencyMs={failure.LatencyMs}";
        PrintLog($"{notice.Kind} {Words(notice.Moment)}. adUnit={notice.Unit} {details}", isWarning: failure is not null);
    }

    private void ReportFailure(AdEvent notice)
    {
        var (network, creative) = (NetworkOf(notice.Ad), notice.Ad?.CreativeID ?? "");
        // Code and message share one text, so code 3 with the message "no fill" gives "3 no fill";
        // without a failure it is empty.
        var error = notice.Failure is { } failure ? $"{failure.Code} {failure.Message}" : "";
        if (notice.Kind == AdKind.Rewarded)
            EventBus<ReportEvent.RewardedFailToShown>.Raise(new(error, network, creative));
        else
            EventBus<ReportEvent.InterstitialFailToShown>.Raise(new(error, network, creative, ImpressionTrigger));
        RaiseAdStatus(AdStage.ShowResponse, notice, "fail");
    }

    private void ReportRevenue(AdEvent notice, AdInfo ad)
    {
        // Without Pacing, nothing is counted or raised here, and OnRevenuePaid is not called
        // either.
        if (Pacing is not { } analytics)
            return;
        bool isRewarded = notice.Kind == AdKind.Rewarded;
        // The lifetime value is the two stored totals plus this ad: 1.20 and 0.30 with an ad of
        // 0.05 give 1.55. A negative revenue adds 0, and the ad still counts as an impression.
        double revenue = Math.Max(0, ad.Revenue),
            lifetime = analytics.IntersitialRevenueUsd + analytics.RewardedRevenueUsd + revenue;
        (isRewarded ? ref analytics.SessionRewardedImpression : ref analytics.SessionInterstitialImpression)++;
        EventBus<ReportEvent.AdImpression>.Raise(
            new(notice.Unit, NetworkOf(ad), revenue, ad.Currency, isRewarded ? "rewarded" : "interstitial", MediationName)
        );
        if (isRewarded)
        {
            EventBus<SDKEvents.RewardedAdShown>.Raise(new(NetworkOf(ad), revenue, lifetime));
            EventBus<ReportEvent.RewardedShown>.Raise(new(Describe(notice, _rewardedTrigger)));
        }
        else
        {
            EventBus<SDKEvents.InterstitialShown>.Raise(new(NetworkOf(ad), revenue, lifetime));
            EventBus<ReportEvent.InterstitialShown>.Raise(new(DescribeInterstitial(notice)));
        }
        RaiseAdStatus(AdStage.RevenuePaid, notice, "success");
        // The hook runs last, when the session counter and the events above are done.
        OnRevenuePaid(notice, ad);
    }

    /// <summary>An interstitial may stand in for a clip.</summary>
    private string ImpressionTrigger => LastSeenAdFormat == AdFormat.interstitialRewarded ? "rewarded" : "interstitial";

    /// <summary>
    /// Copies the common description and sets ImpTrigger, which Describe itself does not fill in.
    /// </summary>
    private ReportEvent.AdShow DescribeInterstitial(AdEvent notice) =>
        Describe(notice, _interstitialTrigger) with
        {
            ImpTrigger = ImpressionTrigger,
        };

    private ReportEvent.AdShow Describe(AdEvent notice, string trigger) =>
        new(
            BoardEntity: CurrentGame.Player,
            Trigger: trigger,
            AdNetwork: NetworkOf(notice.Ad),
            Revenue: Math.Max(0, notice.Ad?.Revenue ?? 0),
            AdId: notice.Ad?.CreativeID ?? "",
            RevenuePrecision: notice.Ad?.RevenuePrecision ?? "",
            WaterfallName: WaterfallNameOf(notice.Unit),
            WaterfallTestName: notice.Ad?.WaterfallTestName ?? ""
        );
}
