namespace VevazAzovaz.Shop;

/// <summary>One of the daily supplies: what it gives, what it costs, and its saved stock.</summary>
public sealed class DailySupplySlot(VeskDailySuppliesItemConfig config, DailySuppliesSlotEntity entity, IReward reward) : IShelfSlot
{
    public IReward Reward => reward;
    public int SlotID => config.SlotID;
    public SupplyPriceType SlotType => config.Type;
    public int InitialStock => config.InitialStock;
    public int RemainingCount => entity.RemainingCount;
    public int GemCost => SlotType == SupplyPriceType.Gem ? config.GemCost : 0;
    public ItemInfo? Item => reward is GameItemReward item ? StringUtils.ParseSetIDAndLevelItemInfo(item.SetIDLevel) : null;

    /// <summary>False for an item of a feature that is not running.</summary>
    public bool IsActive =>
        Item is not { } item || !ItemRewardConvertHandler.IsFeatureItemActive(item, out var feature) || feature.IsActive;

    public bool PreventInfoButton => Item is not { } item || ItemRewardConvertHandler.IsFeatureItemActive(item, out _);

    /// <summary>None unless exactly one reward is configured.</summary>
    public static IReward? RewardOf(VeskDailySuppliesItemConfig slot) =>
        (slot.ItemReward, slot.BoosterReward, slot.CollectableReward) switch
        {
            ({ } item, null, null) => new GameItemReward { SetIDLevel = item.SetIDLevel, Quantity = item.Quantity },
            (null, { } booster, null) => new GameBoosterReward { Id = booster.ID, Quantity = booster.Quantity },
            (null, null, { } currency) => new GameCollectableReward { Id = currency.ID, Quantity = currency.Quantity },
            _ => null,
        };

    public bool HasCount() => RemainingCount > 0;

    public void DecrementRemainingCount() => entity.RemainingCount--;
}
