namespace RibbonRoom;

/// <summary>The rules for when interstitials are shown. They depend on the number of days on which the player has played.</summary>
public class InterstitialAdConfig
{
    public List<InterstitialDayRangeConfig> ConfigItemList = [];

    [JsonIgnore]
    public List<int> IntervalSecondsThenTaskNumbers => TodaysConfig?.Values ?? [120, 120, 120, -1, 20];

    [JsonIgnore]
    public bool AreInterstitialsDisabled => TodaysConfig?.InterstitialDisabled ?? false;

    [JsonIgnore]
    public bool CanInterstitialsReplaceRewardedAds => TodaysConfig?.RewardedCpmLogicEnabled ?? false;

    [JsonIgnore]
    public int MinEnergyForInterstitial => TodaysConfig?.MinEnergyInterstitial ?? 0;

    [JsonIgnore]
    public int MaxInterstitialsPerSession => TodaysConfig?.InterstitialSessionCap ?? int.MaxValue;

    private InterstitialDayRangeConfig? TodaysConfig => ConfigItemList.ElementAtOrDefault(GetTodaysConfigIndex());

    public int GetTodaysConfigIndex() => PlayDayRangeConfig.GetRowIndexOfToday(ConfigItemList);
}

/// <summary>The interstitial rules for a range of play days.</summary>
public class InterstitialDayRangeConfig : PlayDayRangeConfig
{
    /// <summary>
    /// Settings with fixed positions. The first three are times in seconds: before the first interstitial, between two interstitials, and
    /// after a rewarded ad. The fourth is the number of the task after which the removal of ads is offered. The others are the numbers of
    /// tasks after which an interstitial is shown.
    /// </summary>
    public List<int> Values = [];

    public bool InterstitialDisabled;
    public bool RewardedCpmLogicEnabled;
    public int MinEnergyInterstitial;
    public int InterstitialSessionCap;
}

public partial class AnalyticsSaveData
{
    // In the list of numbers that configures full-screen ads, the numbers of the tasks that trigger an ad begin at this index.
    private const int IndexOfFirstTaskNumberInAdConfig = 5;

    private InterstitialAdConfig? InterstitialAdConfig
    {
        get => field ??= ConfigClient.IsRemoteConfigActivated ? RemoteFeatures.InterstitialAds.Value : null;
        set;
    }

    public int GetSecondsBeforeFirstInterstitial() => GetInterstitialConfigValue(0);

    public int GetSecondsBetweenInterstitials() => GetInterstitialConfigValue(1);

    public int GetSecondsFromRewardedAdToInterstitial() => GetInterstitialConfigValue(2);

    public int GetTaskCountBeforeNoAdsOffer() => GetInterstitialConfigValue(3);

    public int GetTaskNumberForFirstInterstitial() => GetInterstitialConfigValue(4);

    public List<int> GetTaskNumbersForEarlyInterstitials() =>
        [.. InterstitialAdConfig?.IntervalSecondsThenTaskNumbers?.Skip(IndexOfFirstTaskNumberInAdConfig) ?? []];

    /// <summary>
    /// True if the player has completed enough tasks for the first full-screen ad. In balance group 0, the task with the number
    /// <see cref="GetTaskNumberForFirstInterstitial"/> must be completed. In the other groups, the player must have completed at least that
    /// many tasks, no matter which.
    /// </summary>
    public bool AreTasksForFirstInterstitialDone(SavedTasksEntity tasks) =>
        BalanceConfig.GetBalanceTestGroupNumber() == 0
            ? tasks.IsTaskCompleted(GetTaskNumberForFirstInterstitial())
            : tasks.GetCompletedTaskCountForAds() >= GetTaskNumberForFirstInterstitial();

    /// <summary>Replaces the remote rules for ads until the game is closed. Only for developers.</summary>
    public void OverrideInterstitialConfigForSession(InterstitialAdConfig config) => InterstitialAdConfig = config;

    public bool IsInterstitialDisabled() => InterstitialAdConfig?.AreInterstitialsDisabled == true;

    public bool CanInterstitialsReplaceRewardedAds() => InterstitialAdConfig?.CanInterstitialsReplaceRewardedAds == true;

    public int GetMinEnergyForInterstitial() => InterstitialAdConfig?.MinEnergyForInterstitial ?? 0;

    public int GetMaxInterstitialsPerSession() => InterstitialAdConfig?.MaxInterstitialsPerSession ?? int.MaxValue;

    private int GetInterstitialConfigValue(int index) =>
        InterstitialAdConfig?.IntervalSecondsThenTaskNumbers is { } values && index < values.Count ? values[index] : -1;
}
