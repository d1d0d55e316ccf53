namespace RibbonRoom;

public partial class InstallationSave
{
    // In the list of numbers that configures full-screen ads, the numbers of the tasks that trigger an ad begin at this index.
    private const int IndexOfEarlyInterstitialTasksInConfig = 5;

    private InterstitialAdConfig? InterstitialAdConfig
    {
        get => field ??= CurrentGame.IsRemoteConfigActivated ? RemoteFeatures.InterstitialAds.Value : null;
        set;
    }

    public int GetSecondsBeforeFirstInterstitial() => GetInterstitialSecondsOrTaskNumber(0);

    public int GetSecondsBetweenInterstitials() => GetInterstitialSecondsOrTaskNumber(1);

    public int GetSecondsFromRewardedAdToInterstitial() => GetInterstitialSecondsOrTaskNumber(2);

    public int GetTaskCountBeforeNoAdsOffer() => GetInterstitialSecondsOrTaskNumber(3);

    public int GetTaskNumberForFirstInterstitial() => GetInterstitialSecondsOrTaskNumber(4);

    public List<int> GetTaskNumbersForEarlyInterstitials() =>
        [.. InterstitialAdConfig?.TodaysSecondsAndTaskNumbers?.Skip(IndexOfEarlyInterstitialTasksInConfig) ?? []];

    /// <summary>
    /// True if the player has completed enough tasks for the first full-screen ad. In balance group 0, the task with the number
    /// <see cref="GetTaskNumberForFirstInterstitial"/> must be completed. In the other groups, the player must have completed at least that
    /// many tasks, no matter which.
    /// </summary>
    public bool AreTasksForFirstInterstitialDone(SavedTasksEntity tasks) =>
        BalanceConfig.GetBalanceTestGroupNumber() == 0
            ? tasks.IsTaskCompleted(GetTaskNumberForFirstInterstitial())
            : tasks.GetCompletedTaskCountForAdRules() >= GetTaskNumberForFirstInterstitial();

    /// <summary>Replaces the remote rules for ads until the game is closed. Only for developers.</summary>
    public void OverrideInterstitialConfigForSession(InterstitialAdConfig config) => InterstitialAdConfig = config;

    public bool IsInterstitialDisabled() => InterstitialAdConfig?.AreInterstitialsDisabled == true;

    public bool CanInterstitialsReplaceRewardedAds() => InterstitialAdConfig?.CanInterstitialsReplaceRewardedAds == true;

    public int GetMinEnergyForInterstitial() => InterstitialAdConfig?.MinEnergyForInterstitial ?? 0;

    public int GetMaxInterstitialsPerSession() => InterstitialAdConfig?.MaxInterstitialsPerSession ?? int.MaxValue;

    private int GetInterstitialSecondsOrTaskNumber(int index) =>
        InterstitialAdConfig?.TodaysSecondsAndTaskNumbers is { } values && index < values.Count ? values[index] : -1;
}
