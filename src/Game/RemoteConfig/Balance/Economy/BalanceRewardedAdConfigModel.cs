namespace RibbonRoom;

/// <summary>The daily caps of rewarded ads, by how many days the player has played.</summary>
public class BalanceRewardedAdConfigModel : RemoteRecord<BalanceRewardedAdConfigModel>
{
    protected override string Resource => "default_rewarded_ad_config";

    public List<BalanceRewardedAdConfigModelItem> ConfigItemList = [];

    [JsonIgnore]
    public bool Active => Today.Active;

    [JsonIgnore]
    public int EnergyRefillAdCap => Today.EnergyRefillAdCap;

    [JsonIgnore]
    public int SpawnerRechargeAdCap => Today.SpawnerRechargeAdCap;

    [JsonIgnore]
    public int BubblePopAdCap => Today.BubblePopAdCap;

    [JsonIgnore]
    public int JackpotSpinAdCap => Today.JackpotSpinAdCap;

    [JsonIgnore]
    public List<int> RewardedAdEnergyRewardList => Today.RewardedAdEnergyRewardList;

    [JsonIgnore]
    public int SpawnerSkipGemLimit => Today.SpawnerSkipGemLimit;

    private BalanceRewardedAdConfigModelItem Today => ConfigItemList.ElementAtOrDefault(GetIndex()) ?? new() { Active = true };

    public int GetIndex() => PlayDayInterval.IndexOfToday(ConfigItemList);
}

/// <summary>The rewarded ads of a span of play days.</summary>
public class BalanceRewardedAdConfigModelItem : PlayDayInterval
{
    private const int NoCap = 99999;

    public bool Active;
    public int EnergyRefillAdCap = NoCap;
    public int SpawnerRechargeAdCap = NoCap;
    public int BubblePopAdCap = NoCap;
    public int JackpotSpinAdCap = 2;
    public List<int> RewardedAdEnergyRewardList = [30, 20, 10];

    /// <summary>The gem price up to which an ad may pay for a recharge.</summary>
    public int SpawnerSkipGemLimit = 5;
}
