/*
 * Answers when interstitial ads may appear and which shop packages may still open by themselves.
 * The ad rules are read from one configuration; while there is none, the pacing values are -1, the
 * minimum energy is 0 and the number per session is unlimited. For packages, CanShowAsAutoPopup
 * asks and MarkAutoPopupShown records, both under the ID of the root package.
 */
namespace RibbonRoom;

public partial class AnalyticsEntity
{
    // The configuration's values are read by position; the task numbers that bring an ad follow the five named ones.
    private const int FirstTriggerTaskIndex = 5;

    private InterstitialAdConfig? InterstitialAdConfig
    {
        // The first configuration found is kept, so later remote changes have no effect on this
        // object. While the features are not activated the result is null, and the next read tries
        // again.
        get => field ??= ConfigClient.AreFeaturesActivated ? RemoteFeatures.Interstitials.Value : null;
        set;
    }

    public int GetInterstitialInitialInterval() => GetInterstitialPacingValue(0);

    public int GetInterstitialRegularInterval() => GetInterstitialPacingValue(1);

    public int GetInterstitialIntervalAfterRewardedAd() => GetInterstitialPacingValue(2);

    public int GetEarlyNoAdsOfferTaskCount() => GetInterstitialPacingValue(3);

    public int GetFirstInterstitialTaskNumber() => GetInterstitialPacingValue(4);

    /// <summary>
    /// With the values 1, 2, 3, 4, 5, 12, 20 this gives 12 and 20. With five values or fewer it is
    /// empty.
    /// </summary>
    public List<int> GetInterstitialTriggerTasks() => [.. InterstitialAdConfig?.Values?.Skip(FirstTriggerTaskIndex) ?? []];

    /// <summary>Group A waits for that very task, the others for as many of any kind.</summary>
    public bool IsFirstInterstitialTaskDone(BoardTaskEntity tasks) =>
        BalanceConfig.GetBalanceGroup() == 0
            ? tasks.IsTaskCompleted(GetFirstInterstitialTaskNumber())
            : tasks.GetTotalCompletedTaskCountForAds() >= GetFirstInterstitialTaskNumber();

    /// <summary>For makers: until the game is closed, these rules hold in place of the remote ones.</summary>
    public void OverrideInterstitialConfig(InterstitialAdConfig config) => InterstitialAdConfig = config;

    public bool IsInterstitialDisabled() => InterstitialAdConfig?.InterstitialDisabled == true;

    public bool IsRewardedCpmLogicEnabled() => InterstitialAdConfig?.RewardedCpmLogicEnabled == true;

    public int GetMinEnergyForInterstitial() => InterstitialAdConfig?.MinEnergyInterstitial ?? 0;

    public int GetMaxInterstitialsPerSession() => InterstitialAdConfig?.InterstitialSessionCap ?? int.MaxValue;

    /// <summary>Some packages may open by themselves only once.</summary>
    public bool CanShowAsAutoPopup(ShopBasePackage? package)
    {
        if (package == null)
            return false;
        var rootId = FindLimitedRootPackageId(package);
        if (rootId == null)
            return true;
        PackageDetails ??= [];
        var details = PackageDetails.Find(entry => entry.PackageID == rootId);
        if (details == null)
            return true;
        // A root is blocked as soon as it or any package below it has been shown. A package below
        // it is blocked only by its own ID: after tier A1 of root A was shown, A is blocked but
        // tier A2 may still open.
        return package.RootPackage == null ? !details.AutoPopupPreventRootPackage : !details.IsAutoPopupPrevented(package.GetProductId());
    }

    public void MarkAutoPopupShown(ShopBasePackage package)
    {
        var rootId = FindLimitedRootPackageId(package);
        if (rootId == null)
            return;
        PackageDetails ??= [];
        var details = PackageDetails.Find(entry => entry.PackageID == rootId);
        if (details == null)
        {
            details = new PackageDetailEntity(rootId);
            PackageDetails.Add(details);
        }

        // Read before the flag is set, because it decides below whether there is anything new to
        // save.
        var isRootNew = !details.AutoPopupPreventRootPackage;
        details.AutoPopupPreventRootPackage = true;
        var isPackageNew = package.RootPackage != null && details.TryPreventAutoPopup(package.GetProductId());
        if (isRootNew || isPackageNew)
            Save();
    }

    /// <summary>
    /// Null means that the package has no limit: it may open again and again, and nothing is
    /// recorded for it. That is also the answer while the shop's controller does not exist yet.
    /// </summary>
    private static string? FindLimitedRootPackageId(ShopBasePackage package)
    {
        string rootID = (package.RootPackage ?? package).GetProductId();
        return MasterController.Instance?.IAPController?.GetOneTimePopupProductIds().Contains(rootID) == true ? rootID : null;
    }

    /// <summary>
    /// A list that is too short is allowed: with two values, position 1 gives the second and
    /// position 2 gives -1.
    /// </summary>
    private int GetInterstitialPacingValue(int position) =>
        InterstitialAdConfig?.Values is { } values && position < values.Count ? values[position] : -1;
}
