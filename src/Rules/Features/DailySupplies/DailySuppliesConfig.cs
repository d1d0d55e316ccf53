namespace RibbonRoom;

public class DailySuppliesConfig : RemoteConfig<DailySuppliesConfig>
{
    protected override string ConfigName => "default_daily_supplies_config";

    public bool Disable;
    public int UnlockedLevel;
    public long DurationMs;
    public DailySuppliesItemConfig[] DailySuppliesList = [];
}

/// <summary>The config of a slot in a shop section with limited stock.</summary>
public abstract class ShelfSlotConfig
{
    [RequiredContent("the slot shares its stock with another slot")]
    public int SlotID;
    public ShelfSlotPriceType Type;
    public int InitialStock = 1;
    public int GemCost;

    /// <summary>False if the item is sold for gems but has no gem price. It would otherwise be free.</summary>
    [JsonIgnore]
    public bool IsPriceValid => Type != ShelfSlotPriceType.Gem || GemCost > 0;
}

/// <summary>The config of a slot of the daily supplies. Exactly one of its rewards is set.</summary>
public class DailySuppliesItemConfig : ShelfSlotConfig, IReward
{
    public DailySupplyItemReward? ItemReward;
    public DailySupplyBoosterReward? BoosterReward;
    public DailySupplyCollectableReward? CollectableReward;

    public IEnumerable<RewardEntry> GetAllRewards() =>
        RewardListExtensions.CombineRewardsWithoutValidation([ItemReward], [BoosterReward], [CollectableReward]);
}

public enum ShelfSlotPriceType
{
    Free,
    Rewarded,
    Gem,
}
