namespace RibbonRoom;

/// <summary>One of the daily supplies: what it gives, what it costs, and its saved stock.</summary>
public sealed class DailySupplySlot(DailySuppliesItemConfig config, SlotStock stock) : StockedSlot(config, stock)
{
    private readonly RewardEntry _authored = config.Parts().First();

    public override RewardEntry Prize => _authored.On();

    public override string Trigger => "daily_supply";

    public override Action? Explain =>
        Item is { } item && !ItemRewardConvertHandler.IsFeatureItemActive(item, out _) ? () => ShopHandler.ShowItemInfo(item) : null;

    public ItemInfo? Item => Prize.Kind == GameRewardType.Item ? new(Prize.Id, Prize.Level) : null;

    /// <summary>False for an item of a feature that is not running. Nobody buys its stand-in.</summary>
    public bool IsActive =>
        _authored.Kind != GameRewardType.Item
        || !ItemRewardConvertHandler.IsFeatureItemActive(new(_authored.Id, _authored.Level), out var feature)
        || feature.IsActive;

    public override void ReportShown() => EventBus<ReportEvent.DailySupplyShown>.Raise(new(this));

    protected override void ReportSold() => EventBus<ReportEvent.DailySupplyClaim>.Raise(new(this));

    protected override void HandOver()
    {
        if (SlotType == SupplyPriceType.Free && TutorialController.Instance.ActiveIndex == TutorialIndex.FreeSupply)
            Lessons.Finish(TutorialIndex.FreeSupply);
        // The counters follow the pieces that fly out of the show.
        Prize.Pay($"{Trigger}_{SlotType}".ToLowerInvariant());
        TakeOne();
    }
}
