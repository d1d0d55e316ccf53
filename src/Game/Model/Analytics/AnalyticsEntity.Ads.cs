namespace RibbonRoom;

public partial class AnalyticsEntity
{
    // The configuration's values are read by position; the task numbers that bring an ad follow the five named ones.
    private const int NamedValueCount = 5;

    private InterstitialAdConfig? InterstitialAdConfig
    {
        get => field ??= ConfigClient.FeaturesActivated ? RemoteFeatures.Interstitials.Value : null;
        set;
    }

    public int GetInterstitialInitialInterval() => PacingValue(0);

    public int GetInterstitialRegularInterval() => PacingValue(1);

    public int GetInterstitialRewardedInterval() => PacingValue(2);

    public int GetEarlyInterstitialNoAdsTask() => PacingValue(3);

    public int GetFirstInterstitialTask() => PacingValue(4);

    public List<int> GetInterstitialTriggerTasks() => [.. InterstitialAdConfig?.Values?.Skip(NamedValueCount) ?? []];

    /// <summary>Group A waits for that very task, the others for as many of any kind.</summary>
    public bool IsFirstInterstitialTaskDone(BoardTaskEntity tasks) =>
        BalanceConfig.GetBalanceGroup() == 0
            ? tasks.IsTaskCompleted(GetFirstInterstitialTask())
            : tasks.GetTotalCompletedTaskCountForAds() >= GetFirstInterstitialTask();

    /// <summary>For makers: until the game is closed, these rules hold in place of the remote ones.</summary>
    public void Override(InterstitialAdConfig config) => InterstitialAdConfig = config;

    public bool IsInterstitialDisabled() => InterstitialAdConfig?.InterstitialDisabled == true;

    public bool IsRewardedCpmLogicEnabled() => InterstitialAdConfig?.RewardedCpmLogicEnabled == true;

    public int GetMinEnergyInterstitial() => InterstitialAdConfig?.MinEnergyInterstitial ?? 0;

    public int GetInterstitialSessionCap() => InterstitialAdConfig?.InterstitialSessionCap ?? int.MaxValue;

    /// <summary>Some packages may open by themselves only once.</summary>
    public bool SafeToShowAsAutoPopup(ShopBasePackage? package)
    {
        if (package == null)
            return false;
        if (LimitedRootID(package) is not { } rootID || (PackageDetails ??= []).Find(entry => entry.PackageID == rootID) is not { } shown)
            return true;
        return package.RootPackage == null
            ? !shown.AutoPopupPreventRootPackage
            : !shown.ContainsPreventedPurchaserPackages(package.GetPlatformBasedPackageID());
    }

    public void AddToPackageDetails(ShopBasePackage package)
    {
        if (LimitedRootID(package) is not { } rootID)
            return;
        var shown = (PackageDetails ??= []).Find(entry => entry.PackageID == rootID);
        if (shown == null)
            PackageDetails.Add(shown = new PackageDetailEntity(rootID));

        bool changed = !shown.AutoPopupPreventRootPackage;
        shown.AutoPopupPreventRootPackage = true;
        if (package.RootPackage != null)
            changed |= shown.AddToAutoPopupPreventedPurchaserPackages(package.GetPlatformBasedPackageID());
        if (changed)
            Save();
    }

    private static string? LimitedRootID(ShopBasePackage package)
    {
        string rootID = (package.RootPackage ?? package).GetPlatformBasedPackageID();
        return MasterController.Instance?.IAPController?.GetLimitedAutoPopupRootPackages().Contains(rootID) == true ? rootID : null;
    }

    private int PacingValue(int position) => InterstitialAdConfig?.Values is { } values && position < values.Count ? values[position] : -1;
}
