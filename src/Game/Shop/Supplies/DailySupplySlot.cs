namespace VevazAzovaz.Shop;

/// <summary>One of the daily supplies: what it gives, what it costs, and its saved stock.</summary>
public sealed class DailySupplySlot(VeskDailySuppliesItemConfig config, DailySuppliesSlotEntity entity, IReward reward)
    : StockedSlot(config, entity)
{
    public IReward Reward => reward;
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
}
