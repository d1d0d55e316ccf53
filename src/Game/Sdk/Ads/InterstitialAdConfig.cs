namespace RibbonRoom;

/// <summary>The timing of interstitial ads, by how many days the player has played.</summary>
public class InterstitialAdConfig
{
    public List<InterstitialAdConfigItem> ConfigItemList = [];

    [JsonIgnore]
    public List<int> Values => Today?.Values ?? [120, 120, 120, -1, 20];

    [JsonIgnore]
    public bool InterstitialDisabled => Today?.InterstitialDisabled ?? false;

    [JsonIgnore]
    public bool RewardedCpmLogicEnabled => Today?.RewardedCpmLogicEnabled ?? false;

    [JsonIgnore]
    public int MinEnergyInterstitial => Today?.MinEnergyInterstitial ?? 0;

    [JsonIgnore]
    public int InterstitialSessionCap => Today?.InterstitialSessionCap ?? int.MaxValue;

    private InterstitialAdConfigItem? Today => ConfigItemList.ElementAtOrDefault(GetIndex());

    public int GetIndex() => PlayDayInterval.IndexOfToday(ConfigItemList);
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
