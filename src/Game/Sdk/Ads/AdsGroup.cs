// Ads to be looked at, and ads that behave badly.
public sealed partial class DebugOptions
{
    private const string AdTesting = "16-AdTesting",
        TestTrigger = "test";

    /// <summary>
    /// Read anew at each use, so a command given before the controller exists is refused with a
    /// readable message instead of failing on a null reference.
    /// </summary>
    private static AdController Mediation => AdController.Instance ?? throw new CheatRefusedException("The game has not started yet");

    /// <summary>Clips are shown, and pay nothing.</summary>
    [Option("16-NoSucceedAds")]
    public bool NoSucceedAds
    {
        get;
        set
        {
            field = value;
            LogManager.Log("NoSucceedAds");
        }
    }

    /// <summary>Every clip is an interstitial, where the back end knows how.</summary>
    [Option("51-Rewarded CPM Logic")]
    public bool ForceShowInterstitialRewarded
    {
        get;
        set
        {
            // HighestRevenueAdController reads this flag for each rewarded request and obeys it
            // only if Installation.IsTester() is true. While it is set and no interstitial is
            // ready, such a request finds no ad, even if a rewarded one is loaded.
            field = value;
            LogManager.Log("_forceShowInterRw");
        }
    }

    [Option(AdTesting)]
    public void ShowInterstitial()
    {
        // The check runs with printLogs on, because the refusal below sends the tester to the log
        // for the reason.
        if (!Mediation.CanInterstitialBeShown(isMeta: false, printLogs: true))
            throw new CheatRefusedException("The rules allow none now; the log says why");
        ShowInterstitialForce();
    }

    [Option(AdTesting)]
    public void ShowRewarded() => Mediation.ShowRewarded(TestTrigger);

    /// <summary>
    /// Skips the check that ShowInterstitial makes first, so it also works when the rules would
    /// refuse an ad.
    /// </summary>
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
        // Needs a loaded player. Clearing the flag comes before the save request, so that the
        // saved state already has NoAds off.
        CurrentGame.Player!.User.NoAds = false;
        EventBusRaiser.SaveBoard();
    }
}
