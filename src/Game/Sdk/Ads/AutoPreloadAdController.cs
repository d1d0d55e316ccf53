/*
 * Leaves the choice and refilling of ads to the network and only starts that process. Once
 * connected, it runs one loop for each kind of ad, which waits, calls LoadAd and repeats until the
 * request is accepted; from then on the network keeps the requested number loaded. When an ad is
 * wanted, the network is asked whether the single unit of that kind is ready. Paid events go to
 * the revenue reporter that OnCreate sets up.
 */
namespace RibbonRoom;

/// <summary>
/// Shows ads from an ad network that automatically keeps some ads loaded. The game reports the revenue of each ad. The remote config
/// determines whether this class or <see cref="HighestRevenueAdController"/> is used.
/// </summary>
public sealed class AutoPreloadAdController : AdController
{
    private const string AdNetworkName = "admob";

    /// <summary>
    /// Null until OnCreate has run, and afterwards too if no revenue reporter is configured;
    /// revenue events are then dropped.
    /// </summary>
    private AdRevenueReporter? _adRevenueReporter;

    protected override string LogPrefix => "[MEDIATION][ADMOB]";

    protected override string MediationNameForAnalytics => AdNetworkName;

    protected override AdEventReporter Reporter => field ??= new AutoPreloadAdEventReporter(ShownAd);

    protected override float SecondsBetweenAdEndAndReward => 0.5f;

    private static AdUnits AdUnits => CurrentGame.GameConfig.AdUnits;

    protected override void OnCreate()
    {
        _adRevenueReporter = AdRevenueReporter.CreateIfConfigured(Node);
        base.OnCreate();
    }

    protected override void OnAdNetworkConnected()
    {
        if (!MustLoadAdsBeforeShowing)
            return;
        // Only a known purchase skips interstitials: without a loaded player the comparison is
        // false and they are loaded. Rewarded ads are loaded in both cases.
        if (CurrentGame.Player?.User.NoAds == true)
            LogAdMessage("PreloadInterstitial skipped. NoAds purchased.");
        else
            LoadAdAfterDelay(AdKind.Interstitial, AdUnits.InterstitialLoadDelay, AdUnits.InterstitialBufferSize).FireAndForget();
        LoadAdAfterDelay(AdKind.Rewarded, AdUnits.RewardedLoadDelay, AdUnits.RewardedBufferSize).FireAndForget();
    }

    protected override string? FindBestLoadedAdUnitId(AdKind kind) =>
        AdNetwork.CallPluginAndLogErrors(ads => ads.IsAdReady(kind, AdUnits.GetAutoPreloadedAdUnitId(kind)))
            ? AdUnits.GetAutoPreloadedAdUnitId(kind)
            : null;

    protected override void OnAdShowing(AdKind kind, string unitId)
    {
        // Counted as soon as the ad is showing. InterstitialRules compares this number with the
        // session cap.
        if (kind == AdKind.Interstitial)
            CurrentGame.ProgramSession.InterstitialCountForSessionCap++;
    }

    protected override void OnAdRevenuePaid(AdEvent adEvent, AdInfo ad) => _adRevenueReporter?.ReportAdRevenue(adEvent, ad);

    private async Task LoadAdAfterDelay(AdKind kind, float delaySeconds, int adCountToKeepLoaded)
    {
        string unit = AdUnits.GetAutoPreloadedAdUnitId(kind);
        bool isRequestAccepted = false;
        // The wait comes before each attempt, the first included. With a delay of 5 seconds, a
        // request refused twice and then accepted is made after about 5, 10 and 15 seconds.
        while (!isRequestAccepted)
        {
            await Async.Delay(delaySeconds, DestroyToken);
            LogAdMessage($"Preload{kind} started. adUnit={unit}");
            isRequestAccepted = LoadAd(kind, unit, adCountToKeepLoaded);
        }
    }

    private sealed class AutoPreloadAdEventReporter(ShownAd shownAd) : AdEventReporter(shownAd, AdNetworkName, _ => AdNetworkName)
    {
        protected override bool ShouldReportAdRequestReason => true;

        protected override string UnknownAdNetworkName => AdNetworkName;
    }
}
