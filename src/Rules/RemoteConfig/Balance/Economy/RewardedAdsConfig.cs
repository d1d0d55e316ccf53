namespace RibbonRoom;

/// <summary>The daily limits for rewarded ads, which depend on the number of days that the player has played.</summary>
public class RewardedAdsConfig : RemoteConfig<RewardedAdsConfig>
{
    protected override string ConfigName => "default_rewarded_ad_config";

    public List<RewardedAdsDayRangeConfig> ConfigItemList = [];

    [JsonIgnore]
    public bool AreRewardedAdsActive => TodaysConfig.Active;

    [JsonIgnore]
    public int MaxEnergyRefillAdsPerDay => TodaysConfig.EnergyRefillAdCap;

    [JsonIgnore]
    public int MaxSpawnerRechargeAdsPerDay => TodaysConfig.SpawnerRechargeAdCap;

    [JsonIgnore]
    public int MaxBubblePopAdsPerDay => TodaysConfig.BubblePopAdCap;

    [JsonIgnore]
    public int MaxPrizeWheelAdsPerDay => TodaysConfig.JackpotSpinAdCap;

    [JsonIgnore]
    public List<int> EnergyRewardsByAdNumber => TodaysConfig.RewardedAdEnergyRewardList;

    [JsonIgnore]
    public int MaxGemPriceReplaceableByAd => TodaysConfig.SpawnerSkipGemLimit;

    private RewardedAdsDayRangeConfig TodaysConfig => ConfigItemList.ElementAtOrDefault(GetTodaysConfigIndex()) ?? new() { Active = true };

    /// <summary>True if the player has watched as many ads of one kind as the day allows.</summary>
    public bool IsLimitReached(int watchedAds, int maxAdsPerDay) => AreRewardedAdsActive && watchedAds >= maxAdsPerDay;

    public int GetTodaysConfigIndex() => PlayDayRangeConfig.GetRowIndexOfToday(ConfigItemList);
}

/// <summary>The limits and rewards for a range of play days.</summary>
public class RewardedAdsDayRangeConfig : PlayDayRangeConfig
{
    private const int UnlimitedAds = 99999;

    public bool Active;
    public int EnergyRefillAdCap = UnlimitedAds;
    public int SpawnerRechargeAdCap = UnlimitedAds;
    public int BubblePopAdCap = UnlimitedAds;
    public int JackpotSpinAdCap = 2;
    public List<int> RewardedAdEnergyRewardList = [30, 20, 10];

    /// <summary>The highest price in gems at which the player can watch an ad instead of paying to recharge a spawner.</summary>
    public int SpawnerSkipGemLimit = 5;
}
