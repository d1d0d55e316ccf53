namespace RibbonRoom;

/// <summary>The timing of interstitial ads, by how many days the player has played.</summary>
public class InterstitialAdConfig
{
    public List<InterstitialAdConfigItem> ConfigItemList = [];

    [JsonIgnore]
    public List<int> Values => CurrentItem?.Values ?? [120, 120, 120, -1, 20];

    [JsonIgnore]
    public bool InterstitialDisabled => CurrentItem?.InterstitialDisabled ?? false;

    [JsonIgnore]
    public bool RewardedCpmLogicEnabled => CurrentItem?.RewardedCpmLogicEnabled ?? false;

    [JsonIgnore]
    public int MinEnergyInterstitial => CurrentItem?.MinEnergyInterstitial ?? 0;

    [JsonIgnore]
    public int InterstitialSessionCap => CurrentItem?.InterstitialSessionCap ?? int.MaxValue;

    private InterstitialAdConfigItem? CurrentItem => ConfigItemList.ElementAtOrDefault(GetCurrentItemIndex());

    public int GetCurrentItemIndex() => PlayDayInterval.FindIndexOfToday(ConfigItemList);
}

/// <summary>The interstitial rules of a span of play days.</summary>
public class InterstitialAdConfigItem : PlayDayInterval
{
    /// <summary>Three intervals (first, regular, after a rewarded ad), the task of the no-ads offer, then the tasks with an ad.</summary>
    public List<int> Values = [];

    public bool InterstitialDisabled;
    public bool RewardedCpmLogicEnabled;
    public int MinEnergyInterstitial;
    public int InterstitialSessionCap;
}
