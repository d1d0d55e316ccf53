namespace VevazAzovaz.RemoteConfig;

/// <summary>The shop's small daily stock.</summary>
public class VeskDailySuppliesConfig : RemoteRecord<VeskDailySuppliesConfig>
{
    protected override string Resource => "default_daily_supplies_config";

    public bool Disable;
    public int UnlockedLevel;
    public long DurationMs;
    public VeskDailySuppliesItemConfig[] DailySuppliesList = [];
}

/// <summary>One slot of the supplies; exactly one of its rewards is set.</summary>
public class VeskDailySuppliesItemConfig
{
    public int SlotID;
    public SupplyPriceType Type;
    public int InitialStock;
    public int GemCost;
    public DailySupplies.ItemReward? ItemReward;
    public DailySupplies.BoosterReward? BoosterReward;
    public DailySupplies.CollectableReward? CollectableReward;
}

/// <summary>How a slot of the shop is paid for.</summary>
public enum SupplyPriceType
{
    Free,
    Rewarded,
    Gem,
}
