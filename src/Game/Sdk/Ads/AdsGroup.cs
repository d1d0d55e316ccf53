// Ads to be looked at, and ads that behave badly.
public sealed partial class DebugOptions
{
    private const string AdTesting = "16-AdTesting",
        TestTrigger = "test";

    private static AdController Mediation => AdController.Instance ?? throw new CheatRefusedException("The game has not started yet");

    [Option("16-NoSucceedAds")]
    public bool NoSucceedAds
    {
        get => AdController.Instance?.NoSucceedAd == true;
        set
        {
            Mediation.NoSucceedAd = value;
            LogManager.Log("NoSucceedAds");
        }
    }

    [Option("51-Rewarded CPM Logic")]
    public bool ForceShowInterstitialRewarded
    {
        get => AdController.Instance is WaterfallAdController { ForceShowInterRw: true };
        set
        {
            LogManager.Log("_forceShowInterRw");
            (Mediation as WaterfallAdController ?? throw new CheatRefusedException("This back end does not know how")).ForceShowInterRw =
                value;
        }
    }

    [Option(AdTesting)]
    public void ShowInterstitial()
    {
        if (!Mediation.CanInterstitialBeShown(isMeta: false, printLogs: true))
            throw new CheatRefusedException("The rules allow none now; the log says why");
        ShowInterstitialForce();
    }

    [Option(AdTesting)]
    public void ShowRewarded() => Mediation.ShowRewarded(TestTrigger);

    [Option(AdTesting)]
    public void ShowInterstitialForce()
    {
        LogManager.Log("ShowInterstitial");
        Mediation.ShowInterstitialNow(TestTrigger);
    }

    [Option(AdTesting)]
    public void ShowRewardedForce() => Mediation.ShowRewarded(TestTrigger);

    /// <summary>How the ads stand that are kept ready.</summary>
    [Option(AdTesting)]
    public void ShowMediationDebugger() => LogManager.LogToAll($"DP Debug - Active Mediation is {Mediation.Describe()}");

    [Option("51-NoAds Area")]
    public void DisableNoAdsPackageManually()
    {
        LogManager.Log("Ads will be shown !!! Even user has no-ads purchase, ads will be shown.");
        Live.Player!.User.NoAds = false;
        EventBusRaiser.SaveBoard();
    }
}
