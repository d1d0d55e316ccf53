public sealed partial class DebugOptions
{
    private const string AdTestingMenuGroup = "16-AdTesting",
        TestAdReasonForAnalytics = "test";

    /// <summary>
    /// The options that show or describe ads reach the controller through this getter, so pressing
    /// one before a controller exists ends in a refused cheat, not in a null reference.
    /// </summary>
    private static AdController CurrentAdController =>
        AdController.Instance ?? throw new CheatRefusedException("The game has not started yet");

    /// <summary>If true, rewarded ads are shown but grant nothing.</summary>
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

    /// <summary>If true, an interstitial is shown instead of each rewarded ad. Not all ad controllers support this.</summary>
    [Option("51-Rewarded CPM Logic")]
    public bool ForceShowInterstitialRewarded
    {
        get;
        set
        {
            field = value;
            LogManager.Log("_forceShowInterRw");
        }
    }

    [Option(AdTestingMenuGroup)]
    public void ShowInterstitial()
    {
        // The exception leaves the method before the forced call, so a blocked interstitial is not
        // requested. The home screen flag is fixed to false, whatever screen the tester is on.
        if (!CurrentAdController.InterstitialRules.CanShowInterstitial(isOnHomeScreen: false, logsBlockReason: true))
            throw new CheatRefusedException("No ad may be shown now: see the log for the reason");
        ShowInterstitialForce();
    }

    [Option(AdTestingMenuGroup)]
    public void ShowRewarded() => CurrentAdController.ShowRewardedAd(TestAdReasonForAnalytics);

    /// <summary>
    /// Skips InterstitialRules. ShowInterstitial also ends here once its check has passed, so the
    /// log line below appears for both options.
    /// </summary>
    [Option(AdTestingMenuGroup)]
    public void ShowInterstitialForce()
    {
        LogManager.Log("ShowInterstitial");
        CurrentAdController.ShowInterstitialWithoutRuleCheck(TestAdReasonForAnalytics);
    }

    [Option(AdTestingMenuGroup)]
    public void ShowRewardedForce() => CurrentAdController.ShowRewardedAd(TestAdReasonForAnalytics);

    /// <summary>Logs the status of the loaded ads.</summary>
    [Option(AdTestingMenuGroup)]
    public void ShowMediationDebugger() =>
        LogManager.LogAlways($"DP Debug - Active Mediation is {CurrentAdController.GetDebugDescription()}");

    [Option("51-NoAds Area")]
    public void DisableNoAdsPackageManually()
    {
        LogManager.Log("Ads will be shown !!! Even user has no-ads purchase, ads will be shown.");
        // Needs a loaded player: the ! only silences the compiler, and without a player this line
        // throws.
        CurrentGame.Player!.User.NoAds = false;
        // The flag belongs to the player's data, so without this request the change could stay in
        // memory only until something else triggers a save.
        EventRaiser.RequestPlayerDataSave();
    }
}
