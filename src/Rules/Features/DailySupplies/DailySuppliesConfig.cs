namespace RibbonRoom;

public class DailySuppliesConfig : RemoteConfig<DailySuppliesConfig>
{
    protected override string ConfigName => "default_daily_supplies_config";

    public bool Disable;
    public int UnlockedLevel;
    public long DurationMs;
    public DailySuppliesItemConfig[] DailySuppliesList = [];
}

/// <summary>The config of a slot of the daily supplies. Exactly one of its rewards is set.</summary>
public class DailySuppliesItemConfig : ShelfSlotConfig, IReward
{
    public ConfiguredItemReward? ItemReward;
    public BoosterReward? BoosterReward;
    public CollectableReward? CollectableReward;

    public IEnumerable<RewardEntry> GetAllRewards() =>
        RewardListExtensions.CombineRewardsWithoutValidation([ItemReward], [BoosterReward], [CollectableReward]);
}
