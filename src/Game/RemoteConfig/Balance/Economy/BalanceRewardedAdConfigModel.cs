namespace VevazAzovaz.RemoteConfig;

/// <summary>The daily caps of rewarded ads, by how many days the player has played.</summary>
public class BalanceRewardedAdConfigModel : RemoteRecord<BalanceRewardedAdConfigModel>
{
    protected override string Resource => "default_rewarded_ad_config";

    public List<BalanceRewardedAdConfigModelItem> ConfigItemList = [];

    [JsonIgnore]
    public bool Active => Today?.Active ?? true;

    [JsonIgnore]
    public int EnergyRefillAdCap => Today?.EnergyRefillAdCap ?? NoCap;

    [JsonIgnore]
    public int SpawnerRechargeAdCap => Today?.SpawnerRechargeAdCap ?? NoCap;

    [JsonIgnore]
    public int BubblePopAdCap => Today?.BubblePopAdCap ?? NoCap;

    [JsonIgnore]
    public int JackpotSpinAdCap => Today?.JackpotSpinAdCap ?? 2;

    [JsonIgnore]
    public List<int> RewardedAdEnergyRewardList => Today?.RewardedAdEnergyRewardList ?? [30, 20, 10];

    [JsonIgnore]
    public int SpawnerSkipGemLimit => Today?.SpawnerSkipGemLimit ?? 5;

    private const int NoCap = 99999;

    private BalanceRewardedAdConfigModelItem? Today => ConfigItemList.ElementAtOrDefault(GetIndex());

    public int GetIndex() => PlayDayInterval.IndexOfToday(ConfigItemList);
}

/// <summary>The rewarded ads of a span of play days.</summary>
public class BalanceRewardedAdConfigModelItem : PlayDayInterval
{
    public bool Active;
    public int EnergyRefillAdCap;
    public int SpawnerRechargeAdCap;
    public int BubblePopAdCap;
    public int JackpotSpinAdCap;
    public List<int> RewardedAdEnergyRewardList = [];

    /// <summary>The gem price up to which an ad may pay for a recharge.</summary>
    public int SpawnerSkipGemLimit;
}
