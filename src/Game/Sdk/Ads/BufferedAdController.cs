namespace RibbonRoom;

/// <summary>The other back end: its network keeps a buffer of loaded ads filled by itself, and the game reports what each has earned.</summary>
public sealed class BufferedAdController : AdController
{
    private const string Name = "admob";

    private AdRevenueReporter? _adRevenueReporter;

    protected override string Label => "[MEDIATION][ADMOB]";

    protected override string MediationName => Name;

    protected override string UnnamedNetwork => Name;

    protected override float AnswerDelay => 0.5f;

    private static AdUnits Units => MasterController.Instance.GameConfig.AdUnits;

    protected override void OnCreate()
    {
        _adRevenueReporter = AdRevenueReporter.Open(Node);
        base.OnCreate();
    }

    protected override void OnConnected()
    {
        if (!NeedsLoading)
            return;
        if (CurrentGame.Player?.User.NoAds == true)
            PrintLog("PreloadInterstitial skipped. NoAds purchased.");
        else
            DelayedAdLoad(AdKind.Interstitial, Units.InterstitialLoadDelay, Units.InterstitialBufferSize).Forget();
        DelayedAdLoad(AdKind.Rewarded, Units.RewardedLoadDelay, Units.RewardedBufferSize).Forget();
    }

    protected override string? FindLoadedUnit(AdKind kind) =>
        Ads.Ask(ads => ads.IsReady(kind, Units.BufferedUnitOf(kind))) ? Units.BufferedUnitOf(kind) : null;

    protected override bool RequestsNameTrigger => true;

    protected override string WaterfallNameOf(string unit) => Name;

    protected override void OnShow(AdKind kind, string unit)
    {
        if (kind == AdKind.Interstitial)
            CurrentGame.Session.InterstitialCount++;
    }

    protected override void OnRevenuePaid(AdEvent notice, AdInfo ad) => _adRevenueReporter?.ReportAdPaid(notice, ad);

    private async Task DelayedAdLoad(AdKind kind, float seconds, int bufferSize)
    {
        do
        {
            await Async.Delay(seconds, Life);
            PrintLog($"Preload{kind} started. adUnit={Units.BufferedUnitOf(kind)}");
        } while (!Load(kind, Units.BufferedUnitOf(kind), bufferSize));
    }
}
