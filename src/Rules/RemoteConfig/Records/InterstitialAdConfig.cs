namespace RibbonRoom;

/// <summary>The rules for when interstitials are shown. They depend on the number of days on which the player has played.</summary>
public class InterstitialAdConfig
{
    public List<InterstitialDayRangeConfig> ConfigItemList = [];

    [JsonIgnore]
    public List<int> TodaysSecondsAndTaskNumbers => TodaysConfig?.Values ?? [120, 120, 120, -1, 20];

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
