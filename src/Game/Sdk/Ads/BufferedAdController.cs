/*
 * Starts the filling of the network's ad buffers after connecting, and later only asks whether a
 * buffer has an ad. Interstitials and rewarded ads each get their own retry loop, which ends when
 * LoadAd returns true. There is one unit for each kind, so finding the best one needs no
 * comparison of prices. Revenue events are passed to a reporter created in OnCreate, before the
 * base class does its own setup.
 */
namespace RibbonRoom;

/// <summary>
/// The alternative mediation: its network keeps a buffer of loaded ads filled, and the game reports the revenue of each ad.
/// </summary>
public sealed class BufferedAdController : AdController
{
    private const string Name = "admob";

    private AdRevenueReporter? _adRevenueReporter;

    protected override string LogPrefix => "[MEDIATION][ADMOB]";

    protected override string MediationName => Name;

    protected override string DefaultNetworkName => Name;

    protected override float SecondsBeforeReward => 0.5f;

    private static AdUnits AdUnits => MasterController.Instance.GameConfig.AdUnits;

    protected override void OnCreate()
    {
        _adRevenueReporter = AdRevenueReporter.CreateIfConfigured(Node);
        base.OnCreate();
    }

    protected override void OnConnected()
    {
        // A network whose ads are always available needs no buffer, so neither loop is started.
        if (!NeedsLoading)
            return;
        if (CurrentGame.Player?.User.NoAds == true)
            PrintLog("PreloadInterstitial skipped. NoAds purchased.");
        else
            LoadAdAfterDelay(AdKind.Interstitial, AdUnits.InterstitialLoadDelay, AdUnits.InterstitialBufferSize).FireAndForget();
        LoadAdAfterDelay(AdKind.Rewarded, AdUnits.RewardedLoadDelay, AdUnits.RewardedBufferSize).FireAndForget();
    }

    protected override string? FindBestLoadedUnit(AdKind kind) =>
        AdNetwork.CallAndLogErrors(ads => ads.IsReady(kind, AdUnits.GetBufferedUnit(kind))) ? AdUnits.GetBufferedUnit(kind) : null;

    protected override bool IncludesReasonInRequests => true;

    /// <summary>
    /// Gives the same name for every unit, so reports do not tell the units apart by it.
    /// </summary>
    protected override string GetReportedUnitName(string unit) => Name;

    protected override void OnAdShowing(AdKind kind, string unit)
    {
        if (kind == AdKind.Interstitial)
            CurrentGame.Session.InterstitialCount++;
    }

    /// <summary>
    /// Does nothing if CreateIfConfigured returned no reporter.
    /// </summary>
    protected override void OnRevenuePaid(AdEvent adEvent, AdInfo ad) => _adRevenueReporter?.ReportAdPaid(adEvent, ad);

    private async Task LoadAdAfterDelay(AdKind kind, float seconds, int bufferSize)
    {
        // Read once before the loop, so each retry asks for the same unit.
        string unit = AdUnits.GetBufferedUnit(kind);
        bool isRequestAccepted = false;
        while (!isRequestAccepted)
        {
            await Async.Delay(seconds, DestroyToken);
            PrintLog($"Preload{kind} started. adUnit={unit}");
            // A refused request is tried again only after the full delay, which keeps the loop
            // from calling the network without a pause.
            isRequestAccepted = LoadAd(kind, unit, bufferSize);
        }
    }
}
