namespace RibbonRoom;

/// <summary>The shop's small daily stock.</summary>
public class DailySuppliesConfig : RemoteConfig<DailySuppliesConfig>
{
    protected override string ConfigName => "default_daily_supplies_config";

    public bool Disable;
    public int UnlockedLevel;
    public long DurationMs;
    public DailySuppliesItemConfig[] DailySuppliesList = [];
}

/// <summary>A slot of one of the shop's shelves.</summary>
public abstract class ShelfSlotConfig
{
    [RequiredContent("it shares its stock with another")]
    public int SlotID;
    public ShelfSlotPriceType Type;
    public int InitialStock = 1;
    public int GemCost;

    /// <summary>A forgotten one makes no gift.</summary>
    [JsonIgnore]
    public bool IsPriceValid => Type != ShelfSlotPriceType.Gem || GemCost > 0;
}

/// <summary>One slot of the supplies; exactly one of its rewards is set.</summary>
public class DailySuppliesItemConfig : ShelfSlotConfig, IReward
{
    public SupplyItemReward? ItemReward;
    public SupplyBoosterReward? BoosterReward;
    public SupplyCollectableReward? CollectableReward;

    public IEnumerable<RewardEntry> GetUncheckedEntries() =>
        RewardReader.GetUncheckedEntriesOfAll([ItemReward], [BoosterReward], [CollectableReward]);
}

/// <summary>How a slot of the shop is paid for.</summary>
public enum ShelfSlotPriceType
{
    Free,
    Rewarded,
    Gem,
}
