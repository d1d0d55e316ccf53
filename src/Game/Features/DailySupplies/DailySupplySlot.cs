namespace RibbonRoom;

/// <summary>One of the daily supplies: what it gives, what it costs, and its saved stock.</summary>
public sealed class DailySupplySlot(DailySuppliesItemConfig config, DailySuppliesSlotEntity entity) : StockedSlot(config, entity)
{
    private readonly Prize _authored = config.Parts().First();

    public Prize Reward => _authored.On();
    public ItemInfo? Item => Reward.Kind == GameRewardType.Item ? new(Reward.Id, Reward.Level) : null;

    /// <summary>False for an item of a feature that is not running. Nobody buys its stand-in.</summary>
    public bool IsActive =>
        _authored.Kind != GameRewardType.Item
        || !ItemRewardConvertHandler.IsFeatureItemActive(new(_authored.Id, _authored.Level), out var feature)
        || feature.IsActive;

    public bool PreventInfoButton => Item is not { } item || ItemRewardConvertHandler.IsFeatureItemActive(item, out _);
}
